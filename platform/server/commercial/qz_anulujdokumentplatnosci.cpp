// Deletes a commercial document and keeps its warehouse documents.
#include "platform/server/commercial/invoices.hpp"

namespace {
struct Arguments : Group {
    COLUMN(ref,     invoice);
    COLUMN(ref,     company);
    COLUMN(ref,     warehouse);
    COLUMN(Text<6>, withdrawal);
    COLUMN(ref,     user);
};

Rows remove(Server& db, const Arguments& a)
{
    db.commitDurably();
    invoices::remove(db, a.invoice, a.user);
    return {};
}
const Procedure registered{"QZ_AnulujDokumentPlatnosci", remove};
}
