// What no document may leave with, however it was filled. `approve` of each kind of document asks here, and a rule about that goes here.
// A correction, a return and what a pending change has found there pass.
#pragma once
#include "platform/procedures/warehouse/documents.hpp"

namespace warehouse::clearance {
void refuseUnfitPositions(Server&, const Document&);
// `positions` is a condition over positions `p`: those whose price has just been set.
void refuseBelowCost(Server&, const std::string& positions);
void refuseBlockedContractor(Server&, ref contractor);
// Of an issue that has no invoice, once its totals are stored.
void refuseBeyondCredit(Server&, const Document&);
}
