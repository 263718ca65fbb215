// The user's settings of a printout, which is known by its number.
#pragma once
#include "platform/values/numbers.hpp"

int32 copiesOf(int32 printout);
void editPrintoutSettings(int32 printout);
