// Sets the side of the prices that an order is counted from, and recomputes it.
#include "platform/procedures/orders/reservations.hpp"

namespace {
struct Arguments : Group {
    COLUMN(ref,   order);
    COLUMN(ref,   user);
    COLUMN(int32, basis);  // 1 net, 2 gross
};

Rows change(Server& db, const Arguments& a)
{
    if (!db.execute("update ZAMOWIENIE set OBLICZANIE_WG_CEN = {} where ID_ZAMOWIENIA = {} and coalesce(SEMAFOR, {}) = {}",
                    a.basis == 1 ? "Netto" : "Brutto", a.order, a.user, a.user))
        throw Refusal("Zamówienie jest zmieniane przez innego użytkownika!");
    orders::recompute(db, a.order);
    return {};
}
const Procedure registered{"WU_ZmienNettoBruttoZamowienia", change};
}
