// What windows ask before something is typed, paid or printed: the rules themselves are those of entrance and exit.
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/warehouse/admission.hpp"
#include "platform/procedures/warehouse/clearance.hpp"

namespace {
using namespace warehouse;

struct Coming : Group {
    COLUMN(ref, document);
    COLUMN(ref, article);
};
// Refuses an article that may not come onto the open document, else answers the VAT code that it gets there.
Rows admit(Server& db, const Coming& a)
{
    const Document d = readDocument(db, a.document);
    const Entry entry = entryOf(db, d, a.article);
    NewPosition one{
        .article = a.article, .quantity = 1, .direction = entry.kind == "O" ? "P" : ""};  // which way packaging goes is typed later
    refuseUnfit(entry, d, one);
    complete(db, entry, d, one);
    return Rows::of(one.vatCode);
}

struct Leaving : Group {
    COLUMN(ref, invoice);
};
// Refuses what the approval would refuse of the positions.
Rows clear(Server& db, const Leaving& a)
{
    for (const Document& d : invoices::documentsOf(db, a.invoice)) {
        clearance::refuseUnfitPositions(db, d);
        if (d.FLAGA_STANU == added) clearance::refuseBlockedContractor(db, d.ID_KONTRAHENTA);
    }
    return {};
}

const Procedure registered[] = {{"WU_DopuscArtykulNaDokument", admit}, {"WU_SprawdzPozycjePrzedZatwierdzeniem", clear}};
}
