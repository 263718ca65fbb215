#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/orders.hpp"
#include "dokument/frame.hpp"
#include "dokument/frame/headerparts.hpp"
#include "dokument/orders.hpp"
#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/document.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/kontrahent.hpp"

namespace warehouse_form {
namespace {

void takeOrderRemark()
{
    addRemark(RELZAM.UWAGI);
    RELZAM.UWAGI.clear();
}

}

void OrderRealization::asked()
{
    if (!POBIERZUPRAWNIENIE("DokMagRealZam", DOKMAG.ID_MAGAZYNU)) return MSG_OSTRZEZENIE("Brak uprawnień na realizację zamówień!");
    if (!owner.acceptTyped()) realize();
}

void OrderRealization::realize()
{
    const ref order = documentIs("MW") ? realizeIntoTransfer() : realizeForContractor();
    slots.tell("RLZ2", order, slotFlag("$CzyZrealizowano", order > 0));
}

// A transfer has no contractor of its own, so the user says whose orders it serves.
ref OrderRealization::realizeIntoTransfer()
{
    if (!pickContractorFor("Sprzedaż")) return 0;
    const ref order =
        REALIZACJAZAMOWIEN(documentId(), DOKMAG.DATA, WarehouseOrCommercial::warehouse, KON.ID_KONTRAHENTA, RealizedAs::issue);
    if (order <= 0) return order;
    takeOrderRemark();
    list.wereAdded();
    return order;
}

ref OrderRealization::realizeForContractor()
{
    if (!list.limitLifted && !creditAllows(list.limitLifted)) return 0;
    const RealizedAs direction = documentIs("WZ") ? RealizedAs::issue : RealizedAs::receipt;
    const ref order = REALIZACJAZAMOWIEN(documentId(), DOKMAG.DATA, WarehouseOrCommercial::warehouse, DOKMAG.ID_KONTRAHENTA, direction);
    if (order <= 0) return order;
    repricePositions();
    takeOrderRemark();
    if (documentIs("WZ")) offerOrderingPerson("PrzenosOsobeZamNaMag", documentId(), DocumentFamily::warehouse, DOKMAG.ODEBRAL);
    list.wereAdded();
    list.Marked.refresh();
    KontynuujRealizacjeZamowienia(0, order);
    if (!list.limitLifted) creditAllows(list.limitLifted);
    return order;
}

}
