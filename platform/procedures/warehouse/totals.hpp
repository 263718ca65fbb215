// What the positions of a document add up to.
#pragma once
#include "platform/procedures/common/amounts.hpp"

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
// Of a correction: after less before, each rounded by itself, so that a chain adds up to its last state.
// `narrowed` is empty or begins with " and".
Totals totalsOf(Server&, ref document, text mode, const std::string& narrowed = {});
void storeTotals(Server&, ref document);
// What a call's choice of positions (1 all, 2 goods and services, 3 packaging) narrows to.
std::string narrowedTo(int positions);
// Recomputes the side of each price that the mode does not enter. `table` holds positions of documents or of orders.
void completePrices(Server&, text table, const std::string& condition, text mode);
}
