// Sets a document's mode and recomputes the side of each price that the mode does not enter.
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/warehouse/documents.hpp"
#include "platform/procedures/warehouse/totals.hpp"

namespace {
using namespace warehouse;

struct Arguments : Group {
    COLUMN(ref,     document);
    COLUMN(int32,   family);
    COLUMN(Text<6>, mode);
    COLUMN(Text<1>, vatChoice);  // empty keeps the codes, 0, or s and z for those of the articles
};

Rows recompute(Server& db, const Arguments& a)
{
    if (a.family == ofWarehouse) openDocument(db, a.document);
    else invoices::openForPricing(db, a.document);
    std::string positions = positionsOf(a.family, a.document), mode = isGross(a.mode) ? "Brutto" : "Netto";
    if (!a.vatChoice.blank())
        db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO as p set KOD_VAT = (select case {} when 's' then a.VAT_SPRZEDAZY when 'z'"
                   " then a.VAT_ZAKUPU else '0' end from ARTYKUL a where a.ID_ARTYKULU = p.ID_ARTYKULU) where "
                       + positions,
                   LOWER(a.vatChoice));
    completePrices(db, "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", positions, mode);
    if (a.family == ofWarehouse) {
        updateRow(db, "DOKUMENT_MAGAZYNOWY", a.document, {{"BRUTTO_NETTO", mode}});
        storeTotals(db, a.document);
        return {};
    }
    updateRow(db, "DOKUMENT_HANDLOWY", a.document, {{"OBLICZANIE_WG_CEN", mode}});
    db.execute("update DOKUMENT_MAGAZYNOWY set BRUTTO_NETTO = {} where ID_DOKUMENTU_HANDLOWEGO = {} and FLAGA_STANU <> {}", mode,
               a.document, +atRest);  // not of what the last of a chain has corrected
    return {};
}
const Procedure registered{"HX_PrzeliczPozDokAlgorytmem", recompute};
}
