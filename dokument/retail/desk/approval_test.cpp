// What comes before and after the approval of a receipt, and the ways by which goods reach it from elsewhere.
#include "dokument/commercial.hpp"
#include "dokument/retail/desk/fixture.hpp"
#include "platform/runtime/wholecode.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/globals.hpp"
#include <fstream>

using namespace sample;
using testing::HasSubstr;

TEST_F(RetailDesk, LinkedArticlesAreOfferedOnceAReceipt)
{
    db.execute("insert into ARTYKUL_WIAZANY (ID_ARTYKULU, ID_ARTYKULU_WIAZ, ILOSC, ILOSC_MIN, JEDNOSTKA_WIAZ, ILOSC_WIAZ, PRZELICZNIK_WIAZ,"
               " ZAOKRAGLENIE, RODZAJ) values ({}, {}, 1, 1, 'szt', 1, 1, 1, 'U')",
               cement, transport);
    set("s", "SprzedazPowiazana");
    sitDown();
    desk.scan(screwsBarcode);
    for (int key : {Key::F10, Key::Esc, Key::Esc, Key::Delete}) desk.key(key);  // nothing goes with screws
    desk.answer("Czy usunąć");
    desk.scan(cementBarcode);
    desk.key(Key::F10);
    desk.key(Key::F10);
    EXPECT_EQ(due(), "209,10");
    pay();

    desk.scan(cementBarcode);
    for (int key : {Key::F10, Key::Esc, Key::Esc, Key::Esc}) desk.key(key);  // neither the offer nor the payments
    pay();
    EXPECT_EQ(sold(), "PR 0001/24|209.1|gotówka|1|0; PR 0002/24|24.6|gotówka|1|0");
}

TEST_F(RetailDesk, PrintoutsAndTheExciseDocumentFollowAReceiptAndABareIssue)
{
    db.execute("update ARTYKUL set AKCYZA=1 where ID_ARTYKULU={}", cement);
    db.execute("update KONTRAHENT set AKCYZA_ZWOLNIONY=1 where ID_KONTRAHENTA={}", retail);
    set("s", "AutoGenDokAkcyza");
    sitDown();
    for (char letter : {'K', 'H', 'D'}) desk.key(Key::Ctrl + letter);
    desk.scan(cementBarcode);
    pay();
    desk.answer("akcyzowej numer:\n1/2024");
    desk.answer("Czy wydrukować", "Nie");
    EXPECT_THAT(desk.opened, testing::ElementsAre(HasSubstr("PR_0001"), HasSubstr("KP"), HasSubstr("WZ")));

    desk.opened.clear();
    desk.key(Key::Ctrl + 'W');
    desk.scan(cementBarcode);
    desk.key(Key::F10);
    desk.answer("akcyzowej numer 2/2024");
    desk.answer("Czy wydrukować", "Nie");
    EXPECT_THAT(desk.opened, testing::ElementsAre(HasSubstr("WZ")));
}

TEST_F(RetailDesk, ANumberTypedByHandIsNeededAndServesOnce)
{
    db.execute("update FORMAT_NUMERACJI set TRYB=2 where RODZAJ=4");
    sitDown();
    desk.scan(cementBarcode);
    desk.key(Key::F10);
    desk.answer("Numer dokumentu nie może być pusty!");
    desk.keys("A/1");
    pay();
    desk.scan(cementBarcode);
    desk.type("Numer", "A/1");
    desk.key(Key::F10);
    desk.answer("Dokument o numerze A/1 już istnieje!");  // before the payments
    desk.type("Numer", "A/2");
    pay();
    EXPECT_EQ(sold(), "A/1|24.6|gotówka|1|0; A/2|24.6|gotówka|1|0");
    EXPECT_EQ(simulation::rollSummary(), "sprzedaż 24,60\nsprzedaż 24,60\n");
}

TEST_F(RetailDesk, ReverseChargeIsAskedAboutAndAnEmployeeRequired)
{
    db.execute("update ARTYKUL set ODWROTNY=1 where ID_ARTYKULU={}", cement);
    db.execute("update KONTRAHENT set VAT_CZYNNY=1 where ID_KONTRAHENTA={}", customer);
    set("s", "WalPracPrzedZatwPar");
    set("s", "BlokDokPrac");
    GLO::ID_PRACOWNIKA = 0;
    sitDown();
    pick(Key::F7, "Budomex");
    desk.scan(cementBarcode);
    desk.key(Key::Ctrl + 'N');
    desk.key(Key::F9);
    desk.answer("Czy zmienić kod vat w pozycjach dokumentów na '--'?", "Tak");
    EXPECT_EQ(due(), "20,00");
    desk.key(Key::Ctrl + 'N');
    desk.key(Key::F10);
    desk.answer("Paragon nie powinien posiadać takich pozycji.", "Nie");
    desk.key(Key::F9);
    desk.answer("Proszę wybrać pracownika!");
    desk.choose("Wójcik");
    desk.key(Key::Enter);
    pay(Key::F9);
    EXPECT_EQ(ofLastSale("WARTOSC_NETTO, WARTOSC_BRUTTO, ODWROTNY, ID_PRACOWNIKA"), "20|20|1|2");
}

TEST_F(RetailDesk, ReverseChargeByGrossPricesAsksForTheNetValue)
{
    db.execute("update ARTYKUL set ODWROTNY=1 where ID_ARTYKULU={}", cement);
    db.execute("update KONTRAHENT set VAT_CZYNNY=1 where ID_KONTRAHENTA={}", customer);
    sitDown();
    pick(Key::F7, "Budomex");
    desk.scan(cementBarcode);
    desk.key(Key::F9);
    desk.answer("Czy zmienić kod vat w pozycjach dokumentów na '--'?", "Tak");
    EXPECT_EQ(due(), "20,00");
    desk.scan(cementBarcode);
    EXPECT_EQ(due(), "40,00");
    pay(Key::F9);
    EXPECT_EQ(ofLastSale("WARTOSC_NETTO, WARTOSC_BRUTTO, ODWROTNY")
                  + show("select DO_ZAPLATY from ROZRACHUNEK order by 0 + ID_ROZRACHUNKU desc limit 1"),
              "40|40|140");
}

TEST_F(RetailDesk, WhoBelongsToTheFirmPaysNothing)
{
    db.execute("update KONTRAHENT set WEWNETRZNY=1 where ID_KONTRAHENTA={}", customer);
    const auto payments = [&] { return db.value<int>("select count(*) from DOKUMENT_FINANSOWY"); };
    const int before = payments();
    sitDown();
    pick(Key::F7, "Budomex");
    desk.scan(cementBarcode);
    desk.key(Key::F9);
    EXPECT_EQ(ofLastSale("WARTOSC_BRUTTO, WEWNETRZNY, ZAPLACONO"), "24.6|1|0");
    EXPECT_EQ(payments(), before);
    desk.scan(cementBarcode);
    pay();
    EXPECT_EQ(ofLastSale("WARTOSC_BRUTTO, WEWNETRZNY, ZAPLACONO"), "24.6|0|24.6") << "the next one is not his";
}

TEST_F(RetailDesk, AnOrderAnIssueAndTheCollectorBringGoodsUnderOneDiscount)
{
    const ref order = desk.company.order({{paint, 1}}), issue = desk.company.issue({{bricks, 100}});
    const std::string file = CLIP(GLO::CUDOCUMENTS) + "/kolektor";
    std::ofstream(file) << cementBarcode << ";2\n";
    sitDown();
    pick(Key::F7, "Budomex");
    desk.type("Rabat/Narzut [-/+]", "-10");
    desk.key(Key::Ctrl + 'R');
    enter(show("select NUMER from ZAMOWIENIE where ID_ZAMOWIENIA={}", order));
    EXPECT_EQ(due(), "110,70");

    desk.key(Key::Ctrl + Key::F11);
    desk.press("Nowa transm.");
    desk.answerWith(file);
    desk.key(Key::F10);
    EXPECT_EQ(due(), "154,98");

    desk.key(Key::Ctrl + 'M');
    desk.choose(desk.company.number(issue));
    desk.key(Key::Insert);
    desk.press("Zamknij");
    EXPECT_EQ(due(), "331,98");

    desk.key(Key::Alt + 'Z');
    desk.key(Key::Alt + 'E');
    EXPECT_FALSE(desk.enabled("Tylko WZ"));
    pay();
    EXPECT_EQ(sold(), "PR 0001/24|331.98|przelew|1|331.98");
    EXPECT_EQ(show("select ZREALIZOWANO, ZAREZERWOWANO from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA={}", order), "1|0");
}

TEST_F(RetailDesk, GoodsThatHaveLeftAreSoldOnCreditToACustomerWhoWasBlockedSince)
{
    const ref issue = desk.company.issue({{cement}});
    db.execute("update KONTRAHENT set BLOKOWANIE=Kontrahent::blocked, FORMA_PLATNOSCI='przelew', DOMYSLNY_RABAT=0 where ID_KONTRAHENTA={}",
               customer);
    sitDown();
    pick(Key::F7, "Budomex");
    desk.answer("Przekroczono limit kupiecki!");
    desk.answer("gotówka  0 dni", "Nie");
    desk.key(Key::Ctrl + 'M');
    desk.choose(desk.company.number(issue));
    desk.key(Key::Insert);
    desk.press("Zamknij");
    pay();
    EXPECT_EQ(sold(), "PR 0001/24|24.6|przelew|1|24.6");
}

TEST_F(RetailDesk, AsksForWhatAnOrdersAdvanceHasLeft)
{
    const ref order = desk.company.order({{paint, 10}});
    sample::InvoiceClerk(db).payInAdvance(order, 230);
    set("s", "RealZamSpDet");
    sitDown();
    desk.key(Key::Ctrl + 'R');
    enter(show("select NUMER from ZAMOWIENIE where ID_ZAMOWIENIA={}", order));
    desk.answer("Wpłacona na nie zaliczka 230,00 PLN", "Tak");
    EXPECT_EQ(due(), "1 230,00");
    desk.picture("receipt of an order with an advance");
    pick(Key::F6, "gotówka");
    desk.key(Key::F10);
    EXPECT_EQ(desk.field("Wpłacono"), "1 000,00");
    desk.key(Key::Enter);
    desk.picture("payment of an order with an advance");
    desk.key(Key::F10);
    EXPECT_EQ(ofLastSale("ID_KONTRAHENTA, WARTOSC_BRUTTO, ZALICZKA, ZAPLACONO"), "2|1230|230|1230");
    EXPECT_EQ(show("select sum(POZOSTALO) from ROZRACHUNEK where TYP_DOK='h' and ID_DOKUMENTU > {}", lastBefore), "0");
}

TEST_F(RetailDesk, TakesACardForWhatAnOrdersAdvanceHasLeft)
{
    simulation::connect({.DRUKARKA = Devices::receipts, .TERMINAL = Devices::accepts});
    const ref order = desk.company.order({{paint, 10}});
    sample::InvoiceClerk(db).payInAdvance(order, 230);
    set("s", "RealZamSpDet");
    set("s", "PłatnikKarta", std::to_string(std::int64_t(supplier)));
    sitDown();
    desk.key(Key::Ctrl + 'R');
    enter(show("select NUMER from ZAMOWIENIE where ID_ZAMOWIENIA={}", order));
    desk.answer("Wpłacona na nie zaliczka 230,00 PLN", "Tak");
    pick(Key::F6, "gotówka");
    desk.key(Key::F10);
    pick(Key::F6, "karta kredytowa");
    desk.key(Key::F10);
    desk.answer("Czy zmienić formę płatności", "Tak");
    desk.key(Key::F10);
    EXPECT_EQ(ofLastSale("ID_PLATNIKA, ZALICZKA, ZAPLACONO"), "2|230|1230");
}

TEST_F(RetailDesk, TheBuyerOfAnOrderThatIsRefusedDoesNotStay)
{
    const ref order = desk.company.order({{soldOut, 1}});
    sample::InvoiceClerk(db).payInAdvance(order, 100);
    set("s", "RealZamSpDet");
    sitDown();
    desk.key(Key::Ctrl + 'R');
    enter(show("select NUMER from ZAMOWIENIE where ID_ZAMOWIENIA={}", order));
    desk.answer("Wpłacona na nie zaliczka 100,00 PLN", "Tak");
    desk.answer("w całości!");
    desk.key(Key::Esc);
    EXPECT_EQ(desk.field("Kontrahent (F7)"), "Sprzedaż detaliczna");
}

TEST_F(RetailDesk, AnOrderAndItsAdvanceStayWithTheirCustomer)
{
    const ref order = desk.company.order({{paint, 10}});
    sample::InvoiceClerk(db).payInAdvance(order, 230);
    set("s", "PrzelDokPoZmKontr", "Nie");
    db.execute("update KONTRAHENT set FORMA_PLATNOSCI=iif(ID_KONTRAHENTA={}, 'przelew', ''), DOMYSLNY_RABAT=0", customer);
    sitDown();
    pick(Key::F7, "Budomex");
    desk.key(Key::Ctrl + 'R');
    enter(show("select NUMER from ZAMOWIENIE where ID_ZAMOWIENIA={}", order));
    for (auto [answer, buyer, form] : {std::tuple{"Nie", "Budomex", "przelew"}, {"Tak", "Dom i Ogród", "gotówka"}}) {
        pick(Key::F7, "Dom i Ogród");
        desk.answer("przestaną realizować jego zamówienia", answer);
        EXPECT_EQ(desk.field("Kontrahent (F7)") + desk.field("Płatność (F6)"), std::string(buyer) + form);
    }
    pay();
    EXPECT_EQ(ofLastSale("ID_KONTRAHENTA, WARTOSC_BRUTTO, ZALICZKA"), "4|1230|0");

    pick(Key::F7, "Budomex");
    desk.key(Key::Ctrl + 'R');
    enter(show("select NUMER from ZAMOWIENIE where ID_ZAMOWIENIA={}", order));
    pick(Key::F6, "gotówka");
    pay();
    EXPECT_EQ(ofLastSale("ID_KONTRAHENTA, WARTOSC_BRUTTO, ZALICZKA"), "2|1230|230");
}

TEST_F(RetailDesk, APaymentStandsAfterAnApprovalThatFailed)
{
    sitDown();
    desk.scan(cementBarcode);
    db.execute("create trigger REFUSED before update of FLAGA_STANU on DOKUMENT_HANDLOWY begin select raise(abort, 'Nie tym razem!'); end");
    desk.key(Key::F10);
    enter("100");
    desk.key(Key::F10);
    desk.answer("Nie tym razem!");
    db.execute("drop trigger REFUSED");
    desk.key(Key::F10);
    desk.key(Key::Enter);
    EXPECT_EQ(sold() + " " + desk.field("Reszta"), "PR 0001/24|24.6|gotówka|1|0 75,40");
}

TEST_F(RetailDesk, TermsAndDiscountGoWithTheirBuyerUnlessTheCashierGaveThem)
{
    db.execute("update KONTRAHENT set FORMA_PLATNOSCI='przelew', TERMIN_NALEZNOSCI=ID_KONTRAHENTA, DOMYSLNY_RABAT=-ID_KONTRAHENTA"
               " where ID_KONTRAHENTA in ({}, {})",
               customer, regularCustomer);
    const auto terms = [this] {
        return desk.field("Płatność (F6)") + " " + desk.field("Termin płat.[dni]") + " " + desk.field("Rabat/Narzut [-/+]");
    };
    sitDown();
    pick(Key::F7, "Budomex");
    EXPECT_EQ(terms(), "przelew 2 -2,00");
    pick(Key::F7, "Dom i Ogród");
    EXPECT_EQ(terms(), "przelew 4 -4,00");
    pick(Key::F6, "karta kredytowa");
    desk.type("Rabat/Narzut [-/+]", "-7");
    for (auto [answer, kept] : {std::pair("Nie", "karta kredytowa 0 -7,00"), {"Tak", "karta kredytowa 0 -2,00"}}) {
        pick(Key::F7, "Sprzedaż detaliczna");  // who has none of his own
        pick(Key::F7, "Budomex");
        desk.answer("kontrahenta (-2 %)|jest inny niż na dokumencie (-7 %)", answer);
        EXPECT_EQ(terms(), kept);
    }
}

TEST_F(RetailDesk, AnOrderIsCountedAnewOnlyWhenItsPositionsAreTaken)
{
    const ref order = desk.company.order({{paint, 1}});
    sitDown();
    pick(Key::F7, "Budomex");
    for (bool taken : {false, true}) {
        desk.key(Key::Ctrl + 'R');
        desk.press("Lista zamówień kontrahenta");
        desk.choose(show("select NUMER from ZAMOWIENIE where ID_ZAMOWIENIA={}", order));
        desk.key(Key::Enter);
        desk.answer("przeliczyć zamówienie od brutto ?", "Tak");
        desk.key(taken ? Key::F10 : Key::Esc);
        EXPECT_EQ(show("select OBLICZANIE_WG_CEN from ZAMOWIENIE where ID_ZAMOWIENIA={}", order), taken ? "Brutto" : "Netto");
        if (!taken) desk.key(Key::Esc);
    }
    EXPECT_EQ(due(), "123,00");
}

TEST_F(RetailDesk, AThresholdCountsWhatIsPaidAtLast)
{
    db.execute("delete from PROGI_RABATOWE");
    db.execute("insert into PROGI_RABATOWE (ID_FIRMY, WARTOSC_OD, RABAT) values ({}, 200, -10)", company);
    db.execute("update KONTRAHENT set DOMYSLNY_RABAT=0");
    set("u", "ProgiRabat");
    set("s", "PrzelDokPoZmKontr", "Nie");
    sitDown();
    for (bool invoiced : {false, true}) {
        desk.scan(cementBarcode);
        desk.type("Ilość na pozycji", "10");
        desk.key(Key::F10);
        desk.answer("Czy udzielić rabatu w wysokości -10,00% ?", "Tak");
        for (int boxes = 0; boxes < 2; ++boxes) desk.key(Key::Esc);  // the payments
        EXPECT_EQ(due(), "246,00");
        if (invoiced) pick(Key::F7, "Budomex");
        else desk.type("Ilość na pozycji", "1");
        if (invoiced) pick(Key::F6, "gotówka");
        pay(invoiced ? Key::F9 : Key::F10);
    }
    EXPECT_EQ(sold(), "PR 0001/24|24.6|gotówka|1|0; FV 0015/24|221.4|gotówka|1|0");
    EXPECT_EQ(ofLastSale("NARZUT_RABAT"), "0") << "a copy would get the threshold's discount twice";
}

TEST_F(RetailDesk, TheCardsAgentPaysForAnAnonymousBuyerOnlyWhileThatFormIsChosen)
{
    simulation::connect({.DRUKARKA = Devices::receipts, .TERMINAL = Devices::accepts});
    set("s", "PłatnikKarta", std::to_string(std::int64_t(supplier)));
    sitDown();
    for (auto [form, payer] : {std::pair("karta kredytowa", supplier), {"gotówka", retail}}) {
        desk.scan(cementBarcode);
        pick(Key::F6, "karta kredytowa");
        pick(Key::F6, form);
        pay();
        EXPECT_EQ(ofLastSale("ID_PLATNIKA"), std::to_string(std::int64_t(payer))) << form;
    }
}

TEST_F(RetailDesk, ABuyerWhoPaysAPartByCardOwesTheRestHimself)
{
    simulation::connect({.DRUKARKA = Devices::receipts, .TERMINAL = Devices::accepts});
    set("s", "PłatnikKarta", std::to_string(std::int64_t(supplier)));
    db.execute("update KONTRAHENT set TERMIN_NALEZNOSCI=21 where ID_KONTRAHENTA={}", customer);
    sitDown();
    pick(Key::F7, "Budomex");
    pick(Key::F6, "przelew");
    desk.scan(cementBarcode);
    desk.key(Key::F10);
    pick(Key::F6, "karta kredytowa");
    desk.fill("Wpłacono", "10");
    desk.key(Key::F10);
    desk.answer("Czy zmienić formę płatności", "Tak");
    desk.key(Key::Insert);
    pick(Key::F6, "przelew");
    desk.key(Key::F10);
    desk.key(Key::F10);
    EXPECT_EQ(ofLastSale("ID_PLATNIKA, TERMIN_PLAT - DATA_WYSTAWIENIA"), std::to_string(std::int64_t(customer)) + "|21");
    EXPECT_EQ(show("select ID_PLATNIKA, POZOSTALO from ROZRACHUNEK where TYP_DOK='h' order by ID_DOKUMENTU desc limit 1"),
              std::to_string(std::int64_t(customer)) + "|14.6");
}

TEST_F(RetailDesk, ARequiredFieldAndTheLastBuyersRemarksReachTheDocumentThroughASuspension)
{
    db.execute("insert into KLASYFIKATOR_POLE (KOD_KLAS_GRUPY, NUMER_POLA, NAZWA_POLA, CZY_AKTYWNE, WYMAGANE)"
               " values ('Dokument_handlowy', 1, 'Kierowca', 1, 1)");
    db.execute("update KONTRAHENT set UWAGI='uwaga ' || ID_KONTRAHENTA where ID_KONTRAHENTA in ({}, {})", customer, regularCustomer);
    set("s", "PrzenosUwagiKonNaHan");
    sitDown();
    pick(Key::F7, "Dom i Ogród");
    pick(Key::F7, "Budomex");
    desk.scan(cementBarcode);
    desk.key(Key::F10);
    desk.answer("Kierowca");
    desk.fill("Kierowca", "Nowak");
    desk.key(Key::F10);
    desk.key(Key::Alt + 'Z');
    desk.key(Key::Alt + 'E');
    pay();
    EXPECT_EQ(ofLastSale("UWAGI, POLE1"), "uwaga 2|Nowak");
}

TEST_F(RetailDesk, AReceiptLeftOvernightIsTodaysUnlessItsDayWasTyped)
{
    const date first = TODAY();
    const auto days = [&] {
        return show("select h.DATA_WYSTAWIENIA - {}, h.DATA_SPRZEDAZY - {}, h.TERMIN_PLAT - {}, d.DATA - {}, d.DATA_VAT - {}"
                    " from DOKUMENT_HANDLOWY h join DOKUMENT_MAGAZYNOWY d using (ID_DOKUMENTU_HANDLOWEGO) where h.FLAGA_STANU=0"
                    " order by ID_DOKUMENTU_HANDLOWEGO desc limit 1",
                    first, first, first, first, first);
    };
    sitDown();
    desk.scan(cementBarcode);
    desk.key(Key::Alt + 'Z');
    setToday(first + 1);
    desk.key(Key::Alt + 'E');
    pay();
    EXPECT_EQ(days(), "1|1|1|1|1");

    setToday(first + 2);
    desk.scan(cementBarcode);
    pay();
    EXPECT_EQ(days(), "2|2|2|2|2");

    desk.scan(cementBarcode);
    desk.type("Data", isoDate(first + 1));
    setToday(first + 3);
    pay();
    EXPECT_EQ(days(), "1|1|1|1|1");
    setToday(first);
}

TEST_F(RetailDesk, TheQuickCodeWaitsForTheNextOneAndIsNoTrapForBarcodes)
{
    sitDown();
    desk.press("Kursor");
    desk.scan(cementBarcode);
    const auto hearsScans = [this] { return std::ranges::count(desk.control("Wpisz szukany kod.").alerts, Key::WholeCode) == 1; };
    EXPECT_TRUE(hearsScans());
    enter("MB-0001x");
    desk.answer("Nie znaleziono dostawy o podanym kodzie");
    enter("MB-0001");
    EXPECT_EQ(due(), "49,20");
    enter(show("select rtrim(INDEKS_KATALOGOWY) from ARTYKUL where ID_ARTYKULU={}", transport));
    EXPECT_EQ(due(), "233,70") << "a service";
    desk.pick("Szybki rozchód", "Nr serii");
    EXPECT_FALSE(hearsScans());
}

TEST_F(RetailDesk, AScanOrABarcodeIsNeverTakenForCash)
{
    sitDown();
    desk.scan(cementBarcode);
    desk.key(Key::F10);
    desk.scan(screwsBarcode);
    desk.answer("Zeskanowany towar nie został dodany");
    enter(screwsBarcode);
    desk.answer("nieprawdopodobnie wysoka");
    enter("30");
    desk.key(Key::F10);
    EXPECT_EQ(desk.field("Reszta"), "5,40");
    desk.scan(screwsBarcode);
    EXPECT_EQ(due(), "0,25");
}

TEST_F(RetailDesk, WithoutAPrinterNothingIsApprovedUntilTheTerminalAndTheCashierHaveAnswered)
{
    simulation::connect({.TERMINAL = Devices::asks});
    sitDown();
    desk.scan(cementBarcode);
    pick(Key::F6, "karta kredytowa");
    pay();
    EXPECT_EQ(sold(), "");
    desk.answer("Czy płatność kartą przyjęta?", "Nie");
    desk.answer("Czy zmienić formę płatności na inną?", "Tak");
    desk.choose("karta kredytowa");
    desk.key(Key::Enter);
    desk.answer("Czy płatność kartą przyjęta?", "Nie");
    EXPECT_EQ(sold(), "");
    desk.answer("Czy zmienić formę płatności na inną?", "Nie");
    EXPECT_EQ(sold(), "PR 0001/24|24.6|karta kredytowa|0|24.6");
}

TEST_F(RetailDesk, WithoutAPrinterARefusedCardLeavesOnlyItsOwnPartUnpaid)
{
    simulation::connect({.TERMINAL = Devices::refuses});
    sitDown();
    desk.key(Key::Ctrl + 'K');
    desk.scan(cementBarcode);
    desk.key(Key::F10);
    enter("10");
    desk.key(Key::Insert);
    pick(Key::F6, "karta kredytowa");
    desk.key(Key::Enter);
    desk.key(Key::F10);
    desk.answer("Terminal odrzucił");
    desk.answer("Czy zmienić formę płatności na inną?", "Nie");
    EXPECT_EQ(sold(), "PR 0001/24|24.6|gotówka|0|14.6");
    EXPECT_EQ(show("select substr(NUMER,1,2), KWOTA from DOKUMENT_FINANSOWY where OPIS like '%PR 0001/24'"), "KP|10");
    EXPECT_THAT(desk.opened, testing::ElementsAre(HasSubstr("KP")));
}

TEST_F(RetailDesk, ACutOffReceiptThatGoesToTheInvoiceFormLeavesNoBillAndKeepsItsCharge)
{
    simulation::connect({.DRUKARKA = Devices::receipts, .TERMINAL = Devices::accepts});
    set("u", "DetalPozPoPoz");
    sitDown();
    desk.scan(cementBarcode);
    const ref receipt = db.value<ref>("select max(ID_DOKUMENTU_HANDLOWEGO) from DOKUMENT_HANDLOWY");
    simulation::record({.ID_DOKUMENTU_HANDLOWEGO = receipt, .BRUTTO = 24.6, .RODZAJ = WydrukFiskalny::card, .STAN = WydrukFiskalny::open});
    constexpr int dead = 1'000'000'000;
    db.execute("update BLOKADA set PROGRAM={}", dead);
    desk.restart([] {});
    desk.loginAs(administrator);
    desk.open([=] {
        DOKH.read(receipt);
        GLOBALREQUEST = 2;
        DOKUMENT_HANDLOWY_UPD_PRE();
    });
    EXPECT_EQ(simulation::rollSummary(), "paragon anulowany 24,60\nkarta 24,60\n");
}

TEST_F(RetailDesk, OnlyTheDeskTouchesASuspendedReceipt)
{
    sitDown();
    desk.scan(cementBarcode);
    desk.key(Key::Alt + 'Z');
    desk.key(Key::Esc);
    desk.answer("Czy mimo to zakończyć?", "Tak");
    desk.loginAs(administrator);
    EXPECT_THAT(DOKNIEZATWQ, testing::IsEmpty());
    const std::string abandoned = "select count(*) from HX_Func_PorzuconeBlokady()";
    EXPECT_EQ(show(abandoned), "0");
    const auto [issue, receipt] = db.select<ref, ref>("select ID_DOK_MAGAZYNOWEGO, ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_MAGAZYNOWY"
                                                      " where FLAGA_STANU=1")
                                      .at(0);
    for (byte request : {2, 3}) {
        desk.open([=] {
            DOKMAG.read(issue);
            GLOBALREQUEST = request;
            DOKUMENT_MAGAZYNOWY_UPD_PRE();
        });
        desk.answer("Czy kontynuować edycję/usuwanie", "Tak");
        if (request == 3) desk.press("Tak");
        desk.answer("należy do zawieszonego paragonu");
        desk.open([=] {
            DOKH.read(receipt);
            GLOBALREQUEST = request;
            DOKUMENT_HANDLOWY_UPD_PRE();
        });
        desk.answer("należy do zawieszonego paragonu");
    }
    EXPECT_EQ(openReceipts(), 1);
    db.execute("update DOKUMENT_HANDLOWY set DATA_WPLYWU={} where ID_DOKUMENTU_HANDLOWEGO={}", TODAY() - 1, receipt);
    EXPECT_EQ(show(abandoned), "1");
}

TEST_F(RetailDesk, ASecondLoginLeavesSuspendedReceiptsToTheFirstDesk)
{
    sitDown();
    desk.scan(cementBarcode);
    desk.key(Key::Alt + 'Z');
    Server second(desk.company.file());
    second.call("HX_RozpocznijPrace", administrator);
    desk.key(Key::Alt + 'E');
    pay();
    EXPECT_EQ(sold(), "PR 0001/24|24.6|gotówka|1|0");
}

TEST_F(RetailDesk, TheDrawerIsLoggedAndEverySlotRunsAtItsMoment)
{
    db.execute("create table SLAD (KOD)");
    for (text code : {"O1", "O2", "WK1", "WK2", "WPR1", "WPR2", "ZFP2", "RLZ1", "RLZ2", "YC2", "Z1", "Z2", "A1", "A2"})
        db.execute("insert into GNIAZDO (KOD, TRESC, AKTYWNE) values ({}, {}, 1)", "XGHSD" + std::string(code),
                   sqlText("insert into SLAD values ({})", code));
    desk.loginAs(administrator);
    sitDown();
    for (int key : {Key::F7, Key::F8, Key::F6, Key::Ctrl + 'R'}) {
        desk.key(key);
        desk.key(Key::Esc);
    }
    desk.scan(cementBarcode);
    pay();
    desk.key(Key::Ctrl + Key::Shift + 'S');
    desk.answer("SYMULACJA: otwarcie szuflady");
    desk.key(Key::Esc);
    EXPECT_EQ(show("select group_concat(KOD, ' ') from SLAD"), "O1 O2 WK1 WK2 WPR1 WPR2 ZFP2 RLZ1 RLZ2 YC2 Z1 Z2 O1 O2 A1 A2");
    EXPECT_EQ(simulation::rollSummary(), "sprzedaż 24,60\nszuflada 0,00\n");
}
