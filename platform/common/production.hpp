// Production orders.
#pragma once
#include "platform/values/numbers.hpp"

// Orders the missing quantity to be made, at once and without a window.
void REALIZUJZLECENIEWTLE(ref article, decimal missing, ref variant, ref contractor, ref order);
// What is being made for the order beyond what its other positions wait for.
decimal madeAlready(ref order, ref article, ref variant, ref position);
// The same for the products that a customer's order, or with 0 each marked one, has neither got, reserved nor had ordered.
void GENERUJZLECENIEZZAM(ref order, int32 marks);

void showProductionOrders();  // of the current warehouse, to be carried out by hand and ticked off
