// The purchase price of each marked product becomes the cost of its default variant.
#include "platform/procedures/articles/articles.hpp"

namespace {

struct Products : Group {
    COLUMN(int32, kind);
    COLUMN(ref,   user);
};

Rows recompute(Server& db, const Products& a)
{
    // A variant's components make ILOSC_PROD of the product.
    for (auto& [product, vat, cost] : db.select<ref, std::string, Decimal<4>>(
             "select p.ID_ARTYKULU, p.VAT_ZAKUPU, sum(s.CENA_ZAKUPU_NETTO * d.ILOSC)"
             " / case when w.ILOSC_PROD > 0 then w.ILOSC_PROD else 1 end"
             " from ARTYKUL p join PRODUKT_WARIANT w on w.ID_ARTYKULU = coalesce(p.ID_ARTYKULU_PROD, p.ID_ARTYKULU) and w.DOMYSLNY = 1"
             " join DEFINICJA_PRODUKTU d on d.ID_WARIANTU = w.ID_WARIANTU join ARTYKUL s on s.ID_ARTYKULU = d.ID_SKLADNIKA"
             " where p.RODZAJ = 'Produkt' and p.ID_ARTYKULU in "
             + marked(a.kind, a.user) + " group by p.ID_ARTYKULU, w.ID_WARIANTU"))
        articles::setPurchasePrice(db, product, {cost, cost * (1 + vatRate(db, vat) / 100)});
    return {};
}
const Procedure registered{"HX_PrzeliczCeneProduktu", recompute};

}
