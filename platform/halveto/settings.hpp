// The user's settings of a printout, which is known by its number.
#pragma once
#include "platform/values/numbers.hpp"

constexpr int32 mostCopies = 9;
int32 copiesOf(int32 printout);
void editPrintoutSettings(int32 printout);
