// The purchase price of each marked article becomes that of its last delivery, after discounts.
#include "platform/procedures/articles/articles.hpp"

namespace {

struct Marked : Group {
    COLUMN(ref,   user);
    COLUMN(int32, kind);
};

Rows followDeliveries(Server& db, const Marked& a)
{
    // Goods given for nothing say nothing about prices.
    for (ref article : readIds(db, "select ID_ARTYKULU from ARTYKUL where ID_ARTYKULU in " + marked(a.kind, a.user)))
        for (auto [net, gross] : db.select<decimal, decimal>(
                 "select CENA_NETTO_R / PRZELICZNIK, CENA_BRUTTO_R / PRZELICZNIK from A1_POZYCJA where ID_ARTYKULU = {}"
                 " and RODZAJ_POZYCJI = 'P' and POZ_PRZYCHODU_OK = 1 and ILOSC > 0 and CENA_NETTO_R > 0"
                 " order by DATA desc, ID_POZ_DOK_MAG desc limit 1",
                 article))
            articles::setPurchasePrice(db, article, {net, gross});
    return {};
}
const Procedure registered{"HX_AktualizujCeneZOstatniejDostawy", followDeliveries};

}
