// Gives positions of an open document the present prices and discounts. Prices typed by hand change only when they are marked.
// A contractor who comes back to the document that was approved for him finds its prices there.
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/terms.hpp"

namespace {
using namespace warehouse;

struct Arguments : Group {
    COLUMN(ref,   document);
    COLUMN(ref,   user);
    COLUMN(int32, family);
    COLUMN(int32, marks);  // 0 all positions
    COLUMN(ref,   contractor, "optional");
};

// Over positions `p`.
std::string approvedFor(ref contractor)
{
    return sqlText(
        "exists (select 1 from T_POZYCJA_MAG t cross join T_DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = t.ID_DOK_MAGAZYNOWEGO"
        " where t.ID_POZ_DOK_MAG = p.ID_POZ_DOK_MAG and d.ID_KONTRAHENTA = {} and not (d.ROZCHOD = 1 and d.WYCENA = 'Z') and t.KOD_VAT = p.KOD_VAT"
        " and t.JEDNOSTKA = p.JEDNOSTKA and t.PRZELICZNIK = p.PRZELICZNIK)",
        contractor);
}

void putPricesBack(Server& db, ref company, const std::string& positions)
{
    constexpr text terms = "CENA_NETTO, CENA_BRUTTO, CENA_NETTO_WAL, CENA_BRUTTO_WAL, RABAT, ZNACZNIK_CENY, OPIS_CENY";
    prices::changeSources(db, company, positions, [&] {
        db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO as p set (" + std::string(terms) + ") = (select " + std::string(terms)
                   + " from T_POZYCJA_MAG t where t.ID_POZ_DOK_MAG = p.ID_POZ_DOK_MAG) where " + positions);
    });
}

Rows update(Server& db, const Arguments& a)
{
    const ref company =
        a.family == ofWarehouse ? openDocument(db, a.document, a.user).ID_FIRMY : invoices::openForPricing(db, a.document, a.user).ID_FIRMY;
    const std::string ofDocument = positionsOf(a.family, a.document) + " and ";
    if (a.marks) {
        prices::takePresent(db, ofDocument + "p.ID_POZ_DOK_MAG in " + marked(a.marks, a.user), a.contractor, a.user);
        return {};
    }
    const std::string listed = ofDocument + "p.ZNACZNIK_CENY <> 'm' and ";
    prices::takePresent(db, listed + "not " + approvedFor(a.contractor), a.contractor, a.user);
    putPricesBack(db, company, listed + approvedFor(a.contractor));
    return {};
}
const Procedure registered{"WU_UstawCenyAktualneDM_DH", update};
}
