// What may come onto an order, and what a new position takes from its article. A rule about the positions of orders goes here, and then
// holds on every road to `addPosition`; what an order may not leave with is refused by `approve`. Documents have theirs in warehouse/.
#pragma once
#include "platform/procedures/orders/orders.hpp"

namespace orders {
// Completes the position and refuses one that may not be there. The goods will come from `delivery` first.
void admit(Server&, const Zamowienie&, Position&, ref delivery);
void refuseUnfit(Server&, const Zamowienie& open);  // at its approval
}
