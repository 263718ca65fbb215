// A position's goods cost what was issued for it, then what it has reserved, then what is free, and the rest the purchase price.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/margin.hpp"
#include "platform/procedures/orders/orders.hpp"
#include <map>

namespace {
using namespace orders;

struct Ordered : Group {
    COLUMN(ref,         position, "= p.ID_POZYCJI_ZAMOWIENIA");
    COLUMN(ref,         article, "= p.ID_ARTYKULU");
    COLUMN(std::string, name, "= a.NAZWA");
    COLUMN(std::string, index, "= a.INDEKS_KATALOGOWY");
    COLUMN(decimal,     quantity, "= round(p.ZAMOWIONO * p.PRZELICZNIK, 6)");
    COLUMN(decimal,     net, "= p.WARTOSC_NETTO");
    COLUMN(decimal,     gross, "= p.WARTOSC_BRUTTO");
    COLUMN(decimal,     purchaseNet, "= a.CENA_ZAKUPU_NETTO");
    COLUMN(decimal,     purchaseGross, "= a.CENA_ZAKUPU_BRUTTO");
    COLUMN(decimal,     leastMarkup, "= a.MIN_NARZUT");
    COLUMN(bool,        goods, "= p.RODZAJ_ARTYKULU <> 'U'");
};

// Two positions of one article do not count on the same free goods.
class Costing {
public:
    explicit Costing(Server& db) : db(db) {}

    Amount costOf(const Ordered& p)
    {
        left = p.quantity;
        cost = {};
        for (auto [quantity, net, gross] : db.select<decimal, decimal, decimal>(
                 "select ILOSC, NETTO, BRUTTO from ZAKUP_WYDANIA where ILOSC > 0 and ID_POZ_DOK_MAG in (select ID_POZ_DOK_MAG"
                 " from TABELA_POWIAZAN_ZAMOWIEN where ID_POZYCJI_ZAMOWIENIA = {} and REZ_REALIZ = {})",
                 p.position, +realization))
            take(quantity, Amount{net, gross} * (1 / quantity));
        for (auto [delivery, quantity] : db.select<ref, decimal>(
                 "select ID_POZ_DOK_MAG, ZAREZERWOWANO from TABELA_POWIAZAN_ZAMOWIEN where ID_POZYCJI_ZAMOWIENIA = {} and REZ_REALIZ = {}",
                 p.position, +reservation))
            take(quantity, priceOf(delivery));
        if (left > 0 && !free.contains(p.article)) free[p.article] = warehouse::freeDeliveries(db, p.article);
        if (left > 0)
            for (warehouse::Share& share : free[p.article])
                if (left > 0 && share.quantity > 0) share.quantity -= take(share.quantity, priceOf(share.delivery));
        uncovered = take(left, {p.purchaseNet, p.purchaseGross}) > 0 && p.goods;
        return {money(cost.net), money(cost.gross)};
    }
    bool uncovered = false;  // of the last position
private:
    decimal take(decimal offered, const Amount& price)
    {
        const decimal quantity = std::min(offered, left);
        left = quantityOf(left - quantity);
        cost = {cost.net + price.net * quantity, cost.gross + price.gross * quantity};
        return quantity;
    }
    Amount priceOf(ref delivery)
    {
        const auto [net, gross] =
            db.select<decimal, decimal>("select CENA_NETTO_R * 1.0 / PRZELICZNIK, CENA_BRUTTO_R * 1.0 / PRZELICZNIK from A1_POZYCJA"
                                        " where ID_POZ_DOK_MAG = {}",
                                        delivery)
                .at(0);
        return {net, gross};
    }
    Server& db;
    std::map<ref, std::vector<warehouse::Share>> free;
    decimal left = 0;
    Amount cost;
};

decimal percent(decimal part, decimal whole) { return whole == 0 ? 0 : money(100 * part / whole); }

struct Arguments : Group {
    COLUMN(ref, order);
    COLUMN(ref, company);
};

Rows forecast(Server& db, const Arguments& a)
{
    Rows all;
    for (const ColumnInfo& column : layoutOf<Margin>().columns) all.names.emplace_back(column.name);
    Costing costing(db);
    for (const Ordered& p : readAll<Ordered>(
             db, "from POZYCJA_ZAMOWIENIA_V p join ARTYKUL a on a.ID_ARTYKULU = p.ID_ARTYKULU where p.ID_ZAMOWIENIA = {} order by 1",
             a.order)) {
        const Amount cost = costing.costOf(p), profit{money(p.net - cost.net), money(p.gross - cost.gross)};
        const text message = cost.net == 0       ? "Koszt zakupu jest nieznany lub zerowy."
                             : costing.uncovered ? "Brak części towaru w magazynie: jej koszt przyjęto według ceny zakupu z kartoteki."
                                                 : "";
        all.add(message, a.order, p.article, p.name, p.index, p.quantity, p.net, cost.net, p.gross, cost.gross, percent(profit.net, p.net),
                percent(profit.net, cost.net), profit.net, profit.gross, p.leastMarkup, "", p.position);
    }
    return all;
}
const Procedure registered{"WU_PrognozaMarzyZamowienia", forecast};
}
