#include "platform/procedures/commercial/intake.hpp"
#include "platform/procedures/commercial/documents.hpp"

namespace invoices {
ref addPosition(Server& db, const Invoice& h, ref article, const Pricing& priced)
{
    const auto [place, service, discount] =
        db.select<ref, bool, decimal>(
              "select a.ID_MAGAZYNU, a.RODZAJ = 'Usługa', h.NARZUT_RABAT from ARTYKUL a cross join DOKUMENT_HANDLOWY h"
              " where a.ID_ARTYKULU = {} and h.ID_DOKUMENTU_HANDLOWEGO = {}",
              article, h.id())
            .at(0);
    warehouse::Document document = documentFor(db, h, place, service);
    document.BRUTTO_NETTO = h.OBLICZANIE_WG_CEN;
    const ref id = warehouse::addPosition(db, document, priced(document));
    if (discount != 0) giveDiscount(db, h.ID_FIRMY, sqlText("p.ID_POZ_DOK_MAG = {}", id), discount);
    return id;
}
}
