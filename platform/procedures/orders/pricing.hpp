// The prices that an order proposes.
#pragma once
#include "platform/procedures/orders/orders.hpp"
#include "platform/procedures/prices/terms.hpp"

namespace orders {
// How the discounts of an order and of a price make one, as the user has chosen it last in this program.
prices::Joining& discountWayOf(ref user);
prices::Deal dealOf(Server&, const Zamowienie&, ref user = 0);  // none: who has it open

// The position as the form would fill it in for the order's contractor, reserving as the order does. An article without a
// price costs 0.
Position proposed(Server&, const Zamowienie&, ref article, const Quantity&);
std::string vatCodeFor(Server&, const Zamowienie&, ref article);
ref variantFor(Server&, ref article);
// These positions of one order take the present price and discount, where they have one.
void takePresent(Server&, const prices::Deal&, const std::string& positions);
// The side of the position's prices that the order does not enter, at its VAT code.
void setVat(Server&, const Zamowienie&, Position&);
// Both prices of the position from one in the base currency, rounded as the order is summed.
void setPrice(Server&, const Zamowienie&, Position&, Amount base);
// After a change of contractor or currency: where only one of the two headers charges VAT, the positions follow. Their net prices stay.
void followVat(Server&, const Zamowienie& before, const Zamowienie& now);
}
