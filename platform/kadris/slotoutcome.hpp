// How an insert, change or deletion ended, for the slots that run after it.
#pragma once
#include "platform/kadris/hooks.hpp"

// The slot of one action learns only of that; the slot of any action has the flags of all three.
void giveOutcome(SlotVariables&, byte request, bool done, bool ofAnyAction);
