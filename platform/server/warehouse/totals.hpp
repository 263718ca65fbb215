// What the positions of a document add up to.
#pragma once
#include "platform/server/common/amounts.hpp"

namespace warehouse {
struct Totals {
    Amount base, currency;
};
struct VatLine : Totals {
    std::string code;
};
// `condition` chooses positions `p`. The mode's side is summed, the other follows from the sum of each VAT code.
// Packaging that goes against its document's direction counts negative.
std::vector<VatLine> vatLines(Server&, const std::string& condition, text mode);
Totals totalsOf(Server&, const std::string& condition, text mode);
void storeTotals(Server&, ref document);
// Recomputes the side of each price that the mode does not enter. `table` holds positions of documents or of orders.
void completePrices(Server&, text table, const std::string& condition, text mode);
}
