// What was agreed for goods holds, in whichever unit and on whichever side of the price their document counts them.
#pragma once
#include "platform/procedures/prices/prices.hpp"

namespace prices {
// The position goes in that unit of its article, unless the price of one there, which is rounded, makes another value. It then stays part of
// a pack, at the price of the pack.
void takeUnit(warehouse::NewPosition&, const Unit&, const warehouse::Document&, decimal vat);

// Whole units that are worth this on the document: one position, or two at neighbouring prices where one rounded price would miss it by a złoty
// or more. Both keep the discount.
std::vector<warehouse::NewPosition> worth(decimal value, const warehouse::NewPosition&, const warehouse::Document&, decimal vat);
}
