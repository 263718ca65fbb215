// Production orders.
#pragma once
#include "platform/values/numbers.hpp"

// Orders the missing quantity to be made, at once and without a window.
void REALIZUJZLECENIEWTLE(ref article, decimal missing, ref variant, ref contractor, ref order);

void showProductionOrders();  // of the current warehouse, to be carried out by hand and ticked off
