// Puts a commercial document, its warehouse documents and its linked payments back as they were before the pending change.
#include "platform/procedures/commercial/invoices.hpp"

namespace {
struct Arguments : Group {
    COLUMN(ref,     invoice);
    COLUMN(Text<6>, withdrawal);
    COLUMN(int32,   registration);
};

Rows cancel(Server& db, const Arguments& a)
{
    if (invoices::readInvoice(db, a.invoice).FLAGA_STANU != warehouse::changed)
        throw Refusal("Dokument handlowy nie ma niezatwierdzonych zmian!");
    invoices::cancelChange(db, a.invoice);
    return {};
}
const Procedure registered{"QZ_AnulujZmianyDokumentuHandlowego", cancel};
}
