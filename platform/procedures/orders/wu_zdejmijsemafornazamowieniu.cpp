// Frees the user's realization lock; the positions hold what they want and no more.
#include "platform/procedures/orders/reservations.hpp"

namespace {
struct Arguments : Group {
    COLUMN(ref,   order);
    COLUMN(ref,   user);
    COLUMN(int32, state, "optional");
};

Rows unlock(Server& db, const Arguments& a)
{
    for (ref position : orders::positionsOf(db, a.order)) orders::reserve(db, position);
    orders::unlockRealization(db, a.order, a.user);
    return {};
}
const Procedure registered{"WU_ZdejmijSemaforNaZamowieniu", unlock};
}
