// The cost of waste management of a unit that holds `factor` storage units.
#include "platform/engine/server.hpp"

namespace {
Rows cost(Server& db, ref article, decimal factor)
{
    return db.query("select round(CENA_N_KGO * {}, 2), round(CENA_B_KGO * {}, 2) from ARTYKUL where ID_ARTYKULU = {}", factor, factor,
                    article);
}
const TableFunction registered{"HX_Func_PobierzCeneKGO", "cena_netto, cena_brutto", cost};
}
