// Adding, changing, copying, moving and deleting contractors: rights, locks, slots and the log around the contractor's form.
#include "platform/services/vestran/messages.hpp"
#include "platform/services/vestran/rights.hpp"
#include "platform/services/vestran/sql.hpp"
#include "platform/siblings/mirsalo/pickers.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/contractors/contractor.hpp"
#include "zelkorin/contractors/kontrahent_brw/window.hpp"

namespace contractor_list {
namespace {

byte runForm(byte request)
{
    GLOBALREQUEST = request;
    KONTRAHENT_UPD();
    return GLOBALRESPONSE;
}

bool may(text right, text what) { return permitted(right, "Brak uprawnień na " + std::string(what) + "!", GLO::ID_FIRMY); }

bool mayView() { return may("OKontr", "oglądanie kontrahentów"); }
bool mayAdd() { return may("DKontr", "dodawanie kontrahentów"); }

}

bool Contractors::mayEdit() { return may("EKontr", "edytowanie kontrahentów"); }

byte Contractors::beforeRequest(byte request)
{
    requested = request == insertRecord ? ref() : Rows.id();
    if (request == insertRecord && !mayAdd()) return notifyLevel;
    if (request == changeRecord && !(mayView() && mayEdit() && lockContractor(requested))) return notifyLevel;
    if (Slots.run(Hooks::actionOf(request), "1", requested)) return goOn;
    if (request == changeRecord) unlockContractor(requested);
    Rows.reload();  // the slot may have written
    return notifyLevel;
}

void Contractors::runRequest()
{
    byte request = std::exchange(GLOBALREQUEST, 0);
    GLOBALRESPONSE = request == deleteRecord ? remove() : edit(request);
}

void Contractors::afterRequest(byte request, byte response)
{
    Slots.afterRequest(request, response, requested);
    Marked.refresh();
    followHighlight();
}

byte Contractors::edit(byte request)
{
    if (request == insertRecord) Groups.keepPage();  // the form takes the new contractor's group from that page
    else KON.read(requested);                        // now with its lock
    byte response = runForm(request);
    const Kontrahent saved = KON;
    if (request == insertRecord && response == completed) requested = saved.ID_KONTRAHENTA;
    if (requested) unlockContractor(requested);
    if (response == completed) logContractor(saved, request);
    KON = saved;
    return response;
}

byte Contractors::remove()
{
    const Kontrahent doomed = KON;
    if (!may("UKontr", "usuwanie kontrahentów")) return cancelled;
    if (ILEZAZNACZONYCH(markKind) > 0) return removeMarked();
    if (!confirmed("Czy usunąć bieżącego kontrahenta?") || !deleteContractor(requested)) return cancelled;
    logContractor(doomed, deleteRecord);
    return completed;
}

byte Contractors::removeMarked()
{
    if (!confirmed("Czy usunąć wszystkich zaznaczonych kontrahentów?")) return cancelled;
    int32 before = ILEZAZNACZONYCH(markKind);
    EXECSQLWINASK(sqlText("call HXW_KartotekaZapisSkasuj('kontrahent', #1#, {})", GLO::ID_UZYTKOWNIKA),
                  "Grupowe usuwanie zaznaczonych kontrahentów ...", "#2#",
                  "select ID_KONTRAHENTA, rtrim(NAZWA) from KONTRAHENT where ID_KONTRAHENTA in (" + markedSelect(markKind)
                      + ") order by ID_KONTRAHENTA",
                  "usuwanie kontrahentów");
    if (ILEZAZNACZONYCH(markKind) == before) return cancelled;  // a deleted contractor takes its mark along
    Marked.clear();
    return completed;
}

void Contractors::view()
{
    select(Rows);
    if (ref contractor = Rows.id(); contractor && mayView() && KON.read(contractor) == 0) runForm(viewRecord);
}

void Contractors::copy()
{
    ref original = Rows.id();
    if (!editable || !original || !mayAdd()) return;
    auto made = tryOne<ref>("call HX_PowielKontrahenta({}, {}, {})", GLO::ID_FIRMY, GLO::ID_UZYTKOWNIKA, original);
    if (!made || KON.read(*made)) return MSG_OSTRZEZENIE(FILEERRORMSG());
    if (runForm(copyRecord) != completed) {
        runSql(sqlText("call HXW_KartotekaZapisSkasuj('kontrahent', {}, {})", *made, GLO::ID_UZYTKOWNIKA));
        return;
    }
    std::string description = CLIP(KON.NAZWA) + "-" + std::to_string(*made);
    if (!unlockContractor(*made)) return;
    runOrWarn("call HX_ZapiszDoLogu({}, {}, {}, {}, 'KONTRAHENT', {}, {}, 3)", GLO::ID_FIRMY, GLO::ID_MAGAZYNU, GLO::ID_UZYTKOWNIKA, *made,
              insertRecord, description);
    Rows.reload();
    Rows.locate(*made);
}

void Contractors::dropped()
{
    ref contractor = Rows.id();
    const TreeNode target = Groups.takeTarget();
    bool toGroup = Groups.page() == TreePane::priceGroups;
    if (fromSlot || !contractor || !target.ID || !mayEdit()) return;
    if (toGroup && !may("EKontrGrupaCeny", "zmianę grupy cenowej kontrahenta")) return;
    if (!toGroup && !may("EKontrKlasyfikacja", "zmianę klasyfikacji kontrahenta")) return;
    bool all = ILEZAZNACZONYCH(markKind) > 0;
    std::string place = (toGroup ? "grupy " : "klasyfikacji ") + CLIP(target.NAZWA);
    if (all && !confirmed("Czy wszystkich zaznaczonych kontrahentów przenieść do " + place + "?")) return;
    runOrWarn(toGroup ? "call HX_ZmienGrupeCenowa({}, {}, {}, {}, {})" : "call HX_ZmienKlasyfikacje({}, {}, {}, {}, {})", GLO::ID_FIRMY,
              contractor, target.ID, GLO::ID_UZYTKOWNIKA, all ? markKind : 0);
    Rows.reload();
}

void Contractors::bankAccounts()
{
    if (ref contractor = Rows.id(); !contractor || KON.read(contractor) || KON.SEMAFOR || !mayEdit()) return;
    GLOBALREQUEST = 0;
    RACHUNKI_KONTRAHENTA_BRW();
    reread();
}

}
