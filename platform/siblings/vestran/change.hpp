#pragma once
#include "platform/values/numbers.hpp"

// The cashier types what the customer gave and reads the change. Nothing is stored.
void WYDAWANIERESZTY(decimal toPay, decimal paid = 0, decimal change = 0);
