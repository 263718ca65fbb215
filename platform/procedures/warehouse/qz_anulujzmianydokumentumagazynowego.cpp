// Puts a warehouse document and its invoice back as they were before the pending change.
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/warehouse/documents.hpp"

namespace {
using namespace warehouse;

struct Arguments : Group {
    COLUMN(ref,     document);
    COLUMN(ref,     invoice);
    COLUMN(Text<6>, withdrawal);
    COLUMN(bool,    withInvoice);
};

Rows cancel(Server& db, const Arguments& a)
{
    Document d = readDocument(db, a.document);
    if (d.FLAGA_STANU != changed) throw Refusal("Dokument " + CLIP(d.NUMER) + " nie ma niezatwierdzonych zmian!");
    cancelChange(db, d);
    invoices::followLastOfChain(db, readDocument(db, d.id()), d.ID_DOKUMENTU_HANDLOWEGO);
    if (a.withInvoice && d.ID_DOKUMENTU_HANDLOWEGO) invoices::cancelChange(db, d.ID_DOKUMENTU_HANDLOWEGO);
    return {};
}
const Procedure registered{"QZ_AnulujZmianyDokumentuMagazynowego", cancel};
}
