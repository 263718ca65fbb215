// The default sale price of a unit that holds `factor` storage units.
#include "platform/server/engine/server.hpp"

namespace {
Rows price(Server& db, ref article, decimal factor)
{
    return db.query("select round(coalesce(c.CENA_NETTO, 0) * {}, 2), round(coalesce(c.CENA_BRUTTO, 0) * {}, 2) from ARTYKUL a"
                    " left join CENA_ARTYKULU c on c.ID_ARTYKULU = a.ID_ARTYKULU and c.ID_CENY = a.ID_CENY_DOM where a.ID_ARTYKULU = {}",
                    factor, factor, article);
}
const TableFunction registered{"HX_Func_PobierzCeneDomSprz", "cena_netto, cena_brutto", price};
}
