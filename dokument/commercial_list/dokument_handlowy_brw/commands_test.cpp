#include "dokument/commercial_list/dokument_handlowy_brw/fixture.hpp"
#include "platform/common/exchange/exchange.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/common/printouts/papers.hpp"
#include "platform/procedures/commercial/calls.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/rights.hpp"

namespace {

using namespace sample;
using testing::HasSubstr;

class RealInvoices : public CommercialList {
protected:
    void TearDown() override { EXPECT_THAT(inconsistencies(db), testing::IsEmpty()); }
    std::string number(ref invoice) { return stored(invoice, "NUMER"); }
    std::string positionsOf(ref invoice)
    {
        return shown(db.query("select ID_ARTYKULU, ILOSC, CENA_NETTO, price_after_discounts(CENA_NETTO, RABAT, RABAT2, 2)"
                              " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO={} order by ID_POZ_DOK_MAG",
                              invoice));
    }
    ref newest() { return db.value<ref>("select max(ID_DOKUMENTU_HANDLOWEGO) from DOKUMENT_HANDLOWY"); }
    void saveAs(const std::string& file, text expected)
    {
        desk.answerWith(file);
        if (constexpr text repeated = "są już w programie"; contains(desk.question(), repeated)) desk.answer(repeated, "Tak");
        desk.answer(expected);
    }
    ref halved(ref invoice)  // by a correction
    {
        const ref correction = clerk.correct(invoice);
        db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ILOSC=ILOSC/2 where ID_POZ_DOK_MAG={}", clerk.positions(correction).at(0));
        clerk.approve(correction);
        return correction;
    }
    InvoiceClerk clerk{db};
};

TEST_F(RealInvoices, ACopyAsksFirstForTheWarehousesOfItsGoods)
{
    const ref sale = clerk.invoice({{cement, 10, 20.05}});
    loginWith({"ODokHandl", "DDokHandl", "DDokMag"});
    for (const auto& [warehouse, told] : {std::pair(secondWarehouse, "Brak uprawnień na dodawanie dokumentów magazynowych danego typu!"),
                                          std::pair(mainWarehouse, "Czy powielić dokument ")}) {
        db.execute("update UPRAWNIENIE set ID_MIEJSCA={} where ID_UZYTKOWNIKA={} and KOD='DDokMag'", warehouse, guest);
        forgetRights();
        open();
        standOn(number(sale));
        desk.key(Key::Shift + Key::Insert);
        desk.answer(told, warehouse == mainWarehouse ? "Nie" : "");
        EXPECT_EQ(newest(), sale);
        desk.key(Key::Esc);
    }
}

TEST_F(RealInvoices, TabsShowGoodsValuesAndPaymentsAsFarAsTheUserMaySee)
{
    const ref sale = clerk.invoice({{cement, 10, 20.05}}, {.paymentForm = "gotówka", .discount = -10});
    const ref purchase = clerk.invoice({{paint, 3, 12.3456}}, {.type = type::FZ, .currency = "EUR"});
    const std::vector<std::string> values{"Ilość", "C.netto z rab.", "C.brutto z rab.", "Wartość netto", "Wartość brutto"};
    open();
    standOn(number(sale));
    EXPECT_THAT(desk.rows("Data VAT", {"Numer"}), HasSubstr("WZ"));
    EXPECT_EQ(desk.rowsOnTab("R/N 1", values), "10,0000 | 18,05 | 22,20 | 180,50 | 222,02\n");
    desk.picture("invoices-positions");
    EXPECT_EQ(desk.rowsOnTab("Nr zapłaty", {"Kwota"}), "222,02\n");
    standOn(number(purchase));
    EXPECT_EQ(desk.rowsOnTab("Nr zapłaty"), "");
    EXPECT_EQ(desk.rowsOnTab("R/N 1", {"Wartość netto"}), "37,04\n");
    desk.key(Key::Esc);

    loginWith({"ODokHandl", "PodglCen"});
    open();
    standOn(number(purchase));
    EXPECT_EQ(desk.rowsOnTab("R/N 1", {"Cena netto", "Wartość netto"}), " | \n");
    standOn(number(sale));
    EXPECT_EQ(desk.rowsOnTab("R/N 1", {"Wartość netto"}), "180,50\n");
}

TEST_F(RealInvoices, ACopyIsOpenWithTheSameTermsAndLacksOnlyWhatIsShort)
{
    const ref source = clerk.invoice({{cement, 10, 21}, {transport}}, {.day = TODAY() - 9, .discount = -5});
    const ref copy = db.value<ref>("call HX_PowielDokHandl({},{},{},{})", mainWarehouse, administrator, source, TODAY());
    EXPECT_EQ(positionsOf(copy), positionsOf(source));
    EXPECT_EQ(stored(copy, "FLAGA_STANU, TERMIN_PLAT, NARZUT_RABAT"), sqlText("1|{}|-5", TODAY() + 14));
    clerk.approve(copy);
    EXPECT_EQ(stored(copy, "WARTOSC_BRUTTO"), stored(source, "WARTOSC_BRUTTO"));
    EXPECT_EQ(desk.company.stock(cement), 130);

    const ref large = clerk.invoice({{paint, 30}, {cable, 2}});
    EXPECT_THAT([&] { db.call("HX_PowielDokHandl", mainWarehouse, administrator, large, TODAY()); },
                testing::ThrowsMessage<std::exception>(HasSubstr("Pozycja została dodana")));
    EXPECT_EQ(clerk.positions(newest()).size(), 1u);
    EXPECT_THROW(db.call("HX_PowielDokHandl", mainWarehouse, administrator, newest(), TODAY()), Refusal);
    clerk.cancel(newest());
    EXPECT_EQ(desk.company.available(cable), 498);
}

TEST_F(RealInvoices, ReceiptsOfOneContractorAreInvoicedOnceAndMoveNothingAgain)
{
    const ref first = clerk.invoice({{cement, 2, 25}}, {.type = type::PR, .discount = -10});
    const ref second = clerk.invoice({{cement, 1, 30}, {transport}}, {.type = type::PR});
    const ref foreign = clerk.invoice({{cement}}, {.type = type::PR, .contractor = regularCustomer}), invoice = clerk.invoice({{cement}});
    const auto refused = [&](std::initializer_list<ref> documents, text why) {
        open();
        for (ref one : documents) mark({number(one)});
        menu("Faktura do zaznaczonych paragonów");
        desk.answer(why);
        desk.key(Key::Esc);
    };
    refused({}, "Nie zaznaczono żadnych dokumentów handlowych!");
    refused({first, invoice}, "nie jest paragonem");
    refused({first, foreign}, "różnych kontrahentów");

    desk.run([&] {
        ODZNACZALLSQL(MarkKind::commercialDocuments);
        for (ref one : {first, second}) ZAZNACZSQL(MarkKind::commercialDocuments, one);
    });
    const ref both = clerk.open({.type = type::FN, .registration = 2});
    db.run(call(WU_FakturaNieobrotowaDoWieluParagonow{.invoice = both,
                                                      .kind = "s",
                                                      .contractor = customer,
                                                      .day = TODAY(),
                                                      .mode = "Brutto",
                                                      .company = company,
                                                      .warehouse = mainWarehouse,
                                                      .user = administrator}));
    EXPECT_EQ(stored(both, "UWAGI"), "Do paragonów: " + number(first) + ", " + number(second));
    EXPECT_EQ(positionsOf(both), positionsOf(first) + "; " + positionsOf(second));
    clerk.approve(both);
    EXPECT_EQ(desk.company.stock(cement), 145);
    refused({second}, "wystawiono już fakturę");
    for (bool keepDocuments : {false, true})
        EXPECT_THAT([&] { clerk.remove(first, keepDocuments); }, testing::ThrowsMessage<Refusal>(HasSubstr("fakturę " + number(both))));
    clerk.remove(both);
    EXPECT_EQ(desk.company.available(cement), 145);
}

TEST_F(RealInvoices, XmlComesBackAsAnOpenDocumentOrNotAtAll)
{
    const ref source = clerk.invoice({{cement, 10, 21.5}, {transport}, {cable, 2.5}}, {.discount = -4});
    const ref large = clerk.invoice({{paint, 30}});
    const std::string file = documentPath("faktury", "xml");
    open();
    mark({number(source), number(large)});
    menu("Eksport dokumentów do pliku XML");
    saveAs(file, "Zapisano plik");
    menu("Import dokumentów z pliku XML");
    saveAs(file, "Dokument " + number(large));
    EXPECT_EQ(newest(), large);

    mark({number(large)});
    menu("Eksport dokumentów do pliku XML");
    saveAs(file, "Zapisano plik");
    menu("Import dokumentów z pliku XML");
    saveAs(file, "Zaimportowano dokumentów: 1");
    EXPECT_EQ(positionsOf(newest()), positionsOf(source));
    EXPECT_EQ(DOKNIEZATWQ.back().ID, newest());
    clerk.approve(newest());
    EXPECT_EQ(stored(newest(), "WARTOSC_BRUTTO"), stored(source, "WARTOSC_BRUTTO"));
}

TEST_F(RealInvoices, XmlKeepsCurrencyMarginAndRegistrationButNothingDerived)
{
    const std::string file = documentPath("faktury", "xml");
    const auto exchange = [&](ref document, text expected) {
        desk.run([&] {
            ODZNACZALLSQL(MarkKind::commercialDocuments);
            ZAZNACZSQL(MarkKind::commercialDocuments, document);
        });
        desk.open([] { XMLEXPORT(XmlDocuments::commercial); });
        saveAs(file, "Zapisano plik");
        desk.open([] { XMLIMPORT(XmlDocuments::commercial); });
        saveAs(file, expected);
    };
    const ref first = clerk.advance({{cement, 10}}, 100), corrected = clerk.invoice({{cement, 2}});
    for (ref source : {clerk.invoice({{paint, 3, 12.3456}}, {.type = type::FZUE, .currency = "EUR"}),
                       clerk.invoice({{cement, 2, 7.77}}, {.type = type::FW, .currency = "EUR"}),
                       clerk.invoice({{paint, 2}}, {.type = type::FZ, .registration = 10}), first}) {
        exchange(source, "Zaimportowano dokumentów: 1");
        const ref copy = newest();
        clerk.approve(copy, source == first ? 100 : -1);
        constexpr text compared = "ID_TYPU, TRYBREJESTRACJI, SYM_WAL, PRZELICZNIK_WAL, WARTOSC_NETTO, WARTOSC_NETTO_WAL";
        EXPECT_EQ(stored(copy, compared), stored(source, compared));
    }
    exchange(clerk.finalInvoice(first), "wystawia się ją do początkowej");
    exchange(halved(corrected), "Korekty nie można importować");

    db.execute("update ARTYKUL set MARZOWY=1, CENA_ZAKUPU_BRUTTO=77 where ID_ARTYKULU={}", cable);
    exchange(clerk.invoice({{cable, 1, 200}}, {.type = type::FM}), "Zaimportowano dokumentów: 1");
    clerk.approve(newest());
    EXPECT_EQ(stored(newest(), "WARTOSC_NETTO, WARTOSC_BRUTTO"), "177|200");  // the tax is on the margin of 123
}

TEST_F(RealInvoices, FullTotalsGiveEachDocumentItsOwnShareOfTheCost)
{
    const auto cost = [&](ref document) {
        return db.value<decimal>("select WARTOSC_ZAKUPU_NETTO from WARTOSC_ZAKUPU_DOKUMENTU_HANDLOWEGO_ZAL where ID_DOK_HANDLOWEGO={}",
                                 document);
    };
    const ref sale = clerk.invoice({{cement, 10}});
    const decimal ofTen = cost(sale);
    ASSERT_GT(ofTen, 0);
    const ref correction = halved(sale);
    EXPECT_EQ(cost(sale), ofTen);
    EXPECT_EQ(cost(correction), -ofTen / 2);

    const ref paidInFull = clerk.advance({{cement, 10, 24.6}}, 246);
    EXPECT_EQ(cost(paidInFull), 0);
    db.call("WU_UtworzWZdoFzal", company, customer, paidInFull, TODAY(), administrator, 1, "", 0, 0);
    EXPECT_EQ(cost(paidInFull), ofTen);
}

TEST_F(RealInvoices, TheBooksGetEveryRateOfWhatIsListedAndNothingWhileOneIsOpenHere)
{
    const ref sale = clerk.invoice({{cement, 10}}), purchase = clerk.invoice({{paint, 1}}, {.type = type::FZ});
    const std::string file = documentPath("ksiegi", "csv");
    open();
    desk.choose("Sprzedaż", types);
    menu("Eksport do Tolvoa");
    saveAs(file, "Wyeksportowano dokumentów: 1");
    EXPECT_THAT(readFile(file),
                HasSubstr("sprzedaż;\"FV\";\"" + number(sale) + "\";2024-06-14;2024-06-14;2024-06-28;\"przelew\";\"Budomex\""));
    EXPECT_THAT(readFile(file), HasSubstr("\"23\";200,00;46,00;246,00"));
    desk.choose("Wszystko", types);
    mark({number(sale), number(purchase)});
    clerk.change(purchase);
    menu("Eksport do Quivela");
    desk.answer("jest właśnie poprawiany");
    clerk.cancel(purchase);
    menu("Eksport do Quivela");
    saveAs(file, "Wyeksportowano dokumentów: 2");

    const std::string saved = readFile(file);
    Server colleague(desk.company.file());
    InvoiceClerk other(colleague);
    other.change(purchase);
    colleague.execute("update DOKUMENT_HANDLOWY set FORMA_PLATNOSCI='karta', ID_KONTRAHENTA={} where ID_DOKUMENTU_HANDLOWEGO={}",
                      regularCustomer, purchase);
    menu("Eksport do Quivela");
    saveAs(file, "Wyeksportowano dokumentów: 2");
    EXPECT_EQ(readFile(file), saved) << "as it was saved";
    other.cancel(purchase);
}

TEST_F(RealInvoices, WhatACorrectionGivesBackLowersWhatIsLeftToPay)
{
    halved(clerk.invoice({{paint, 2, 100}}));
    open();
    EXPECT_EQ(desk.rows(documents, {"Wartość brutto", "Pozostało"}), "246,00 | 123,00\n-123,00 | 0,00\n");
    desk.run([&] {
        PARAMETRYRPORTUG = {};
        PARAMETRYRPORTUG.WARUNEK = ownDocuments;
        EXPECT_EQ(commercialListPaper().tables.at(0).total.back(), "123,00");
    });
}

TEST_F(RealInvoices, ACorrectedRateLeavesNothingToPayInACurrencyWhoseGrossAmountStays)
{
    const ref correction = clerk.correct(clerk.invoice({{paint, 1, 10.02}}, {.mode = "Brutto", .currency = "EUR", .rate = 4.3}));
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set KOD_VAT='8' where ID_POZ_DOK_MAG={}", clerk.positions(correction).at(0));
    clerk.approve(correction);
    open();
    EXPECT_EQ(desk.rows(documents, {"Wartość brutto", "Pozostało"}), "43,09 | 43,09\n-0,01 | 0,00\n");
}

TEST_F(RealInvoices, MarkedDocumentsGoOntoPaperLabelsAndTheCollector)
{
    const ref sale = clerk.invoice({{cement, 2}}, {.paymentForm = "gotówka"}), purchase = clerk.invoice({{paint, 1}}, {.type = type::FZ});
    open();
    desk.key(Key::Ctrl + 'D');
    desk.answer("zestawienie dokumentów", "Zestawienie");
    desk.key(Key::Plus);
    desk.key(Key::Ctrl + 'D');
    desk.answer("Zaznaczonych dokumentów: 2", "Tak");
    menu("Polecenia przelewu do zaznaczonych");
    desk.answer(number(sale) + " jest już rozliczony");
    for (text operation : {"Drukowanie etykiet", "Drukowanie etykiet adresowych", "Wysłanie do kolektora danych"}) menu(operation);
    ASSERT_EQ(desk.opened.size(), 6u);
    EXPECT_THAT(readFile(desk.opened.back()), HasSubstr("5901234000017;2;20.00;Cement portlandzki 25 kg;" + number(sale)));

    desk.key(Key::Esc);
    db.execute("delete from RACHUNEK_KONTRAHENTA where ID_KONTRAHENTA={}", sample::supplier);
    db.call("HX_RACHUNKI_WIRTUALNE", 1, sample::supplier);
    desk.run([&] {
        const Paper order =
            transferOrderPaper(db.value<ref>("select ID_ROZRACHUNKU from ROZRACHUNEK where TYP_DOK='h' and ID_DOKUMENTU={}", purchase));
        EXPECT_THAT(order.parties[0].role + order.parties[0].name, testing::StartsWith("OdbiorcaCementownia"));
        EXPECT_EQ(order.total.value, "73,80 PLN");
        EXPECT_EQ(order.notes[1].value, "(brak w kartotece)") << "the account by which he pays us is none to pay him";
        PARAMETRYRPORTUG = {};
        PARAMETRYRPORTUG.WARUNEK = ownDocuments;
        const Paper list = commercialListPaper();
        ASSERT_EQ(list.tables.size(), 2u);
        EXPECT_THAT(list.tables[0].total, testing::ElementsAre("", "Razem", "", "", "40,00", "9,20", "49,20", "0,00"));
    });
}

}
