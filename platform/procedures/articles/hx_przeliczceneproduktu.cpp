// The purchase price of each marked product becomes the cost of its default variant.
#include "platform/procedures/articles/articles.hpp"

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

Rows recompute(Server& db, const Products& a)
{
    for (auto& [product, defined, vat] : db.select<ref, ref, std::string>(
             "select ID_ARTYKULU, coalesce(ID_ARTYKULU_PROD, ID_ARTYKULU), VAT_ZAKUPU from ARTYKUL where RODZAJ = 'Produkt'"
             " and ID_ARTYKULU in "
             + marked(a.kind, a.user)))
        if (auto cost = costOf(db, defined)) {
            decimal net = toPlaces(cost->net, 4);
            articles::setPurchasePrice(db, product, {net, net * (1 + vatRate(db, vat) / 100)});
        }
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
