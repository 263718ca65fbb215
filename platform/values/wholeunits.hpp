// Whether goods in a unit that can't be parted are whole ones.
#pragma once
#include "platform/values/numbers.hpp"

// As exact as stock is kept. What a factor gave is first rounded to the places that forms show.
inline bool isWhole(decimal quantity) { return toPlaces(quantity, 6) == toPlaces(quantity, 0); }
