// Ends a realization that did not happen: reservations return to the wishes and the lock goes.
#include "platform/procedures/orders/reservations.hpp"

namespace {
struct Arguments : Group {
    COLUMN(ref,   order);
    COLUMN(int32, side);
    COLUMN(ref,   user);
};

Rows withdraw(Server& db, const Arguments& a)
{
    ref holder = db.value<ref>("select SEMAFOR from ZAMOWIENIE where ID_ZAMOWIENIA = {}", a.order);
    if (holder && holder != a.user) throw Refusal("Zamówienie jest zmieniane przez innego użytkownika!");
    orders::returnToWishes(db, a.order);
    orders::unlockRealization(db, a.order, a.user);
    return {};
}
const Procedure registered{"WU_WycofajrezerwacjePrzyRealizacji", withdraw};
}
