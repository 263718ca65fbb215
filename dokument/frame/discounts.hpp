// The usual discounts of contractors on documents.
#pragma once
#include "platform/values/numbers.hpp"

bool contractorsHaveDiscounts();                 // false = thresholds replace them for this user
bool prefersContractorsDiscount(decimal given);  // asked, for the one in KON
