// The window of the contractor filter.
#include "kontrahent/dictionaries.hpp"
#include "platform/common/dialogs/filterwindow.hpp"
#include "platform/common/dictionaries/countries.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/filters.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/forma_platnosci.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/pracownik.hpp"
#include "platform/tables/torvan_profile_ustawien.hpp"
#include "platform/tables/wojewodztwo.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/contractors/criteria.hpp"

namespace {

constexpr auto days = "@n5", amount = "@n14_`2", points = "@n-12", answers = "wszyscy|tak|nie";
constexpr int wide = 30;

std::vector<Choice> allOr(text query)
{
    std::vector<Choice> choices = choicesOf(sqlText(query, GLO::ID_FIRMY));
    choices.insert(choices.begin(), {"wszystkie", 0});
    return choices;
}

class FiltrKontrahenta final : public WINDOWMANAGER {
public:
    FiltrKontrahenta() : WINDOWMANAGER("FiltrKontrahenta", "Filtr kontrahentów")
    {
        help("kar_kon.htm");
        Frame.replaced = &FiltrKontrahenta::takeCriteria;
        FirstField = &Name;
        readClassifications();
        readGroups();
        layout(Frame.around(tabs(Pages, basicPage(), rangesPage(), loyaltyPage(), contactsPage()), row(Fields, Tables)));
    }
private:
    Node basicPage()
    {
        return tab(BasicPage,
                   column(group("Klasyfikacje kontrahenta",
                                column(row(Role.across(), Registration.across()),
                                       formOf(2, row(Classification, RefreshClassifications), row(PriceGroup, RefreshGroups)))),
                          row(group("Identyfikacja kontrahenta", column(form(Number, Name, FullName, Distinguisher, AllegroLogin),
                                                                        grid(2, InUnion, FromShop, HasAllegro, InB2B), stretch())),
                              group("Adres",
                                    column(NoAddress, AddressKind.across(), form(Country, City, Street, Postcode, Province, District))))));
    }
    Node rangesPage()
    {
        return tab(
            RangesPage,
            column(
                group("Warunki handlowe kontrahenta",
                      row(column(grid(2, Limit.Box, Limit.bounds(), Receivables.Box, Receivables.bounds(), Liabilities.Box,
                                      Liabilities.bounds()),
                                 form(row(Discount, Percent, stretch()))),
                          column(grid(2, Payment.Box, Payment.Name, Payer.Box, Payer.Name, Salesman.Box, Salesman.Name), form(Account)))),
                row(group("Blokady", form(Block)), group("Wariant wymiany danych XML", Variant)), form(Remarks, Warning), stretch()));
    }
    Node loyaltyPage()
    {
        return tab(LoyaltyPage,
                   column(InProgramme, Loyalty.across(row(LoyaltyFrom, LoyaltyTo)), row(Excise, NoDocuments, OwnPrices), stretch()));
    }
    Node contactsPage()
    {
        return tab(ContactsPage,
                   column(group("Złożenie warunków na pola operatorem sumy logicznej OR (lub)",
                                column(formOf(2, FirstName, Surname, Position, Telephone, Mobile, ContactEmail), AgreesToSms)),
                          HasEmail.across(Email), AgreesToProcessing.across(), AgreesToInvoices.across(), stretch()));
    }

    void takeCriteria()
    {
        if (FK1.PLATNIKVAT == 0) FK1.PLATNIKVAT = FK1.anyRegistration;
    }
    void readClassifications()
    {
        Classification.setChoices(allOr("select NAZWA, ID_KLASYFIKACJI from KLASYFIKACJA_KONTRAHENTA where ID_FIRMY={} order by NAZWA"));
    }
    void readGroups() { PriceGroup.setChoices(allOr("select NAZWA, ID_GRUPY from GRUPA_KONTRAHENTA where ID_FIRMY={} order by NAZWA")); }

    byte checkCountry() { return acceptCountry(FK1.KRAJ) ? goOn : notifyLevel; }
    void pickCountry()
    {
        Update();
        pickCountryFor(FK1.KRAJ);
    }
    void pickProvince()
    {
        Update();
        WOJ.NAZWA = FK1.WOJEWODZTWO;
        if (picked(WOJEWODZTWO_BRW)) FK1.WOJEWODZTWO = WOJ.NAZWA;
    }
    void pickPayment()
    {
        FORMA_PLATNOSCI_BRW();
        if (GLOBALRESPONSE == completed) FK1.FORMA_PLATNOSCI = FORP.NAZWA;
    }
    void pickPayer()
    {
        KONTRAHENT1_BRW();
        if (GLOBALRESPONSE == completed) FK1.ID_PLATNIKA = KON1.ID_KONTRAHENTA;
    }
    void pickSalesman()
    {
        PRACOWNIK_BRW();
        if (GLOBALRESPONSE == completed) FK1.ID_HANDLOWCA = PRA.ID_PRACOWNIKA;
    }
    void pickVariant()
    {
        PROFILE_USTAWIEN_BRW("XML");
        if (GLOBALRESPONSE == completed) FK1.ID_PROFILU_XML = PUX.ID_PROFILU;
    }

    ContractorCriteria FK1;
    FilterFrame Frame{*this, contractorListKey, FK, FK1};
    FieldsCriterion Fields{*this, contractorRegister, FK1.TAB_USE, FK1.TAB_OPER};
    TablesCriterion Tables{*this, contractorRegister, FK1.ID_TABELI, FK1.FILTRTABELI};
    Sheet Pages{*this};

    Tab BasicPage{*this, "&1) Dane podstawowe"};
    Options Role{*this, "&Typ", FK1.DOST_ODB, "wszyscy|dostawcy|odbiorcy|dostawcy i odbiorcy"};
    Options Registration{
        *this, "Podlega ewidencji", FK1.PLATNIKVAT, {{"wszyscy", +FK1.anyRegistration}, {"NIP", +FK1.byNip}, {"PESEL", +FK1.byPesel}}};
    DropList Classification{*this, "&Klasyfikacja", FK1.ID_KLAS, "", {.width = wide}};
    Button RefreshClassifications{
        *this, "", &FiltrKontrahenta::readClassifications, {.icon = "refresh2", .skipped = true, .tip = "Odśwież listę klasyfikacji."}};
    DropList PriceGroup{*this, "&Grupa cenowa", FK1.ID_GRUP, "", {.width = wide}};
    Button RefreshGroups{
        *this, "", &FiltrKontrahenta::readGroups, {.icon = "refresh2", .skipped = true, .tip = "Odśwież listę grup cenowych."}};
    Entry Number{*this, "Nume&r", FK1.ID_KONTRAHENTA, {.picture = "@n12b"}};
    Entry Name{*this, "&Nazwa", FK1.NAZWA, {.width = wide}};
    Entry FullName{*this, "Nazwa pełna", FK1.NAZWA_PELNA, {.width = wide}};
    Entry Distinguisher{*this, "&Wyróżnik", FK1.WYROZNIK, {.width = wide}};
    Entry AllegroLogin{*this, "Login Allegro", FK1.LOGIN_ALLEGRO, {.width = wide}};
    Check InUnion{*this, "Kontrahent UE", FK1.KONTRAHENTUE};
    Check FromShop{*this,
                   "Kontrahent dodany w Brivel",
                   FK1.KONTRAHENTBRIVEL,
                   {.tip = "Filtruj kontrahentów dodanych przez sklep internetowy Brivel."}};
    Check HasAllegro{*this, "Kontrahent posiada konto Allegro", FK1.KONTRAHENT_ALLEGRO};
    Check InB2B{*this,
                "Kontrahent dostępny w Brivel B2B",
                FK1.KONTRAHENTBRIVELB2B,
                {.tip = "Filtruj kontrahentów upostępnionych na platformie\ninternetowej Brivel B2B."}};
    Check NoAddress{*this, "Kontrahent bez danych adresowych", FK1.BEZDANYCHADRESOWYCH};
    Options AddressKind{*this, "", FK1.TYP_ADRESU, "podstawowy|korespondencyjny|adres dostawy"};
    PickEntry Country{*this, "Kr&aj", FK1.KRAJ, &FiltrKontrahenta::pickCountry, {.accepted = &FiltrKontrahenta::checkCountry}};
    Entry City{*this, "&Miasto", FK1.MIASTO, {.width = wide}};
    Entry Street{*this, "&Ulica", FK1.ULICA, {.width = wide}};
    Entry Postcode{*this, "Kod &pocztowy", FK1.KOD, {.width = 10}};
    PickEntry Province{*this, "Woj&ewództwo", FK1.WOJEWODZTWO, &FiltrKontrahenta::pickProvince, {.width = 24}};
    Entry District{*this, "Powiat", FK1.POWIAT, {.width = wide}};

    Tab RangesPage{*this, "&2) Zakresy, inne"};
    RangeCriterion Limit{
        *this, "&Limit kupiecki", FK1.CZY_LIMIT, FK1.LIMIT, FK1.LIMIT_DO, amount, "Niepoprawny zakres limitów kupieckich!"};
    RangeCriterion Receivables{
        *this, "Termin n&ależności", FK1.CZY_TERMINNAL, FK1.TERMINNAL, FK1.TERMINNAL_DO, days, "Niepoprawny zakres terminów należności!"};
    RangeCriterion Liabilities{
        *this, "Termin &zobowiązań", FK1.CZY_TERMINZOB, FK1.TERMINZOB, FK1.TERMINZOB_DO, days, "Niepoprawny zakres terminów zobowiązań!"};
    Entry Discount{*this, "Rabat/Narzut [-/+]", FK1.RABAT, {.picture = "@n-8_`2"}};
    Label Percent{*this, "%"};
    ChosenCriterion Payment{Frame, "&Forma płatności", FK1.FORMA_PLATNOSCI, &FiltrKontrahenta::pickPayment};
    ChosenCriterion Payer{Frame, "&Płatnik", FK1.ID_PLATNIKA, &FiltrKontrahenta::pickPayer,
                          "select nazwa from kontrahent A where " + DODAJKOMPONENTFILTRA("id_kontrahenta={}", contractorAccess())};
    ChosenCriterion Salesman{Frame, "&Handlowiec", FK1.ID_HANDLOWCA, &FiltrKontrahenta::pickSalesman,
                             "select nazwisko+' '+imie_1 from pracownik where id_pracownika={}"};
    Entry Account{*this, "Numer konta bankowego", FK1.NUMER_KONTA, {.width = 26}};
    DropList Block{*this, "Sprzedaż", FK1.ZABLOKOWANY, "wszyscy|#0|zablokowani|#1|nie zablokowani|#2"};
    ChosenCriterion Variant{Frame, "Wariant", FK1.ID_PROFILU_XML, &FiltrKontrahenta::pickVariant,
                            "select nazwa from TORVAN_PROFILE_USTAWIEN where id_profilu={}"};
    Entry Remarks{*this, "Uwagi", FK1.UWAGI};
    Entry Warning{*this, "Ostrzeżenie", FK1.OSTRZEZENIE};

    Tab LoyaltyPage{*this, "&3) Program lojal., dokumenty"};
    Check InProgramme{*this, "Udział w programie lojal.", FK1.PRG_LOJAL};
    Options Loyalty{*this, "Punkty/wartość programu lojalnościowego", FK1.PRG_LOJAL_PKT, "brak|ilość punktów|wartość"};
    Entry LoyaltyFrom{*this, "od", FK1.PRG_LOJAL_PKT_OD, {.picture = points}};
    Entry LoyaltyTo{*this, "do", FK1.PRG_LOJAL_PKT_DO, {.picture = points}};
    Options Excise{*this, "Zwolnienie z akcyzy", FK1.KON_ZWOLNIONY_Z_AKCYZY,
                   "wszyscy|finalny odbiorca niezwolniony z akcyzy|finalny odbiorca zwolniony z akcyzy|pośredniczący podmiot węglowy"};
    Options NoDocuments{*this,
                        "Bez zarejestrowanych dokumentów",
                        FK1.BEZ_DOKUMENTOW,
                        "wszyscy|magazynowych|zamówień|finansowych|handlowych",
                        {.tip = "Filtr działa na zakresie dat globalnych ustawionych w programie."}};
    Options OwnPrices{*this, "Z przypisanymi cenami indywidualnymi", FK1.CENY_INDYWIDUALNE,
                      "wszyscy|przypisana przynajmniej jedna|brak przypisanych cen"};

    Tab ContactsPage{*this, "&4) Kontakty, zgody"};
    Entry FirstName{*this, "&Imię", FK1.KON_IMIE, {.width = wide}};
    Entry Surname{*this, "&Nazwisko", FK1.KON_NAZWISKO, {.width = wide}};
    Entry Position{*this, "&Stanowisko", FK1.KON_STANOWISKO, {.width = wide}};
    Entry Telephone{*this, "T&elefon", FK1.KON_TEL, {.width = wide}};
    Entry Mobile{*this, "Telefon &kom.", FK1.KON_TEL_KOM, {.width = wide}};
    Entry ContactEmail{*this, "E-&mail", FK1.KON_E_MAIL, {.width = wide}};
    Check AgreesToSms{*this, "Zgoda na wysyłanie SMS", FK1.KON_ZGODA_SMS};
    Options HasEmail{*this, "Czy kontrahent posiada e-mail?", FK1.CZY_EMAIL, answers};
    Entry Email{*this, "E-mail kontrahenta", FK1.E_MAIL, {.width = wide}};
    Options AgreesToProcessing{*this, "Czy kontrahent wyraził zgodę na przetwarzanie danych osobowych?", FK1.CZY_ZGODA, answers};
    Options AgreesToInvoices{*this, "Czy kontrahent wyraził zgodę na wystawianie faktur w postaci elektronicznej?", FK1.CZY_ZGODA_NA_FAKT,
                             answers};
};

}

std::string FILTRKONTRAHENTA()
{
    GLOBALREQUEST = 0;
    return FiltrKontrahenta{}.Run() == completed ? BUDUJFILTRKONTRAHENTA() : "";
}
