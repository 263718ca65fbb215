// An invoice for receipts repeats their positions, each copy naming the position behind it. The receipts have moved the goods and
// borne the VAT, so the invoice must say what they say: neither can be changed alone. A return is a correction of the receipt first,
// then of its invoice.
#pragma once
#include "platform/procedures/commercial/invoices.hpp"

namespace invoices::receipts {
void refuseDisagreement(Server&, const Invoice&);         // at the approval of either
void refuseRepeated(Server&, const Invoice& correction);  // of a receipt, which its invoice takes into account already
void refuseOpenCorrection(Server&, ref receipt, text number);
}
