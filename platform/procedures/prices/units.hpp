// For statements that give many positions their unit at once.
#pragma once
#include <string>

namespace prices {
// Over ARTYKUL as a: the unit whose id `wanted` is, if that many storage units fill whole ones, else the unit of the stock. Five pieces are
// no part of a dozen; of goods that are measured a part may stand for them, when it says exactly as much.
std::string filledUnit(const std::string& wanted, const std::string& storageUnits);
}
