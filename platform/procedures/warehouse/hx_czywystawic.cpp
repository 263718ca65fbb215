// Whether one further document, an invoice or a settlement of packaging, can cover all the marked warehouse documents.
#include "platform/procedures/warehouse/documents.hpp"
#include <algorithm>

namespace {
using namespace warehouse;

struct Marked : Group {
    COLUMN(ref,   company);
    COLUMN(ref,   user);
    COLUMN(int32, marks);
};

[[noreturn]] void refuse(const Document& document, const char* why) { throw Refusal("Dokument " + CLIP(document.NUMER) + " " + why + "!"); }

// All are approved and of one contractor, and `requireFit` has seen each beside the first.
std::vector<Document> fitting(Server& db, const Marked& a, void (*requireFit)(Server&, const Document&, const Document& first))
{
    std::vector<Document> documents = markedDocuments(db, a.marks, a.user);
    for (const Document& document : documents) {
        requireFit(db, document, documents[0]);
        if (document.ID_KONTRAHENTA != documents[0].ID_KONTRAHENTA)
            throw Refusal("Zaznaczone dokumenty muszą dotyczyć jednego kontrahenta!");
    }
    return documents;
}

// A corrected one brings its last correction, however many of them are marked.
void requireInvoiceable(Server& db, const Document& d, const Document& first)
{
    ref type = d.DOK_KOREKTY ? readDocument(db, d.ID_DOK_ORYGINALNEGO).ID_TYPU : d.ID_TYPU;
    bool invoiced = db.value<bool>("select FAKTURA from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_TYPU = {}", type);
    if (d.ID_DOKUMENTU_HANDLOWEGO) refuse(d, "ma już dokument handlowy");
    if (!invoiced || (d.RODZAJ_DOKUMENTU != "WZ" && d.RODZAJ_DOKUMENTU != "PZ")) refuse(d, "nie podlega fakturowaniu");
    if (d.RODZAJ_DOKUMENTU != first.RODZAJ_DOKUMENTU) throw Refusal("Nie można łączyć przychodów i rozchodów na jednej fakturze!");
}

void requireIssue(Server&, const Document& d, const Document& first)
{
    if (d.RODZAJ_DOKUMENTU != "WZ") refuse(d, "nie jest wydaniem dla kontrahenta");
    if (d.ID_MAGAZYNU != first.ID_MAGAZYNU) throw Refusal("Zaznaczone dokumenty muszą dotyczyć jednego magazynu!");
}

// Answers their kind and their contractor.
Rows checkForInvoice(Server& db, const Marked& a)
{
    const std::vector<Document> documents = fitting(db, a, requireInvoiceable);
    const Document& first = documents[0];
    bool servicesOnly = std::ranges::all_of(documents, [&](const Document& d) { return takesServices(db, d); });
    return Rows::of(!servicesOnly ? text(first.RODZAJ_DOKUMENTU) : first.ROZCHOD ? "SU" : "ZU", first.ID_KONTRAHENTA, 0);
}

Rows checkForPackaging(Server& db, const Marked& a)
{
    fitting(db, a, requireIssue);
    return {};
}

const Procedure registered[] = {{"HX_CzyWystawicFaktureZWieleDM", checkForInvoice}, {"HX_CzyWystawicRODoWieluWZ", checkForPackaging}};

}
