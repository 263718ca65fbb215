// Gives a further advance invoice, or the final one, the positions of the first of its chain. A rate that has been withdrawn since
// gives way to the article's present one, and the position names it as its former code; the user has said whether the gross or the net prices stay.
#include "platform/procedures/commercial/calls.hpp"
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/warehouse/totals.hpp"

namespace {
using namespace invoices;

Rows repeat(Server& db, const WU_PowielDokHandlowy& a)
{
    const Invoice h = openInvoice(db, a.invoice, a.user);
    const std::string own = sqlText("p.ID_DOK_HANDLOWEGO = {}", h.id());
    if (h.FLAGA_STANU != warehouse::added || anyRow(db, "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p where " + own))
        throw Refusal("Pozycje faktury zaliczkowej można przenieść tylko na nowy dokument bez pozycji!");
    copyPositions(db, a.first, [&](ref place, bool services) { return documentFor(db, h, place, services); });
    for (ref position : readIds(db, "select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p cross join STAWKA_VAT v"
                                    " on v.KOD_VAT = p.KOD_VAT where v.AKTYWNY = 0 and "
                                        + own)) {
        const std::string one = sqlText("p.ID_POZ_DOK_MAG = {}", position);
        db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO as p set NR_PACZKI = KOD_VAT, KOD_VAT = (select a.VAT_SPRZEDAZY from ARTYKUL a"
                   " where a.ID_ARTYKULU = p.ID_ARTYKULU) where "
                   + one);
        warehouse::completePrices(db, "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", one, a.netPricesStay ? "Netto" : "Brutto");
    }
    return {};
}
const Procedure registered{repeat};
}
