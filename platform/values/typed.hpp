// Numbers, days and times as people type and paste them. What could mean two things is not read at all.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"

struct TypedNumber {
    bool readable = false;
    bool ambiguous = false;  // "1.250"
    double value = 0;
    int digits = 0, places = 0;  // zeros at either end do not count
};
TypedNumber typedNumber(text);  // "12,5", "12.5", "-1 234,50", "1.234,50 zł", "1,234.50", "23%"

date typedDate(text);       // "2024-06-14", "14.06.2024", "14.06.24", "14.06", "20240614", "14062024"; 0 = none
timeOfDay typedTime(text);  // "8", "8:30", "8.30", "0830"; 0 = none
