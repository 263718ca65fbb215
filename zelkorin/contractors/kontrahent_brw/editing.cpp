// Adding, changing, copying, moving and deleting contractors: rights, locks, slots and the log around the contractor's form.
#include "platform/procedures/common/calls.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/openhere.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/subjects.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/contractors/contractor.hpp"
#include "zelkorin/contractors/kontrahent_brw/window.hpp"
#include "zelkorin/contractors/kontrahent_upd/record.hpp"

namespace contractor_list {
namespace {

std::string namesIn(const Rows& found)
{
    constexpr std::size_t shown = 10;
    std::string names;
    for (std::size_t i = 0; i < std::min(found.rows.size(), shown); ++i) names += "|" + textOf(found.rows[i][0]);
    return found.rows.size() > shown ? names + "|i inni (razem " + std::to_string(found.rows.size()) + ")" : names;
}

// The copy in KON takes over no terms that its author could not have given.
bool readWithinRights(ref copy)
{
    contractor_form::primeContractor();
    const Kontrahent fresh = KON;
    if (KON.read(copy)) return false;
    bringWithinRights(KON, fresh);
    return KON.update() == 0;
}

}

byte Contractors::beforeRequest(byte request)
{
    requested = request == insertRecord ? ref() : Rows.id();
    if (!mayBegin(request, requested)) return notifyLevel;
    if (Slots.run(Hooks::actionOf(request), "1", requested)) return goOn;
    if (request == changeRecord) unlockContractor(requested);
    Rows.reload();  // the slot may have written
    return notifyLevel;
}

void Contractors::runRequest()
{
    byte request = std::exchange(GLOBALREQUEST, 0);
    if (request == insertRecord) {
        // Without the role that the picker is for, he would be hidden from it.
        ofNewContractor = {.customer = purpose == "Sprzedaż" || Groups.showsOnly("A.ODBIORCA"),
                           .supplier = purpose == "Zakup" || Groups.showsOnly("A.DOSTAWCA"),
                           .classification = Groups.shown(TreePane::classifications),
                           .priceGroup = Groups.shown(TreePane::priceGroups)};
    }
    GLOBALRESPONSE = request == deleteRecord ? remove() : editAndLog(request, requested);
}

void Contractors::afterRequest(byte request, byte response)
{
    Slots.afterRequest(request, response, requested);
    Marked.refresh();
    followHighlight();
}

byte Contractors::remove()
{
    if (!mayDelete()) return cancelled;
    if (ILEZAZNACZONYCH(markKind) > 0) return removeMarked();
    return confirmedFor("Czy usunąć bieżącego kontrahenta?", subjectOf(KON)) ? deleteAndLog() : cancelled;
}

byte Contractors::removeMarked()
{
    if (!Marked.meant() || areOpenInAnotherWindow("KONTRAHENT", markedSelect(markKind))) return cancelled;
    if (!confirmedFor("Czy usunąć wszystkich zaznaczonych kontrahentów?",
                      subjectsOf("KONTRAHENT", "ID_KONTRAHENTA in (" + markedSelect(markKind) + ")")))
        return cancelled;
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

void Contractors::copy()
{
    ref original = Rows.id();
    if (!editable || !original || !mayAddContractors()) return;
    auto made = tryOne<ref>("call HX_PowielKontrahenta({}, {}, {})", GLO::ID_FIRMY, GLO::ID_UZYTKOWNIKA, original);
    if (!made || !readWithinRights(*made)) return MSG_OSTRZEZENIE(FILEERRORMSG());
    if (runForm(copyRecord) != completed) {
        runSql(sqlText("call HXW_KartotekaZapisSkasuj('kontrahent', {}, {})", *made, GLO::ID_UZYTKOWNIKA));
        return;
    }
    std::string description = CLIP(KON.NAZWA) + "-" + std::to_string(*made);
    unlockContractor(*made);
    runOrWarn(call(HX_ZapiszDoLogu{.company = GLO::ID_FIRMY,
                                   .warehouse = GLO::ID_MAGAZYNU,
                                   .user = GLO::ID_UZYTKOWNIKA,
                                   .row = *made,
                                   .table = "KONTRAHENT",
                                   .request = insertRecord,
                                   .label = description}));
    Rows.showSaved(toValue(*made));
}

void Contractors::dropped()
{
    ref contractor = Rows.id();
    const TreeNode target = Groups.takeTarget();
    bool toGroup = Groups.page() == TreePane::priceGroups;
    if (fromSlot || !contractor || !target.ID || !mayEditContractors()) return;
    if (toGroup && !mayInCompany("EKontrGrupaCeny", "Brak uprawnień na zmianę grupy cenowej kontrahenta!")) return;
    if (!toGroup && !mayInCompany("EKontrKlasyfikacja", "Brak uprawnień na zmianę klasyfikacji kontrahenta!")) return;
    const bool all = Marked.marked(contractor);  // one that is dragged past the marked ones goes alone
    const std::string question = toGroup ? "Czy wszystkich zaznaczonych kontrahentów przenieść do grupy "
                                         : "Czy wszystkich zaznaczonych kontrahentów przenieść do klasyfikacji ";
    if (all && (!Marked.meant() || !confirmed(question + CLIP(target.NAZWA) + "?"))) return;
    const auto passedOver =
        runSql(sqlText(toGroup ? "call HX_ZmienGrupeCenowa({}, {}, {}, {}, {})" : "call HX_ZmienKlasyfikacje({}, {}, {}, {}, {})",
                       GLO::ID_FIRMY, contractor, target.ID, GLO::ID_UZYTKOWNIKA, all ? markKind : 0));
    if (!passedOver) MSG_OSTRZEZENIE(FILEERRORMSG());
    else if (!passedOver->empty()) MSG_OSTRZEZENIE("Nie przeniesiono kontrahentów otwartych na innym stanowisku:" + namesIn(*passedOver));
    Rows.reload();
}

void Contractors::bankAccounts()
{
    editBankAccounts(Rows);
    reread();
}

}
