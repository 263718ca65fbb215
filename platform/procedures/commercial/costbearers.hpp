// The positions of a purchase that somebody has chosen to bear a cost (INTER_KOSZT_POZ). One that is deleted and entered anew, in an open
// edit, bears it again.
#pragma once
#include "platform/engine/server.hpp"

namespace invoices::bearers {
void leave(Server&, ref position);  // which is about to be deleted
void standIn(Server&, ref position, ref article, ref invoice);
void forgetLeft(Server&, const std::string& whereCosts);
}
