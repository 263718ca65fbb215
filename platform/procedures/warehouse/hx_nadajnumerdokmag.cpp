// Numbers an approved document that was made in the background, of a type without a format.
#include "platform/procedures/warehouse/documents.hpp"

namespace {
using namespace warehouse;

struct Arguments : Group {
    COLUMN(ref,      document);
    COLUMN(Text<30>, number);
};

Rows number(Server& db, const Arguments& a)
{
    const Document d = readDocument(db, a.document);
    if (d.NUMER != numbering::pending || d.isOpen()) throw Refusal("Dokument ma już numer albo jest właśnie modyfikowany!");
    demand(db, d.ID_UZYTKOWNIKA == userAtWork() ? Action::add : Action::change, d);
    renumberByHand(db, d.id(), a.number == numbering::pending ? text() : text(a.number));
    db.execute("update HISTORIA_MAGAZYNU set NUMER = {} where ID_DOKUMENTU = {}", CLIP(a.number), d.id());
    return {};
}
const Procedure registered{"HX_NadajNumerDokMag", number};
}
