// Commercial documents made in the likeness of others: a single copy, and serial documents from a template.
#pragma once
#include "platform/procedures/commercial/invoices.hpp"

namespace invoices {
// The header of an approved document, open for the user; that of a template becomes an ordinary one. Refuses what cannot be copied.
ref copyHeader(Server&, ref source, ref warehouse, ref user, date day);
// Of the last working day before, as its tax points have. False = there is none, and the invoice keeps what it has.
bool takeListedRate(Server&, ref invoice);
struct Original {
    ref position, article;
};
std::vector<Original> positionsToCopy(Server&, ref source);

inline constexpr text serialLog = "SzabDokSer";  // the context of LOG_WYKONANIA that tells why documents were skipped
}

// Answers the approved document, or 0 when it was skipped.
struct WU_GenerujDokSeryjne : Group {
    static constexpr auto procedure = "WU_GenerujDokSeryjne";
    COLUMN(ref,       user);
    COLUMN(ref,       pattern);
    COLUMN(date,      day);
    COLUMN(ref,       contractor);  // none: the template's
    COLUMN(bool,      currentPrices);
    COLUMN(bool,      skipIssued);  // of the same template, contractor and day
    COLUMN(bool,      pay);         // when the payment form settles at once
    COLUMN(Text<255>, skipReason);
};
