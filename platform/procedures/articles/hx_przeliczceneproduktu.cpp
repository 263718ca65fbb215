// The purchase price of each marked product becomes the cost of its default variant.
#include "platform/procedures/articles/articles.hpp"
#include "platform/procedures/common/holders.hpp"
#include <map>

namespace {

struct Products : Group {
    COLUMN(int32, kind);
    COLUMN(ref,   user);
};

// Of one storage unit: a variant's components make ILOSC_PROD of the product. Nothing without a default variant.
std::optional<Amount> costOf(Server& db, ref product)
{
    for (auto [net, gross, quantity] : db.select<decimal, decimal, decimal>(
             "select sum(s.CENA_ZAKUPU_NETTO * d.ILOSC), sum(s.CENA_ZAKUPU_BRUTTO * d.ILOSC), w.ILOSC_PROD from PRODUKT_WARIANT w"
             " join DEFINICJA_PRODUKTU d on d.ID_WARIANTU = w.ID_WARIANTU join ARTYKUL s on s.ID_ARTYKULU = d.ID_SKLADNIKA"
             " where w.ID_ARTYKULU = {} and w.DOMYSLNY = 1 group by w.ID_WARIANTU",
             product))
        return Amount{net, gross} * (quantity > 0 ? 1 / quantity : 1);
    return std::nullopt;
}

struct Product {
    ref definition;
    std::string vatCode;
};
using Waiting = std::map<ref, Product>;

// A product that is a component of others comes before them.
void recompute(Server& db, Waiting& waiting, ref id)
{
    const auto taken = waiting.extract(id);
    if (!taken) return;
    const auto& [definition, vatCode] = taken.mapped();
    for (ref component : readIds(db,
                                 "select d.ID_SKLADNIKA from PRODUKT_WARIANT w join DEFINICJA_PRODUKTU d on d.ID_WARIANTU = w.ID_WARIANTU"
                                 " where w.ID_ARTYKULU = {} and w.DOMYSLNY = 1",
                                 definition))
        recompute(db, waiting, component);
    if (auto cost = costOf(db, definition)) {
        const decimal net = toPlaces(cost->net, 4);
        articles::setPurchasePrice(db, id, {net, net * (1 + vatRate(db, vatCode) / 100)});
    }
}

Rows recompute(Server& db, const Products& a)
{
    Waiting waiting;
    const std::string chosen = marked(a.kind, a.user);
    for (auto& [product, definition, vatCode] : db.select<ref, ref, std::string>(
             "select ID_ARTYKULU, coalesce(ID_ARTYKULU_PROD, ID_ARTYKULU), VAT_ZAKUPU from ARTYKUL where RODZAJ = 'Produkt'"
             " and ID_ARTYKULU in "
             + chosen + " and not " + isInForm("ARTYKUL.ID_ARTYKULU")))
        waiting[product] = {definition, vatCode};
    while (!waiting.empty()) recompute(db, waiting, waiting.begin()->first);
    endWithoutThoseInForms(db, chosen, a.kind, a.user);
    return {};
}
const Procedure registered{"HX_PrzeliczCeneProduktu", recompute};

Rows cost(Server& db, ref product)
{
    std::optional<Amount> found = costOf(db, product);
    return found ? Rows::of(found->net, found->gross) : Rows{};
}
const TableFunction registeredCost{"HX_Func_WyliczCeneProduktu", "netto, brutto", cost};

}
