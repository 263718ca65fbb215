#include "dokument/commercial.hpp"
#include "dokument/frame.hpp"
#include "dokument/order_list/zamowienie_brw/fixture.hpp"
#include "dokument/warehouse.hpp"
#include "kontrahent/orders.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/tables/zamowienie_v.hpp"
#include <fmt/format.h>

using namespace sample;
using testing::HasSubstr;

namespace {

TEST_F(OrderList, ShowsTheSampleOrdersWithTheirPositions)
{
    FILTRYDOSTEPU.ZAMOWIENIA = "";
    desk.open(ZAMOWIENIE_BRW);
    EXPECT_EQ(std::ranges::count(desk.rows(list), '\n'), 5);
    EXPECT_EQ(std::ranges::count(desk.rows("Zamówiono"), '\n'), 3);
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("zamowienia");
}

TEST_F(OrderList, EveryNodeShowsItsOrdersAsTheyChange)
{
    order("nowe");
    order("pilne", {{cement, 1}}, customer, "STAN_REALIZ='Z', PRIORYTET_ZAMOWIENIA=1");
    const ref done = order("gotowe", {{cement, 1}}, customer, "STAN_REALIZ='Z'");
    order("dostawa", {{cement, 1}}, supplier, "STATUS_ZAM='P'");
    order("czeka", {{transport, 1}}, supplier, "TRYBREJESTRACJI=10");
    desk.open(ZAMOWIENIE_BRW);
    const auto at = [&](text name, int nth = 1) {
        const auto node = std::ranges::find_if(ZAM_DRZEWKO, [&](const TreeNode& one) { return one.NAZWA == name && --nth == 0; });
        for (TreeNode& one : ZAM_DRZEWKO) one.POZIOM = std::abs(one.POZIOM);
        desk.choose("Wszystko w głównym rejestrze", tree);
        for (auto above = ZAM_DRZEWKO.begin(); above != node; ++above) desk.key(Key::Down);
        return numbers();
    };
    EXPECT_THAT(desk.rows(tree), testing::Not(HasSubstr("priorytecie")));
    EXPECT_EQ(numbers(), "nowe pilne gotowe dostawa");
    EXPECT_FALSE(desk.has("Z bufora"));
    EXPECT_EQ(at("od odbiorcy"), "nowe pilne gotowe");
    EXPECT_EQ(at("niezrealizowane"), "nowe");
    EXPECT_EQ(at("zrealizowane"), "pilne gotowe");
    EXPECT_EQ(at("o wysokim priorytecie", 3), "pilne");
    EXPECT_EQ(at("o średnim priorytecie", 3), "gotowe");
    EXPECT_EQ(at("potwierdzone", 2), "dostawa");
    db.execute("update ZAMOWIENIE set STAN_REALIZ='C' where ID_ZAMOWIENIA={}", done);
    EXPECT_EQ(at("częściowo zrealizowane"), "gotowe");
    EXPECT_EQ(at("od odbiorcy", 2), "");
    EXPECT_EQ(at("do dostawcy", 2), "czeka");

    desk.press("Z bufora");
    desk.answer("Proszę zaznaczyć zamówienia do przeniesienia");
    mark({"czeka"});
    desk.key(Key::Ctrl + 'B');
    say("Czy zatwierdzić zamówienie i przenieść z bufora do głównego rejestru?");
    EXPECT_EQ(numbers(), "");
    EXPECT_EQ(at("do dostawcy"), "dostawa czeka");
}

TEST_F(OrderList, DueFiltersAndCriteriaOutliveTheWindowUntilCleared)
{
    order("dziś", {{cement, 1}}, customer, sqlText("DATA_REALIZACJI={}", TODAY()));
    order("późno", {{cement, 1}}, customer, sqlText("DATA_REALIZACJI={}", TODAY() - 1));
    order("zamknięte", {{transport, 1}}, customer, sqlText("DATA_REALIZACJI={}, STATUS_ZAM='Y'", TODAY() - 1));
    order("dostawa", {{cement, 1}}, supplier, sqlText("DATA_REALIZACJI={}", TODAY() - 1));
    desk.open(ZAMOWIENIE_BRW);
    desk.press("Zamówienia niezrealizowane z terminem realizacji na dziś.");
    EXPECT_EQ(numbers(), "dziś");
    desk.press("Zamówienia niezrealizowane po terminie realizacji.");
    desk.key(Key::F8);
    desk.pick("Rodzaj zamówień", "od odbiorców");
    desk.key(Key::F10);
    desk.key(Key::Esc);
    desk.open(ZAMOWIENIE_BRW);
    EXPECT_EQ(numbers(), "późno");
    desk.key(Key::Ctrl + Key::F10);
    EXPECT_EQ(numbers(), "dziś późno zamknięte dostawa");
}

TEST_F(OrderList, TheFormTakesItsPresetsFromTheTreeAndTheContractorFilter)
{
    order("ZD", {{cement, 1}}, supplier);
    desk.open(ZAMOWIENIE_BRW);
    standOn("ZD");
    desk.key(Key::Shift + Key::F7);
    desk.choose("Bufor zamówień", tree);
    desk.key(Key::End);
    desk.press("Dodaj");
    EXPECT_EQ(shown(db.query("select TYP, TRYBREJESTRACJI, ID_KONTRAHENTA from ZAMOWIENIE where FLAGA_STANU=1")),
              shown(db.query("select 2, 10, {}", supplier)));
}

TEST_F(OrderList, ADuplicateTakesTheRateOfItsOwnDay)
{
    const ref source = order("EUR", {{paint, 10, 90}});
    db.execute("update POZYCJA_ZAMOWIENIA set CENA_NETTO_WAL=30 where ID_ZAMOWIENIA={}", source);
    db.execute("update ZAMOWIENIE set DOK_WAL=1, SYM_WAL='EUR', PRZELICZNIK_WAL=3, DATA_KURS_WAL=DATA-30 where ID_ZAMOWIENIA={}", source);
    db.execute("update KURS_WALUTY set KURS=4 where SYM_WALUTY='EUR'");
    const auto duplicated = [&](bool single) {
        const ref id =
            fromValue<ref>(db.call("WU_PowielZamowienia", GLO::ID_FIRMY, GLO::ID_MAGAZYNU, administrator, source, single).rows.at(0).at(0));
        return shown(db.query("select PRZELICZNIK_WAL, DATA-DATA_KURS_WAL, CENA_NETTO_WAL, CENA_NETTO, z.WARTOSC_NETTO from ZAMOWIENIE z"
                              " join POZYCJA_ZAMOWIENIA p on p.ID_ZAMOWIENIA=z.ID_ZAMOWIENIA where z.ID_ZAMOWIENIA={}",
                              id));
    };
    for (bool single : {true, false}) EXPECT_EQ(duplicated(single), "4|1|30|120|1200");
    USTAWPARAMKONF("s", "PropKursDzienRob", "Nie");
    EXPECT_EQ(duplicated(false), "3|30|30|90|900");
}

TEST_F(OrderList, ADuplicateReservesOnlyForWhoMayReserve)
{
    order("ZO", {{paint, 10, 90}});
    for (const decimal available : {30, 20}) {
        loginWith({"DZam", "DZamBufor", available == 30 ? "SYS" : "RezTowZam"});
        desk.open(ZAMOWIENIE_BRW);
        mark({"ZO"});
        desk.key(Key::Shift + Key::Insert);
        say("Czy powielić zaznaczone zamówienia?");
        EXPECT_EQ(clerk.available(paint), available);
        desk.key(Key::Esc);
    }
}

TEST_F(OrderList, ADuplicateIsGoneUnlessSavedAndAChangeLeavesNoLock)
{
    order("ZO", {{paint, 10, 90}});
    desk.open(ZAMOWIENIE_BRW);
    const auto duplicate = [&] {
        standOn("ZO");
        desk.key(Key::Shift + Key::Insert);
        say("Czy powielić zamówienie nr ZO?");
    };
    duplicate();
    desk.key(Key::Esc);
    say("Czy chcesz zapisać", "Nie");
    EXPECT_EQ(numbers(), "ZO");
    EXPECT_EQ(clerk.available(paint), 30);
    duplicate();
    desk.key(Key::F10);
    EXPECT_THAT(desk.selected("Numer"), testing::StartsWith("ZO 00"));

    desk.key(Key::Ctrl + Key::F2);
    say("na aktualne z cennika?");
    desk.key(Key::F10);
    EXPECT_EQ(desk.selected("Wartość netto"), "1 000,00");
    desk.key(Key::Delete);
    say("Czy na pewno chcesz usunąć zamówienie nr ZO 00");
    EXPECT_EQ(numbers(), "ZO");
    EXPECT_THAT(inconsistencies(db), testing::IsEmpty());
}

TEST_F(OrderList, RightsHideValuesAndRefuseRequests)
{
    order("ZO", {{cement, 10}}, customer, "WARTOSC_NETTO=200, DOK_ZABLOKOWANY=1");
    order("ZD", {{cement, 10}}, supplier, sqlText("WARTOSC_NETTO=140, SEMAFOR={}, FLAGA_STANU=2", storeman));
    loginWith({"ArtykCenOZ", "EZam"});
    desk.open(ZAMOWIENIE_BRW);
    EXPECT_EQ(desk.rows(list, {"Numer", "Wartość netto"}), "ZO | \nZD | 140,00\n");
    standOn("ZO");
    EXPECT_EQ(desk.rows("Zamówiono", {"Cena netto", "Wartość brutto"}), " | \n");
    const std::pair<int, text> refusals[] = {
        {Key::Insert, "Brak uprawnień na dodawanie zamówień!"},
        {Key::Shift + Key::Insert, "Brak uprawnień na dodawanie zamówień!"},
        {Key::F2, "nie pozwalają na edycję zablokowanych zamówień!"},
        {Key::Delete, "Brak uprawnień na usuwanie zamówień!"},
        {Key::Ctrl + 'S', "Brak uprawnień na sumowanie zamówień!"},
        {Key::Ctrl + Key::Alt + 'G', "Brak uprawnień na dodawanie zamówień do dostawców !"},
    };
    for (auto [key, refusal] : refusals) {
        desk.key(key);
        desk.answer(refusal);
    }
    standOn("ZD");
    desk.key(Key::Ctrl + Key::F2);
    EXPECT_EQ(desk.question(), "");
    desk.key(Key::F2);
    desk.answer("zmieniane przez innego użytownika");
    operate("Realizacja na dokument handlowy");
    desk.answer("Brak uprawnień na realizację zamówień na dokumenty handlowe!");
    desk.key(Key::Esc);

    GLOFZ.FLAGAKWOTAZAM = 1;
    GLOFZ.KWOTAZAMDO = 1000;
    desk.open(ZAMOWIENIE_BRW);
    EXPECT_EQ(numbers(), "ZD");
}

TEST_F(OrderList, AnotherUserBeginsWithoutTheFilterOfTheOneBefore)
{
    order("ZO", {{cement, 10}});
    GLOFZ.FLAGAKWOTAZAM = 1;
    GLOFZ.KWOTAZAMDO = 1;
    loginWith({});
    desk.open(ZAMOWIENIE_BRW);
    EXPECT_EQ(numbers(), "ZO");
}

TEST_F(OrderList, RealizationIsRefusedForWhatCannotBeRealized)
{
    const std::pair<std::string, text> cases[] = {
        {"STAN_REALIZ='Z'", "już całkowicie zrealizowane"},
        {sqlText("SEMAFOR={}, FLAGA_STANU=2", administrator), "Zamówienie jest zablokowane (Administrator) - nie można"},
        {"TRYBREJESTRACJI=2", "zamówień anulowanych"},
        {"TRYBREJESTRACJI=1", "zamówień zamkniętych"},
        {sqlText("ID_KONTRAHENTA={}", blockedCustomer), "któremu zablokowano obrót"},
    };
    db.execute("update KONTRAHENT set POKAZUJ_OSTRZEZENIE=0");
    for (int nth = 0; const auto& [columns, refusal] : cases) order(fmt::format("z{}", ++nth), {{transport, 1}}, customer, columns);
    desk.open(ZAMOWIENIE_BRW);
    for (int nth = 0; const auto& [columns, refusal] : cases) {
        standOn(fmt::format("z{}", ++nth));
        operate("Realizacja na dokument magazynowy");
        desk.answer(refusal);
    }
}

TEST_F(OrderList, WhoMayNotReserveNorAddTheUsualDocumentIsToldAtOnce)
{
    order("ZO");
    loginWith({"DokMagRealZam", "DokHandlRealZam", "DDokHandl"});
    desk.open(ZAMOWIENIE_BRW);
    operate("Realizacja na dokument magazynowy");
    desk.answer("Brak uprawnień na dodawanie dokumentów wybranego typu!");
    db.execute("update UPRAWNIENIE set KOD='DDokMag' where KOD='DDokHandl' and ID_UZYTKOWNIKA={}", guest);
    desk.loginAs(guest);
    desk.open(ZAMOWIENIE_BRW);
    operate("Realizacja na dokument handlowy");
    desk.answer("Brak uprawnień na dodawanie dokumentów wybranego typu!");
    mark({"ZO"});
    for (text operation : {"Rezerwowanie asortymentu", "Wycofanie rezerwacji"}) {
        operate(operation);
        desk.answer("Brak uprawnień na rezerwację towaru!");
    }
    EXPECT_EQ(desk.title() + " " + stored("STAN_REALIZ, FLAGA_STANU, AUTO_REZERWACJA"), "Zamówienia N|0|1");
}

// The right to close stands for itself, but reaches no further than the right to change where that is limited.
TEST_F(OrderList, ClosingAndReservingKeepToTheOrdersThatTheUserMayTouch)
{
    order("cudze");
    order("własne", {{cement, 10}}, customer, sqlText("ID_UZYTKOWNIKA={}", guest));
    order("blokada", {{cement, 10}}, customer, sqlText("ID_UZYTKOWNIKA={}, DOK_ZABLOKOWANY=1", guest));
    loginWith({"EZam", "UstStatusZam", "RezTowZam"});
    db.execute("update UPRAWNIENIE set TYLKO_WLASNE=1 where KOD='EZam' and ID_UZYTKOWNIKA={}", guest);
    forgetRights();
    desk.open(ZAMOWIENIE_BRW);
    mark({"cudze", "blokada"});
    for (text operation : {"Zamknięcie zamówień", "Anulowanie zamówień", "Rezerwowanie asortymentu", "Wycofanie rezerwacji"}) {
        operate(operation);
        desk.answer("Dotyczy: ");
    }
    mark({"własne"});
    operate("Zamknięcie zamówień");
    say("Czy wykonać operację na pozostałych zaznaczonych?");
    say("jako zamknięte (status Y)?");
    EXPECT_EQ(stored("NUMER, STATUS_ZAM='Y'"), "cudze|0; własne|1; blokada|0");
    operate("Wycofanie zamknięcia");
    say("Czy wycofać status zamknięcia");
    desk.key(Key::Esc);

    loginWith({"UstStatusZam"});
    desk.open(ZAMOWIENIE_BRW);
    desk.key(Key::Ctrl + Key::F10);
    mark({"cudze"});
    operate("Zamknięcie zamówień");
    say("jako zamknięte (status Y)?");
    EXPECT_THAT(stored("NUMER, STATUS_ZAM='Y'"), testing::HasSubstr("cudze|1"));
}

TEST_F(OrderList, ASlotThatRefusesARealizationLeavesTheOrderFree)
{
    order("ZO");
    slot("XGZLPrzed1111_000_DHZAM_R", "select 0, 'nie dziś' as KOMUNIKAT");
    slot("XGMODRLZ1", "select 0, 'zdarzenie ' || $RodzajZdarzenia || $RozchodPrzychod || $RealizacjaFVzal || $IdKontrahenta as KOMUNIKAT");
    slot("XGZLPo1111_000_DMZAM_R", "select 1, 'po wszystkim' as KOMUNIKAT");
    desk.open(ZAMOWIENIE_BRW);
    operate("Realizacja na dokument handlowy");
    desk.answer("nie dziś");
    operate("Realizacja na dokument magazynowy");
    desk.answer(sqlText("zdarzenie 110{}", customer));
    EXPECT_EQ(stored("STAN_REALIZ, FLAGA_STANU"), "N|0");
    desk.key(Key::Esc);
    say("Czy chcesz zapisać", "Nie");
    desk.answer("po wszystkim");
    EXPECT_THAT(inconsistencies(db), testing::IsEmpty());
}

TEST_F(OrderList, ARealizationThatIsGivenUpLeavesNothingForTheNextDocument)
{
    set("u", "OstrzZamPrzyReal", "Kopiuj na dokument");
    order("ZO", {{cement, 2}}, regularCustomer, "UWAGI='Na budowę', DOK_WAL=1, SYM_WAL='EUR', PRZELICZNIK_WAL=4.3, DNI_PLATNOSCI=14");
    const auto ordinary = [this](std::function<void()> form, text table) {
        desk.open(std::move(form));
        return shown(db.query("select ID_KONTRAHENTA, trim(UWAGI), FLAGA_STANU from " + std::string(table) + " where FLAGA_STANU=1"))
               + desk.rows("Nazwa artykułu", {"Nazwa artykułu"});
    };
    const std::string untouched = sqlText("{}||1", customer);
    for (text operation : {"Realizacja na dokument magazynowy", "Realizacja na dokument handlowy"}) {
        desk.open(ZAMOWIENIE_BRW);
        operate(operation);
        EXPECT_EQ(stored("FLAGA_STANU"), "5");
        desk.key(Key::Esc);
        say("Czy chcesz zapisać", "Nie");
        EXPECT_EQ(stored("STAN_REALIZ, FLAGA_STANU"), "N|0");
        EXPECT_EQ(ordinary([] { POZYCJE_DOKUMENTU_MAGAZYNOWEGO_BRW(FormMode::create, false, {.type = "WZ", .contractor = customer}); },
                           "DOKUMENT_MAGAZYNOWY"),
                  untouched);
        desk.key(Key::Esc);
        EXPECT_EQ(
            ordinary([] { DOKUMENT_HANDLOWY_UPD(FormMode::create, CommercialPurpose::plain, "", {.type = "FV", .contractor = customer}); },
                     "DOKUMENT_HANDLOWY"),
            untouched);
        desk.key(Key::Esc);
    }
}

TEST_F(OrderList, AnOrderInEuroBecomesAnInvoiceInEuro)
{
    order("ZO", {{cement, 2, 43}}, customer, "DOK_WAL=1, SYM_WAL='EUR', PRZELICZNIK_WAL=4.3, DNI_PLATNOSCI=14");
    desk.open(ZAMOWIENIE_BRW);
    operate("Realizacja na dokument handlowy");
    EXPECT_EQ(shown(db.query("select DOK_WAL, DOK_WAL_KRAJOWY, SYM_WAL from DOKUMENT_HANDLOWY where FLAGA_STANU=1")), "1|1|EUR");
}

TEST_F(OrderList, AnAdvanceInvoiceTellsThatItLeavesOutBlockedArticles)
{
    order("ZO", {{cement, 1}, {paint, 1}}, customer, "OBLICZANIE_WG_CEN='Brutto', DNI_PLATNOSCI=14");
    db.execute("update ARTYKUL set ZABLOKOWANY=1 where ID_ARTYKULU={}", paint);
    desk.open(ZAMOWIENIE_BRW);
    operate("Realizacja na dokument handlowy wybranego typu");
    desk.press("faktura zaliczkowa");
    desk.press("Wybierz");
    say("Pominięte całkowicie zostaną pozycje zablokowane do obrotu", "Nie");
    EXPECT_EQ(desk.rows("", {"Nazwa artykułu"}), "Cement portlandzki 25 kg\n");
}

TEST_F(OrderList, MarkedOrdersAreReservedByUrgencyClosedReopenedAndDeleted)
{
    order("później", {{paint, 30}}, customer, sqlText("DATA_REALIZACJI={}", TODAY() + 9));
    order("pilnie", {{paint, 30}}, customer, sqlText("DATA_REALIZACJI={}", TODAY()));
    const auto reserved = [&] { return stored("(select ZAREZERWOWANO from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA=A.ID_ZAMOWIENIA)"); };
    desk.open(ZAMOWIENIE_BRW);
    operate("Wycofanie rezerwacji");
    desk.answer("Nie zaznaczono żadnych zamówień!");
    mark({"później", "pilnie"});
    operate("Wycofanie rezerwacji");
    say("Czy wycofać rezerwacje");
    EXPECT_EQ(clerk.available(paint), 40);
    operate("Rezerwowanie asortymentu");
    say("Czy wykonać rezerwację");
    EXPECT_EQ(reserved(), shown(db.query("select 10 union all select 30")));

    operate("Zamknięcie zamówień");
    say("jako zamknięte (status Y)?");
    EXPECT_EQ(desk.rows(list, {"S"}), "Y\nY\n");
    EXPECT_EQ(clerk.available(paint), 40);
    operate("Wycofanie anulowania");
    desk.answer("Proszę zaznaczyć tylko zamówienia anulowane!");
    operate("Wycofanie zamknięcia");
    say("Czy wycofać status zamknięcia");
    EXPECT_EQ(desk.rows(list, {"S"}), "N\nN\n");

    GLO::SKLEPINTERNETOWY = 1;
    operate("Zmiana statusu");
    desk.pick("Status do ustawienia", "wstrzymane");
    desk.press("dodaj komentarz");
    desk.fill("Komentarz", "O'Brien #1# prosi");
    desk.picture("zmiana_statusu");
    desk.key(Key::F10);
    EXPECT_EQ(desk.rows(list, {"S"}), "W\nW\n");
    EXPECT_EQ(db.value<int>("select count(*) from ZAMOWIENIE_STATUS where KOMENTARZ={}", "O'Brien #1# prosi"), 2);

    desk.key(Key::Delete);
    say("Czy na pewno chcesz usunąć 2 zaznaczone zamówienia?");
    say("Nie wszystkie zaznaczone zamówienia mogą być aktualnie widoczne");
    EXPECT_EQ(numbers(), "");
    EXPECT_EQ(clerk.available(paint), 40);
}

TEST_F(OrderList, PositionsOfTheHighlightedOrTheMarkedOrdersGoToTheClipboard)
{
    order("a", {{cement, 1}, {paint, 1}});
    order("b", {{cable, 1}});
    const auto clipped = [&] { return db.value<int>("select count(*) from TORVAN_SCHOWEK_POZYCJI_DOKUMENTU"); };
    desk.open(ZAMOWIENIE_BRW);
    standOn("b");
    operate("Kopiowanie pozycji do schowka");
    EXPECT_EQ(clipped(), 1);
    mark({"a"});
    standOn("b");
    operate("Kopiowanie pozycji do schowka");
    EXPECT_EQ(clipped(), 3);
    operate("Schowek pozycji");
    EXPECT_EQ(desk.title(), "Schowek pozycji dokumentu");
}

TEST_F(OrderList, TotalsCoverTheListedOrTheMarkedOrders)
{
    order("ZO", {{paint, 10, 100}});
    order("ZD", {{paint, 30, 55}}, supplier);
    desk.open(ZAMOWIENIE_BRW);
    desk.key(Key::Ctrl + 'S');
    const auto figures = [&](text line = "Zamówiono") {
        std::string all;
        for (const auto& control : desk.window().controls)
            if (control->tip.starts_with(line)) all += control->shown + ";";
        return replaced(all, " ", "");
    };
    EXPECT_EQ(figures(), "600,00;1000,00;1800,00;1650,00;1200,00;650,00;");
    EXPECT_FALSE(desk.enabled("tylko zamówienia zaznaczone"));
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("suma_zamowien");
    desk.key(Key::Esc);
    mark({"ZO"});
    desk.key(Key::Ctrl + 'S');
    EXPECT_EQ(figures(), "600,00;1000,00;0,00;0,00;-600,00;-1000,00;");

    // Dozens at 9.24 each: 0.8333 of one is ordered, 0.4167 realized and 0.1667 reserved.
    db.execute(
        "update POZYCJA_ZAMOWIENIA set CENA_NETTO=9.99, NARZUT=-7.5, PRZELICZNIK=12, ZREALIZOWANO=5, DO_REZERWACJI=5, ZAREZERWOWANO=2"
        " where ID_ZAMOWIENIA in (select ID_ZAMOWIENIA from ZAMOWIENIE where NUMER='ZO')");
    desk.key(Key::Esc);
    desk.key(Key::Ctrl + 'S');
    EXPECT_EQ(figures(), "600,00;7,70;0,00;0,00;-600,00;-7,70;");
    EXPECT_EQ(figures("Zrealizowano"), "300,00;3,85;0,00;0,00;-300,00;-3,85;");
    EXPECT_EQ(figures("Do rezerwacji") + figures("Zarezerwowano"), "300,00;3,85;300,00;3,85;120,00;1,54;120,00;1,54;");
}

TEST_F(OrderList, OrdersAreCopiedOnlyToSynchronisedWarehouses)
{
    order("ZO");
    db.execute("update ARTYKUL set INDEKS_KATALOGOWY='bliźniak' where ID_ARTYKULU in ({}, {})", cement,
               clerk.article("Cement", "Towar", secondWarehouse));
    db.execute("update MAGAZYN set WYROZNIK_SYNCHRONIZACJI=iif(ID_MAGAZYNU={}, '', 'A')", thirdWarehouse);
    desk.open(ZAMOWIENIE_BRW);
    operate("Kopiowanie do innego magazynu");
    say("Czy skopiować zamówienie nr ZO?");
    desk.answer("tylko jeśli włączona jest synchronizacja");
    desk.run([] { USTAWPARAMKONF("s", "SynchroArt", "Wspólne"); });
    operate("Kopiowanie do innego magazynu");
    say("Czy skopiować");
    desk.key(Key::F10);
    desk.answer("Proszę wybrać magazyn docelowy!");
    desk.press("Lista magazynów zsynchronizowanych");
    EXPECT_EQ(desk.rows("", {"Symbol"}), "MG\nSK\n");
    desk.choose("SK");
    desk.key(Key::Enter);
    desk.press("zastosuj numerację jak w magazynie docelowym");
    desk.picture("kopiowanie_zamowien");
    desk.key(Key::F10);
    EXPECT_EQ(stored("NUMER, ID_MAGAZYNU, UWAGI"), shown(db.query("select 'ZO', 1, '' union all select 'ZO', 2, 'Kopia zamówienia ZO'")));
    operate("Kopiowanie do innego magazynu");
    say("Czy skopiować");
    EXPECT_EQ(desk.field("zastosuj numerację jak w magazynie docelowym"), "0");
    EXPECT_NE(desk.field("Nazwa magazynu docelowego"), "");
}

TEST_F(OrderList, XmlComesBackIntoTheBufferWithoutWhatIsRefused)
{
    order("ZO", {{cement, 10, 18}, {transport, 1}}, customer, "NR_ZAMOWIENIA_KLIENTA='<7&8>'");
    const std::string path = documentPath("zamowienia", "xml");
    desk.open(ZAMOWIENIE_BRW);
    mark({"ZO"});
    operate("Eksport dokumentów do pliku XML");
    desk.answerWith(path);
    desk.answer("Zapisano plik");
    operate("Import dokumentów z pliku XML");
    desk.answerWith(path);
    desk.answer("są już w programie: ZO", "Tak");
    desk.answer("Czekają w buforze");
    db.execute("update ARTYKUL set ZABLOKOWANY=1 where ID_ARTYKULU={}", transport);
    operate("Import zamówień");
    desk.answerWith(path);
    desk.answer("są już w programie: ZO", "Tak");
    desk.answer("Obrót artykułem Transport został zablokowany!");
    desk.choose("Bufor zamówień", tree);
    EXPECT_EQ(desk.rows(list, {"Kontrahent", "Nr zam. klienta", "Wartość netto"}), "Budomex | <7&8> | 330,00\nBudomex | <7&8> | 180,00\n");
    EXPECT_EQ(clerk.available(cement), 140);
}

TEST_F(OrderList, XmlKeepsTheCurrencyAndItsPrices)
{
    const ref id = order("ZO", {{cement, 10, 21.5}}, customer, "DOK_WAL=1, SYM_WAL='EUR', PRZELICZNIK_WAL=4.3");
    db.execute("update POZYCJA_ZAMOWIENIA set CENA_NETTO_WAL=5, CENA_BRUTTO_WAL=6.15 where ID_ZAMOWIENIA={}", id);
    const std::string path = documentPath("zamowienia", "xml");
    desk.open(ZAMOWIENIE_BRW);
    mark({"ZO"});
    operate("Eksport dokumentów do pliku XML");
    desk.answerWith(path);
    desk.answer("Zapisano plik");
    for (text told : {"Czekają w buforze", "Nieznana waluta XXX!"}) {
        operate("Import dokumentów z pliku XML");
        desk.answerWith(path);
        desk.answer("są już w programie: ZO", "Tak");
        desk.answer(told);
        writeFile(path, replaced(readFile(path), "EUR", "XXX"));
    }
    desk.choose("Bufor zamówień", tree);
    EXPECT_EQ(desk.rows(list, {"Wal.", "Kurs wal.", "Wartość netto wal.", "Wartość netto"}), "EUR | 4,3000 | 50,00 | 215,00\n");
}

TEST_F(OrderList, EveryMarkedOrderNeedsTheRightOfItsSideToBeDeleted)
{
    order("ZO");
    order("ZD", {{cement, 1}}, supplier);
    db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD, ID_TYPU) values ({}, 'UGrupZam', 0), ({}, 'UZam', {})", guest, guest,
               type::ZO);
    desk.loginAs(guest);
    FILTRYDOSTEPU.ZAMOWIENIA = own;
    desk.open(ZAMOWIENIE_BRW);
    mark({"ZD", "ZO"});
    desk.key(Key::Delete);
    desk.answer("Brak uprawnień na usuwanie zamówień!");
    EXPECT_EQ(numbers(), "ZO ZD");
}

TEST_F(OrderList, SlotsHearOfEachRequestAndMayRefuseIt)
{
    const ref id = order("ZO", {{transport, 1}}, customer, "TRYBREJESTRACJI=10");
    const auto tells = [&](text code, text variables, int allows = 1) {
        slot(code, fmt::format("select {}, '{} ' || ($IdObiektu = {}) || ' ' || $Kontekst || ' ' || {} as KOMUNIKAT", allows, code,
                               std::int64_t(id), variables));
    };
    for (text code : {"XGZLYP1", "XGZLYA1"}) tells(code, "''");
    for (text code : {"XGZLYD1", "XGZLYU1"}) tells(code, "''", 0);
    tells("XGZLYP2", "$CzyPoprawiono");
    tells("XGZLYA2", "$RodzajZdarzenia || $CzyDodano || $CzyPoprawiono || $CzyUsunieto");
    tells("XGZLFB1", "$IleZaznZamowien");
    tells("XGZLFB2", "$ZBuforaOK");
    desk.open(ZAMOWIENIE_BRW);
    desk.choose("Bufor zamówień", tree);
    standOn("ZO");
    for (auto [key, refusing] : {std::pair<int, text>(Key::Insert, "XGZLYD1 1 202"), {Key::Delete, "XGZLYU1 1 202"}}) {
        desk.key(key);
        desk.answer(refusing);
        EXPECT_EQ(desk.question() + desk.title(), "Zamówienia");
    }
    desk.key(Key::F2);
    for (text told : {"XGZLYP1 1 202", "XGZLYA1 1 202"}) desk.answer(told);
    desk.key(Key::F10);
    for (text told : {"XGZLYP2 1 202 1", "XGZLYA2 1 202 2010"}) desk.answer(told);
    mark({"ZO"});
    desk.key(Key::Ctrl + 'B');
    say("Czy zatwierdzić zamówienie");
    for (text told : {"XGZLFB1 1 202 1", "XGZLFB2 1 202 1"}) desk.answer(told);
    EXPECT_EQ(stored("TRYBREJESTRACJI"), "0");
}

TEST_F(OrderList, SlotsLearnWhetherAnOrderWasAddedOrDeleted)
{
    order("ZO", {{transport, 1}});
    slot("XGZLYD2", "select 1, 'dodano ' || $CzyDodano as KOMUNIKAT");
    slot("XGZLYU2", "select 1, 'usunięto ' || $CzyUsunieto as KOMUNIKAT");
    desk.open(ZAMOWIENIE_BRW);
    desk.key(Key::Insert);
    desk.key(Key::Esc);
    desk.answer("dodano 0");
    standOn("ZO");
    for (auto [answer, done] : {std::pair<text, text>("Nie", "usunięto 0"), {"Tak", "usunięto 1"}}) {
        desk.key(Key::Delete);
        say("usunąć", answer);
        desk.answer(done);
    }
}

TEST_F(OrderList, PartnersAnswerGoesIntoTheHistoryAndProductsAreOrderedOnce)
{
    const ref product = clerk.article("Stół", "Produkt"), id = order("ZO", {{product, 4}});
    const std::string path = documentPath("partner", "csv");
    db.execute("update ARTYKUL set INDEKS_KATALOGOWY={} where ID_ARTYKULU={}", "\"Stół\";2", product);
    desk.open(ZAMOWIENIE_BRW);
    for (text told : {"Utworzono zleceń produkcyjnych: 1.", "nie ma produktów"}) {
        operate("Generowanie zleceń produkcyjnych");
        desk.answer(told);
    }
    mark({"ZO"});
    for (text operation : {"Drukowanie etykiet", "Drukowanie etykiet adresowych", "Wysłanie do kolektora danych"}) operate(operation);
    desk.key(Key::Ctrl + 'D');
    say("Czy wydrukować każdy z nich?", "Inny wydruk");
    say("czy zestawienie zamówień?", "Zestawienie");
    EXPECT_EQ(desk.opened.size(), 4u);

    operate("Wysłanie zamówień do partnera");
    desk.answerWith(path);
    desk.answer("Zapisano plik");
    writeFile(path, replaced(readFile(path), ";4;", ";3;"));
    operate("Wczytanie potwierdzeń partnera");
    desk.answerWith(path);
    desk.answer("w całości: 0, z innymi ilościami: 1.");
    EXPECT_THAT(db.value<std::string>("select KOMENTARZ from ZAMOWIENIE_STATUS where ID_ZAMOWIENIA={}", id), HasSubstr("3 z 4 szt"));
}

TEST_F(OrderList, RealizationsShowTheirDocumentsAndThePickerTheirOrders)
{
    const ref id = order("ZO", {{cement, 10, 20}}), issue = clerk.open(type::WZ), position = clerk.add(issue, {cement, 4});
    order("inne");
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ID_POZ_ZAM=(select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA"
               " where ID_ZAMOWIENIA={}) where ID_POZ_DOK_MAG={}",
               id, position);
    clerk.setQuantity(position, 5);
    clerk.approve(issue);
    desk.open(ZAMOWIENIE_BRW);
    standOn("ZO");
    EXPECT_EQ(desk.rowsOnTab("Nr dok. mag.", {"Nr dok. mag.", "Wartość netto"}), clerk.number(issue) + " | 100,00\n");
    desk.picture("zamowienia_realizacje");
    standOn("inne");
    EXPECT_EQ(desk.rows("Nr dok. mag."), "");

    std::string chosen;
    desk.open([&] { chosen = Zamowienie_wybierz(OrdersOffered::uninvoicedFromCustomers, customer, mainWarehouse); });
    EXPECT_EQ(desk.rows("", {"Numer"}), "ZO\n");
    desk.picture("zamowienie_wybierz");
    desk.key(Key::Enter);
    EXPECT_EQ(chosen, "ZO");

    byte response = 0;
    desk.open([&] {
        ZAMV.read(id);
        ZAMOWIENIE_WYBIERZ_SRC();
        std::tie(chosen, response) = std::pair(CLIP(ZAMV.NUMER), GLOBALRESPONSE);
    });
    desk.choose("inne");
    desk.key(Key::Enter);
    EXPECT_EQ(std::tuple(chosen, response), std::tuple("inne", completed));
}

TEST_F(OrderList, MarginCostsOwnReservationsThenFreeGoodsThenThePurchasePrice)
{
    order("pierwsze", {{cement, 90}});
    const ref id = order("ZO", {{cement, 70, 20}, {soldOut, 1, 70}});
    db.execute("update ARTYKUL set CENA_ZAKUPU_NETTO=15 where ID_ARTYKULU={}", cement);
    desk.open([&] { PrognozaMarzyZamowienia(id, 0, ""); });
    EXPECT_EQ(desk.rows("", {"Wartość netto", "Wartość n. zakupu", "Zysk netto"}), "1 400,00 | 970,00 | 430,00\n70,00 | 80,00 | -10,00\n");
    EXPECT_THAT(desk.field("Marża [%]"), HasSubstr("28,57"));
    EXPECT_THAT(desk.field("Informacja"), HasSubstr("Brak części towaru"));
    desk.picture("prognoza_marzy");
    desk.key(Key::Esc);
    desk.open([&] { PrognozaMarzyZamowienia(id, 0, sqlText("POZZV:ID_ARTYKULU={}", soldOut)); });
    EXPECT_THAT(desk.field("Marża [%]"), HasSubstr("-14,29"));
}

TEST_F(OrderList, ShopOrdersAreViewedAcceptedOrDeleted)
{
    desk.open(INT_ZAMOWIENIE_BRW);
    desk.picture("zamowienia_internetowe");
    desk.key(Key::Ctrl + 'A');
    desk.answer("Proszę zaznaczyć zamówienia, które należy zaakceptować!");
    const std::string gross = desk.selected("Wartość brutto");
    desk.key(Key::Shift + Key::F2);
    EXPECT_EQ(desk.rows("", {"LP"}), "1\n2\n");
    EXPECT_THAT(desk.field("Brutto"), HasSubstr(gross));
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("zamowienie_internetowe");
    desk.key(Key::Esc);
    // Since it was ordered.
    const auto ordered = db.value<ref>("select min(p.ID_ARTYKULU) from INT_POZYCJA_ZAMOWIENIA p join INT_ZAMOWIENIE z using (ID_ZAMOWIENIA)"
                                       " where z.NUMER = 'WWW/1041'");
    db.execute("update ARTYKUL set ZABLOKOWANY=1, RODZAJ='Produkt' where ID_ARTYKULU={}", ordered);
    db.execute("insert into PRODUKT_WARIANT (ID_WARIANTU, ID_ARTYKULU, DOMYSLNY) values (91, {}, 1)", ordered);
    desk.key(Key::Space);
    desk.key(Key::Ctrl + 'A');
    say("Czy na pewno chcesz zaakceptować");
    desk.choose("WWW/1042");
    desk.key(Key::Space);
    desk.press("Usuń zaznaczone");
    say("Czy na pewno chcesz usunąć");
    EXPECT_EQ(desk.rows("", {"Numer"}), "WWW/1043\n");
    desk.open(ZAMOWIENIE_BRW);
    EXPECT_EQ(desk.rows(list, {"Nr zam. klienta", "Wartość brutto"}), "WWW/1041 | " + gross + "\n");
    EXPECT_EQ(db.value<int>("select count(*) from POZYCJA_ZAMOWIENIA where ID_WARIANTU = 91"), 1);

    // Who sees only the contractors of a list sees no orders of others.
    loginWith({"Zam", "OKontr"});
    db.execute("update UPRAWNIENIE set ID_LISTY=77 where ID_UZYTKOWNIKA={} and KOD='OKontr'", guest);
    forgetRights();
    desk.open(INT_ZAMOWIENIE_BRW);
    EXPECT_EQ(desk.rows("", {"Numer"}), "");
}

}
