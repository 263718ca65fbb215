#include "zelkorin/contractors/kontrahent_upd/lists.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/adresy_kontrahenta.hpp"
#include "platform/tables/forma_dostawy.hpp"
#include "platform/tables/kontakt.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/miejsce_dostawy.hpp"
#include "zelkorin/addresses/history.hpp"
#include "zelkorin/contractors/contractor.hpp"

namespace contractor_form {
namespace {

constexpr int linesOfList = 3;

void editContactOfForm()
{
    if (GLOBALREQUEST == insertRecord) KNTK.NAZWISKO = KON.NAZWA;
    editContact();
}

}

History::History(WINDOWMANAGER& w, bool editable, Handler copied)
    : Component(w), copied(std::move(copied)), Rows(w, ADRKON,
                                                    {{"Data od", ADRKON.DATA_OD},
                                                     {"Kod", ADRKON.KOD_POCZTOWY, "", 7},
                                                     {"Miejscowość", ADRKON.MIEJSCOWOSC, "", 14},
                                                     {"Ulica, lokal", ADRKON.ULICA_LOKAL, "", 20},
                                                     {"Nazwa", ADRKON.NAZWA_PELNA, "", 24},
                                                     {"NIP", ADRKON.NIP, "", 12},
                                                     {"Województwo", ADRKON.WOJEWODZTWO, "", 14},
                                                     {"Powiat", ADRKON.POWIAT, "", 12},
                                                     {"Kraj", ADRKON.SYM_KRAJU, "", 4}},
                                                    {.sorts = {{"data", {ADRKON.DATA_OD}, Locator::Step}},
                                                     .range = {{ADRKON.ID_KONTRAHENTA, KON.ID_KONTRAHENTA}},
                                                     .form = {askedByWindow, Adres_kontrahenta_upd}}),
      Buttons(w, Rows, "adres historyczny"), Copy(w, "&Kopiuj do adresu", {this, &History::copyToMainAddress}, {.skipped = true}),
      Map(w, "", {this, &History::showOnMap}, mapButton())
{
    Buttons.readOnly = !editable;
    Rows.Control::lines = linesOfList;
    Rows.emptyText = "Brak adresów historycznych";
    Rows.Popup.add(Copy, "Kopiuj");
}

Node History::place() { return column(Rows, row(Buttons, Copy, Map, stretch())); }

void History::addMainAddress()
{
    if (!confirmed("Czy wprowadzić pełną nazwę, nip i adres podstawowy kontrahenta do historii adresu?")) return;
    ADRKON.clear();
    ADRKON.ID_KONTRAHENTA = KON.ID_KONTRAHENTA;
    ADRKON.DATA_OD = TODAY();
    ADRKON.NAZWA_PELNA = KON.NAZWA_PELNA;
    ADRKON.NIP = KON.NIP;
    AddressOf::record(ADRKON).take(AddressOf::record(KON));
    if (dayIsTaken(ADRKON)) return MSG_OSTRZEZENIE(oneAddressADay);
    if (ADRKON.insert() == 0) return Rows.reload();
    const std::string failure = FILEERRORMSG();
    MSG_OSTRZEZENIE(
        !dayIsTaken(ADRKON)  // by a colleague meanwhile
            ? failure
            : "Do historii wprowadzono adres, którego data obowiązywania|pokrywa się z datą adresu, który zamierzasz wprowadzić.|"
              "Data obowiązywania musi być unikalna.");
}

void History::copyToMainAddress()
{
    if (Rows.empty() || !confirmed("Czy na pewno chcesz zaktualizować pełną nazwę, nip i adres podstawowy kontrahenta?")) return;
    Rows.UpdateViewRecord();
    if (!ADRKON.NAZWA_PELNA.blank() && KON.NAZWA != retailContractor) KON.NAZWA_PELNA = ADRKON.NAZWA_PELNA;
    if (!ADRKON.NIP.blank()) KON.NIP = ADRKON.NIP;
    AddressOf::record(KON).take(AddressOf::record(ADRKON), AddressOf::Take::filled);
    copied(owner);
}

void History::showOnMap()
{
    Rows.UpdateViewRecord();
    if (!Rows.empty()) AddressOf::record(ADRKON).showOnMap();
}

Deliveries::Deliveries(WINDOWMANAGER& w, bool editable)
    : Component(w), Form(w, "Domyślna &forma dostawy", DOM_FORMA, {this, &Deliveries::pickForm}, {.readOnly = true, .width = 24}),
      ClearForm(w, "",
                [this] {
                    KON.ID_FORMY_DOSTAWY_DOM = 0;
                    DOM_FORMA.clear();
                },
                {.icon = "czysc", .skipped = true, .tip = "Bez formy dostawy"}),
      Rows(w, KON.ID_KONTRAHENTA,
           {{.header = "D", .field = isDefault, .picture = Column::iconOnly, .tip = "Miejsce domyślne"},
            {"Kraj", MIED.SYM_KRAJU, "", 4},
            {"Kod", MIED.KOD_POCZTOWY, "", 7},
            {"Miejscowość", MIED.MIEJSCOWOSC, "", 14},
            {"Ulica, lokal", MIED.ULICA_LOKAL, "", 20},
            {"Odbiorca", MIED.ODBIORCA, "", 16},
            {"Firma", MIED.FIRMA, "", 18},
            {"Tel.", MIED.TEL, "", 12},
            {"Opis", MIED.OPIS, "", 16}},
           [this](Row& row) {
               if (MIED.ID_MIEJSCA_DOSTAWY == KON.ID_MIEJSCA_DOSTAWY_DOM) row[isDefault].icon = "32redchk";
           }),
      Buttons(w, Rows, "miejsce dostawy"),
      FromAddress(w, "Z adre&su", {this, &Deliveries::addMainAddress}, {.disabled = !editable, .skipped = true}),
      Default(w, "Dom&yślne", {this, &Deliveries::switchDefault}, {.skipped = true}),
      Map(w, "", {&Rows, &PlaceList::showOnMap}, mapButton())
{
    Buttons.readOnly = !editable;
    Rows.Control::lines = linesOfList;
    Rows.after = [this](byte, byte) { forgetDeletedDefault(); };
    clearsWithDelete(Form, ClearForm);
    Rows.Popup.add(FromAddress);
    Rows.Popup.add(Default);
}

Node Deliveries::place() { return column(row(Form, ClearForm), Rows, row(Buttons, FromAddress, Default, Map, stretch())); }

void Deliveries::open()
{
    DOM_FORMA = one<std::string>("select NAZWA from FORMA_DOSTAWY where ID_FORMY_DOSTAWY={}", KON.ID_FORMY_DOSTAWY_DOM);
}

void Deliveries::pickForm()
{
    FORD.ID_FORMY_DOSTAWY = KON.ID_FORMY_DOSTAWY_DOM;
    if (picked(FORMA_DOSTAWY_BRW, KON.ID_FIRMY)) KON.ID_FORMY_DOSTAWY_DOM = FORD.ID_FORMY_DOSTAWY;
    open();
}

void Deliveries::addMainAddress()
{
    if (!confirmed("Czy na podstawie adresu utworzyć miejsce dostawy?")) return;
    Rows.PrimeRecord();
    AddressOf::record(MIED).take(AddressOf::record(KON));
    if (MIED.insert()) MSG_OSTRZEZENIE(FILEERRORMSG());
    else Rows.ResetFromBuffer();
}

void Deliveries::switchDefault()
{
    if (const ref place = Rows.id()) KON.ID_MIEJSCA_DOSTAWY_DOM = place == KON.ID_MIEJSCA_DOSTAWY_DOM ? ref() : place;
    Rows.reload();
}

void Deliveries::forgetDeletedDefault()
{
    if (tryOne<int>("select count(*) from MIEJSCE_DOSTAWY where ID_MIEJSCA_DOSTAWY={}", KON.ID_MIEJSCA_DOSTAWY_DOM) == 0)
        KON.ID_MIEJSCA_DOSTAWY_DOM = 0;
}

Addresses::Addresses(WINDOWMANAGER& w, bool editable)
    : Component(w), Main(w, AddressOf::record(KON)), Pages(w, {.changed = {this, &Addresses::pageTurned}}),
      MainPage(w, "&5) Adres aktualny"), PastPage(w, "&6) Adres hist."), LettersPage(w, "&7) Korespondencja"), PlacesPage(w, "&8) Dostawy"),
      Past(w, editable, {this, &Addresses::showMain}),
      Letters(w, {KON.SYM_KRAJU_KOR, KON.KOD_POCZTOWY_KOR, KON.MIEJSCOWOSC_KOR, KON.ULICA_LOKAL_KOR, KON.WOJEWODZTWO_KOR, KON.POWIAT_KOR}),
      Places(w, editable),
      ToHistory(w, "&Kopiuj do historii", {&Past, &History::addMainAddress}, {.disabled = !editable, .icon = "powiel", .skipped = true}),
      FromMain(w, "&Kopiuj z adresu", {this, &Addresses::copyToLetters}, {.icon = "powiel", .skipped = true}),
      MainMap(
          w, "", [this] { Main.address.showOnMap(); }, mapButton()),
      LettersMap(
          w, "", [this] { Letters.address.showOnMap(); }, mapButton())
{}

Node Addresses::place()
{
    return tabs(Pages, tab(MainPage, Main, row(ToHistory, MainMap, stretch())), tab(PastPage, Past),
                tab(LettersPage, Letters, row(FromMain, LettersMap, stretch())), tab(PlacesPage, Places));
}

// Ins and F2 belong to the list that has the focus.
void Addresses::pageTurned()
{
    if (const Control* focus = owner.focused(); focus && focus->within(Pages) && focus->inSight()) return;
    Control* const first[] = {&Main.Country.Value, &Past.list(), &Letters.Country.Value, &Places.list()};
    owner.select(*first[Pages.front() - 1]);
}

void Addresses::showMain()
{
    Main.fitPostcodeToCountry();
    Main.countryChanged(owner);
    Pages.bringForward(MainPage);
}

void Addresses::copyToLetters()
{
    Letters.address.take(Main.address);
    Letters.Postcode.picture = Main.Postcode.picture;
}

Contacts::Contacts(WINDOWMANAGER& w, bool editable)
    : Component(w), Rows(w, KON.ID_KONTRAHENTA, Handler(editContactOfForm), "Telefon kom."),
      Buttons(w, Rows, "kontakt", Key::Ctrl + Key::Delete)
{
    const auto view = [this] { Rows.Ask(viewRecord); };
    Buttons.readOnly = !editable;
    Buttons.Insert.hidden = Buttons.Change.hidden = Buttons.Delete.hidden = w.Request == viewRecord;
    Buttons.Insert.key = Key::Insert;
    Rows.Control::lines = linesOfList;
    Rows.onKey(Key::Shift + Key::F2, view);
    Rows.Popup.add("Podgląd kontaktu <Shift+F2>", view, "pokaz2");
    Rows.addLaunchers();
    Rows.addColumnSetup();
}

Node Contacts::place() { return group("Kontakty", row(Rows, grid(1, Buttons.Insert, Buttons.Change, Buttons.Delete))); }

}
