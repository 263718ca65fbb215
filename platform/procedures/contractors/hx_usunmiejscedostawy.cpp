// Refuses a delivery place that is in use. It changes nothing: the user has yet to confirm the deletion.
#include "platform/procedures/common/rows.hpp"

namespace {

struct Arguments : Group {
    COLUMN(ref, place);
};

Rows check(Server& db, const Arguments& a)
{
    if (anyRow(db, "from DOSTAWA where ID_MIEJSCA_DOSTAWY = {}", a.place)
        || anyRow(db, "from T_DOSTAWA where ID_MIEJSCA_DOSTAWY = {}", a.place))
        throw Refusal("Nie można usunąć miejsca dostawy, ponieważ wskazują je dokumenty lub zamówienia!");
    return {};
}
const Procedure registered{"HX_UsunMiejsceDostawy", check};

}
