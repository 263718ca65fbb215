// Puts a commercial document, its warehouse documents and its linked payments back as they were before the pending change.
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/procedures/common/rows.hpp"

namespace {
struct Arguments : Group {
    COLUMN(ref,     invoice);
    COLUMN(Text<6>, withdrawal);
    COLUMN(int32,   registration);
};

Rows cancel(Server& db, const Arguments& a)
{
    constexpr int linked = 11, unlinked = 12;
    if (!anyRow(db, "from T_DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO = {}", a.invoice))
        throw Refusal("Dokument handlowy nie ma niezatwierdzonych zmian!");
    invoices::undoEditOfDocuments(db, a.invoice);
    invoices::cancelChange(db, a.invoice);
    db.execute("update INTER_FIN_ROZRACH set ID_FAKTURY = 0, FLAGA_STANU = 0 where ID_FAKTURY = {} and FLAGA_STANU = {}", a.invoice,
               linked);
    db.execute("update INTER_FIN_ROZRACH set FLAGA_STANU = 0 where ID_FAKTURY = {} and FLAGA_STANU = {}", a.invoice, unlinked);
    db.execute("delete from DOK_ROZLICZ_TMP where ID_DOKUMENTU_HANDLOWEGO = {}", a.invoice);
    return {};
}
const Procedure registered{"QZ_AnulujZmianyDokumentuHandlowego", cancel};
}
