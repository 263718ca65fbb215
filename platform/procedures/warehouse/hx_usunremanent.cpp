// Deletes a stock-taking or an opening balance and undoes its differences; refuses when later issues have used them.
#include "platform/procedures/warehouse/documents.hpp"

namespace {
using namespace warehouse;

struct Arguments : Group {
    COLUMN(ref, company);
    COLUMN(ref, document);
    COLUMN(ref, user);
};

Rows remove(Server& db, const Arguments& a)
{
    Document d = readDocument(db, a.document);
    if (d.RODZAJ_DOKUMENTU != "REM" && d.RODZAJ_DOKUMENTU != "BO") throw Refusal("Dokument " + CLIP(d.NUMER) + " nie jest remanentem!");
    refuseForeignLock(db, d.SEMAFOR, a.user);
    demand(db, Action::remove, d);
    db.commitDurably();
    deleteDocument(db, d);
    return {};
}
const Procedure registered{"HX_UsunRemanent", remove};
}
