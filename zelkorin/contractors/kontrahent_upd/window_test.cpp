#include "platform/common/printouts/papers.hpp"
#include "platform/procedures/contractors/accounts.hpp"
#include "platform/procedures/outside/fixture.hpp"
#include "platform/sample/empty.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/settings.hpp"
#include "platform/testing/shown.hpp"
#include "zelkorin/contractors/kontrahent_brw/fixture.hpp"
#include <gmock/gmock.h>

namespace {
using testing::HasSubstr;

constexpr auto goodNip = "123-456-32-18";

struct ContractorForm : ContractorListFixture {
    void add(text contractor = "Nowa Firma")
    {
        browse();
        desk.key(Key::Insert);
        desk.type("Nazwa", contractor);
        desk.press("Odbiorca");
        desk.type("NIP", goodNip);
    }
    void edit(text contractor, int key = Key::F2)
    {
        browse();
        standOn(contractor);
        desk.key(key);
    }
    std::string stored(text contractor, const std::string& columns)
    {
        return shown(db.query("select " + columns + " from KONTRAHENT k where NAZWA={}", contractor));
    }
    std::string allRows()
    {
        std::string counts;
        for (text table : {"KONTRAHENT", "KONTAKT", "MIEJSCE_DOSTAWY", "ADRESY_KONTRAHENTA", "RACHUNEK_KONTRAHENTA", "CENNIK_KONTRAHENTA"})
            counts += std::to_string(count(table)) + " ";
        return counts;
    }
    void fillLists()
    {
        const std::string typedName = desk.field("Nazwa");
        desk.type("Kod pocztowy", "62200");
        desk.type("Ulica, lokal", "ul. Długa 1");
        desk.press("Kopiuj do historii");
        desk.answer("do historii adresu?", "Tak");
        desk.key(Key::Alt + '8');
        desk.key(Key::Insert);
        EXPECT_EQ(desk.title(), "Dodawanie adresu dostawy");
        desk.key(Key::Esc);
        desk.press("Z adresu");
        desk.answer("utworzyć miejsce dostawy?", "Tak");
        desk.press("Domyślne");
        desk.press("Dodaj kontakt");
        desk.type("Imię", "Jan");
        desk.key(Key::F10);
        desk.press("Rachunki bankowe");
        desk.key(Key::Insert);
        desk.fill("Numer rachunku", "DE00 1234");
        desk.key(Key::F10);
        desk.key(Key::Esc);
        desk.key(Key::Ctrl + 'A');
        desk.key(Key::Insert);
        desk.key(Key::Enter);
        EXPECT_EQ(desk.field("Kontrahent"), typedName);
        desk.fill("Cena netto", "150");
        desk.key(Key::F10);
        desk.key(Key::Esc);
    }
};

TEST_F(ContractorForm, ANewOneIsStoredWithAllItHasAndCanBeTradedWith)
{
    USTAWPARAMKONF("s", "DomFormPlat", "przelew");
    USTAWPARAMKONF("s", "EmailDoRaportow", "wszystkich kontaktów");
    USTAWPARAMKONF("s", "URLLokNaMapie", "https://mapa.example/");
    add("O'Brien i Syn");
    EXPECT_EQ(desk.title(), "Dodawanie kontrahenta");
    fillLists();
    for (text page : {"2) Dane handlowe", "3) Dane handlowe c.d. - program lojalnościowy", "4) Uwagi, inne", "8) Dostawy", "6) Adres hist.",
                      "7) Korespondencja", "5) Adres aktualny"}) {
        desk.press(page);
        EXPECT_EQ(desk.flaws(), "") << page;
        desk.picture("contractor-form-" + std::string(page.substr(0, 1)));
    }
    desk.key(Key::F10);

    EXPECT_EQ(desk.selected(name), "O'Brien i Syn");
    EXPECT_EQ(stored("O'Brien i Syn", "NAZWA_PELNA, KOD_POCZTOWY, MIEJSCOWOSC, POWIAT, FORMA_PLATNOSCI, TERMIN_NALEZNOSCI > 0, PRIORYTET,"
                                      " KTORY_MAIL_DO_RAPORTOW, ID_GRUPY, ID_PLATNIKA = ID_KONTRAHENTA, SEMAFOR is null, FLAGA_STANU"),
              "O'Brien i Syn|62-200|Gniezno|gnieźnieński|przelew|1|2|2|1|1|1|0");
    EXPECT_EQ(stored("O'Brien i Syn", "(select ULICA_LOKAL from MIEJSCE_DOSTAWY where ID_MIEJSCA_DOSTAWY = k.ID_MIEJSCA_DOSTAWY_DOM),"
                                      " (select NIP from ADRESY_KONTRAHENTA where ID_KONTRAHENTA = k.ID_KONTRAHENTA),"
                                      " (select NAZWISKO from KONTAKT where ID_KONTRAHENTA = k.ID_KONTRAHENTA),"
                                      " (select count(*) from RACHUNEK_KONTRAHENTA r where ID_KONTRAHENTA = k.ID_KONTRAHENTA"
                                      " and OPIS = 'Rachunek wirtualny' and ID_RACHUNKU is not k.ID_RACHUNKU and "
                                          + isOurAccount("r") + "), VAT_CZYNNY"),
              "ul. Długa 1|123-456-32-18|O'Brien i Syn|1|1");
    EXPECT_THAT(stored("O'Brien i Syn", "KTO_WPISAL"), testing::ContainsRegex("2024.* [0-9]{2}:[0-9]{2}:[0-9]{2}$"));
    desk.company.issue({{sample::cement}}, {.contractor = db.value<ref>("select max(ID_KONTRAHENTA) from KONTRAHENT")});
    EXPECT_THAT(inconsistencies(db), testing::IsEmpty());
}

TEST_F(ContractorForm, TheListGivesItsGroupAndThenLogsAndTellsItsSlots)
{
    slot("XGKLYD2", "update KONTRAHENT set UWAGI = 'dodano ' || $CzyDodano where ID_KONTRAHENTA = $IdObiektu");
    browse();
    desk.press("3) Grupy cenowe");
    desk.choose("Wykonawcy", "Grupy cenowe kontrahentów");
    desk.key(Key::Insert);
    desk.type("Nazwa", "Nowa");
    desk.press("Dostawca");
    desk.type("NIP", goodNip);
    desk.key(Key::F10);
    EXPECT_EQ(stored("Nowa", "ID_GRUPY, ID_KLASYFIKACJI, UWAGI"), "3|1|dodano 1");
    EXPECT_EQ(shown(db.run("select OPERACJA, NAZWA from LOG_ZMIAN where OBIEKT='KONTRAHENT'")), "1|Nowa-123-456-32-18");
}

TEST_F(ContractorForm, ACancelledNewOneLeavesNothing)
{
    const std::string before = allRows();
    add();
    fillLists();
    EXPECT_NE(allRows(), before);
    desk.press("Anuluj");
    EXPECT_EQ(allRows(), before);
}

TEST_F(ContractorForm, EachCheckStopsAtItsFieldAndKeepsWhatWasTyped)
{
    struct Case {
        text field, wrong, message, button, focus, right;
    };
    const std::string takenNip = "PL " + stored("Budomex", "NIP");
    change(sample::customer, "KOD_KRESKOWY='K1'");
    const Case cases[] = {
        {"Nazwa", "", "Nazwa kontrahenta powinna być wypełniona.", "Nie", "Nazwa", "Nowa"},
        {"Nazwa", "budomex", "Kontrahent budomex już istnieje w kartotece!", "", "Nazwa", "Nowa"},
        {"Kod kreskowy", "K1", "o wprowadzonym kodzie kreskowym!", "", "Nazwa", ""},
        {"E-mail", "biuro@firma2.example", "Istnieje już kontrahent Budomex o wprowadzonym adresie e-mail!", "Nie", "E-mail", ""},
        {"E-mail", "biuro@firma", "Niepoprawny adres e-mail", "", "E-mail", "a@b.pl; c@d.pl"},
        {"Numer NIP", "", "Nie wprowadzono NIP-u kontrahenta.", "Nie", "NIP", goodNip},
        {"Numer NIP", "1234563219", "Numer NIP jest niepoprawny.", "Nie", "NIP", goodNip},
        {"Numer NIP", takenNip, "ma już kontrahent Budomex.", "Nie", "NIP", goodNip},
        {"Konto FK", "0", "nie może być zerowe!", "", "Konto FK", "99999"},
        {"Konto FK", "100000", "100000 spoza zakresu puli!", "", "Konto FK", "99999"},
        {"Konto FK", "2", "Istnieje już kontrahent o podanym numerze konta FK!", "", "Konto FK", "99999"},
    };
    add();
    for (const Case& one : cases) {
        SCOPED_TRACE(one.message);
        desk.fill(one.field, one.wrong);
        desk.key(Key::F10);
        desk.answer(one.message, one.button);
        EXPECT_EQ(desk.focus(), one.focus);
        EXPECT_EQ(desk.field(one.field), one.wrong);
        desk.type(one.field, one.right);
    }
    desk.press("Bez grupy cenowej");
    desk.key(Key::F10);
    desk.answer("musi należeć do jednej z grup!");
    desk.press("Odbiorca");
    desk.key(Key::F10);
    desk.answer("Proszę zaznaczyć pole Dostawca, Odbiorca lub Operator płatności!");
    desk.press("Dostawca");
    desk.press("Handlowiec");
    desk.key(Key::Esc);
    desk.key(Key::F10);
    desk.answer("pomimo braku wybrania grupy cenowej?", "Tak");
    desk.answer("Proszę wybrać handlowca!");
    desk.press("Handlowiec");
    desk.key(Key::F10);
    desk.answer("pomimo braku wybrania grupy cenowej?", "Tak");
    EXPECT_EQ(stored("Nowa", "KOD_KONTRAHENTA, ID_GRUPY is null, DOSTAWCA"), "99999|1|1");
}

TEST_F(ContractorForm, APersonWithoutANameIsKnownByThePesel)
{
    add("");
    desk.type("NIP", "");
    desk.press("Mały podatnik");
    desk.press("Podlega ewidencji PESEL");
    EXPECT_FALSE(desk.enabled("Mały podatnik"));
    desk.type("PESEL", "44051401359");
    desk.key(Key::F10);
    desk.answer("powinna być wypełniona", "Tak");
    EXPECT_EQ(stored("44051401359", "NAZWA_PELNA, PLATNIK_VAT, MP, VAT_CZYNNY"), "|0|0|0");
}

TEST_F(ContractorForm, PeselChosenByMistakeLeavesTheMarksOfATaxpayer)
{
    db.execute("update KONTRAHENT set PLATNIK_VAT=1, MP=1, VAT_CZYNNY=0 where NAZWA='Budomex'");
    edit("Budomex");
    desk.press("Podlega ewidencji PESEL");
    desk.press("Podlega ewidencji NIP");
    desk.key(Key::F10);
    EXPECT_EQ(stored("Budomex", "PLATNIK_VAT, MP, VAT_CZYNNY"), "1|1|0");
}

TEST_F(ContractorForm, APostcodeAndATaxNumbersPrefixAreThoseOfATypedCountry)
{
    edit("Budomex");
    desk.press("kontrahent UE");
    for (auto [country, written] : {std::pair("de", "DE 15230"), {"PL", "PL 15-230"}}) {
        desk.type("Kraj", country);
        desk.type("Kod pocztowy", "15230");
        EXPECT_EQ(desk.field("Prefiks") + " " + desk.field("Kod pocztowy"), written);
    }
    desk.key(Key::Esc);
    desk.answer("");
}

TEST_F(ContractorForm, ProducersAreRenamedOnlyWithAStoredContractor)
{
    db.execute("update ARTYKUL set PRODUCENT='Budomex' where ID_ARTYKULU={}", sample::cement);
    slot("XGKOPZ1", "select $KonNazwaSkrocona <> 'Zakazana'");
    edit("Budomex");
    for (text renamed : {"Zakazana", "Budomex II"}) {
        EXPECT_EQ(count("ARTYKUL where PRODUCENT='Budomex'"), 1);
        desk.fill("Nazwa", renamed);
        desk.key(Key::F10);
        desk.answer("Czy zmienić dla artykułów nazwę producenta z", "Tak");
    }
    EXPECT_EQ(count("ARTYKUL where PRODUCENT='Budomex II'"), 1);
    EXPECT_EQ(stored("Budomex II", "KTO_POPRAWIL <> '', ID_UZYTKOWNIKA_POPRAWIL"), "1|5204718");
}

TEST_F(ContractorForm, SlotsWriteOnlyBeforeAndLearnTheOutcome)
{
    slot("XGKODO1", "select 1, 'DE' as SymbolKraju, 'X' as NIP, 'trasa 7' as KontrahentPole09");
    slot("XGKODO2", "select 1, 'Berlin' as Miejscowosc");
    slot("XGKOAA1", "select $Miejscowosc <> 'Zostań'");
    slot("XGKOAZ2", "update FIRMA set NR_FK_PULA_DO = 500 + $CzyDodano * 10 + $CzyPoprawiono");
    db.run("insert into KLASYFIKATOR_POLE (KOD_KLAS_GRUPY, NUMER_POLA, NAZWA_POLA, CZY_AKTYWNE) values ('Kontrahent', 9, 'Trasa', 1)");
    add();
    EXPECT_EQ(desk.field("Kraj") + desk.field("Miejscowość"), "DE");
    desk.type("Miejscowość", "Zostań");
    desk.type("Kod pocztowy", "10115");
    desk.press("Anuluj");
    desk.key(Key::F10);
    EXPECT_EQ(stored("Nowa Firma", "KOD_POCZTOWY, POLE9, (select NR_FK_PULA_DO from FIRMA)"), "10115|trasa 7|510");
}

TEST_F(ContractorForm, TheSlotsOfListAndFormRunInTheirOrder)
{
    for (text event : {"LYD", "LYP", "LYU", "LYA", "ODO", "OPO", "OAO", "ODZ", "OPZ", "OAZ", "ODA", "OPA", "OAA"})
        for (char phase : {'1', '2'}) {
            const std::string code = std::string(event) + phase;
            slot("XGK" + code, "insert into STANOWISKO (NAZWA) values ('XGK" + code + "')");
        }
    const auto ran = [&] {
        const auto codes = db.value<std::string>("select group_concat(substr(NAZWA, 4), ' ') from"
                                                 " (select NAZWA from STANOWISKO where NAZWA like 'XGK%' order by ID_STANOWISKA)");
        db.run("delete from STANOWISKO");
        return codes;
    };
    add();
    desk.key(Key::F10);
    EXPECT_EQ(ran(), "LYD1 LYA1 ODO1 OAO1 ODO2 OAO2 ODZ1 OAZ1 ODZ2 OAZ2 LYD2 LYA2");
    desk.key(Key::F2);
    desk.key(Key::Esc);
    EXPECT_EQ(ran(), "LYP1 LYA1 OPO1 OAO1 OPO2 OAO2 OPA1 OAA1 OPA2 OAA2 LYP2 LYA2");
    desk.key(Key::Shift + Key::F2);
    desk.key(Key::Esc);
    desk.key(Key::Delete);
    desk.answer("Czy usunąć bieżącego kontrahenta?", "Tak");
    EXPECT_EQ(ran(), "LYU1 LYA1 LYU2 LYA2");
}

TEST_F(ContractorForm, ACopyAsksBeforeItIsGivenUp)
{
    edit("Budomex", Key::Shift + Key::Insert);
    desk.type("NIP", goodNip);
    desk.type("E-mail", "");
    desk.key(Key::Esc);
    desk.answer("Czy chcesz zapisać zmiany?", "Anuluj");
    desk.key(Key::Esc);
    desk.answer("Czy chcesz zapisać zmiany?", "Tak");
    EXPECT_EQ(stored("Budomex (kopia)", "NIP, SEMAFOR is null, KTO_WPISAL <> '', KTO_POPRAWIL <> ''"), "123-456-32-18|1|1|1");
}

TEST_F(ContractorForm, RightsAndViewingTakeFieldsAway)
{
    loginWith({"Kontr", "OKontr", "OKontrO", "OKontrD", "EKontr"});
    edit("Dom i Ogród");
    for (text control : {"Limit kupiecki", "Forma płatności", "Blokuj obrót magazynowy", "Wybierz: Klasyfikacja", "Wybierz: Grupa cenowa",
                         "Indywidualne ceny dla artykułów", "Rachunki bankowe"})
        EXPECT_FALSE(desk.enabled(control)) << control;
    desk.key(Key::Esc);

    desk.loginAs(sample::administrator);
    desk.key(Key::Shift + Key::F2);
    EXPECT_EQ(desk.title(), "Podgląd kontrahenta");
    for (text control : {"Zapisz", "Dodaj miejsce dostawy", "Domyślne", "Kopiuj do historii", "Wybierz: Kraj", "Wybierz: Płatnik", "VIES"})
        EXPECT_FALSE(desk.enabled(control)) << control;
    desk.press("Rachunki bankowe");
    EXPECT_FALSE(desk.enabled("Dodaj"));
    desk.key(Key::Esc);
    desk.press("Zamknij");
    EXPECT_EQ(desk.windows(), 1);
}

TEST_F(ContractorForm, HistoryHoldsOneAddressADayAndGivesBackWhatItHas)
{
    edit("Budomex");
    const std::string nip = desk.field("Numer NIP");
    desk.press("Dodaj adres historyczny");
    desk.type("Kraj", "xx");
    EXPECT_EQ(desk.title(), "Kraje");
    desk.key(Key::Esc);
    EXPECT_EQ(desk.focus(), "Kraj");
    desk.type("Kraj", "pl");
    desk.type("Kod pocztowy", "45-005");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("contractor-history");
    desk.key(Key::F10);
    desk.answer("Pola nazwy, kodu, miejscowości, ulicy nie zostały wypełnione.", "Tak");
    desk.press("Kopiuj do adresu");
    desk.answer("zaktualizować pełną nazwę", "Tak");
    EXPECT_EQ(desk.field("Miejscowość") + " " + desk.field("Numer NIP"), "Opole " + nip);
    desk.press("Kopiuj do historii");
    desk.answer("do historii adresu?", "Tak");
    desk.answer("więcej niż 1 adres o tej samej dacie");
}

TEST_F(ContractorForm, AChangedAddressIsKeptForTheDocumentsOfItsTime)
{
    const auto history = [&] {
        return shown(db.query("select {} - DATA_OD > 0, ULICA_LOKAL from ADRESY_KONTRAHENTA where ID_KONTRAHENTA={} order by 1 desc",
                              TODAY(), sample::customer));
    };
    const std::string before = stored("Budomex", "ULICA_LOKAL");
    for (text street : {"ul. Nowa 7", "ul. Nowa 8"}) {
        edit("Budomex");
        desk.type("Ulica, lokal", street);
        desk.key(Key::F10);
        desk.key(Key::Esc);
        EXPECT_EQ(history(), "1|" + before + "; 0|" + std::string(street));
    }
}

TEST_F(ContractorForm, AnInvoiceIsPrintedAsItWasIssuedAlsoWhenItsBuyerMovesLaterThatDay)
{
    sample::InvoiceClerk biller{db};
    const auto sell = [&] { return biller.invoice({{sample::transport}}); };
    const auto printed = [](ref invoice) { return commercialPaper(invoice).parties[1].details; };
    const auto moveTo = [&](text street) {
        edit("Budomex");
        desk.type("Ulica, lokal", street);
        desk.key(Key::F10);
        desk.key(Key::Esc);
    };
    const ref first = sell();
    const std::string before = printed(first);
    moveTo("ul. Nowa 7");
    const ref second = sell();
    moveTo("ul. Nowa 8");
    EXPECT_EQ(printed(first), before);
    EXPECT_THAT(printed(second), HasSubstr("ul. Nowa 7"));
    EXPECT_THAT(printed(sell()), HasSubstr("ul. Nowa 8"));
    biller.change(first);
    biller.cancel(first);
    EXPECT_EQ(printed(first), before);
    biller.change(first);
    biller.approve(first);
    EXPECT_THAT(printed(first), HasSubstr("ul. Nowa 8"));
}

TEST_F(ContractorForm, AFormerNameIsKeptForAPayerAndForDocumentsOlderThanTheHistory)
{
    const ref payer = desk.company.contractor("Centrala");
    db.execute("update KONTRAHENT set NAZWA_PELNA='', NIP={} where ID_KONTRAHENTA={}", goodNip, payer);
    db.execute("update DOKUMENT_HANDLOWY set ID_PLATNIKA={}, DATA_WYSTAWIENIA={} where ID_DOKUMENTU_HANDLOWEGO=1", payer, TODAY() - 30);
    db.execute("insert into ADRESY_KONTRAHENTA (ID_KONTRAHENTA, DATA_OD, NAZWA_PELNA) values ({},{},'Centrala')", payer, TODAY() - 5);
    edit("Centrala");
    desk.type("Nazwa", "Holding");
    desk.key(Key::F10);
    desk.answerWith("");  // Esc at the question about the producer's name
    EXPECT_EQ(desk.title(), "Edycja kontrahenta");
    desk.key(Key::F10);
    desk.answer("nazwę producenta", "Nie");
    desk.key(Key::Esc);
    EXPECT_EQ(shown(db.query("select {} - DATA_OD, NAZWA_PELNA from ADRESY_KONTRAHENTA where ID_KONTRAHENTA={} order by DATA_OD", TODAY(),
                             payer)),
              "30|Centrala; 5|Centrala; 0|Holding");
}

TEST_F(ContractorForm, ADeletedPlaceIsNoDefaultAndAUsedOneStays)
{
    db.run("insert into DOSTAWA (ID_MIEJSCA_DOSTAWY) values (1)");
    edit("Dom i Ogród");
    desk.press("Usuń miejsce dostawy");
    desk.answer("Nie można usunąć miejsca dostawy");
    db.run("delete from DOSTAWA");
    desk.press("Usuń miejsce dostawy");
    desk.answer("usunąć wybrany zapis?", "Tak");
    EXPECT_EQ(stored("Dom i Ogród", "ID_MIEJSCA_DOSTAWY_DOM is null"), "1");
    desk.press("Anuluj");
    desk.answer("zostaną cofnięte", "Tak");
    EXPECT_EQ(stored("Dom i Ogród", "ID_MIEJSCA_DOSTAWY_DOM"), "1") << "the form was not saved";
}

TEST_F(ContractorForm, TheRegisterFillsTheFormOnlyWhenSomebodyAnswers)
{
    add();
    desk.press("pobierz dane z GUS");
    desk.answer("Dane z GUS nie zostały pobrane.");

    ScriptedProvider provider;
    provider.firms = {
        {.name = "Żagiel", .nip = "5260250995", .town = "Gdynia", .postcode = "81-001", .street = "ul.  Morska", .flat = "2"}};
    desk.type("REGON", "630303023");
    desk.type("Telefon", "61 123");
    desk.press("pobierz dane z GUS");
    desk.keys("5260250995");
    desk.key(Key::Enter);
    desk.picture("contractor-gus");
    desk.key(Key::Enter);
    desk.scan("590123");
    desk.scan("590999");
    desk.answer("Czy zastąpić istniejący?", "Nie");
    desk.key(Key::F10);
    EXPECT_EQ(stored("Żagiel", "NIP, SYM_KRAJU, ULICA_LOKAL, KOD_KRESKOWY, REGON, TELEFON_FIRMOWY"),
              "5260250995|PL|ul. Morska 2|590123|630303023|61 123");
}

TEST_F(ContractorForm, APaymentFormMustBeInTheDictionary)
{
    edit("Budomex");
    desk.type("Forma płatności", "przelw");
    EXPECT_EQ(desk.title() + ": " + desk.selected("Nazwa"), "Formy płatności: przelew");
    desk.choose("gotówka");
    desk.key(Key::Enter);
    desk.key(Key::F10);
    EXPECT_EQ(stored("Budomex", "FORMA_PLATNOSCI"), "gotówka");
    desk.key(Key::F2);
    desk.fill("Forma płatności", "PRZELEW");
    desk.key(Key::F10);
    EXPECT_EQ(stored("Budomex", "FORMA_PLATNOSCI, TERMIN_NALEZNOSCI"), "przelew|14");
    desk.key(Key::F2);
    desk.fill("Forma płatności", "GOTÓWKA");
    desk.key(Key::Tab);
    desk.fill("Forma płatności", "Gotówka");
    desk.key(Key::Tab);
    EXPECT_EQ(desk.field("Forma płatności") + desk.field("Termin należności"), "gotówka0");
    desk.fill("Termin należności", "3");
    desk.type("Forma płatności", "got");
    desk.key(Key::F10);
    EXPECT_EQ(stored("Budomex", "FORMA_PLATNOSCI, TERMIN_NALEZNOSCI"), "gotówka|3");
}

TEST_F(ContractorForm, NobodyIsPaidToTheAccountByWhichHePaysUs)
{
    add("Nowa");
    desk.key(Key::F10);
    const ref contractor = db.value<ref>("select max(ID_KONTRAHENTA) from KONTRAHENT");
    const auto usual = [&] { return stored("Nowa", "(select OPIS from RACHUNEK_KONTRAHENTA r where r.ID_RACHUNKU = k.ID_RACHUNKU)"); };
    // An earlier edition made it the usual one.
    db.execute("update KONTRAHENT set ID_RACHUNKU = (select ID_RACHUNKU from RACHUNEK_KONTRAHENTA where ID_KONTRAHENTA = {})"
               " where ID_KONTRAHENTA = {}",
               contractor, contractor);
    db.execute("insert into RACHUNEK_KONTRAHENTA (ID_KONTRAHENTA, NUMER_RACHUNKU, OPIS) values ({}, 'DE89370400440532013000', 'jego')",
               contractor);
    EXPECT_EQ(usual(), "Rachunek wirtualny");
    completeOlderCompany(db);
    EXPECT_EQ(usual(), "jego");

    desk.key(Key::F2);
    desk.press("Rachunki bankowe");
    for (text described : {"wpłaty", "nasz"}) {
        desk.choose(described == "wpłaty" ? "Rachunek wirtualny" : "wpłaty");
        desk.key(Key::F2);
        desk.fill("Opis", described);
        if (described == "nasz") desk.press("Domyślny");
        desk.key(Key::F10);
    }
    desk.answer("Na rachunek wirtualny kontrahent płaci nam");
}

TEST_F(ContractorForm, TheRetailContractorKeepsTheNameByWhichItIsFound)
{
    edit("Sprzedaż detaliczna");
    for (text control : {"Nazwa", "Pełna nazwa", "Konto FK", "Rachunki bankowe", "pobierz dane z GUS"})
        EXPECT_FALSE(desk.enabled(control)) << control;
}

TEST_F(ContractorForm, TheShopNeedsATaxNumberAndAnAddress)
{
    db.execute("insert into TORVAN_V5N_SYSTEMY (ID_FIRMY, TypSystemu) values ({}, 'B2B')", sample::company);
    add();
    desk.type("NIP", "");
    desk.press("dostępny w Brivel B2B");
    desk.answer("NIP musi być wypełniony");
    desk.keys(goodNip);
    desk.key(Key::F10);
    desk.answer("Adres e-mail musi być wypełniony!");
    desk.keys("sklep@firma.example");
    desk.key(Key::F10);
    EXPECT_EQ(stored("Nowa Firma", "DOSTEPNY_W_B2B, ADRES_EMAIL"), "1|sklep@firma.example");
}

TEST_F(ContractorForm, ProfileInterestTableAndAPastedPostcodeAreStoredAndCleared)
{
    db.run("insert into TORVAN_PROFILE_USTAWIEN (NAZWA, RODZAJ) values ('Sieć', 'XML')");
    db.run("insert into TABELA_ODSETEK (NAZWA) values ('Karne')");
    const std::string columns = "KOD_POCZTOWY, (select NAZWA from TABELA_ODSETEK where ID_TABELI_ODSETEK = k.ID_TABELI_ODSETEK),"
                                " (select count(*) from TORVAN_PROFIL_USTAWIEN_KONTRAHENTA where ID_KONTRAHENTA = k.ID_KONTRAHENTA)";
    edit("Budomex");
    desk.clipboard = "SW1A 1AA";
    desk.key(Key::Alt + 'C');
    desk.key(Key::Ctrl + 'V');
    desk.press("Wybierz: Domyślny wariant ustawień wymiany danych XML");
    desk.choose("Sieć");
    desk.key(Key::Enter);
    desk.type("Tabela odsetek", "nie ma");
    desk.key(Key::Esc);
    EXPECT_EQ(desk.focus(), "Tabela odsetek");
    desk.fill("Tabela odsetek", "nie ma");
    desk.key(Key::F10);
    EXPECT_EQ(desk.title(), "Tabele odsetek");
    desk.key(Key::Esc);
    desk.fill("Tabela odsetek", "karne");
    desk.key(Key::F10);
    EXPECT_EQ(stored("Budomex", columns), "SW1A 1AA|Karne|1");

    desk.key(Key::F2);
    desk.press("Bez wariantu ustawień");
    desk.fill("Tabela odsetek", "");
    desk.key(Key::F10);
    EXPECT_EQ(stored("Budomex", columns), "SW1A 1AA|null|0");
}

TEST_F(ContractorForm, TheHistoryKeyRecallsFieldsAndChoices)
{
    add();
    desk.pick("Priorytet zamówień", "wysoki");
    desk.key(Key::F10);
    desk.key(Key::Insert);
    for (int field = 0; field < 2; ++field) {
        desk.key(Key::Ctrl + Key::Quote);
        desk.key(Key::Tab);
    }
    desk.pick("Priorytet zamówień", "niski");
    desk.key(Key::Ctrl + Key::Quote);
    EXPECT_EQ(desk.field("Nazwa") + desk.field("Odbiorca") + desk.field("Priorytet zamówień"), "Nowa Firma1wysoki");
}

TEST_F(ContractorForm, DistinguishersFollowTheMaskAndHaveOneDefault)
{
    USTAWPARAMKONF("s", "MaskaWyrKontr", "##-??");
    add();
    desk.press("Wybierz: Wyróżnik");
    desk.key(Key::Insert);
    desk.key(Key::F10);
    desk.answer("Proszę wprowadzić nazwę!");
    desk.fill("Nazwa", "12ab");
    desk.key(Key::F10);
    desk.key(Key::F4);
    desk.picture("distinguishers");
    desk.key(Key::Insert);
    desk.fill("Nazwa", "12-AB");
    desk.key(Key::F10);
    desk.answer("Wyróżnik o podanej nazwie już istnieje.");
    desk.press("Anuluj");
    desk.key(Key::Enter);
    EXPECT_EQ(desk.field("Wyróżnik"), "12-ab");
    EXPECT_EQ(shown(db.run("select NAZWA from WYROZNIK_KONTRAHENTA where DOMYSLNY=1")), "12-ab");
}

TEST_F(ContractorForm, AGroupChangeWritesTheTickedFieldsOfTheMarkedAndFree)
{
    db.execute("insert into TORVAN_V5N_SYSTEMY (ID_FIRMY, TypSystemu) values ({}, 'B2B')", sample::company);
    change(sample::supplier, "ADRES_EMAIL=''");
    browse();
    for (text contractor : {"Budomex", "Cementownia Odra", "Dom i Ogród"}) mark(contractor);
    change(sample::regularCustomer, "SEMAFOR=2");
    desk.menu("Grupowa zmiana danych handlowych", name);
    desk.key(Key::F10);
    desk.answer("Proszę zaznaczyć pola do aktualizacji!");
    desk.press("Priorytet zamówień");
    desk.pick("Nowa wartość: Priorytet zamówień", "niski");
    desk.fill("Nowa wartość: Limit kupiecki", "500");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("contractor-group-change");
    for (text box : {"Zgoda na e-faktury", "Dostępny w Brivel B2B"}) desk.press(box);
    desk.pick("Nowa wartość: Dostępny w Brivel B2B", "Tak");
    desk.key(Key::F10);
    desk.answer("Pominięto zapisy, które są właśnie poprawiane:");
    const std::string columns = "PRIORYTET, LIMIT_KUPIECKI = 500, ZGODA_NA_FAKTURY_ELEKTRONICZNE, DOSTEPNY_W_B2B";
    EXPECT_EQ(stored("Budomex", columns), "3|0|2|1");
    EXPECT_EQ(stored("Cementownia Odra", columns), "3|0|2|0");
    EXPECT_EQ(stored("Dom i Ogród", columns), "2|0|0|0");
}

}
