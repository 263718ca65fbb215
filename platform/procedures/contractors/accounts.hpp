// Polish bank account numbers.
#pragma once
#include "platform/values/texts.hpp"

std::string accountCheckDigits(text digits);  // the two that stand before the other 24
