// The last digit of an EAN, UPC or ITF code, which makes the weighted sum of all a multiple of ten.
#pragma once
#include "platform/values/texts.hpp"

inline bool hasCheckDigit(text digits)
{
    int sum = 0, weight = 1;
    for (auto it = digits.rbegin(); it != digits.rend(); ++it, weight = 4 - weight) sum += (*it - '0') * weight;
    return sum % 10 == 0;
}
