// Working days in Poland.
#pragma once
#include "platform/values/numbers.hpp"

date lastWorkingDayBefore(date);
