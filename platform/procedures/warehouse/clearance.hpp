// What no document may leave with, however it was filled. `approve` of each kind of document asks here, and a rule about that goes here.
// A correction, a return and what a pending change has found there pass.
#pragma once
#include "platform/procedures/warehouse/documents.hpp"

namespace warehouse::clearance {
void refuseUnfitPositions(Server&, const Document&);
// `positions` is a condition over positions `p` of any document: nobody could tell which pieces they move.
void refuseSurplusCodes(Server&, const std::string& positions);
// A condition over positions `p`: goods that would go out for nothing though nobody has typed that price. Windows ask about them first.
std::string withoutPrice();
// `positions` is a condition over positions `p`: those whose price has just been set.
void refuseBelowCost(Server&, const std::string& positions);
// Net, of a storage unit: below it a sale of so many is refused, or asked about. The position is none for a new one.
decimal leastPrice(Server&, ref article, ref position, decimal quantity);
// Somebody has given the password for the price that the position has now. A lower one takes it again.
void agreeToPrice(Server&, ref position);
// Of a transfer's receipt, whose day may have moved: its goods may have gone on already.
void refuseArrivalAfterIssue(Server&, const Document& mp);
void refuseBlockedContractor(Server&, ref contractor);
// Of an issue that has no invoice, once its totals are stored.
void refuseBeyondCredit(Server&, const Document&);
// Where such an issue isn't held against the limit: goods leave that nobody has paid for, to somebody who is blocked or late. Windows ask then.
bool lendsToDebtor(Server&, const Document&);
}
