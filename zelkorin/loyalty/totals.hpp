// The sums of the loyalty register.
#pragma once
#include "platform/values/texts.hpp"

void Suma_PrgLojal(text condition);  // over alias A
