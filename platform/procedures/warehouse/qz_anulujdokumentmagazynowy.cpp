// Deletes a warehouse document and gives back all it took: "Upd" one that was never approved, "Del" any.
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/warehouse/calls.hpp"
#include "platform/procedures/warehouse/documents.hpp"

namespace {
using namespace warehouse;

Rows remove(Server& db, const QZ_AnulujDokumentMagazynowy& a)
{
    Document d = readDocument(db, a.document);
    refuseForeignLock(db, d.SEMAFOR, a.user);
    refuseSuspended(db, d);
    if (a.action != "Del" && d.FLAGA_STANU != added) throw Refusal("Dokument " + CLIP(d.NUMER) + " został już zatwierdzony!");
    if (d.FLAGA_STANU != added || d.SEMAFOR != userAtWork()) demand(db, Action::remove, d);
    if (d.FLAGA_STANU != added) db.commitDurably();
    if (d.FLAGA_STANU == changed) {
        cancelChange(db, d);
        if (d.ID_DOKUMENTU_HANDLOWEGO) invoices::cancelChange(db, d.ID_DOKUMENTU_HANDLOWEGO);
        d = readDocument(db, d.id());
    }
    const ref invoice = d.ID_DOKUMENTU_HANDLOWEGO;
    if (invoice && a.keepInvoice && d.FLAGA_STANU != added) invoices::keepPositionsOf(db, d);
    deleteDocument(db, d);
    // A document that the change of an invoice has added goes alone.
    if (invoice && (d.FLAGA_STANU == added ? invoices::readInvoice(db, invoice).FLAGA_STANU != changed : !a.keepInvoice))
        invoices::remove(db, invoice, a.user);
    return {};
}
const Procedure registered{remove};
}
