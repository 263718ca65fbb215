// Stock-taking.
#pragma once
#include "platform/values/numbers.hpp"

void ARTYKUL_REMANENTU_BRW(ref document);  // shows what a stock-taking document counted
