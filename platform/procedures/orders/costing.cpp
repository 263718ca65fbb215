#include "platform/procedures/orders/costing.hpp"
#include "platform/procedures/orders/orders.hpp"
#include <algorithm>

namespace orders {
Amount Costing::costOf(const Need& need)
{
    const auto found = db.select<decimal, decimal, bool>(
        "select CENA_ZAKUPU_NETTO, CENA_ZAKUPU_BRUTTO, substr(RODZAJ, 1, 1) <> 'U' from ARTYKUL where ID_ARTYKULU = {}", need.article);
    if (found.empty()) throw Refusal("Nie znaleziono artykułu!");
    const auto [net, gross, goods] = found[0];
    left = need.quantity;
    cost = {};
    if (need.fromStock) {
        takeHeld(need);
        takeFree(need);
    }
    uncovered = take(left, {net, gross}) > 0 && goods && need.fromStock;
    return {money(cost.net), money(cost.gross)};
}

text Costing::remark() const
{
    if (money(cost.net) == 0) return "Koszt zakupu jest nieznany lub zerowy.";
    return uncovered ? "Brak części towaru w magazynie: jej koszt przyjęto według ceny zakupu z kartoteki." : "";
}

void Costing::takeHeld(const Need& need)
{
    for (auto [quantity, net, gross] : db.select<decimal, decimal, decimal>(
             "select ILOSC, NETTO, BRUTTO from ZAKUP_WYDANIA where ILOSC > 0 and ID_POZ_DOK_MAG in (select ID_POZ_DOK_MAG"
             " from TABELA_POWIAZAN_ZAMOWIEN where ID_POZYCJI_ZAMOWIENIA = {} and REZ_REALIZ = {} union select {})",
             need.ordered, +realization, need.issue))
        take(quantity, Amount{net, gross} * (1 / quantity));
    for (auto [delivery, quantity] : db.select<ref, decimal>(
             "select ID_POZ_DOK_MAG, ZAREZERWOWANO from TABELA_POWIAZAN_ZAMOWIEN where ID_POZYCJI_ZAMOWIENIA = {} and REZ_REALIZ = {}",
             need.ordered, +reservation))
        take(quantity, priceOf(delivery));
}

void Costing::takeFree(const Need& need)
{
    if (left <= 0) return;
    if (!free.contains(need.article)) free[need.article] = warehouse::freeDeliveries(db, need.article, withdrawal);
    std::vector<warehouse::Share>& shares = free[need.article];
    std::ranges::stable_partition(shares, [&](const warehouse::Share& share) { return share.delivery == need.delivery; });
    for (warehouse::Share& share : shares)
        if (left > 0 && share.quantity > 0) share.quantity -= take(share.quantity, priceOf(share.delivery));
}

decimal Costing::take(decimal offered, const Amount& price)
{
    const decimal quantity = std::min(offered, left);
    left = quantityOf(left - quantity);
    cost = {cost.net + price.net * quantity, cost.gross + price.gross * quantity};
    return quantity;
}

Amount Costing::priceOf(ref delivery)
{
    const auto [net, gross] =
        db.select<decimal, decimal>(
              "select CENA_NETTO_R * 1.0 / PRZELICZNIK, CENA_BRUTTO_R * 1.0 / PRZELICZNIK from A1_POZYCJA where ID_POZ_DOK_MAG = {}",
              delivery)
            .at(0);
    return {net, gross};
}
}
