// Positions taken from orders.
#include "dokument/orders.hpp"
#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/form.hpp"
#include "platform/tables/kontrahent.hpp"
#include "zelkorin/contractors.hpp"

namespace warehouse_form {
namespace {
constexpr byte asIssue = 1, asReceipt = 2;
}

void Form::realizationAsked()
{
    if (!POBIERZUPRAWNIENIE("DokMagRealZam", DOKMAG.ID_MAGAZYNU)) return MSG_OSTRZEZENIE("Brak uprawnień na realizację zamówień!");
    if (!acceptTyped()) realizeOrders();
}

void Form::realizeOrders()
{
    const ref order = documentIs("MW") ? realizeIntoTransfer() : realizeForContractor();
    tellSlots("RLZ2", order, flag("$CzyZrealizowano", order > 0));
}

// A transfer has no contractor of its own, so the user says whose orders it serves.
ref Form::realizeIntoTransfer()
{
    GLO::KONTEKST = "Sprzedaż";
    GLOBALREQUEST = selectRecord;
    KONTRAHENT_BRW();
    GLO::KONTEKST = "";
    if (GLOBALRESPONSE != completed) return 0;
    const ref order = REALIZACJAZAMOWIEN(documentId(), DOKMAG.DATA, warehouseFamily, KON.ID_KONTRAHENTA, asIssue);
    if (order <= 0) return order;
    takeOrderRemark();
    positionsWereChanged();
    return order;
}

ref Form::realizeForContractor()
{
    if (!limitLifted && !creditAllows()) return 0;
    const byte direction = documentIs("WZ") ? asIssue : asReceipt;
    const ref order = REALIZACJAZAMOWIEN(documentId(), DOKMAG.DATA, warehouseFamily, DOKMAG.ID_KONTRAHENTA, direction);
    if (order <= 0) return order;
    repricePositions();
    takeOrderRemark();
    if (documentIs("WZ")) proposeOrderingPerson();
    positionsWereChanged();
    rereadMarks();
    KontynuujRealizacjeZamowienia(0, order);
    if (!limitLifted) creditAllows();
    return order;
}

void Form::takeOrderRemark()
{
    addRemark(RELZAM.UWAGI);
    RELZAM.UWAGI.clear();
}

void Form::proposeOrderingPerson()
{
    const bool asks = settingIs("s", "PrzenosOsobeZamNaMag", "Pytaj");
    if (!asks && !settingIs("s", "PrzenosOsobeZamNaMag")) return;
    const auto person = CLIP(FUNCSQL("call WU_PobierzOsobeOdbierajacazZamowien({},{})", documentId(), warehouseFamily));
    if (person.empty()) return;
    if (asks ? confirmed("Czy ustawić osobę zamawiającą " + person + " w polu \"Odebrał\" dokumentu?") : DOKMAG.ODEBRAL.blank())
        DOKMAG.ODEBRAL = person;
}

}
