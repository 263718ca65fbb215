// Documents keep the names of their contractor, employee and warehouse, so that lists can be sorted by them. A new name reaches a few
// of them with the commit that stores it; the others follow in batches, from whichever program runs, also after a restart.
#pragma once
#include "platform/engine/server.hpp"

// One short batch, unless another program is writing. false = no name is waiting.
bool carryNamesOn(Server&);
