#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"

// The cashier types what the customer gave and reads the change. Nothing is stored. No currency is the base one.
void WYDAWANIERESZTY(decimal toPay, text currency = "");
