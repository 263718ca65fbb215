// Polish bank account numbers.
#pragma once
#include "platform/values/texts.hpp"

std::string accountCheckDigits(text digits);  // the two that stand before the other 24
// SQL: the contractor's account in row `a` is a virtual one, by which he pays us.
std::string isOurAccount(text a);
