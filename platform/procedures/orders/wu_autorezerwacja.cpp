// A customer's order wants all its open goods and reserves what is free. For a realization the lasting wish is kept and
// all that can go is chosen.
#include "platform/procedures/orders/reservations.hpp"

namespace {
struct Arguments : Group {
    COLUMN(ref,     order);
    COLUMN(Text<6>, withdrawal);
    COLUMN(int32,   purpose);
};

Rows reserve(Server& db, const Arguments& a)
{
    constexpr int realization = 3;
    const std::string ofOrder = sqlText(" where ID_ZAMOWIENIA = {}", a.order), open = "max(0, ZAMOWIONO - ZREALIZOWANO)";
    const std::string reserves =
        sqlText("(TYP = {} and (select RODZAJ not like 'U%' from ARTYKUL x where x.ID_ARTYKULU = p.ID_ARTYKULU))", +orders::fromCustomer);
    const std::string update = "update POZYCJA_ZAMOWIENIA as p set ";
    if (a.purpose == realization) db.execute(update + "DO_REZ_POP = min(DO_REZ_USER, " + open + ")" + ofOrder);
    db.execute(update + "DO_REZERWACJI = " + open + ofOrder + " and " + reserves);
    if (a.purpose != realization) db.execute(update + "DO_REZ_USER = DO_REZERWACJI" + ofOrder);
    for (ref position : orders::positionsOf(db, a.order)) orders::reserve(db, position, a.withdrawal);
    db.execute(update + "DO_REALIZACJI = case when " + reserves + " then ZAREZERWOWANO else " + open + " end" + ofOrder
                   + " and ({} or TYP = {})",
               a.purpose == realization, +orders::toSupplier);
    return {};
}
const Procedure registered{"WU_AutoRezerwacja", reserve};
}
