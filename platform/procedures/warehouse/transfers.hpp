// A transfer: the MW in one warehouse and the MP that it makes in another.
#pragma once
#include "platform/procedures/warehouse/documents.hpp"

namespace warehouse {
// What arrives or goes while the other half is being changed would be changed with it behind somebody's back, or leave goods in both places.
void refuseOpenHalf(Server&, const Document&);
// At the door of a change that could not be saved, as the other half is open or has corrections.
void refuseHalfOfOpen(Server&, const Document&);
// The rights to reach into the other half by a change of this one.
void demandOtherHalf(Server&, const Document&);
// Whatever a pending change says anew of the goods stands on the other half too, what that says of its own stays. Needs the copies.
void tellOtherHalf(Server&, const Document&);
// What an issued delivery of the document or of its other half said of its goods before the pending change. Goods that were sent on without a
// batch or an expiry of their own bear those of their deliveries, also when these are mended later.
struct IssuedBatch : Group {
    COLUMN(ref,         position, "= p.ID_POZ_DOK_MAG");
    COLUMN(std::string, batch, "= coalesce(t.NR_SERII, p.NR_SERII)");
    COLUMN(date,        expiry, "= coalesce(t.DATA_WAZNOSCI, p.DATA_WAZNOSCI)");
};
std::vector<IssuedBatch> issuedBatches(Server&, const Document&);
void followBatches(Server&, const std::vector<IssuedBatch>& before);
// Both run during an approval, while the positions still tell which of them were added or changed.
void sendTransfer(Server&, const Document& mw, const Approval&);    // makes the MP or brings it in line
void leaveUnwantedPrices(Server&, const Document& mp, int update);  // of goods that arrive now
void addMissingPrices(Server&, const Document& mp);                 // as the sender has them, once the goods have moved the others
void returnToSender(Server&, const Document& deferredMp);           // what did not arrive stays in the sending warehouse
}
