#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/orders.hpp"
#include "dokument/frame.hpp"
#include "dokument/frame/headerparts.hpp"
#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/document.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/kontrahent.hpp"

namespace warehouse_form {

void OrderRealization::asked()
{
    if (!mayOrWarned("DokMagRealZam", "Brak uprawnień na realizację zamówień!", DOKMAG.ID_MAGAZYNU)) return;
    if (!owner.acceptTyped()) realize();
}

void OrderRealization::realize(const OrderToRealize& listed)
{
    const ref order = documentIs("MW") ? realizeIntoTransfer(listed) : realizeForContractor(listed);
    slots.tell("RLZ2", order, slotFlag("$CzyZrealizowano", order > 0));
}

// A transfer has no contractor of its own, so the user says whose orders it serves.
ref OrderRealization::realizeIntoTransfer(const OrderToRealize& listed)
{
    if (!pickContractorFor("Sprzedaż")) return 0;
    const RealizedOrder realized = REALIZACJAZAMOWIEN(documentId(), DOKMAG.DATA, WarehouseOrCommercial::warehouse, KON.ID_KONTRAHENTA,
                                                      RealizedAs::issue, RealizationMode::chosen, listed);
    if (!realized) return 0;
    addRemark(realized.remarks);
    list.wereAdded();
    return realized.order;
}

ref OrderRealization::realizeForContractor(const OrderToRealize& listed)
{
    if (!list.limitLifted && !creditAllows(list.limitLifted)) return 0;
    const RealizedAs direction = documentIs("WZ") ? RealizedAs::issue : RealizedAs::receipt;
    const RealizedOrder realized = REALIZACJAZAMOWIEN(documentId(), DOKMAG.DATA, WarehouseOrCommercial::warehouse, DOKMAG.ID_KONTRAHENTA,
                                                      direction, RealizationMode::chosen, listed);
    if (!realized) return 0;
    repricePositions();
    addRemark(realized.remarks);
    if (documentIs("WZ")) offerOrderingPerson("PrzenosOsobeZamNaMag", documentId(), DocumentFamily::warehouse, DOKMAG.ODEBRAL);
    list.wereAdded();
    list.Marked.refresh();
    KontynuujRealizacjeZamowienia(realized);
    if (!list.limitLifted) creditAllows(list.limitLifted);
    return realized.order;
}

}
