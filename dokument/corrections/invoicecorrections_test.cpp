#include "dokument/corrections.hpp"
#include "platform/common/devices/simulation.hpp"
#include "platform/desk/desk.hpp"
#include "platform/kadris/window.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/settings.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/testing/fixture.hpp"
#include "platform/values/pictures.hpp"

using namespace sample;

namespace {
struct InvoiceCorrectionWindows : testing::Test {
    ~InvoiceCorrectionWindows() noexcept override { EXPECT_SOUND(); }
    void enter(ref invoice, byte request = insertRecord)
    {
        desk.open([=] {
            DOKH.read(invoice);
            KOREKTA_PRE(request);
        });
    }
    void setPosition(text field, text value)
    {
        desk.key(Key::F2);
        desk.type(field, value);
        desk.key(Key::F10);
    }
    void approve()
    {
        desk.key(Key::F10);
        desk.answer("Czy wydrukować korektę", "Nie");
    }
    void look(text name)
    {
        desk.picture(name);
        EXPECT_EQ(desk.flaws(), "") << name;
    }
    std::string listed() { return desk.rows("", {"Numer", "Wartość netto", "Wartość brutto", "Wal."}); }

    Desk desk;
    Server& db = desk.company.db;
    InvoiceClerk biller{db};
};
}

TEST_F(InvoiceCorrectionWindows, QuantityThenPriceAreCorrectedAndTheLastIsDeleted)
{
    enter(biller.invoice({{cement, 10, 20}, {transport, 1, 150}}));
    desk.key(Key::Insert);
    setPosition("Ilość", "6");
    EXPECT_EQ(desk.rows("", {"Ilość przed", "Ilość po", "Zmiana wartości"}), "10,0000 | 6,0000 | -80,00\n1,0000 | 1,0000 | 0,00\n");
    EXPECT_EQ(desk.field("brutto"), "-98,40");
    look("korekta_upd");
    approve();
    EXPECT_EQ(desk.company.stock(cement), 144);

    desk.key(Key::Insert);
    desk.choose("Transport");
    setPosition("Cena netto", "100");
    approve();
    EXPECT_EQ(listed(), "FVk 0001/24 | -80,00 | -98,40 | PLN\nFVk 0002/24 | -50,00 | -61,50 | PLN\n");
    look("korekta_brw");

    desk.choose("FVk 0001/24");
    desk.key(Key::F2);
    desk.answer("tylko ostatnią korektę");
    desk.choose("FVk 0002/24");
    desk.key(Key::Delete);
    desk.answer("Czy usunąć korektę", "Tak");
    EXPECT_EQ(listed(), "FVk 0001/24 | -80,00 | -98,40 | PLN\n");
}

TEST_F(InvoiceCorrectionWindows, AnInvoiceOfTheFirmsOwnTypeIsCorrectedLikeAnyOther)
{
    db.execute("update TYP_DOKUMENTU_HANDLOWEGO set SYGNATURA='FH' where ID_TYPU={}", type::RZ);
    enter(biller.invoice({{cement, 10, 24.6}}, {.type = type::RZ}));
    desk.key(Key::Insert);
    setPosition("Ilość", "6");
    approve();
    EXPECT_EQ(listed(), "FVk 0001/24 | -80,00 | -98,40 | PLN\n");
}

TEST_F(InvoiceCorrectionWindows, CashIsRefundedOnlyByThoseWhoMayUseTheTill)
{
    const ref invoice = biller.invoice({{cement, 10, 20}}, {.paymentForm = "gotówka"});
    const auto allow = [&](text right) { db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD) values ({}, {})", guest, right); };
    db.execute("delete from UPRAWNIENIE where ID_UZYTKOWNIKA={}", guest);
    for (text right : {"DDokHandl", "KorDokHandl", "KorDokHandlIlosc"}) allow(right);
    desk.loginAs(guest);
    enter(invoice);
    desk.key(Key::Insert);
    setPosition("Ilość", "6");
    desk.key(Key::F10);
    desk.answer("Brak uprawnień na dodawanie kasowych dokumentów finansowych!");
    desk.key(Key::Esc);
    desk.answer("Czy chcesz zapisać", "Nie");
    desk.key(Key::Esc);

    allow("DDokFinKas");
    desk.loginAs(guest);
    enter(invoice);
    desk.key(Key::Insert);
    setPosition("Ilość", "6");
    approve();
    EXPECT_EQ(shown(db.query("select substr(NUMER,1,2), KWOTA from DOKUMENT_FINANSOWY where OPIS like '%FVk%'")), "KW|98.4");

    desk.key(Key::Esc);
    desk.loginAs(administrator);
    enter(invoice);
    desk.key(Key::F2);
    setPosition("Ilość", "5");
    desk.key(Key::F10);
    desk.answer("Różnica pozostaje do rozliczenia");
    desk.answer("Czy wydrukować korektę", "Nie");
}

TEST_F(InvoiceCorrectionWindows, WhoMayNotCorrectQuantitiesIsToldBeforeHeIsAskedAboutDeletingOne)
{
    const ref invoice = biller.invoice({{cement, 10, 20}}), correction = biller.correct(invoice);
    desk.company.setQuantity(biller.positions(correction)[0], 9);
    biller.approve(correction);
    db.execute("delete from UPRAWNIENIE where ID_UZYTKOWNIKA={}", guest);
    for (text right : {"KorDokHandl", "UDokHandl"})
        db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD) values ({}, {})", guest, right);
    desk.loginAs(guest);
    enter(invoice);
    desk.key(Key::Delete);
    desk.answer("Brak uprawnień na korygowanie ilości!");
    EXPECT_EQ(desk.company.stock(cement), 141);
}

TEST_F(InvoiceCorrectionWindows, ACardIsRefundedForAReceiptButNotAgainForItsInvoice)
{
    desk.run([] { simulation::connect({.TERMINAL = simulation::Devices::asks}); });
    for (const bool ofReceipt : {true, false}) {
        enter(
            biller.invoice({{cement, 10, 20}},
                           {.type = ofReceipt ? type::PR : type::FN, .paymentForm = "karta kredytowa", .registration = ofReceipt ? 0 : 2}));
        desk.key(Key::Insert);
        setPosition("Ilość", "6");
        desk.key(Key::F10);
        if (ofReceipt) desk.answer("Czy zwrot na kartę przyjęty?", "Tak");
        desk.answer("Czy wydrukować korektę", "Nie");
        desk.key(Key::Esc);
    }
}

TEST_F(InvoiceCorrectionWindows, NoCardIsRefundedWhereDocumentsAreSettledByHand)
{
    desk.run([] {
        simulation::connect({.TERMINAL = simulation::Devices::asks});
        USTAWPARAMKONF("s", "RozDokGot", "ręcznie");
    });
    enter(biller.invoice({{cement, 10, 20}}, {.paymentForm = "karta kredytowa"}));
    desk.key(Key::Insert);
    setPosition("Ilość", "6");
    approve();
    EXPECT_EQ(db.value<int>("select count(*) from WYDRUK_FISKALNY"), 0);
}

TEST_F(InvoiceCorrectionWindows, APurchaseKeepsTheSuppliersVatThroughAChange)
{
    enter(biller.invoice({{cement, 10, 20}}, {.type = type::FZ}));
    desk.key(Key::Insert);
    setPosition("Cena netto", "15");
    desk.key(Key::F10);
    setPosition("VAT", "-11,49");
    desk.key(Key::Esc);
    EXPECT_EQ(desk.field("brutto"), "-61,50");
    for (auto opens : {Key::F10, Key::F2}) {
        desk.key(opens);
        if (opens == Key::F2) desk.key(Key::F10);
        desk.answer("Czy przywrócić poprzednie wartości?", "Tak");
        approve();
    }
    EXPECT_EQ(listed(), "FZk 0001/24 | -50,00 | -61,49 | PLN\n");
}

TEST_F(InvoiceCorrectionWindows, EverythingIsReturnedAtOnceOnAnotherVatDayAtTheRateOfTheInvoice)
{
    const ref invoice = biller.invoice({{cement, 10, 20}, {transport, 1, 150}}, {.day = TODAY() - 5, .currency = "EUR", .rate = 5});
    enter(invoice);
    desk.key(Key::Insert);
    desk.key(Key::Delete);
    EXPECT_EQ(desk.field("brutto"), "-246,00");
    desk.press("Zeruj wszystkie");
    desk.answer("Czy wyzerować", "Tak");
    desk.key(Key::Ctrl + 'U');
    const std::string earlier = format(toValue(date(TODAY() - 5)), "@d17");
    for (auto key : {Key::Space, Key::Down, Key::Space}) desk.key(key);
    setPosition("Data VAT", earlier);
    desk.key(Key::F10);
    EXPECT_EQ(desk.field("Moment podatkowy"), earlier);
    approve();
    EXPECT_EQ(shown(db.query("select DATA_VAT - {}, NETTO from INTER_DOK_VAT where NETTO < 0", TODAY())), "-5|-1750");
    EXPECT_EQ(desk.company.stock(cement), 150);
}

TEST_F(InvoiceCorrectionWindows, AnAdvanceIsLoweredByItsAmount)
{
    enter(biller.advance({{paint, 2, 123}}, 123));
    desk.key(Key::Insert);
    desk.type("Po korekcie", "200");
    desk.answer("tylko zmniejszyć");
    desk.fill("Po korekcie", "61,50");
    look("korekta_zaliczki");
    approve();
    EXPECT_EQ(listed(), "FVk 0001/24 | -50,00 | -61,50 | PLN\n");
}

TEST_F(InvoiceCorrectionWindows, AForgottenAmountIsAskedAboutThoughTheRemarkNamesACause)
{
    const auto money = [this] { return db.value<int>("select count(*) from DOKUMENT_FINANSOWY"); };
    for (bool ofAdvance : {false, true}) {
        enter(ofAdvance ? biller.advance({{paint, 2, 123}}, 123, {.paymentForm = "gotówka"})
                        : biller.invoice({{cement, 10, 20}}, {.paymentForm = "gotówka"}));
        const int before = money();
        desk.key(Key::Insert);
        desk.type("Uwagi/podstawa korekty", "Zwrot");
        desk.key(Key::F10);
        desk.answer("Czy poprawia inne dane?");
        EXPECT_EQ(money(), before);
        if (ofAdvance) desk.keys("61,50");
        else setPosition("Ilość", "6");
        approve();
        EXPECT_EQ(money(), before + 1);
        EXPECT_EQ(listed(), ofAdvance ? "FVk 0003/24 | -50,00 | -61,50 | PLN\n" : "FVk 0001/24 | -80,00 | -98,40 | PLN\n");

        desk.key(Key::Insert);
        desk.type("Uwagi/podstawa korekty", "Błędny NIP");
        desk.key(Key::F10);
        desk.answer("Czy poprawia inne dane?", "Tak");
        desk.answer("Czy wydrukować korektę", "Nie");
        EXPECT_EQ(money(), before + 1);
        desk.key(Key::Esc);
    }
}

TEST_F(InvoiceCorrectionWindows, WhatIsLeftOfAnImportBearsItsCosts)
{
    const ref bought = biller.open({.type = type::FZUE, .currency = "EUR", .rate = 4});
    biller.add(bought, {soldOut, 10, 10});
    db.execute("insert into KOSZT_DOK_HANDL (ID_DOKUMENTU_HANDLOWEGO, NAZWA, ILOSC, KOD_VAT, CENA_NETTO, WARTOSC_NETTO, WARTOSC_BRUTTO,"
               " RODZAJ_KOSZTU, BEZ_WPLYWU_NA_VAT) values ({}, 'Fracht', 1, '23', 20, 20, 24.6, 1, 1)",
               bought);
    db.call("HX_WyliczCenyBazowe", bought, 0, "Netto", 4, 0);
    biller.approve(bought);
    const auto cost = [&] {
        return shown(db.query("select CENA_NETTO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO order by ID_POZ_DOK_MAG desc limit 1"));
    };
    enter(bought);
    desk.key(Key::Insert);
    setPosition("Ilość", "5");
    EXPECT_EQ(cost(), "56");
    look("korekta_importu");
    desk.key(Key::Alt + '2');
    setPosition("Cena netto", "10");
    EXPECT_EQ(cost(), "48");
    desk.key(Key::F10);
    approve();
    EXPECT_EQ(listed(), "FZk 0001/24 | -50,00 | -61,50 | EUR\n");
    desk.key(Key::Delete);
    desk.answer("Czy usunąć korektę", "Tak");
    EXPECT_EQ(desk.company.stock(soldOut), 10);
}

TEST_F(InvoiceCorrectionWindows, WithoutADocumentOnlyOneFromOutsideCanBeCorrected)
{
    desk.open([] {
        DOKH.clear();
        KOREKTA_PRE(insertRecord);
    });
    desk.key(Key::Insert);
    desk.answer("Najpierw wprowadź korygowany dokument", "Nie");
    EXPECT_EQ(listed(), "");
}

TEST_F(InvoiceCorrectionWindows, ZeroingAPurchaseStopsAtGoodsThatWereIssued)
{
    const ref bought = biller.invoice({{cement, 1, 10}, {soldOut, 5, 10}, {paint, 1, 10}}, {.type = type::FZ});
    desk.company.issue({{soldOut, 2}});
    enter(bought);
    desk.key(Key::Insert);
    desk.press("Zeruj wszystkie");
    desk.answer("Czy wyzerować", "Tak");
    desk.answer("rozchodowano z tej pozycji 2 szt");
    desk.key(Key::Esc);
    EXPECT_EQ(desk.rows("", {"Ilość po"}), "0,0000\n5,0000\n1,0000\n");
    EXPECT_EQ(desk.field("brutto"), "-12,30");
}

TEST_F(InvoiceCorrectionWindows, OneInEuroThatAKilledProgramLeftIsResumed)
{
    const ref invoice = biller.invoice({{paint, 4, 25}}, {.currency = "EUR", .rate = 4}), id = biller.correct(invoice);
    desk.company.db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ILOSC=3 where ID_DOK_HANDLOWEGO={}", id);
    desk.loginAs(administrator);
    enter(id, changeRecord);
    EXPECT_EQ(desk.field("brutto EUR"), "-30,75");
    desk.key(Key::Esc);
    desk.answer("Czy chcesz zapisać", "Tak");
    desk.answer("Czy wydrukować korektę", "Nie");
    EXPECT_EQ(shown(db.query("select WARTOSC_BRUTTO, WARTOSC_BRUTTO_WAL from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", id)),
              "-123|-30.75");
    EXPECT_TRUE(DOKNIEZATWQ.empty());

    enter(id, viewRecord);
    EXPECT_FALSE(desk.has("Zapisz"));
    desk.press("Dokumenty magazynowe");
    EXPECT_EQ(desk.rows("", {"Numer", "Wartość netto"}), "WZk 0002/24/MG | -100,00\n");
    look("listadokmagdokhandl");
}

TEST_F(InvoiceCorrectionWindows, DocumentsWithoutAFormatMustBeNumbered)
{
    db.execute("delete from FORMAT_NUMERACJI where RODZAJ=1 and ID_TYPU={}", type::WZ);
    const ref invoice = biller.invoice({{cement, 1}, {transport, 1}});
    desk.open([=] { NUMERACJADOKMAGDOKHANDL(invoice); });
    desk.key(Key::Esc);
    desk.answer("muszą otrzymać numery");
    look("numeracja");
    desk.key(Key::Enter);
    desk.keys("WZ 0001/24/MG");
    desk.key(Key::F10);
    desk.answer("");
    desk.fill("Numer", "WZ/A1");
    desk.key(Key::F10);
    EXPECT_EQ(desk.windows(), 0);
    EXPECT_EQ(desk.company.number(biller.documents(invoice)[0]), "WZ/A1");
    desk.run([=] { NUMERACJADOKMAGDOKHANDL(invoice); });
}

TEST_F(InvoiceCorrectionWindows, APriceIsCorrectedWhateverTheGoodsCostByNowAndWhoeverOwesThem)
{
    db.execute("update ARTYKUL set CENA_ZAKUPU_NETTO=25 where ID_ARTYKULU={}", cement);
    for (text setting : {"Blokuj", "Ostrzegaj"})
        for (bool invoiced : {true, false}) {
            const ref document = invoiced ? biller.invoice({{cement, 10, 30}}) : desk.company.issue({{cement, 10, 30}});
            db.execute("update KONTRAHENT set BLOKOWANIE=Kontrahent::blocked where ID_KONTRAHENTA={}", customer);
            desk.run([=] {
                USTAWPARAMKONF("s", "CenaZakSprz", setting);
                USTAWPARAMKONF("s", "WliczajWZDoLimitu", "Tak");
            });
            if (invoiced) enter(document);
            else
                desk.open([=] {
                    DOKMAG.read(document);
                    KOREKTADOKMAG_PRE(0);
                });
            desk.key(Key::Insert);
            for (text price : {"31", "20", "24"}) setPosition("Cena netto", price);
            setPosition("Ilość", "9");
            setPosition("Ilość", "10");
            EXPECT_EQ(desk.rows("", {"Ilość po", "Zmiana wartości"}), "10,0000 | -60,00\n") << setting;
            setPosition("Ilość", "20");
            desk.answer("Kwota limitu kupieckiego wynosi");
            desk.key(Key::Esc);
            approve();
            desk.key(Key::Esc);
            db.execute("update KONTRAHENT set BLOKOWANIE=0 where ID_KONTRAHENTA={}", customer);
        }
}
