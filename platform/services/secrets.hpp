// The figures that not everybody may know: costs, sale prices, stock, debts. A column names its secret once, in secrets.cpp. Lists and the
// files they are exported to withhold it by themselves, with whatever their rows compute from it (Browse::shownRow).
#pragma once
#include "platform/tables/record.hpp"

std::vector<Field> secretsIn(const FILEMANAGER& row);  // what the user may not see of the row in the buffer
