// What was paid in advance on the orders of a document's goods.
#pragma once
#include "platform/values/numbers.hpp"

// Asks before the document in DOKH, or the warehouse document over which it is entered, is to be paid whole although there are advances for
// its goods: they are in another currency or of another payer. False = not accepted.
bool acceptedWithoutAdvances(ref warehouseDocument = 0);
