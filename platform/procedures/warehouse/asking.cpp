// What windows ask before something is typed, paid or printed: the rules themselves are those of entrance and exit.
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/warehouse/admission.hpp"
#include "platform/procedures/warehouse/clearance.hpp"

namespace {
using namespace warehouse;

struct Coming : Group {
    COLUMN(ref, document);
    COLUMN(ref, article);
};
// Refuses an article that may not come onto the open document, else answers the VAT code that it gets there.
Rows admit(Server& db, const Coming& a)
{
    const Document d = readDocument(db, a.document);
    const Entry entry = entryOf(db, d, a.article);
    NewPosition one{
        .article = a.article, .quantity = 1, .direction = entry.kind == "O" ? "P" : ""};  // which way packaging goes is typed later
    refuseUnfit(entry, d, one);
    complete(db, entry, d, one);
    return Rows::of(one.vatCode);
}

struct Leaving : Group {
    COLUMN(ref, invoice);
};
// Refuses what the approval would refuse of the positions.
Rows clear(Server& db, const Leaving& a)
{
    for (const Document& d : invoices::documentsOf(db, a.invoice)) {
        clearance::refuseUnfitPositions(db, d);
        if (d.FLAGA_STANU == added) clearance::refuseBlockedContractor(db, d.ID_KONTRAHENTA);
    }
    return {};
}

struct Priceless : Group {
    COLUMN(int32, family);
    COLUMN(ref,   document);
};
std::string newWithoutPrice(const Priceless& a)
{
    return " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p where " + positionsOf(a.family, a.document) + " and " + clearance::withoutPrice()
           + " and not exists (select 1 from T_POZYCJA_MAG t where t.ID_POZ_DOK_MAG = p.ID_POZ_DOK_MAG)";
}
Rows findPriceless(Server& db, const Priceless& a) { return db.query("select p.ID_ARTYKULU" + newWithoutPrice(a)); }

// As if the user had typed 0 into each.
Rows giveForNothing(Server& db, const Priceless& a)
{
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ZNACZNIK_CENY = 'm' where ID_POZ_DOK_MAG in (select p.ID_POZ_DOK_MAG"
               + newWithoutPrice(a) + ")");
    return {};
}

const Procedure registered[] = {{"WU_PodajArtykulyBezCeny", findPriceless},
                                {"WU_WydajBezCeny", giveForNothing},
                                {"WU_DopuscArtykulNaDokument", admit},
                                {"WU_SprawdzPozycjePrzedZatwierdzeniem", clear}};
}
