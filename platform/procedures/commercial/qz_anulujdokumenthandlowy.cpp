#include "platform/procedures/commercial/calls.hpp"
#include "platform/procedures/commercial/documents.hpp"
#include <algorithm>

namespace {
using namespace warehouse;

Rows remove(Server& db, const QZ_AnulujDokumentHandlowy& a)
{
    const invoices::Invoice h = invoices::readInvoice(db, a.invoice);
    if (a.action != "Del" && h.FLAGA_STANU != added) throw Refusal("Dokument handlowy został już zatwierdzony!");
    std::vector<Document> documents = invoices::documentsOf(db, a.invoice);
    std::ranges::reverse(documents);  // the latest first, so that the numbers return to their series
    if (h.FLAGA_STANU != added && !a.keepDocuments)
        for (const Document& d : documents) demand(db, Action::remove, d);
    invoices::remove(db, a.invoice, a.user);
    if (h.FLAGA_STANU == added) return {};
    db.commitDurably();
    for (const Document& d : documents)
        if (!a.keepDocuments && invoices::movesGoods(d.TRYBREJESTRACJI)) deleteDocument(db, readDocument(db, d.id()));
    return {};
}
const Procedure registered{remove};
}
