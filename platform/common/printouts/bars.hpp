// Barcodes.
#pragma once
#include "platform/values/texts.hpp"

// Widths of bars and gaps in turn, a digit each: EAN-13 or EAN-8 for a number with the right check digit, else Code 128.
// Empty for a text that Code 128 cannot hold.
std::string barsOf(text code);
