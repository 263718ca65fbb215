// What the windows that pay and give back have in common.
#pragma once
#include "platform/tables/rozrachunek.hpp"

std::string titleOf(const Rozrachunek&);  // document and contractor
std::string currencyOf(const Rozrachunek&);
bool payableOn(date day);                      // these two tell why not
decimal rateOn(const Rozrachunek&, date day);  // 0 = none is known
