#include "dokument/retail/desk/fixture.hpp"
#include "platform/runtime/wholecode.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/passwords.hpp"

using namespace sample;
using testing::HasSubstr;

TEST_F(RetailDesk, SellsByScannerAndKeyboardAndGoesOnToTheNextReceipt)
{
    sitDown();
    EXPECT_FALSE(desk.enabled("Parag."));
    desk.scan(cementBarcode);
    desk.scan(screwsBarcode);
    enter("50");
    desk.scan(cementBarcode);
    EXPECT_EQ(desk.window().focus, desk.control("Ilość na pozycji").number);
    desk.key(Key::Plus);
    EXPECT_EQ(lines(), "Cement portlandzki 25 kg | 3,0000 | 73,80\nWkręt do drewna 4x40 | 50,0000 | 12,50\n");
    desk.key(Key::Divide);
    enter("20");
    desk.type("Rabat/Narzut [-/+]", "-10");
    EXPECT_EQ(due(), "65,50");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("detal");

    desk.key(Key::F10);
    enter("100");
    desk.key(Key::F10);
    EXPECT_EQ(sold(), "PR 0001/24|65.5|gotówka|1|0");
    EXPECT_EQ(simulation::rollSummary(), "sprzedaż 65,50\n");
    EXPECT_TRUE(desk.opened.empty());
    EXPECT_EQ(desk.field("Reszta"), "34,50");
    desk.picture("detal_reszta");
    EXPECT_EQ(lines() + due() + " " + desk.field("Rabat/Narzut [-/+]"), "0,00 0,00");
    desk.key(Key::Esc);
    EXPECT_EQ(desk.windows() + openReceipts(), 0);
    EXPECT_EQ(desk.company.stock(cement), 147);
}

TEST_F(RetailDesk, ADoubleClickOpensTheLineAndNotThePayment)
{
    sitDown();
    desk.scan(cementBarcode);
    desk.click("Cement portlandzki 25 kg", "Nazwa artykułu");
    const int list = desk.window().focus;
    desk.send({.gesture = screen::Gesture::DoubleClick, .control = list, .row = 0, .column = 1});
    EXPECT_THAT(desk.title(), HasSubstr("ozycj"));
    desk.key(Key::Esc);
    desk.closeBox();
    desk.answer("Czy zapisać zmiany na dokumencie?", "Nie");
}

TEST_F(RetailDesk, ReaderModesAndTheTouchKeyboardChangeTheScannedLine)
{
    sitDown();
    desk.scan(cementBarcode);
    desk.keys("5");  // not yet entered when the next scan comes
    desk.scan(screwsBarcode);
    const auto scanInNextMode = [&] {
        desk.key(Key::Ctrl + Key::F6);
        desk.scan(cementBarcode);
        return desk.rows("Nazwa artykułu", {"Ilość"});
    };
    for (text expected : {"4,0000\n1,0000\n", "4,0000\n1,0000\n", "1,0000\n1,0000\n", "1,0000\n1,0000\n1,0000\n"})
        EXPECT_EQ(scanInNextMode(), expected);

    desk.key(Key::Enter);
    desk.key(Key::Shift + 'K');
    for (text key : {"1", "2", "9", "Back", "Enter"}) desk.press(key);
    EXPECT_EQ(desk.rows("Nazwa artykułu", {"Ilość"}), "1,0000\n1,0000\n12,0000\n");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("detal_klawiatura");
    desk.type("Ilość na pozycji", "999");
    desk.answer("");
    EXPECT_EQ(desk.field("Ilość na pozycji"), "12");
    desk.type("Ilość na pozycji", "0");
    desk.answer("", "Tak");
    EXPECT_EQ(due(), "24,85");

    desk.key(Key::Esc);
    desk.answer("Czy zapisać zmiany na dokumencie?", "Nie");
    EXPECT_EQ(desk.windows() + openReceipts(), 0);
    sitDown();
    EXPECT_TRUE(desk.has("Back") && desk.has("Czytnik w trybie nowych pozycji (zmiana - Ctrl+F6)."));
}

TEST_F(RetailDesk, ATypedQuantityAsksAsItCrossesTheLeastStock)
{
    db.execute("update ARTYKUL set STAN_MINIMALNY=140 where ID_ARTYKULU={}", cement);
    sitDown();
    desk.scan(cementBarcode);
    const auto typed = [&](text quantity, text choice) {
        desk.type("Ilość na pozycji", quantity);
        desk.answer("stanu minimalnego o 10 szt.", choice);
        return desk.field("Ilość na pozycji");
    };
    EXPECT_EQ(typed("20", "Nie"), "1");
    EXPECT_EQ(typed("20", "Tak"), "20");
    desk.type("Ilość na pozycji", "21");
    EXPECT_EQ(desk.field("Ilość na pozycji"), "21");
}

TEST_F(RetailDesk, ARefusedQuantityOrPriceStopsThePayment)
{
    const struct {
        text field, typed, box, answer, shown;
        int leastStock = 0;
    } slips[] = {{"Ilość na pozycji", "999", "Na magazynie nie ma wystarczającej ilości", "", "1"},
                 {"Ilość na pozycji", "0", "Czy usunąć", "Nie", "1"},
                 {"Ilość na pozycji", "20", "stanu minimalnego", "Nie", "1", 140},
                 {"Cena brutto pozycji", "1", "cena zakupu", "", "24,60"},
                 {"Rabat/Narzut [-/+]", "-150", "Rabat nie może przekraczać 100%", "", "0,00"}};
    const std::function<void()> ways[] = {[&] { desk.key(Key::F10); }, [&] { desk.key(Key::Enter); }, [&] { desk.press("Parag."); }};
    set("s", "CenaZakSprz", "Blokuj");
    sitDown();
    desk.scan(cementBarcode);
    for (const auto& slip : slips)
        for (const auto& goOn : ways) {
            db.execute("update ARTYKUL set STAN_MINIMALNY={} where ID_ARTYKULU={}", slip.leastStock, cement);
            desk.fill(slip.field, slip.typed);
            goOn();
            desk.answer(slip.box, slip.answer);
            EXPECT_EQ(desk.title() + ": " + desk.focus() + " " + desk.field(slip.field),
                      "Sprzedaż detaliczna: " + std::string(slip.field) + " " + std::string(slip.shown));
        }
    desk.key(Key::F10);
    EXPECT_NE(desk.title(), "Sprzedaż detaliczna") << "once told, it is no trap";
    desk.key(Key::Esc);
}

TEST_F(RetailDesk, ThePictureFollowsTheCurrentLine)
{
    db.execute("insert into ARTYKUL_BLOB (INDEKS_KATALOGOWY, ZDJECIE) values ('MB-0001', cast('P1 2 2 1 0 0 1 ' as blob))");
    db.execute("update ARTYKUL set JEST_ZDJECIE=1 where ID_ARTYKULU={}", cement);
    const auto showsPicture = [&] { return std::ranges::any_of(desk.window().controls, [](auto& one) { return !one->bytes.empty(); }); };
    sitDown();
    desk.key(Key::Shift + 'Z');
    desk.scan(cementBarcode);
    EXPECT_TRUE(showsPicture());
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("detal_zdjecie");
    desk.scan(screwsBarcode);
    EXPECT_FALSE(showsPicture());
}

TEST_F(RetailDesk, AfterAnUnknownCodeTheCursorIsWhereTheCashierWantsIt)
{
    sitDown();
    for (text place : {"lista", "Wpisz szukany kod."}) {
        desk.fill("Wpisz szukany kod.", "nieznany");
        desk.key(Key::Enter);
        desk.answer("Nie znaleziono dostawy o podanym kodzie");
        EXPECT_EQ(desk.focus(), place);
        desk.press("Kursor");
        EXPECT_EQ(desk.focus(), "Wpisz szukany kod.");
    }
}

TEST_F(RetailDesk, ASuspendedReceiptKeepsItsBuyerAndTheNextIsAnonymous)
{
    sitDown();
    desk.key(Key::Alt + 'Z');
    desk.answer("Zawiesić można tylko taki dokument");
    pick(Key::F7, "Dom i Ogród");
    desk.scan(cementBarcode);
    const std::string before = due() + desk.field("Kontrahent (F7)") + desk.field("Płatność (F6)") + desk.field("Rabat/Narzut [-/+]");
    desk.key(Key::Alt + 'Z');
    EXPECT_EQ(desk.field("Kontrahent (F7)") + desk.field("Rabat/Narzut [-/+]"), "Sprzedaż detaliczna0,00");
    EXPECT_THAT(desk.rows("Kontrahent"), HasSubstr("Dom i Ogród"));

    desk.scan(screwsBarcode);
    desk.key(Key::Alt + 'E');
    desk.answer("Proszę go zatwierdzić lub zawiesić.");
    pay();
    EXPECT_TRUE(desk.has(reminder));
    desk.key(Key::Esc);
    desk.answer("Czy mimo to zakończyć?", "Nie");
    desk.key(Key::Alt + '3');
    desk.key(Key::Enter);
    EXPECT_EQ(due() + desk.field("Kontrahent (F7)") + desk.field("Płatność (F6)") + desk.field("Rabat/Narzut [-/+]"), before);
    EXPECT_EQ(openReceipts(), 1);
    desk.key(Key::Esc);
    desk.answer("Czy zapisać zmiany na dokumencie?", "Nie");
    EXPECT_EQ(openReceipts(), 0);
}

TEST_F(RetailDesk, ASuspendedReceiptKeepsTheNumberThatWasTyped)
{
    db.execute("update FORMAT_NUMERACJI set TRYB=2 where RODZAJ=4");
    sitDown();
    desk.scan(cementBarcode);
    desk.type("Numer", "PAR/7");
    desk.key(Key::Alt + 'Z');
    EXPECT_EQ(desk.field("Numer"), "");
    desk.key(Key::Alt + '3');
    desk.key(Key::Enter);
    EXPECT_EQ(desk.field("Numer"), "PAR/7");
    pay();
    EXPECT_THAT(sold(), testing::StartsWith("PAR/7|"));
}

TEST_F(RetailDesk, ARefusedCardOrAFailedPrinterLeavesTheReceiptOpenAndTheCardRefunded)
{
    simulation::connect({.DRUKARKA = Devices::receipts, .AWARIA = Devices::atEnd, .TERMINAL = Devices::asks});
    sitDown();
    desk.scan(cementBarcode);
    pick(Key::F6, "karta kredytowa");
    pay();
    desk.answer("Czy płatność kartą przyjęta?", "Nie");
    desk.key(Key::F10);
    desk.key(Key::F10);
    desk.answer("Czy płatność kartą przyjęta?", "Tak");
    desk.answer("awaria przy zamykaniu");
    desk.answer("została zwrócona");
    EXPECT_EQ(sold() + due(), "24,60");

    simulation::connect({.DRUKARKA = Devices::receipts, .TERMINAL = Devices::accepts});
    desk.key(Key::F10);
    desk.key(Key::F10);
    EXPECT_EQ(sold(), "PR 0001/24|24.6|karta kredytowa|1|0");
    EXPECT_EQ(simulation::rollSummary(),
              "odmowa terminala 24,60\nkarta 24,60\nparagon anulowany 0,00\nzwrot na kartę -24,60\nkarta 24,60\nsprzedaż 24,60\n");
}

TEST_F(RetailDesk, TakesCardAndEuroOnOneReceipt)
{
    simulation::connect({.DRUKARKA = Devices::receipts, .TERMINAL = Devices::accepts});
    sitDown();
    desk.scan(cementBarcode);
    enter("4");
    pick(Key::F6, "karta kredytowa");
    desk.key(Key::F10);
    enter("60");
    desk.key(Key::Insert);
    pick(Key::F6, "gotówka");
    pick(Key::F7, "EUR");
    desk.type("Kurs waluty", "4,0004");
    desk.type("Wpłata w walucie", "10");
    desk.key(Key::F10);
    desk.key(Key::F10);
    EXPECT_EQ(sold(), "PR 0001/24|98.4|karta kredytowa|1|0");
    EXPECT_EQ(simulation::rollSummary(), "karta 60,00\nsprzedaż 98,40\n");
    EXPECT_EQ(desk.field("Reszta"), "1,60");
    EXPECT_EQ(show("select KWOTA, PRZELICZNIK_WAL from DOKUMENT_FINANSOWY where KWOTA_WAL=10"), "40|4.0004");
    EXPECT_THAT(show("select TRESC from WYDRUK_FISKALNY"),
                testing::ContainsRegex("karta kredytowa +60,00.gotówka 10,00 EUR +40,00.Reszta +1,60"));
}

TEST_F(RetailDesk, PaymentsLeftOnAReceiptThatWasLoweredGiveChangeOnlyOutOfCash)
{
    simulation::connect({.DRUKARKA = Devices::receipts, .TERMINAL = Devices::accepts});
    sitDown();
    desk.scan(cementBarcode);
    enter("4");
    desk.key(Key::F10);
    enter("40");
    desk.key(Key::Insert);
    pick(Key::F6, "karta kredytowa");
    desk.key(Key::Enter);
    const auto approveAgainWith = [&](text quantity) {
        desk.key(Key::Esc);
        desk.type("Ilość na pozycji", quantity);
        desk.key(Key::F10);
        desk.key(Key::F10);
    };
    approveAgainWith("2");
    desk.answer("resztę można wydać tylko z gotówki");
    approveAgainWith("3");
    EXPECT_EQ(simulation::rollSummary(), "karta 58,40\nsprzedaż 73,80\n");
    EXPECT_EQ(desk.field("Reszta"), "24,60");
    EXPECT_EQ(show("select substr(NUMER,1,2), KWOTA from DOKUMENT_FINANSOWY where OPIS like '%PR 0001/24'"), "KP|15.4; IW|58.4");
}

TEST_F(RetailDesk, WithoutAPrinterARefusedCardIsReplacedOnTheApprovedReceipt)
{
    simulation::connect({.TERMINAL = Devices::refuses});
    sitDown();
    EXPECT_FALSE(desk.enabled("Fiskalizuj"));
    desk.scan(cementBarcode);
    pick(Key::F6, "karta kredytowa");
    pay();
    desk.answer("Terminal odrzucił");
    desk.answer("Czy zmienić formę płatności na inną?", "Tak");
    desk.choose("gotówka");
    desk.key(Key::Enter);
    EXPECT_EQ(sold(), "PR 0001/24|24.6|gotówka|0|0");
}

TEST_F(RetailDesk, AnInvoiceAsksForABuyerWhoAlsoGetsTheIssue)
{
    sitDown();
    desk.scan(cementBarcode);
    desk.key(Key::Ctrl + 'N');
    desk.key(Key::F10);
    desk.answer("Nie można wystawić paragonu w trybie netto!");
    pick(Key::F9, "Sprzedaż detaliczna");
    desk.answer("Aby wystawić fakturę proszę wybrać innego kontrahenta");
    desk.choose("Budomex");
    desk.key(Key::Enter);
    desk.answer("zaproponować ceny zgodnie z jego cennikiem?", "Nie");
    desk.key(Key::Enter);
    desk.key(Key::F10);
    EXPECT_THAT(sold(), testing::MatchesRegex("FV .*\\|24.6\\|przelew\\|1\\|24.6"));
    EXPECT_THAT(show("select TRESC from WYDRUK_FISKALNY"), testing::ContainsRegex("FAKTURA.*Nabywca"));
    EXPECT_EQ(db.value<ref>("select ID_KONTRAHENTA from DOKUMENT_MAGAZYNOWY order by ID_DOK_MAGAZYNOWEGO desc"), customer);
    EXPECT_EQ(desk.field("Ctrl+N Algorytm obliczania wartości dokumentu (netto/brutto)"), "Brutto");
}

TEST_F(RetailDesk, OnlyTheIssueIsMadeWhenAskedAndLeavesAThresholdToItsInvoice)
{
    db.execute("delete from PROGI_RABATOWE");
    db.execute("insert into PROGI_RABATOWE (ID_FIRMY, WARTOSC_OD, RABAT) values ({}, 20, -50)", company);
    set("u", "ProgiRabat");
    sitDown();
    desk.scan(cementBarcode);
    desk.key(Key::Ctrl + 'W');
    EXPECT_FALSE(desk.enabled("Fakt.") || desk.has("Fiskalizuj"));
    desk.key(Key::Ctrl + 'M');
    desk.answer("Proszę wyłączyć tryb wystawiania tylko WZ!");
    desk.press("WZ");
    EXPECT_EQ(sold() + simulation::rollSummary() + lines(), "");
    EXPECT_EQ(desk.company.stock(cement), 149);
    EXPECT_EQ(show("select WARTOSC_BRUTTO from DOKUMENT_MAGAZYNOWY order by ID_DOK_MAGAZYNOWEGO desc limit 1"), "24.6");
    EXPECT_EQ(show("select DATA_DH_WYMAGANA - {} from DOKUMENT_MAGAZYNOWY order by ID_DOK_MAGAZYNOWEGO desc limit 1", TODAY()), "0")
        << "it waits for its invoice";

    db.execute("update KONTRAHENT set BLOKOWANIE=Kontrahent::blocked where ID_KONTRAHENTA={}", customer);
    pick(Key::F7, "Budomex");
    desk.answer("Przekroczono limit kupiecki!");
    desk.scan(cementBarcode);
    desk.answer("Kwota limitu kupieckiego wynosi 0,00.");
}

TEST_F(RetailDesk, ALimitThatCashLiftedHoldsAgainForCreditAndAThresholdIsOfferedOnce)
{
    db.execute("update KONTRAHENT set BLOKOWANIE=4, LIMIT_KUPIECKI=1 where ID_KONTRAHENTA={}", customer);
    db.execute("delete from PROGI_RABATOWE");
    db.execute("insert into PROGI_RABATOWE (ID_FIRMY, WARTOSC_OD, RABAT) values ({}, 20, -50)", company);
    set("u", "ProgiRabat");
    sitDown();
    pick(Key::F7, "Budomex");
    for (text answer : {"Tak", "Nie"}) {
        desk.answer("Przekroczono limit kupiecki!");
        desk.answer("gotówka  0 dni", answer);
        if (answer == "Nie") break;
        desk.scan(cementBarcode);
        pick(Key::F6, "przelew");
    }
    desk.key(Key::F10);
    desk.answer("Czy udzielić rabatu w wysokości -50,00% ?", "Tak");
    desk.answer("Przekroczono limit kupiecki!");
    desk.answer("gotówka  0 dni", "Tak");
    pay();
    EXPECT_EQ(sold(), "PR 0001/24|12.3|gotówka|1|0");
}

TEST_F(RetailDesk, PasswordLiftsTheLimitOfOneBuyerOnly)
{
    set("s", "BlokFuncHaslo", "Tak");
    set("s", "PrzelDokPoZmKontr", "Nie");
    db.execute("insert or replace into HASLO_FUNKCJI (KOD, HASLO) values ('LIMIT_KUPIECKI', {})", hashOfPassword("szef"));
    db.execute("update KONTRAHENT set BLOKOWANIE=4, LIMIT_KUPIECKI=1, DOMYSLNY_RABAT=0, FORMA_PLATNOSCI='przelew' where ID_KONTRAHENTA in"
               " ({}, {})",
               customer, regularCustomer);
    sitDown();
    desk.scan(cementBarcode);
    for (text buyer : {"Budomex", "Dom i Ogród", "Budomex"}) {
        pick(Key::F7, buyer);
        desk.fill("Hasło", "szef");
        desk.press("OK");
    }
    desk.scan(cementBarcode);
    desk.key(Key::F10);
    pay();
    EXPECT_EQ(sold(), "PR 0001/24|49.2|przelew|1|49.2");
}

TEST_F(RetailDesk, AThresholdComesOnTopOfTheDiscount)
{
    db.execute("delete from PROGI_RABATOWE");
    db.execute("insert into PROGI_RABATOWE (ID_FIRMY, WARTOSC_OD, RABAT) values ({}, 20, -5)", company);
    set("u", "ProgiRabat");
    sitDown();
    desk.scan(cementBarcode);
    desk.type("Rabat/Narzut [-/+]", "-10");
    desk.key(Key::F10);
    desk.answer("Czy udzielić rabatu w wysokości -5,00% ?", "Tak");
    pay();
    EXPECT_EQ(sold(), "PR 0001/24|21.03|gotówka|1|0");
}

TEST_F(RetailDesk, ACashierWithFewRightsCannotGoRoundThem)
{
    for (text right : {"DDokMag", "DDokFinKas"}) db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD) values ({}, {})", guest, right);
    db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD, ID_TYPU) select {}, 'DDokHandl', ID_TYPU from TYP_DOKUMENTU_HANDLOWEGO"
               " where SYGNATURA='FV'",
               guest);
    desk.loginAs(guest);
    set("u", "DetalTrybOkna", "Uproszczony");
    sitDown();
    desk.scan(cementBarcode);
    EXPECT_EQ(desk.field("Brak uprawnień na"), "paragony") << "told before the goods are packed";
    EXPECT_EQ(lines(), "Cement portlandzki 25 kg | 1,0000 | 24,60\n") << "the customer asks for the price";
    for (text control : {"Fiskalizuj", "Cena", "Cena brutto pozycji", "Rabat/Narzut [-/+]"}) EXPECT_FALSE(desk.enabled(control)) << control;
    for (text control : {"Tylko WZ", "Fakt.", "Zam.", "Dołącz", "Kolektor", "Płatność (F6)"}) EXPECT_FALSE(desk.has(control)) << control;
    for (int key : {Key::Ctrl + 'F', Key::Ctrl + 'Z', Key::Alt + 'R', Key::Ctrl + 'N'}) desk.key(key);
    EXPECT_EQ(desk.title() + desk.field("Fiskalizuj"), "Sprzedaż detaliczna1");
    desk.picture("detal_uproszczony");
    desk.key(Key::Ctrl + 'O');
    desk.answer("Brak uprawnień do funkcji obsługi opakowań");
    desk.key(Key::F10);
    desk.answer("Brak uprawnień na wystawianie (dodawanie) paragnów!");
}

TEST_F(RetailDesk, SlotsPresetTheReceiptAndMayRefuse)
{
    const auto define = [&](text code, text script) {
        db.execute("insert into GNIAZDO (KOD, TRESC, AKTYWNE) values ({}, {}, 1)", code, script);
    };
    define("XGHSDO1", "select 1, -50 as RabatProcentowy, 4 as TrybPracyCzytnika, 1 as BlokujZmianeTrybuCzytnika");
    define("XGHSDYC2", "select $Kod_Kreskowy = '" + std::string(cementBarcode) + "'");
    define("XGHSDZ1", "select $WartoscBruttoPLN > 20");
    desk.loginAs(administrator);
    sitDown();
    desk.scan(cementBarcode);
    desk.scan("0000");
    desk.key(Key::Ctrl + Key::F6);
    desk.answer("jest zablokowana!");
    desk.key(Key::F10);
    EXPECT_EQ(lines(), "Cement portlandzki 25 kg | 1,0000 | 12,30\n");
    desk.scan(cementBarcode);
    pay();
    EXPECT_EQ(sold(), "PR 0001/24|24.6|gotówka|1|0");
}

class LineByLine : public RetailDesk {
protected:
    void SetUp() override
    {
        set("u", "DetalPozPoPoz");
        sitDown();
    }
};

TEST_F(LineByLine, PrintsEachLineAtOnceAndOnlyStornoLowersIt)
{
    set("s", "DrukIdentyfNaParag", "domyślny kod kreskowy");
    desk.key(Key::Multiply);
    desk.keys("5");
    desk.key(Key::F10);
    desk.scan(cementBarcode);
    desk.scan(cementBarcode);
    EXPECT_EQ(simulation::rollSummary(), "paragon otwarty 147,60\n");
    for (int key : {Key::Plus, Key::Minus, Key::Delete, Key::F2, Key::Ctrl + 'F'}) desk.key(key);
    pick(Key::F7, "Dom i Ogród");
    EXPECT_EQ(due(), "147,60");

    desk.menu("Stornowanie paragonu", "Nazwa artykułu");
    desk.answer("został wprowadzony w tryb stornowania!");
    desk.key(Key::F2);
    desk.answer("jednostka miary jest niepodzielna");
    desk.key(Key::Delete);
    desk.answer("", "Tak");
    desk.key(Key::F2);
    desk.keys("6");
    desk.key(Key::F10);
    desk.answer("nie większą niż aktualna ilość");
    desk.fill("Ilość", "3");
    desk.key(Key::F10);
    desk.key(Key::F10);
    desk.key(Key::Esc);
    desk.key(Key::Esc);
    EXPECT_EQ(simulation::rollSummary(), "paragon otwarty 73,80\n");
    pay();
    EXPECT_EQ(simulation::rollSummary(), "sprzedaż 73,80\n");
    EXPECT_THAT(show("select TRESC from WYDRUK_FISKALNY"),
                testing::ContainsRegex("5901234000017 Cement.*5 szt x 24,60.*STORNO.*-24,60.*STORNO.*2 szt x 24,60 +-49,20"));
}

TEST_F(LineByLine, TheListAndTheQuickCodePrintTooAndStornoMayNeedItsPassword)
{
    desk.scan(cementBarcode);
    desk.key(Key::Insert);
    enter("Cement");
    desk.fill("Ilość", "2");
    desk.key(Key::F10);
    desk.type("Wpisz szukany kod.", "MB-0001");
    EXPECT_EQ(simulation::rollSummary(), "paragon otwarty 98,40\n");

    set("s", "BlokFuncHaslo");
    desk.menu("Stornowanie paragonu", "Nazwa artykułu");
    desk.answer("Nie ustawiono hasła");
    desk.answer("Paragon nie został wprowadzony w tryb stornowania!");
    EXPECT_FALSE(desk.enabled("Usuń"));
    pay();
    EXPECT_EQ(simulation::rollSummary(), "sprzedaż 98,40\n");
}

TEST_F(LineByLine, WhatIsTypedAheadGoesWithTheNextArticleWhicheverWayAndWhateverBecomesOfIt)
{
    set("s", "AutomatArtykHan", "Nie");
    const auto fromList = [&](text article) {
        desk.key(Key::Insert);
        enter(article);
    };
    const struct {
        text way, expected;
        std::function<void()> choose;
    } cases[] = {
        {"scan", "3,0000 | 20,00\n", [&] { desk.scan(cementBarcode); }},
        {"box", "3,0000 | 20,00\n", [&] { desk.scan("5901234100014"); }},
        {"index", "3,0000 | 20,00\n", [&] { desk.type("Wpisz szukany kod.", "MB-0001"); }},
        {"list", "3,0000 | 20,00\n",
         [&] {
             fromList("Cement");
             desk.key(Key::F10);
         }},
        {"list, where it is marked", "3,0000 | 20,00\n",
         [&] {
             desk.key(Key::Insert);
             desk.choose("Cement");
             desk.key(Key::Space);
             desk.key(Key::Enter);
             desk.answer("Czy wprowadzić zaznaczony asortyment na dokument?", "Tak");
             desk.key(Key::F10);
         }},
        {"list that was closed before", "3,0000 | 20,00\n",
         [&] {
             desk.key(Key::Insert);
             desk.key(Key::Esc);
             desk.scan(cementBarcode);
         }},
        {"code that is mended", "3,0000 | 20,00\n",
         [&] {
             desk.scan("999");
             desk.fill("Kod kreskowy", cementBarcode);
             desk.key(Key::Enter);
         }},
        {"packaging", "3,0000 | 20,00\n",
         [&] {
             fromList("Paleta");
             desk.key(Key::F10);
         }},
        {"weighed on the scales", "2,5000 | 20,00\n", [&] { desk.scan("2000003025008"); }},
        {"form that is given up", "",
         [&] {
             fromList("Cement");
             desk.key(Key::Esc);
         }},
        {"refused", "",
         [&] {
             db.execute("update ARTYKUL set ZABLOKOWANY=1 where ID_ARTYKULU={}", cement);
             desk.scan(cementBarcode);
             desk.answer("");
             db.execute("update ARTYKUL set ZABLOKOWANY=0 where ID_ARTYKULU={}", cement);
         }},
    };
    std::string expected;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.way);
        desk.key(Key::Multiply);
        enter("3");
        desk.key(Key::Divide);
        enter("20");
        c.choose();
        desk.scan(screwsBarcode);
        expected += std::string(c.expected) + "1,0000 | 0,25\n";
        EXPECT_EQ(desk.rows("Nazwa artykułu", {"Ilość", "Cena brutto"}), expected);
    }
    desk.key(Key::Multiply);
    enter("3");
    pay();
    desk.scan(screwsBarcode);
    EXPECT_EQ(lines(), "Wkręt do drewna 4x40 | 1,0000 | 0,25\n") << "of the next customer";
    pay();
}

TEST_F(LineByLine, AScanIsToldWhileAQuantityOrAWarningWaitsForTheCashier)
{
    const auto tellsScan = [&] {
        EXPECT_THAT(desk.window().alerts, testing::Contains(Key::WholeCode));
        desk.scan(screwsBarcode);
        desk.answer("Zeskanowany towar nie został dodany");
    };
    db.execute("update ARTYKUL set POKAZUJ_OSTRZEZENIE=1, OSTRZEZENIE='Sprawdź datę' where ID_ARTYKULU={}", cement);
    desk.key(Key::Multiply);
    desk.keys("3");
    tellsScan();
    desk.key(Key::Enter);
    desk.scan(cementBarcode);
    EXPECT_EQ(desk.title(), "Ostrzeżenie przy wyborze artykułu");
    tellsScan();
    desk.key(Key::Enter);
    desk.scan(screwsBarcode);
    EXPECT_EQ(lines(), "Cement portlandzki 25 kg | 3,0000 | 73,80\nWkręt do drewna 4x40 | 1,0000 | 0,25\n");
    pay();
}

TEST_F(LineByLine, PackagingIsPrintedAndLoweredLikeGoods)
{
    db.execute("insert into KOD_KRESKOWY (ID_MAGAZYNU, ID_ARTYKULU, KOD_KRESKOWY, DOM_ILOSC) values ({}, {}, 'PAL', 3)", mainWarehouse,
               pallet);
    desk.scan("PAL");
    desk.menu("Stornowanie paragonu", "Nazwa artykułu");
    desk.answer("w tryb stornowania!");
    desk.key(Key::F2);
    desk.keys("2");
    desk.key(Key::F10);
    EXPECT_EQ(desk.rows("Nazwa artykułu", {"Ilość"}), "2,0000\n");
    const std::string value = due();
    pay();
    EXPECT_EQ(simulation::rollSummary(), "sprzedaż " + value + "\n");
}

TEST_F(LineByLine, EveryWayOutEndsOrCancelsTheBill)
{
    desk.scan(cementBarcode);
    desk.key(Key::Esc);
    desk.answer("zakończ<TAK> lub przerwij<NIE>", "Nie");
    EXPECT_EQ(lines(), "");

    simulation::connect({.DRUKARKA = Devices::receipts, .AWARIA = Devices::atLine, .LINIA_AWARII = 2});
    desk.scan(cementBarcode);
    desk.scan(cementBarcode);
    desk.answer("awaria przy drukowaniu linii 2");
    desk.scan(cementBarcode);
    desk.key(Key::F10);
    desk.answer("Czy zapisać pozycje na dokumencie niefiskalnym?", "Tak");
    desk.key(Key::Enter);
    desk.key(Key::F10);

    simulation::connect({.DRUKARKA = Devices::receipts, .AWARIA = Devices::atEnd});
    desk.scan(screwsBarcode);
    pay();
    desk.answer("awaria przy zamykaniu");
    desk.answer("Czy zapisać pozycje na dokumencie niefiskalnym?", "Nie");
    EXPECT_EQ(sold(), "PR 0001/24|73.8|gotówka|0|0");
    EXPECT_EQ(simulation::rollSummary(), "paragon anulowany 24,60\nparagon anulowany 24,60\nparagon anulowany 0,25\n");
    EXPECT_EQ(desk.company.available(screws), 5000);
}

TEST_F(RetailDesk, ARefusedQuantityKeepsNoScannedArticleAway)
{
    sitDown();
    desk.scan(cementBarcode);
    enter("2,5");
    desk.answer("musi być całkowita");
    desk.scan(screwsBarcode);
    EXPECT_EQ(desk.question(), "");  // told once
    desk.keys("1,5");
    desk.scan(cementBarcode);
    desk.answer("musi być całkowita");
    EXPECT_EQ(lines(), "Cement portlandzki 25 kg | 2,0000 | 49,20\nWkręt do drewna 4x40 | 1,0000 | 0,25\n");
}

TEST_F(RetailDesk, ADiscountTypedAsAnAmountLeavesDepositsAlone)
{
    sitDown();
    desk.scan(cementBarcode);
    desk.scan(cementBarcode);
    sample::InvoiceClerk(db).add(db.value<ref>("select max(ID_DOKUMENTU_HANDLOWEGO) from DOKUMENT_HANDLOWY"), {pallet, 2, 49.2});
    desk.key(Key::F5);
    EXPECT_EQ(due(), "147,60");
    desk.key(Key::Alt + 'R');
    EXPECT_EQ(desk.field("Przed rabatem"), "49,20");
    desk.type("Kwota rabatu", "9,20");
    desk.key(Key::F10);
    EXPECT_EQ(due(), "138,40");
}
