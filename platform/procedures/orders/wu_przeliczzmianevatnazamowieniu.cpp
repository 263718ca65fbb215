// Gives the open positions of an order their articles' present VAT codes, and recomputes it.
#include "platform/procedures/orders/reservations.hpp"

namespace {
struct Arguments : Group {
    COLUMN(ref, order);
};

Rows change(Server& db, const Arguments& a)
{
    db.execute("update POZYCJA_ZAMOWIENIA as p set KOD_VAT = " + orders::presentVatCode
                   + " where ID_ZAMOWIENIA = {} and ZAMOWIONO > ZREALIZOWANO",
               a.order);
    orders::recompute(db, a.order);
    return {};
}
const Procedure registered{"WU_PrzeliczZmianeVATnaZamowieniu", change};
}
