#include "zelkorin/addresses/places.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/kontakt.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/miejsce_dostawy.hpp"
#include "zelkorin/addresses/addressfields.hpp"
#include "zelkorin/contacts/contactlist.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/contractors/formparts.hpp"

namespace {

constexpr int32 pickUpPoint = 1;  // TYP_ADRESU
constexpr text shippingName = "adres wysyłki", pickUpName = "adres punktu odbioru";

class DostawaKontrahenta final : public WINDOWMANAGER {
public:
    DostawaKontrahenta()
        : WINDOWMANAGER("Dostawa_kontrahenta_upd",
                        titleFor(GLOBALREQUEST, "Dodawanie adresu dostawy", "Zmiana adresu dostawy", "Podgląd adresu dostawy"))
    {
        edits(MIED);
        Address.Street.caption = "A&dres";
        Kind.setChoices({{std::string(shippingName), 0}, {std::string(pickUpName), pickUpPoint}});
        layout(column(tabs(Pages,
                           tab(Basic, Address, form(Kind), row(FromContractor, Map, stretch()),
                               group("Odbiorca", form(Company, FirstName, Surname, Phone), row(FromContacts, stretch()))),
                           tab(Described, Description)),
                      Buttons));
    }
private:
    void Open() override
    {
        const std::string person = CLIP(MIED.ODBIORCA);
        const auto blank = person.find(' ');
        IMIE = blank == person.npos ? "" : person.substr(0, blank);
        NAZWISKO = person.substr(blank + 1);
        WINDOWMANAGER::Open();
    }

    // The contractor's form has newer data than the table; any other caller may have somebody else in the buffer.
    void copyContractor()
    {
        auto stored = records<Kontrahent>("select * from KONTRAHENT where ID_KONTRAHENTA={}", MIED.ID_KONTRAHENTA);
        Kontrahent& contractor = KON.ID_KONTRAHENTA == MIED.ID_KONTRAHENTA || stored.empty() ? KON : stored[0];
        Address.address.take(AddressOf::record(contractor), AddressOf::Take::filled);
        Address.fitPostcodeToCountry();
        if (!contractor.NAZWA.blank()) MIED.FIRMA = contractor.NAZWA;
    }

    void copyContact()
    {
        if (!picked(KONTAKT_BRW, MIED.ID_KONTRAHENTA, ContactRole::unchecked, ContactAccess::readOnly, "")) return;
        IMIE = KNTK.IMIE;
        NAZWISKO = KNTK.NAZWISKO;
        if (const std::string phone = phoneOf(KNTK); !phone.empty()) MIED.TEL = phone;
    }

    void joinNames()
    {
        std::string person = CLIP(CLIP(IMIE) + " " + NAZWISKO);
        MIED.ODBIORCA = person.erase(0, person.find_first_not_of(' '));
    }

    const bool viewing = Request == viewRecord;
    Text<50> IMIE, NAZWISKO;  // each may hold a whole stored name
    Sheet Pages{*this};
    Tab Basic{*this, "&1) Dane podstawowe"}, Described{*this, "&2) Opis"};
    AddressFields Address{*this, AddressOf::record(MIED)};
    DropList Kind{*this, "T&yp adresu", MIED.TYP_ADRESU};
    Button FromContractor{*this,
                          "Z &kontrahenta",
                          &DostawaKontrahenta::copyContractor,
                          {.disabled = viewing, .icon = "kontrahenci", .skipped = true, .tip = "Pobierz z kontrahenta"}};
    Button Map{*this, "", [this] { Address.address.showOnMap(); }, mapButton()};
    Entry Company{*this, "Nazwa &firmy", MIED.FIRMA, {.width = 40}};
    Entry FirstName{*this, "&Imię", IMIE, {.width = 25}}, Surname{*this, "&Nazwisko", NAZWISKO, {.width = 25}};
    Entry Phone{*this, "&Telefon", MIED.TEL};
    Button FromContacts{*this,
                        "Z k&ontaktów",
                        &DostawaKontrahenta::copyContact,
                        {.disabled = viewing, .icon = "uzytkownik", .skipped = true, .tip = "Pobierz z kontaktów"}};
    Memo Description{*this, "Opis", MIED.OPIS, {.lines = 8}};
    FormButtons Buttons{*this, &DostawaKontrahenta::joinNames};
};

class MiejsceDostawyBrw final : public WINDOWMANAGER {
public:
    explicit MiejsceDostawyBrw(ref contractor) : WINDOWMANAGER("Miejsce_dostawy_Brw", "Lista adresów dostawy"), contractor(contractor)
    {
        Places.sortByAnyHeader();
        Sort.Order.hidden = Sort.Direction.hidden = true;
        Sort.kept = false;
        Buttons.View.hidden = false;
        Buttons.needRows({&Map});
        onKey(Key::F5, [this] { Places.reload(); });
        layout(column(row(Heading, stretch(), Sort, Map), Places, Buttons));
    }
private:
    ref contractor;
    Text<50> TypAdresu;
    Label Heading{*this, "Adresy dostawy", {.bold = true}};
    PlaceList Places{*this,
                     contractor,
                     {{"Kraj", MIED.SYM_KRAJU, "", 4},
                      {"Kod", MIED.KOD_POCZTOWY, "", 7},
                      {"Miejscowosc", MIED.MIEJSCOWOSC, "", 14},
                      {"Ulica, lokal", MIED.ULICA_LOKAL, "", 20},
                      {"Odbiorca", MIED.ODBIORCA, "", 16},
                      {"Firma", MIED.FIRMA, "", 18},
                      {"Tel.", MIED.TEL, "", 12},
                      {"Typ adresu", TypAdresu, "", 18},
                      {"Opis", MIED.OPIS, "", 16}},
                     [this](Row&) { TypAdresu = MIED.TYP_ADRESU == pickUpPoint ? pickUpName : shippingName; }};
    SortBox Sort{*this, Places};
    Button Map{*this, "", {&Places, &PlaceList::showOnMap}, mapButton()};
    ListButtons Buttons{*this, Places};
};

byte refuseUsedPlace(byte request)
{
    return request != deleteRecord || runOrWarn("call HX_UsunMiejsceDostawy({})", MIED.ID_MIEJSCA_DOSTAWY) ? goOn : notifyLevel;
}

}

PlaceList::PlaceList(WINDOWMANAGER& window, ref& contractor, std::vector<Column> shown, Callback<Row&> row)
    : Browse(window, MIED, std::move(shown),
             {.sorts = {{"numer", {MIED.ID_MIEJSCA_DOSTAWY}, Locator::WhileTyping}},
              .range = {{MIED.ID_KONTRAHENTA, contractor}},
              .row = std::move(row),
              .form = {askedByWindow, Dostawa_kontrahenta_upd}})
{
    emptyText = "Brak miejsc dostawy";
    before = &refuseUsedPlace;
}

void PlaceList::showOnMap()
{
    UpdateViewRecord();
    if (!empty()) AddressOf::record(MIED).showOnMap();
}

void Dostawa_kontrahenta_upd() { DostawaKontrahenta{}.Run(); }
void MIEJSCE_DOSTAWY_BRW(ref, ref contractor) { MiejsceDostawyBrw{contractor}.Run(); }
