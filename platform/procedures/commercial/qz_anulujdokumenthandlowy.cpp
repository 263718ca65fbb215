// Deletes a commercial document: "Upd" one that was never approved, "Del" an approved one, with its warehouse documents or without.
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/procedures/common/rows.hpp"

namespace {
using namespace warehouse;

struct Arguments : Group {
    COLUMN(ref,     invoice);
    COLUMN(Text<3>, action);
    COLUMN(ref,     company);
    COLUMN(ref,     warehouse);
    COLUMN(ref,     type);
    COLUMN(date,    day);
    COLUMN(decimal, figure);
    COLUMN(bool,    keepDocuments);
    COLUMN(Text<6>, withdrawal);
    COLUMN(int32,   registration);
    COLUMN(ref,     user);
};

void shortenChain(Server& db, ref first)
{
    ref last = db.value<ref>("select max(ID_DOKUMENTU_HANDLOWEGO) from DOKUMENT_HANDLOWY where ID_FZAL_ORG = {}", first);
    if (last) db.execute("update DOKUMENT_HANDLOWY set ID_FZAL_OST = {} where ID_FZAL_ORG = {}", last, first);
    else db.execute("update DOKUMENT_MAGAZYNOWY set ID_FZAL_ORG = null where ID_FZAL_ORG = {}", first);
}

Rows remove(Server& db, const Arguments& a)
{
    auto found = db.select<int16, ref, ref, ref>("select FLAGA_STANU, SEMAFOR, ID_FZAL_ORG, ID_FZAL_OST from DOKUMENT_HANDLOWY"
                                                 " where ID_DOKUMENTU_HANDLOWEGO = {}",
                                                 a.invoice);
    if (found.empty()) throw Refusal("Nie znaleziono dokumentu handlowego!");
    auto [state, holder, firstAdvance, lastAdvance] = found[0];
    refuseForeignLock(holder, a.user);
    if (a.action != "Del" && state != added) throw Refusal("Dokument handlowy został już zatwierdzony!");
    if (state == changed) throw Refusal("Nie można usunąć dokumentu handlowego, ponieważ jest właśnie modyfikowany!");
    if (state == added) invoices::undoEditOfDocuments(db, a.invoice);
    else {
        if (firstAdvance && lastAdvance != a.invoice) throw Refusal("Usunąć można tylko ostatnią fakturę zaliczkową!");
        db.commitDurably();
        for (const Document& d : invoices::documentsOf(db, a.invoice)) {
            refuseForeignLock(d.SEMAFOR, a.user);
            if (!a.keepDocuments) deleteDocument(db, d);
        }
    }
    invoices::remove(db, a.invoice, a.user);
    if (firstAdvance) shortenChain(db, firstAdvance);
    return {};
}
const Procedure registered{"QZ_AnulujDokumentHandlowy", remove};
}
