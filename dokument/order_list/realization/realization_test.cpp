#include "dokument/order_form/fixture.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include <fmt/format.h>

namespace {
using namespace sample;

class Realizing : public OrderForm {
protected:
    // The contractor has no other order.
    void place(const std::vector<Line>& lines) { order = clerk.order(lines, buyer); }
    void ontoIssue()
    {
        document = clerk.open(type::WZ, {.contractor = buyer});
        desk.open(
            [this] { realized = REALIZACJAZAMOWIEN(document, TODAY(), WarehouseOrCommercial::warehouse, buyer, RealizedAs::issue).order; });
    }
    void ontoInvoice(Terms terms)
    {
        terms.contractor = buyer;
        document = biller.open(terms);
        desk.open([this, advance = terms.registration == 3] {
            DOKH.read(document);
            RealizedOrder taken = REALIZACJAZAMOWIEN(document, TODAY(), WarehouseOrCommercial::commercial, buyer, RealizedAs::issue,
                                                     advance ? RealizationMode::allOpen : RealizationMode::chosen);
            if (taken) addRealizedPositions(taken);
        });
    }
    void enterQuantity(text quantity)
    {
        desk.key(Key::F2);
        desk.keys(quantity);
        desk.key(Key::Enter);
    }
    std::string taken(text column, text columns = "ID_ARTYKULU, ILOSC")
    {
        return shown(db.query(
            fmt::format("select {} from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where {}={{}} order by ID_POZ_DOK_MAG", columns, column), document));
    }
    std::string state() { return header("STAN_REALIZ, FLAGA_STANU") + ": " + positions("ZREALIZOWANO, ZAREZERWOWANO"); }

    InvoiceClerk biller{db};
    const ref buyer = clerk.contractor("Nabywca");
    ref document, realized = -1;
};

TEST_F(Realizing, PartGoesOntoAnIssueAndTheRestOntoAnInvoiceThatIsCancelled)
{
    place({{cement, 10, 18}, {paint, 50, 30}, {transport, 1, 100}});
    ontoIssue();
    desk.picture("order choice");
    desk.key(Key::Enter);
    EXPECT_EQ(desk.rowsOnTab("LP", {"Zamówiono", "Do realizacji"}), "10,0000 | 10,0000\n50,0000 | 40,0000\n");
    enterQuantity("11");
    desk.answer("przekraczać ilości zarezerwowanej, która wynosi 10.");
    desk.keys("4");
    desk.key(Key::Enter);
    desk.key(Key::F3);
    desk.picture("positions to realize");
    desk.key(Key::Space);
    EXPECT_EQ(desk.field("Zaznaczone pozycje RAZEM netto"), "72,00");
    desk.key(Key::F10);
    EXPECT_EQ(taken("ID_DOK_MAGAZYNOWEGO"), "1|4");
    clerk.approve(document);
    EXPECT_EQ(state(), "C|0: 4|6; 0|40; 0|0");

    ontoInvoice({});
    desk.key(Key::Enter);
    desk.key(Key::F10);
    EXPECT_EQ(taken("ID_DOK_HANDLOWEGO", "ILOSC, CENA_NETTO"), "6|18; 40|30; 1|100");
    EXPECT_EQ(state(), "C|5: 10|0; 40|0; 1|0");
    biller.cancel(document);
    EXPECT_EQ(state(), "C|0: 4|6; 0|40; 0|0");
}

TEST_F(Realizing, EditorAcceptsAtEscapeAndOffersTheLimitAfterARefusal)
{
    place({{cement, 10}});
    ontoIssue();
    desk.key(Key::Enter);
    desk.key(Key::F2);
    desk.keys("3");
    desk.key(Key::Esc);
    EXPECT_EQ(desk.rowsOnTab("LP", {"Do realizacji"}), "3,0000\n");
    enterQuantity("11");
    desk.answer("nie może przekraczać");
    desk.key(Key::F10);
    EXPECT_EQ(taken("ID_DOK_MAGAZYNOWEGO"), "1|10");
}

TEST_F(Realizing, OneQuantityForAllCountsInTheUnitOfEachPosition)
{
    place({{cement, 50}, {cement, 20}, {cement, 5}, {cable, 5}});
    db.execute("update POZYCJA_ZAMOWIENIA set PRZELICZNIK=iif(ZAMOWIONO=5, 0.5, 10) where ID_ZAMOWIENIA={}", order);
    db.call("WU_SumujZamowienie", order);
    ontoIssue();
    desk.key(Key::Enter);
    desk.press("Zmień ilość do realizacji dla zaz.");
    desk.keys("3");
    desk.key(Key::F10);
    EXPECT_EQ(positions("DO_REALIZACJI"), "30; 20; 1; 1.5");
    desk.key(Key::Esc);
}

TEST_F(Realizing, GivingUpFreesTheOrderAndWhatWasReservedForTheOccasion)
{
    place({{cement, 10}, {soldOut, 1}});
    db.call("WU_WycofajRezerwacjeDlaZaznZamowien", order, administrator);
    ontoIssue();
    desk.key(Key::Enter);
    EXPECT_EQ(state(), "N|5: 0|10; 0|0");
    desk.key(Key::Minus);
    desk.key(Key::F10);
    desk.answer("Nie zaznaczono pozycji");
    desk.key(Key::Plus);
    desk.key(Key::Ctrl + Key::Shift + 'Z');
    desk.key(Key::F10);
    desk.answer("Nie wszystkie pozycje zamówienia zostaną zrealizowane!");
    EXPECT_EQ(std::tuple(realized, state()), std::tuple(0, "N|0: 0|0; 0|0"));
}

TEST_F(Realizing, SlotsLearnWhatIsRealizedWhere)
{
    place({{cement, 10}});
    db.execute("create table SLAD (KOD)");
    for (text family : {"XGMO", "XGHO"})
        for (char action : {'D', 'P', 'A'})
            slot(fmt::format("{}{}RLZ1", family, action),
                 fmt::format("insert into SLAD values ('{}{} ' || $RodzajZdarzenia || $RozchodPrzychod || $RealizacjaFVzal || ' '"
                             " || $IdKontrahenta || ' ' || $IdObiektu || ' ' || $Kontekst || ' ' || $IdObiektu2)",
                             family[2], action));
    const auto told = [&](text expected) {
        EXPECT_EQ(db.value<std::string>("select group_concat(KOD) from SLAD"),
                  replaced(expected, "*", fmt::format("{} {} 201 {}", std::int64_t(buyer), std::int64_t(order), std::int64_t(document))));
        db.execute("delete from SLAD");
    };
    const auto giveUp = [&] {
        desk.key(Key::Enter);
        desk.key(Key::Esc);
    };
    ontoIssue();
    giveUp();
    told("MD 110 *,MA 110 *");
    clerk.add(document, {screws, 1});
    clerk.approve(document);
    clerk.change(document);
    desk.open([this] { REALIZACJAZAMOWIEN(document, TODAY(), WarehouseOrCommercial::warehouse, buyer, RealizedAs::issue); });
    giveUp();
    told("MP 210 *,MA 210 *");
    clerk.cancel(document);
    ontoInvoice({});
    giveUp();
    told("HD 110 *,HA 110 *");
    ontoInvoice({.mode = "Brutto", .registration = 3});
    desk.key(Key::Enter);
    told("HD 111 *,HA 111 *");
    biller.cancel(document);
}

TEST_F(Realizing, OrderThatAnotherUserHoldsIsRefused)
{
    place({{cement, 10}});
    db.call("WU_ZablokujZamowienieDoRealizacji", order, guest);
    ontoIssue();
    desk.key(Key::Enter);
    desk.answer("jest właśnie realizowane na innym stanowisku roboczym!");
    desk.key(Key::Esc);
    db.call("WU_ZdejmijSemaforNaZamowieniu", order, guest);
}

TEST_F(Realizing, OneLoginTwiceRealizesOnceAndADeadProgramsChoiceEndsAtLogin)
{
    place({{cement, 10}});
    db.call("WU_WycofajRezerwacjeDlaZaznZamowien", order, administrator);
    {
        Server other(desk.company.file());
        other.call("WU_AutoRezerwacja", order, "FIFO", 3, administrator);
        ontoIssue();
        desk.key(Key::Enter);
        desk.answer("jest właśnie realizowane na innym stanowisku roboczym!");
        desk.key(Key::Esc);
        db.call("WU_ZdejmijSemaforNaZamowieniu", order, administrator);
        clerk.cancel(document);
        EXPECT_EQ(state(), "N|5: 0|10");
    }
    db.call("HX_RozpocznijPrace", administrator);
    EXPECT_EQ(state(), "N|0: 0|0");
}

TEST_F(Realizing, ReadinessNarrowsTheOrders)
{
    place({{soldOut, 1}});
    place({{cement, 1}, {soldOut, 1}});
    place({{cement, 1}, {transport, 1}});
    ontoIssue();
    for (auto [key, listed] : {std::pair('R', 2), {'G', 1}, {'G', 3}}) {
        desk.key(Key::Ctrl + Key::Shift + key);
        EXPECT_EQ(std::ranges::count(desk.rowsOnTab("Numer", {"Numer"}), '/') / 2, listed);
    }
    desk.key(Key::Esc);
}

TEST_F(Realizing, ScansFillTheRowsOfOneArticleInTurn)
{
    place({{cement, 1}, {cement, 2}});
    const std::string code = db.value<std::string>("select KOD_KRESKOWY from ARTYKUL where ID_ARTYKULU={}", cement);
    ontoIssue();
    desk.key(Key::Enter);
    desk.key(Key::Ctrl + Key::Shift + 'Z');
    desk.key(Key::F9);
    desk.key(Key::F9);
    for (int i = 0; i < 4; ++i) desk.scan(code);
    desk.answer("nie może przekraczać");
    EXPECT_EQ(positions("DO_REALIZACJI"), "1; 2");
    desk.key(Key::Esc);
    EXPECT_EQ(state(), "N|0: 0|1; 0|2");
}

TEST_F(Realizing, ABoxScannedForMarkedOrdersCountsItsPieces)
{
    place({{screws, 250}});
    document = clerk.open(type::WZ, {.contractor = buyer});
    ZAZNACZSQL(MarkKind::orders, order);
    desk.open([this] {
        ZAM.clear();
        ZAM.TYP = 1;
        WYBOR_POZ_ZAM_DO_REALIZACJI(ChoiceOfPositions::toRealize, {.id = document});
    });
    EXPECT_EQ(desk.title(), "Realizacja pozycji zaznaczonych zamówień");
    desk.key(Key::Ctrl + Key::Shift + 'Z');
    desk.key(Key::F9);
    desk.key(Key::F9);
    for (text code : {screwsBoxBarcode, screwsBarcode}) desk.scan(code);
    EXPECT_EQ(positions("DO_REALIZACJI"), "101");
    desk.key(Key::Esc);
    db.execute("update POZYCJA_ZAMOWIENIA set DO_REALIZACJI=0");  // nobody holds the order here
}

TEST_F(Realizing, ChosenInstanceCodesHoldForTheirQuantityAndWindowAlone)
{
    place({{cement, 3}});
    db.execute("insert into KOD_EGZEMPLARZA (KOD_EGZEMPLARZA, ID_POZYCJI_ZAMOWIENIA) select c, (select max(ID_POZYCJI_ZAMOWIENIA)"
               " from POZYCJA_ZAMOWIENIA) from (select 'A' c union select 'B' union select 'C')");
    const auto chooseTwo = [this] {
        ontoIssue();
        desk.key(Key::Enter);
        enterQuantity("2");
        desk.key(Key::Ctrl + 'E');
        desk.key(Key::Space);
        desk.key(Key::Space);
        desk.key(Key::F10);
    };
    const auto chosen = [this] { return db.value<int>("select count(*) from ZAZNACZONE where UZYCIE=114"); };
    const auto issued = [this] {
        return shown(
            db.query("select ILOSC, (select group_concat(KOD_EGZEMPLARZA) from KOD_EGZEMPLARZA where ID_POZYCJI_DOK_MAG=ID_POZ_DOK_MAG)"
                     " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO={}",
                     document));
    };
    chooseTwo();
    EXPECT_EQ(chosen(), 2);
    db.execute("insert into ZAZNACZONE (UZYCIE, ID, ID2, ID_SESJI) values (114, 1, 999999, {})", administrator);  // in another window
    desk.key(Key::Esc);
    EXPECT_EQ(chosen(), 1);
    db.execute("delete from ZAZNACZONE");

    chooseTwo();
    enterQuantity("1");
    EXPECT_EQ(chosen(), 0);
    desk.key(Key::F10);
    EXPECT_EQ(issued(), "1|null");
    clerk.cancel(document);

    chooseTwo();
    db.execute("update POZYCJA_ZAMOWIENIA set DO_REALIZACJI=1 where DO_REALIZACJI=2");  // as the collector's verification does
    desk.key(Key::F10);
    EXPECT_EQ(issued(), "1|null");
    clerk.cancel(document);

    chooseTwo();
    desk.key(Key::F10);
    EXPECT_EQ(issued(), "2|A,B");
}

TEST_F(Realizing, ChosenPositionsOutlastAnotherChoiceWhileAMessageIsRead)
{
    place({{cement, 10}, {soldOut, 1}});
    ontoIssue();
    desk.key(Key::Enter);
    desk.key(Key::F10);
    desk.run([] { ODZNACZALLSQL(MarkKind::positionsToRealize); });  // another window's
    desk.answer("Nie wszystkie pozycje zamówienia zostaną zrealizowane!");
    EXPECT_EQ(taken("ID_DOK_MAGAZYNOWEGO"), "1|10");
}

TEST_F(Realizing, PositionsOfTwoOrdersChosenInTwoWindowsGoEachOntoItsDocument)
{
    place({{cement, 10}});
    const ref first = clerk.open(type::WZ, {.contractor = buyer});
    const ref other = clerk.contractor("Drugi"), second = clerk.open(type::WZ, {.contractor = other});
    clerk.order({{paint, 3}}, other);
    const auto choose = [&](ref onto, ref from) {
        desk.open([=] { REALIZACJAZAMOWIEN(onto, TODAY(), WarehouseOrCommercial::warehouse, from, RealizedAs::issue); });
        desk.key(Key::Enter);
    };
    choose(first, buyer);
    choose(second, other);
    desk.key(Key::F10);
    desk.key(Key::F10);
    document = first;
    EXPECT_EQ(taken("ID_DOK_MAGAZYNOWEGO"), "1|10");
    document = second;
    EXPECT_EQ(taken("ID_DOK_MAGAZYNOWEGO"), shown(db.query("select {}, 3", paint)));
}

TEST_F(Realizing, TwoInvoicesAtOnceTakeEachItsOwnPositions)
{
    place({{cement, 10}});
    const ref other = clerk.contractor("Drugi");
    clerk.order({{paint, 3}}, other);
    std::vector<ref> invoices;
    for (ref contractor : {buyer, other}) {
        const ref invoice = invoices.emplace_back(biller.open({.contractor = contractor}));
        desk.open([=] {
            DOKH.read(invoice);
            RealizedOrder taken = REALIZACJAZAMOWIEN(invoice, TODAY(), WarehouseOrCommercial::commercial, contractor, RealizedAs::issue);
            MSG_INFORMACJA("wybrane");
            addRealizedPositions(taken);
        });
        desk.key(Key::Enter);
    }
    desk.key(Key::F10);
    desk.answer("wybrane");
    desk.key(Key::F10);
    desk.answer("wybrane");
    document = invoices[0];
    EXPECT_EQ(taken("ID_DOK_HANDLOWEGO"), "1|10");
    document = invoices[1];
    EXPECT_EQ(taken("ID_DOK_HANDLOWEGO"), shown(db.query("select {}, 3", paint)));
}

TEST_F(Realizing, ExportInvoiceTakesItsOwnRateAndCurrency)
{
    place({{cement, 2, 21.5}});
    ontoInvoice({.type = type::FW, .currency = "EUR"});
    desk.key(Key::Enter);
    desk.key(Key::F10);
    EXPECT_EQ(taken("ID_DOK_HANDLOWEGO", "KOD_VAT, CENA_NETTO_WAL, CENA_BRUTTO_WAL, CENA_NETTO"), "0|5|5|21.5");
    biller.approve(document);
    EXPECT_EQ(state(), "Z|0: 2|0");
}

TEST_F(Realizing, AnOrderWaitsForTheCurrencyOfItsExportInvoiceAndIsWorthTheSameThere)
{
    set("s", "WalDomDokWal", "");
    place({{cement, 2, 21.5}});
    db.execute("insert or replace into KURS_WALUTY (SYM_WALUTY, DATA, KURS) values ('EUR', {}, 4.3)", TODAY() - 1);
    desk.open([this] { Wybierz_typ_dokumentu_handlowego_brw({.id = order, .contractor = buyer, .number = "ZO 7"}, false); });
    desk.choose("FW");
    desk.press("Wybierz");
    desk.answer("Proszę wprowadzić walutę dla dokumentu!");
    desk.press(desk.focus());
    desk.choose("EUR");
    desk.key(Key::Enter);
    EXPECT_EQ(shown(db.query("select CENA_NETTO_WAL, CENA_NETTO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO"
                             " order by ID_POZ_DOK_MAG desc limit 1")),
              "5|21.5");
}

TEST_F(Realizing, WithoutATableOfRatesTheOrderComesOnceItsInvoiceHasOneOfItsOwn)
{
    db.execute("delete from KURS_WALUTY");
    place({{cement, 2, 20}});
    db.execute("update ZAMOWIENIE set DOK_WAL=1, SYM_WAL='EUR', PRZELICZNIK_WAL=4, FORMA_PLATNOSCI='' where ID_ZAMOWIENIA={}", order);
    db.execute("update POZYCJA_ZAMOWIENIA set CENA_NETTO_WAL=5, CENA_BRUTTO_WAL=6.15 where ID_ZAMOWIENIA={}", order);
    db.call("WU_SumujZamowienie", order);
    desk.open([this] { Wybierz_typ_dokumentu_handlowego_brw({.id = order, .contractor = buyer, .number = "ZO 7"}, true); });
    desk.answer("Kurs waluty musi być większy od zera!");
    desk.keys("4,5");
    desk.key(Key::Enter);
    desk.key(Key::F10);
    desk.answer("Waluta dokumentu i rachunku", "Tak");
    EXPECT_EQ(shown(db.query("select FLAGA_STANU, PRZELICZNIK_WAL, WARTOSC_NETTO_WAL, WARTOSC_NETTO from DOKUMENT_HANDLOWY"
                             " order by ID_DOKUMENTU_HANDLOWEGO desc limit 1")),
              "0|4.5|10|45");
}

TEST_F(Realizing, AdvanceInvoiceNamesAllAndRealizesNothingUntilTheFinalOne)
{
    place({{cement, 2, 100}});
    ontoInvoice({.mode = "Brutto", .registration = 3});
    desk.key(Key::Enter);
    EXPECT_EQ(taken("ID_DOK_HANDLOWEGO", "ILOSC, CENA_BRUTTO"), "2|123");
    biller.approve(document, 100);
    EXPECT_EQ(state(), "N|0: 0|2");
    biller.finalInvoice(document);
    EXPECT_EQ(state(), "Z|0: 2|0");
}

TEST_F(Realizing, ByNumberGoesWholeOrNotAtAll)
{
    place({{cement, 2}, {soldOut, 1}});
    const std::string lacking = header("NUMER");
    order = clerk.order({{cement, 1}}, supplier);
    const std::string suppliers = header("NUMER");
    place({{cement, 3}, {transport, 1}});
    document = biller.open({.type = type::PR, .contractor = retail});
    const auto open = [this] {
        DOKH.read(document);
        realized = RealizacjaZamowieniaONumerze().givenByNumber;
    };
    desk.open(open);
    desk.scan(header("NUMER"));
    desk.answer("złożył kontrahent:|Nabywca", "Nie");
    desk.key(Key::Esc);
    biller.cancel(document);
    document = biller.open({.type = type::PR, .contractor = buyer});
    desk.open(open);
    for (auto [number, told] : {std::pair<std::string, text>("x'1", "nie znaleziono zamówienia o numerze X'1"),
                                {suppliers, "do dostawcy o numerze"},
                                {lacking, "w całości!"}}) {
        desk.scan(number);
        desk.answer(told);
    }
    const ref wanted = std::exchange(order, clerk.order({{cement, 1}}, regularCustomer));
    const std::string another = header("NUMER");
    order = wanted;
    desk.scan(another);
    desk.answer("złożył inny kontrahent", "Nie");
    const std::string number = header("NUMER");
    const ref advance = biller.advance({{transport, 1, 50}}, 20, {.contractor = buyer});
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ID_POZ_ZAM_ZAL=(select max(ID_POZYCJI_ZAMOWIENIA) from POZYCJA_ZAMOWIENIA"
               " where ID_ZAMOWIENIA={}) where ID_DOK_HANDLOWEGO={}",
               order, advance);
    desk.scan(number);
    desk.answer("fakturę zaliczkową", "Nie");
    desk.scan(number);
    desk.answer("fakturę zaliczkową", "Tak");
    EXPECT_EQ(std::tuple(realized, taken("ID_DOK_HANDLOWEGO", "ILOSC")), std::tuple(order, "3; 1"));

    std::string form = "gotówka";
    int32 days = 0;
    db.execute("update ZAMOWIENIE set DNI_PLATNOSCI=21 where ID_ZAMOWIENIA={}", order);
    desk.open([&] { ZAMOWIENIA_KONTROLAFORMYPATNOSCI(document, buyer, TODAY(), form, days); });
    desk.picture("terms of orders");
    desk.key(Key::End);
    desk.key(Key::Enter);
    EXPECT_EQ(std::tuple(form, days), std::tuple("przelew", 21));
    desk.run([&] { EXPECT_EQ(ZAMOWIENIA_KONTROLAFORMYPATNOSCI(document, buyer, TODAY(), form, days), 2); });
}

TEST_F(Realizing, WhatWasPaidForTheOrderPaysTheInvoiceOfItsIssue)
{
    db.execute("update KONTRAHENT set NIP='123-456-32-18' where ID_KONTRAHENTA={}", buyer);
    place({{cement, 10, 20}});
    InvoiceClerk(db).payInAdvance(order, 100);
    desk.open([this] { Wybierz_typ_dokumentu_magazynowego_brw({.id = order, .contractor = buyer, .number = "ZO 7"}, false); });
    desk.key(Key::Enter);
    desk.press("Rejestruj dok. handl.");
    desk.key(Key::F10);
    desk.press("Wybierz: Forma płatności");
    desk.choose("gotówka");
    desk.key(Key::Enter);
    EXPECT_EQ(desk.field("Wpłata bieżąca"), "146,00");
    desk.key(Key::F10);
    EXPECT_EQ(shown(db.query("select KWOTA from DOKUMENT_FINANSOWY where ID_KONTRAHENTA={} order by 1", buyer)), "100; 146");
    EXPECT_EQ(shown(db.query("select total(POZOSTALO) from ROZRACHUNEK where ID_PLATNIKA={}", buyer)), "0");
}

TEST_F(Realizing, FromTheListThroughTheChoiceOfAType)
{
    place({{cement, 5}});
    const auto start = [this] {
        desk.open([this] { Wybierz_typ_dokumentu_magazynowego_brw({.id = order, .contractor = buyer, .number = "ZO 7"}, false); });
    };
    start();
    desk.picture("types for an order");
    desk.keys("rw");
    EXPECT_EQ(desk.selected("Sygnatura"), "RW");
    desk.key(Key::Esc);
    EXPECT_EQ(state(), "N|0: 0|5");
    start();
    desk.key(Key::Enter);
    EXPECT_EQ(state(), "Z|5: 5|0");
    desk.key(Key::F10);
    EXPECT_EQ(state(), "Z|0: 5|0");
}

}
