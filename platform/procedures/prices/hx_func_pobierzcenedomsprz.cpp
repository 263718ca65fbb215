// The default sale price of a unit that holds `factor` storage units, in the base currency.
#include "platform/procedures/prices/columns.hpp"

namespace {
Rows price(Server& db, ref article, decimal factor)
{
    auto column = db.value<ref>("select ID_CENY_DOM from ARTYKUL where ID_ARTYKULU = {}", article);
    Amount ofUnit = prices::inBaseCurrency(db, article, column) * factor;
    return db.query("select {}, {} from ARTYKUL where ID_ARTYKULU = {}", money(ofUnit.net), money(ofUnit.gross), article);
}
const TableFunction registered{"HX_Func_PobierzCeneDomSprz", "cena_netto, cena_brutto", price};
}
