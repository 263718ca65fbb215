// Refuses unless the marked documents are approved issues of one contractor and warehouse.
#include "platform/server/warehouse/documents.hpp"

namespace {
using namespace warehouse;

struct Arguments : Group {
    COLUMN(ref,   company);
    COLUMN(ref,   user);
    COLUMN(int32, marks);
};

Rows check(Server& db, const Arguments& a)
{
    std::vector<Document> documents = markedDocuments(db, a.marks, a.user);
    for (const Document& d : documents) {
        if (d.RODZAJ_DOKUMENTU != "WZ") throw Refusal("Dokument " + CLIP(d.NUMER) + " nie jest wydaniem dla kontrahenta!");
        if (d.ID_KONTRAHENTA != documents[0].ID_KONTRAHENTA || d.ID_MAGAZYNU != documents[0].ID_MAGAZYNU)
            throw Refusal("Zaznaczone dokumenty muszą dotyczyć jednego kontrahenta i jednego magazynu!");
    }
    return {};
}
const Procedure registered{"HX_CzyWystawicRODoWieluWZ", check};
}
