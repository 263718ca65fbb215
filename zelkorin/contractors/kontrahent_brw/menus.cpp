// The keys and the menu of the rows, and the windows that they open for one contractor.
#include "platform/common/attachments.hpp"
#include "platform/services/desktop.hpp"
#include "platform/services/extensions/operations.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/operations.hpp"
#include "platform/services/settings.hpp"
#include "platform/tables/etykieta_dokumentu.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/contractors/kontrahent_brw/window.hpp"

namespace contractor_list {
namespace {

void refuseSlotEditor() { MSG_OSTRZEZENIE("Obsługa gniazd rozszerzeń okna jest wyłączona w trybie wywołania kartoteki w gnieździe!"); }

}

void Contractors::bindKeys()
{
    using namespace Key;
    onKey(Ctrl + Alt + 'K', &Contractors::contacts);
    Rows.onKey(Shift + Insert, &Contractors::copy);
    Rows.onKey(Shift + Space, [this] { Marked.toggle(); });  // also while the locator holds a text
    if (fromSlot) onKey(Ctrl + Shift + F12, &refuseSlotEditor);
    Rows.clicked = [this](const Column& column) {
        if (column.field == Field(KON.NAZWA)) showLabel();
    };
    Groups.acceptDrops(&Contractors::dropped);
}

byte Contractors::TakeFieldEvent()
{
    bool swallowed = is(Rows) && event() == Event::Alert && keyCode() == Key::Quote
                     && (Rows.sortedBy(Rows.insideName) || Rows.sortedBy(Rows.insideSearchKey));
    return swallowed ? notifyLevel : WINDOWMANAGER::TakeFieldEvent();
}

void Contractors::buildMenu()
{
    POPUPCLASS& menu = Rows.Popup;
    if (editable) menu.add("Powiel <Shift+Ins>", &Contractors::copy, "powiel");
    menu.separator();
    addContractorItems();
    menu.separator();
    menu.add(DRUKUJ);
    menu.separator();
    addMarkItems(menu, Marked);
    menu.separator();
    Criteria.addTo(menu);
    POPUPADDEDOKUMENTY(menu);
    menu.find("eDokumenty")->mimicked = &BUTTONEDOK;
    Operations.addTo(menu);
    menu.separator();
    Labels.addToPopup();
    addExportItems(Rows);
    menu.separator();
    menu.add(
        "Lista szczegółów", [this] { Lower.toggle(); }, "szczegoly");
    menu.separator();
    menu.add("Wykonane zmiany", &Contractors::changeLog, "aktywnosc_usera");
}

void Contractors::addContractorItems()
{
    POPUPCLASS& menu = Rows.Popup;
    menu.add("Rachunki bankowe", &Contractors::bankAccounts, "rachbank");
    menu.add("Kontakty kontrahenta <Ctrl+Alt+K>", &Contractors::contacts, "kf_kontrahenta");
    menu.add("Zadania NOSTREL kontrahenta", &Contractors::tasks, "kontakt_kontrah");
    menu.add("Strona WWW kontrahenta", &Contractors::webPage, "strona_www");
    if (!CLIP(POBIERZPARAMKONF("s", "URLLokNaMapie")).empty()) menu.add("Lokalizacja na mapie", &Contractors::map, "mapalokalizator");
}

void Contractors::showLabel()
{
    Rows.UpdateViewRecord();
    labelShown = ETYD.NAZWA.blank() ? ref() : Rows.id();
    if (labelShown) POKAZSTATUSDOK("1" + ETYD.NAZWA);
}

void Contractors::contacts()
{
    if (!Rows.id()) return;
    Rows.UpdateViewRecord();
    GLOBALREQUEST = 0;
    KONTAKT_BRW(KON.ID_KONTRAHENTA, contactRoleOf(KON.ODBIORCA, KON.DOSTAWCA), ContactAccess::editable, CLIP(KON.NAZWA));
    reread();
}

void Contractors::tasks()
{
    if (!Rows.id()) return MSG_OSTRZEZENIE("Proszę wybrać kontrahenta!");
    GLO::KONTEKST = std::to_string(Rows.id());
    if (int32 thread = WEZOKNO("NOSTREL")) ::post(Event::RefreshFor, thread);
    else ::post(Event::OpenTasks, GLO::WATEKAPP);
    GLO::KONTEKST = "";  // it travels with the event; no other window must take it for its own
}

void Contractors::webPage()
{
    Rows.UpdateViewRecord();
    if (Rows.id() && !KON.ADRES_WWW.blank()) OTWORZSTRONEWWW(KON.ADRES_WWW);
}

void Contractors::map()
{
    Rows.UpdateViewRecord();
    LOKALIZUJNAMAPIE(KON.ULICA_LOKAL, KON.KOD_POCZTOWY, KON.MIEJSCOWOSC, KON.WOJEWODZTWO, KON.SYM_KRAJU);
}

void Contractors::attachments()
{
    select(Rows);
    if (ref contractor = Rows.id()) EDOKVIEW(markKind, contractor);
    Rows.reload();
}

void Contractors::changeLog()
{
    if (ref contractor = Rows.id()) LOGDOK_BRW(contractor, markKind);
}

}
