// Refuses unless one invoice can cover the marked warehouse documents; answers their kind and contractor.
#include "platform/server/common/rows.hpp"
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
    const Document& first = documents[0];
    bool servicesOnly = true;
    for (const Document& d : documents) {
        std::string refusal = "Dokument " + CLIP(d.NUMER);
        auto [kind, invoiced] = db.select<Text<20>, bool>("select RODZAJ, FAKTURA from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_TYPU = {}",
                                                          d.ID_TYPU).at(0);
        if (d.ID_DOKUMENTU_HANDLOWEGO) throw Refusal(refusal + " ma już dokument handlowy!");
        if (d.ID_OST_KOREKTY && d.ID_OST_KOREKTY != d.id())
            throw Refusal(refusal + " został skorygowany. Proszę zaznaczyć ostatnią korektę!");
        if ((!invoiced && !d.DOK_KOREKTY) || (d.RODZAJ_DOKUMENTU != "WZ" && d.RODZAJ_DOKUMENTU != "PZ"))
            throw Refusal(refusal + " nie podlega fakturowaniu!");
        if (d.RODZAJ_DOKUMENTU != first.RODZAJ_DOKUMENTU) throw Refusal("Nie można łączyć przychodów i rozchodów na jednej fakturze!");
        if (d.ID_KONTRAHENTA != first.ID_KONTRAHENTA) throw Refusal("Zaznaczone dokumenty muszą dotyczyć jednego kontrahenta!");
        servicesOnly = servicesOnly && contains(kind, "usług");
    }
    return Rows::of(!servicesOnly ? text(first.RODZAJ_DOKUMENTU) : first.ROZCHOD ? "SU" : "ZU", first.ID_KONTRAHENTA, 0);
}
const Procedure registered{"HX_CzyWystawicFaktureZWieleDM", check};
}
