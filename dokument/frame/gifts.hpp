#pragma once
#include "platform/values/family.hpp"
#include "platform/values/numbers.hpp"

// Asks about goods that are about to go out for nothing though nobody has typed that price. False = they are to stay.
bool giftsAccepted(DocumentFamily, ref document);
