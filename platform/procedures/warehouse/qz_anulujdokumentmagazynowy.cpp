// Deletes a warehouse document and gives back all it took: "Upd" one that was never approved, "Del" any.
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/procedures/warehouse/calls.hpp"
#include "platform/procedures/warehouse/documents.hpp"

namespace {
using namespace warehouse;

Rows remove(Server& db, const QZ_AnulujDokumentMagazynowy& a)
{
    Document d = readDocument(db, a.document);
    refuseForeignLock(d.SEMAFOR, a.user);
    if (a.action != "Del" && d.FLAGA_STANU != added) throw Refusal("Dokument " + CLIP(d.NUMER) + " został już zatwierdzony!");
    if (d.FLAGA_STANU != added) db.commitDurably();
    deleteDocument(db, d);
    if (!d.ID_DOKUMENTU_HANDLOWEGO) return {};
    if (d.FLAGA_STANU == changed) invoices::cancelChange(db, d.ID_DOKUMENTU_HANDLOWEGO);
    if (!a.keepInvoice) invoices::remove(db, d.ID_DOKUMENTU_HANDLOWEGO, a.user);
    return {};
}
const Procedure registered{remove};
}
