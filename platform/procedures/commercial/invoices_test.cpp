#include "platform/procedures/commercial/calls.hpp"
#include "platform/procedures/commercial/fixture.hpp"
#include "platform/procedures/commercial/intake.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/warehouse/calls.hpp"
#include "platform/tables/zaznaczone.hpp"

using namespace sample;
using Invoices = InvoicedCompany;

TEST_F(Invoices, VatComesFromTheSumOfEachRateByNetAndByGrossPrices)
{
    taxAt(cable, "8");
    ref id = biller.open({.discount = -5});
    updatePosition(biller.add(id, {screws, 1000, 10.05}), "RABAT = -10");
    for (int i = 0; i < 3; ++i) biller.add(id, {cable, 1, 0.06});
    biller.add(id, {transport, 1, 100});
    EXPECT_EQ(shown(db.call("QZ_SumujDokumentHandlowy", id, "s", "Netto", 1)), "8685.18|10682.74|0|0");
    biller.approve(id);
    EXPECT_EQ(vatTable(id), "23|8685|1997.55; 8|0.18|0.01");
    EXPECT_EQ(totals(id) + " " + of(id, "left(NUMER, 3), DOK_HANDLOWY, SEMAFOR"), "8685.18|10682.74|10682.74 FV |1|null");
    EXPECT_EQ(of(id, "left(NUMER, 2), FLAGA_STANU", "DOKUMENT_MAGAZYNOWY"), "WZ|0; SU|0");
    EXPECT_EQ(stock(screws), 4000);

    ref receipt = biller.invoice({{cement, 1, 0.03}, {cement, 1, 0.03}, {cement, 1, 9.99}}, {.type = type::PR, .paymentForm = "gotówka"});
    EXPECT_EQ(vatTable(receipt) + " " + payments(receipt), "23|8.17|1.88 KP|10.05");
}

TEST_F(Invoices, MarginVatIsOnWhatEachPositionEarns)
{
    db.execute("update ARTYKUL set MARZOWY = 1 where ID_ARTYKULU in ({}, {})", paint, cement);
    ref id = biller.open({.type = type::FM});
    updatePosition(biller.add(id, {paint, 2, 161.5}), "CZB_MARZA = 100");
    updatePosition(biller.add(id, {cement, 1, 10}), "CZB_MARZA = 15");
    biller.approve(id);
    EXPECT_EQ(vatTable(id), "23|310|23");
}

TEST_F(Invoices, EachTaxPointHasItsOwnRateAndTheLastTakesTheRounding)
{
    const date may = dateOf(2024, 5, 31), june = TODAY();
    db.execute("update KURS_WALUTY set KURS = case when DATA = {} then 4 else 5 end", dateOf(2024, 5, 29));  // the 30th was a holiday
    ref id = biller.open({.currency = "EUR", .rate = 4});
    for (date day : {may, june}) db.call("QZ_DolaczWZdoDokumentuHandlowego", id, issue({{cement, 1, 40.08}}, {.day = day}), administrator);
    const std::string form = sqlText("(1, {}, {}, {}, 'FV', 's', 'EUR', 'PLN', {}, {})", id, june, june, june, june);
    EXPECT_EQ(show("select dbo.WU_Func_CzyKontrolowacMomentyVAT" + form), "1");
    EXPECT_EQ(show("select PRZELICZNIK_WAL_VAT, BYL_UPD, SYGNATURA from dbo.WU_Func_UstalMomentyVAT" + form), "4|1|WZ; 5|1|WZ");
    EXPECT_EQ(db.value<date>("call WU_UstalMomentyVAT" + form), june);
    EXPECT_EQ(show("select przelicznik_wal_vat from dbo.WU_Func_PodajMomentVAT({}, 'ostatni')", id), "5");
    biller.approve(id);
    EXPECT_EQ(of(id, "MIESIAC, NETTO_WAL, VAT_WAL, NETTO, VAT", "INTER_DOK_VAT"), "5|10.02|2.3|40.08|9.2; 6|10.02|2.31|50.1|11.55");
    EXPECT_EQ(of(id, "WARTOSC_BRUTTO_WAL, WARTOSC_BRUTTO, POZOSTALO_WAL"), "24.65|110.93|24.65");
    EXPECT_EQ(shown(db.call("QZ_SumujDokumentHandlowy", id, "s", "Netto", 1)), "90.18|110.93|20.04|24.65");
}

TEST_F(Invoices, ACorrectedIssueIsAttachedWholeCountedOnceAndComesBackUntouched)
{
    ref issued = issue({{cement, 10, 20}}, {.day = dateOf(2024, 5, 31)}),
        correction = idFrom("HX_DodajKorekteDokMag", issued, TODAY(), administrator, 0);
    setQuantity(positions(correction)[0], 6);
    db.call("HX_ZatwierdzKorekteDokMag", correction, TODAY(), "", "", administrator);
    ref other = issue({{paint, 1, 100}}), bought = receipt({{paint}});
    const std::string before = everything();
    ref id = biller.open();
    for (ref document : {issued, other}) db.call("QZ_DolaczWZdoDokumentuHandlowego", id, document, administrator);
    EXPECT_REFUSED(db.call("QZ_DolaczWZdoDokumentuHandlowego", id, bought, administrator), "nie może być dołączony");
    db.run(call(HX_GrupowaZmianaCeny{.positions = 24, .invoice = id, .operation = "rabat", .value = 10}));
    EXPECT_REFUSED(approve(other), "z listy dokumentów handlowych");
    biller.cancel(id);
    EXPECT_TRUE(everything() == before);

    id = biller.invoiceOf({correction, other}, {.discount = -10});
    EXPECT_EQ(totals(id), "210|258.3|258.3");
    EXPECT_EQ(of(id, "MIESIAC, NETTO", "INTER_DOK_VAT"), "5|120; 6|90") << "the goods left in May";
    biller.change(id);
    db.call("QZ_OdlaczWZdoDokumentuHandlowego", id, issued, 2);
    biller.approve(id);
    EXPECT_EQ(totals(id) + " " + header(issued, "ID_DOKUMENTU_HANDLOWEGO"), "90|110.7|110.7 null");
}

TEST_F(Invoices, APurchaseKeepsTypedVatAndItsCostsThroughACancelledChange)
{
    ref id = biller.open({.type = type::FZ});
    biller.add(id, {paint, 10, 50});
    db.execute(
        "insert into KOSZT_DOK_HANDL (ID_DOKUMENTU_HANDLOWEGO, ILOSC, KOD_VAT, WARTOSC_NETTO, WARTOSC_BRUTTO, BEZ_WPLYWU_NA_VAT, ID_PLATNIKA,"
        " ROZRACH_NB) values ({}, 1, '23', 100, 123, 0, null, 0), ({}, 1, '23', 40, 49.2, 1, {}, 1)",
        id, id, customer);
    auto compute = [&] { db.call("QZ_ObliczVATDokumentuHandlowego", id, 0, "Netto"); };
    auto due = [&] { return show("select dbo.HX_Func_PodajDoZaplatyRoznice({}, 0, 'z', 0)", id); };
    compute();
    set(id, "VAT = 138.02, MODYFIKOWANY = 1", "INTER_DOK_VAT");
    db.call("WU_DoRejestru_ModyfikacjaVAT", id);
    EXPECT_EQ(due() + " " + show("select * from dbo.HX_Func_PodajVatDokHandl({})", id), "738.02 600|738.02|0|0");
    biller.approve(id);
    EXPECT_EQ(show("select RODZAJ, DO_ZAPLATY, ID_POZYCJI > 0 from ROZRACHUNEK where TYP_DOK = 'h' and ID_DOKUMENTU = {}", id),
              "Z|738.02|0; Z|49.2|1");

    const std::string before = everything();
    biller.change(id);
    set(id, "ILOSC = 0", "KOSZT_DOK_HANDL");
    EXPECT_EQ(due(), "615");
    compute();
    biller.cancel(id);
    EXPECT_TRUE(everything() == before);

    biller.change(id);
    compute();
    EXPECT_EQ(vatTable(id), "23|600|138");
    db.call("WU_PrzywrocVATzkopii_Server", id, 1);
    biller.approve(id);
    EXPECT_EQ(vatTable(id), "23|600|138.02");
}

TEST_F(Invoices, WhoAccountsForTheVatOwesNetAndStandsInBothRegisters)
{
    ref id = biller.invoice({{paint, 3, 10.1234}}, {.type = type::FZUE, .currency = "EUR", .rate = 4});
    EXPECT_EQ(of(id, "WARTOSC_BRUTTO_WAL, POZOSTALO_WAL, POZOSTALO"), "37.36|30.37|121.48");
    EXPECT_EQ(of(id, "SPRZEDAZ, ZAKUP", "INTER_DOK_VAT") + " " + of(id, "VAT", "INTER_DOKH_VAT_UE"), "1|1 27.96");
    ref domestic = biller.invoice({{paint, 1, 100}}, {.type = type::FZ}), internal = biller.invoice({{paint}});
    db.run(call(WU_AktualizujDokumentHandlowy{.invoice = domestic, .reverseCharge = true}));
    db.run(call(WU_AktualizujDokumentHandlowy{.invoice = internal, .internal = true}));
    EXPECT_EQ(totals(domestic) + " " + totals(internal), "100|123|100 100|123|0");

    db.execute("update ARTYKUL set ODWROTNY = 1 where ID_ARTYKULU = {}", paint);
    EXPECT_REFUSED(db.call("HX_WalidujOdwrotny", internal, 0, "", TODAY(), customer), "odwrotnemu");
    db.call("HX_WalidujOdwrotny", internal, 0, "", TODAY(), retail);
}

TEST_F(Invoices, OneMadeOverAWarehouseDocumentEndsWithIt)
{
    auto over = [&](ref document) {
        add(document, {paint, 2, 100});
        return db.value<ref>(call(QZ_DodajDokumentHandlowy{.type = type::FV,
                                                           .number = "7/A",
                                                           .numberingMode = 2,
                                                           .paymentForm = "gotówka",
                                                           .issueDay = TODAY(),
                                                           .saleDay = TODAY(),
                                                           .contractor = customer,
                                                           .discount = 10,
                                                           .mode = "Netto",
                                                           .document = document,
                                                           .user = administrator}));
    };
    const std::string before = everything();
    ref issued = open(type::WZ);
    over(issued);
    cancel(issued);
    EXPECT_TRUE(everything() == before);
    issued = open(type::WZ);
    ref id = over(issued);
    approve(issued);
    EXPECT_EQ(totals(id) + " " + header(issued, "WARTOSC_NETTO"), "180|221.4|221.4 180");
    EXPECT_REFUSED(over(open(type::WZ)), "7/A już istnieje");
}

TEST_F(Invoices, ADeletedIssueLeavesItsPositionsToTheInvoice)
{
    ref id = biller.invoice({{paint, 2, 100}});
    auto deleteAlone = [&] {
        db.run(call(QZ_AnulujDokumentMagazynowy{.document = biller.documents(id).at(0),
                                                .invoice = id,
                                                .company = 1,
                                                .warehouse = 1,
                                                .action = "Del",
                                                .keepInvoice = 1,
                                                .user = administrator}));
    };
    deleteAlone();
    EXPECT_EQ(stock(paint), 40);
    EXPECT_EQ(shown(db.call("QZ_SumujDokumentHandlowy", id, "s", "Netto", 1)), "200|246|0|0");
    EXPECT_REFUSED(deleteAlone(), "jedynie razem z nim");
    ref kept = biller.documents(id).at(0);
    EXPECT_EQ(header(kept, "KOSZT_NETTO"), "0") << "as its goods are back";
    biller.remove(id, true);
    EXPECT_EQ(header(kept, "NUMER"), "");
}

TEST_F(Invoices, AReceiptIsParkedAndEndsAsAnIssueAlone)
{
    ref id = biller.open({.type = type::PR, .contractor = retail});
    biller.add(id, {cement, 2, 24.6});
    biller.add(id, {transport});
    db.call("HX_ZawiesDokumentHandlowy", id, customer, "Brutto", administrator);
    EXPECT_EQ(of(id, "KONTRAHENT, FLAGA_STANU, WARTOSC_BRUTTO"), "Budomex|1|233.7");
    Rows made = db.run(call(HX_ZatwierdzDetalTylkoWZ{
        .invoice = id, .issueDay = TODAY(), .saleDay = TODAY(), .contractor = customer, .mode = "Brutto", .user = administrator}));
    ASSERT_EQ(made.rows.size(), 2u);
    EXPECT_EQ(header(fromValue<ref>(made.rows[0][0]), "KONTRAHENT, WARTOSC_BRUTTO, ID_DOKUMENTU_HANDLOWEGO") + of(id, "NUMER"),
              "Budomex|49.2|null");
    EXPECT_EQ(stock(cement), 148);
}

TEST_F(Invoices, LoyaltyPointsFollowTheSale)
{
    db.execute("update KONTRAHENT set PRG_LOJAL = 1, PRG_LOJAL_KWOTA = 200 where ID_KONTRAHENTA = {}", customer);
    db.execute("update ARTYKUL set PRG_LOJAL = 1, PRG_ILOSC = 1.5 where ID_ARTYKULU = {}", paint);
    auto earned = [&] { return show("select LOJAL_PKT, LOJAL_WARTOSC from KONTRAHENT where ID_KONTRAHENTA = {}", customer); };
    biller.invoice({{paint, 1}});
    ref id = biller.invoice({{paint, 3}, {cement}});
    EXPECT_EQ(earned(), "4|369");
    biller.change(id);
    setQuantity(biller.positions(id)[0], 2);
    biller.approve(id);
    EXPECT_EQ(earned(), "3|246");
    biller.remove(id);
    EXPECT_EQ(earned(), "0|0");
}

TEST_F(Invoices, WhatAnInvoiceGaveIsWhatItTakesBack)
{
    const auto takePart = [&](bool buyer, decimal points) {
        db.execute("update KONTRAHENT set PRG_LOJAL = {}, PRG_LOJAL_KWOTA = 0 where ID_KONTRAHENTA = {}", buyer, customer);
        db.execute("update ARTYKUL set PRG_LOJAL = 1, PRG_ILOSC = {} where ID_ARTYKULU = {}", points, paint);
    };
    const auto earned = [&] { return show("select LOJAL_PKT, LOJAL_WARTOSC from KONTRAHENT where ID_KONTRAHENTA = {}", customer); };
    const auto setTo = [&](ref open, decimal quantity) {
        setQuantity(biller.positions(open)[0], quantity);
        biller.approve(open);
    };
    takePart(false, 5);
    const ref before = biller.invoice({{paint, 4}});
    takePart(true, 5);
    const ref rewarded = biller.invoice({{paint, 4}});
    setTo(biller.correct(before), 0);
    EXPECT_EQ(earned(), "20|492") << "one that gave none";
    takePart(false, 50);
    biller.change(rewarded);
    biller.approve(rewarded);
    EXPECT_EQ(earned(), "20|492") << "a remark";
    setTo(biller.correct(rewarded), 1);
    EXPECT_EQ(earned(), "5|123") << "from whom has left";
}

TEST_F(Invoices, PointsAreForPiecesAndAShareOnceTheTermsHaveChanged)
{
    db.execute("update KONTRAHENT set PRG_LOJAL = 1, PRG_LOJAL_KWOTA = 100 where ID_KONTRAHENTA = {}", customer);
    db.execute("update ARTYKUL set PRG_LOJAL = 1, PRG_ILOSC = iif(ID_ARTYKULU = {}, 5, 1) where ID_ARTYKULU in ({}, {})", paint, paint,
               cement);
    const auto earned = [&] { return show("select LOJAL_PKT, LOJAL_WARTOSC from KONTRAHENT where ID_KONTRAHENTA = {}", customer); };
    const ref id = biller.invoice({{paint, 4, 100}, {cement, 10, 20}});
    EXPECT_EQ(earned(), "30|738");
    const auto change = [&](const std::string& paints, decimal cements) {
        biller.change(id);
        updatePosition(biller.positions(id)[0], paints);
        setQuantity(biller.positions(id)[1], cements);
        biller.approve(id);
        return earned();
    };
    EXPECT_EQ(change("CENA_NETTO = 50, CENA_BRUTTO = 61.5", 10), "30|492") << "cheaper";
    EXPECT_EQ(change("CENA_NETTO = 5, CENA_BRUTTO = 6.15", 1), "0|0") << "less than is rewarded";
    EXPECT_EQ(change("CENA_NETTO = 50, CENA_BRUTTO = 61.5", 10), "30|492");
    db.execute("update ARTYKUL set PRG_LOJAL = 0 where ID_ARTYKULU = {}", paint);
    EXPECT_EQ(change("CENA_NETTO = 50", 5), "23|369") << "three quarters";
    const ref correction = biller.correct(id);
    setQuantity(biller.positions(correction)[1], 0);
    biller.approve(correction);
    EXPECT_EQ(earned(), "15|246") << "the rest of the cement came back";
}

TEST_F(Invoices, PricesChangeAllAtOnce)
{
    ref id = biller.open({.currency = "EUR", .rate = 4});
    biller.add(id, {paint, 1, 25});
    mark(14, biller.add(id, {cement, 1, 5}));
    db.call("HX_PrzeliczCenyWalutoweDokHan", id, "Netto", 4, 5, 2);
    set(id, "PRZELICZNIK_WAL_PZ = 5");
    db.call("HX_GrupowaZmianaCenyPozycji", "kwota", 2, administrator, id, 14, "Netto");
    EXPECT_EQ(lines(biller.documents(id)[0], "CENA_NETTO_WAL, CENA_BRUTTO_WAL, CENA_NETTO"), "20|24.6|100; 6|7.38|30");

    db.execute("delete from PROGI_RABATOWE");
    db.execute("insert into PROGI_RABATOWE (ID_FIRMY, WARTOSC_OD, RABAT) values (1, 100, -2), (1, 500, -5)");
    EXPECT_EQ(show("select dbo.HX_Func_PodajRabatProgu(1, 99.99), dbo.HX_Func_PodajRabatProgu(1, 500)"), "0|-5");
    EXPECT_EQ(shown(db.run(call(HX_SumujDokHandl_Progi{.company = 1, .invoice = id, .kind = "s", .mode = "Netto", .gross = 200}))),
              "-2|4|196");
}

TEST_F(Invoices, TheirDiscountReachesAPromotedArticleOnceItHasAnotherPrice)
{
    const ref id = biller.open({.discount = -5});
    const ref position = biller.add(id, {paint, 1, 70});
    updatePosition(position, "ZNACZNIK_CENY = 'p', RABAT2 = 0");
    db.call("HX_GrupowaZmianaCenyPozycji", "cena", 80, administrator, id, 24, "Netto");
    EXPECT_EQ(lines(biller.documents(id)[0], "CENA_NETTO, RABAT2"), "80|-5");

    updatePosition(position, "ZNACZNIK_CENY = 'p', RABAT2 = 0");
    biller.approve(id);
    biller.change(id);
    db.call("WU_UstawCenyAktualneDM_DH", id, administrator, 2, 0, regularCustomer);
    EXPECT_EQ(lines(biller.documents(id)[0], "CENA_NETTO, RABAT2"), "90|-5");
    db.call("WU_UstawCenyAktualneDM_DH", id, administrator, 2, 0, customer);
    EXPECT_EQ(lines(biller.documents(id)[0], "CENA_NETTO, RABAT2"), "80|0") << "the former contractor is back";
    biller.approve(id);
}

TEST_F(Invoices, MarkedIssuesTakeThePresentRatesWhenAsked)
{
    const ref buyer = contractor("Nowy");
    auto waiting = [&] { return show("select dbo.WU_Func_CzyJestDokMagdlaKontrahenta({}, 1, 1, 0)", buyer); };
    for (ref goods : {paint, cement}) mark(1, issue({{goods, 1, 100}}, {buyer}));
    EXPECT_EQ(waiting(), "1");
    db.call("WU_KontrolaStawekVATnaDokMagazynowych", administrator, 1);
    taxAt(paint, "8");
    EXPECT_REFUSED(db.call("WU_KontrolaStawekVATnaDokMagazynowych", administrator, 1), "Czy zmienić");
    const ref id = biller.open({.contractor = buyer, .paymentForm = "gotówka"});
    db.call("QZ_DolaczWieleWZdoDokumentuHandlowego", id, 1, administrator, 1);
    biller.approve(id);
    EXPECT_EQ(vatTable(id) + " " + waiting(), "23|100|23; 8|100|8 0");
    EXPECT_EQ(show("select sygnatura, dbo.WU_Func_CzyProporcjaZaliczkiVAT({}), dbo.WU_Func_CzyDHzZamInternetowego({})"
                   " from dbo.HX_Func_PodajZaplatyRozrachunku({})",
                   id, id, id),
              "KP|1|0");

    mark(4, biller.invoice({{paint}}, {.type = type::PR}));
    db.call("HX_CzyWystawicFN", 1, administrator, 4);
    mark(4, id);
    EXPECT_REFUSED(db.call("HX_CzyWystawicFN", 2, administrator, 4), "nie jest paragonem");
}

TEST_F(Invoices, GoodsOrderedInACurrencyKeepTheVatOfTheirOrder)
{
    const ref ordered = order({{cement, 10}}), issued = open(type::WZ);
    db.execute("update ZAMOWIENIE set DOK_WAL = 1, SYM_WAL = 'EUR', PRZELICZNIK_WAL = 4 where ID_ZAMOWIENIA = {}", ordered);
    db.execute("update POZYCJA_ZAMOWIENIA set KOD_VAT = '0', CENA_BRUTTO = CENA_NETTO, CENA_NETTO_WAL = 5, CENA_BRUTTO_WAL = 5,"
               " DO_REALIZACJI = ZAMOWIONO where ID_ZAMOWIENIA = {}",
               ordered);
    db.call("WU_SumujZamowienie", ordered);
    mark(MarkKind::positionsToRealize, db.value<ref>("select max(ID_POZYCJI_ZAMOWIENIA) from POZYCJA_ZAMOWIENIA"));
    db.call("WU_DodajPozycjeZamowieniaNaDok", ordered, issued, TODAY(), 1, 1, administrator, "");
    approve(issued);
    mark(1, issued);
    db.call("WU_KontrolaStawekVATnaDokMagazynowych", administrator, 1);  // asks nothing

    const ref other = issue({{paint}});
    mark(1, other);
    taxAt(paint, "8");
    EXPECT_REFUSED(db.call("WU_KontrolaStawekVATnaDokMagazynowych", administrator, 1), "Czy zmienić");
    for (const auto& terms : {Terms{.currency = "EUR"}, Terms{}, Terms{.mode = "Brutto"}}) {
        const ref id = biller.open(terms);
        db.call("QZ_DolaczWieleWZdoDokumentuHandlowego", id, 1, administrator, 1);
        EXPECT_EQ(lines(issued, "KOD_VAT, CENA_BRUTTO - CENA_NETTO") + " " + lines(other, "KOD_VAT"), "0|0 8")
            << terms.currency << terms.mode;
        biller.approve(id);
        biller.remove(id, true);
    }
}

TEST_F(Invoices, OnlyTheirOwnFormEmptiesThemAndAnEmptyOneHasNothingToCorrect)
{
    const ref bought = biller.documents(biller.invoice({{soldOut, 2, 50}}, {.type = type::FZ}))[0];
    change(bought);
    setQuantity(positions(bought)[0], 0);
    EXPECT_REFUSED(approve(bought), "nie zawiera żadnej pozycji");
    cancel(bought);
    EXPECT_REFUSED(biller.correct(biller.invoice({})), "nie ma pozycji, które można by skorygować");
}

TEST_F(Invoices, AnIssueOfADeletedInvoiceTakesTheDiscountOfTheNextOne)
{
    const ref former = biller.invoice({{cement}}, {.discount = -10}), issued = biller.documents(former)[0];
    biller.remove(former, true);
    const ref plain = biller.open(), id = biller.open({.discount = -5});
    db.call("QZ_DolaczWZdoDokumentuHandlowego", plain, issued, administrator);
    EXPECT_EQ(of(plain, "NARZUT_RABAT") + " " + lines(issued, "RABAT2"), "-10 -10") << "what was agreed stays, and shows";
    biller.cancel(plain);
    db.call("QZ_DolaczWZdoDokumentuHandlowego", id, issued, administrator);
    constexpr int firstNew = 1;
    db.call("HX_RabatDokumentuNaPozycje", id, 0, -5, firstNew);
    EXPECT_EQ(lines(issued, "RABAT2"), "-5");
    biller.cancel(id);
}

// A threshold has lowered that of the invoice, as both forms do at the end.
TEST_F(Invoices, AnIssueKeepsNothingOfTheThresholdThatItsDeletedInvoiceReached)
{
    for (decimal own : {0, -10}) {
        ref issued = issue({{cement, 10}});
        for (int time = 0; time < 3; ++time) {
            const ref invoice = biller.open({.discount = own});
            db.call("QZ_DolaczWZdoDokumentuHandlowego", invoice, issued, administrator);
            db.call("HX_RabatDokumentuNaPozycje", invoice, 0, own, 0, -2);
            biller.approve(invoice);
            EXPECT_EQ(of(invoice, "WARTOSC_NETTO"), own == 0 ? "196" : "176.4");
            biller.remove(invoice, true);
            EXPECT_EQ(header(issued, "WARTOSC_NETTO") + " " + lines(issued, "RABAT2"), own == 0 ? "200 0" : "180 -10");
        }
    }
}

TEST_F(Invoices, GoodsAreDeclaredWhileAnIntraUnionInvoiceHasTheirIssue)
{
    db.execute("update ARTYKUL set KOD_CN = '2523', WAGA = 25, JED_WAGI = 'kg' where ID_ARTYKULU = {}", cement);
    const ref sold = issue({{cement, 2}});
    const auto declared = [&] { return lines(sold, "I_PODLEGA_DEKLARACJI, I_KOD_CN, I_MASA_NETTO"); };
    const ref invoice = biller.invoiceOf({sold}, {.type = type::FUE, .currency = "EUR", .rate = 4});
    EXPECT_EQ(declared(), "1|2523|50");
    const auto transaction = [&](text code) { updatePosition(biller.positions(invoice)[0], sqlText("I_KOD_TRANSAKCJI = {}", code)); };
    transaction("21");
    biller.remove(invoice, true);
    EXPECT_EQ(declared().substr(0, 1), "0");

    biller.invoiceOf({sold}, {.type = type::FUE, .currency = "EUR", .rate = 4});
    EXPECT_EQ(declared() + lines(sold, "I_KOD_TRANSAKCJI"), "1|2523|5021") << "what was typed for them stands";
    const ref domestic = issue({{cement}});
    updatePosition(db.value<ref>("select max(ID_POZ_DOK_MAG) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO"), "I_PODLEGA_DEKLARACJI = 1");
    biller.remove(biller.invoiceOf({domestic}), true);
    EXPECT_EQ(lines(domestic, "I_PODLEGA_DEKLARACJI"), "1") << "no concern of that invoice";
}

TEST_F(Invoices, AnIssueOfADeletedForeignInvoiceIsInvoicedAsIfThatHadNeverBeen)
{
    const ref sold = issue({{cement, 4, 18}});
    const auto invoiced = [&](const Terms& terms) {
        const ref invoice = biller.invoiceOf({sold}, terms);
        const std::string value = totals(invoice) + " " + of(invoice, "WARTOSC_NETTO_WAL");
        biller.remove(invoice, true);
        return value;
    };
    EXPECT_EQ(invoiced({.type = type::FUE, .currency = "EUR", .rate = 4.5}), "72|72|72 16");
    EXPECT_EQ(invoiced({.currency = "USD", .rate = 4}), "72|88.56|88.56 18");
    EXPECT_EQ(invoiced({.currency = "USD", .rate = 3}), "72|88.56|88.56 24");
    EXPECT_EQ(invoiced({}), "72|88.56|88.56 0");

    // Goods that were sold for euro stay at that price, in euro.
    const ref agreed = biller.invoice({{cement, 4, 5}}, {.currency = "EUR", .rate = 4});
    const std::vector<ref> kept = biller.documents(agreed);
    biller.remove(agreed, true);
    EXPECT_EQ(of(biller.invoiceOf(kept, {.currency = "EUR", .rate = 4.5}), "WARTOSC_NETTO_WAL"), "20");
    EXPECT_EQ(header(kept[0], "WARTOSC_NETTO"), "90");
}

TEST_F(Invoices, APriceInTheirCurrencyComesOntoThemAsItStands)
{
    db.execute(
        "update CENA_ARTYKULU set CENA_NETTO = 9.99, CENA_BRUTTO = 12.29, SYM_WAL = 'EUR', PRZELICZNIK_WAL = 4.3 where ID_ARTYKULU = {}",
        paint);
    const ref id = biller.open({.currency = "EUR", .rate = 5.1234});
    updatePosition(biller.add(id, {paint, 1, 7}), "ZNACZNIK_CENY = 'k'");
    db.call("WU_UstawCenyAktualneDM_DH", id, administrator, 2, 0);
    invoices::addPosition(db, invoices::openInvoice(db, id, administrator), paint, [&](const warehouse::Document& onto) {
        return prices::atListPrice(db, onto, paint, Quantity::inStorageUnits(2)).value();
    });
    for (ref position : biller.positions(id))
        EXPECT_EQ(show("select CENA_NETTO_WAL, CENA_NETTO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG = {}", position),
                  "9.99|51.18");
    biller.approve(id);
    for (text last : {"9.99|EUR|o", "51.18||o"}) {
        EXPECT_EQ(show("select cena_netto, sym_wal, znacznik_ceny from dbo.HX_Func_PobierzCeneArtKontr({}, 0, {}, 1, 0, 1, {}, '')", paint,
                       customer, TODAY()),
                  last)
            << "the last price too, as long as the currency has a rate";
        db.execute("delete from KURS_WALUTY where SYM_WALUTY = 'EUR'");
    }
}

TEST_F(Invoices, PresentPricesOfGoodsSoldAbroadHoldNoVat)
{
    const ref id = biller.open({.mode = "Brutto", .currency = "EUR", .rate = 4});
    const ref position =
        invoices::addPosition(db, invoices::openInvoice(db, id, administrator), paint, [&](const warehouse::Document& onto) {
            return prices::atListPrice(db, onto, paint, Quantity::inStorageUnits(1)).value();
        });
    const auto priced = [&] {
        return show("select CENA_NETTO_WAL, CENA_BRUTTO_WAL, CENA_BRUTTO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG = {}",
                    position);
    };
    const std::string listed = priced();
    updatePosition(position, "CENA_NETTO_WAL = 1, CENA_BRUTTO_WAL = 1, ZNACZNIK_CENY = 'k'");
    db.call("WU_UstawCenyAktualneDM_DH", id, administrator, 2, 0);
    EXPECT_EQ(priced(), listed);
    biller.cancel(id);
}

TEST_F(Invoices, WhatACancelledEditHasRecomputedIsAsItWas)
{
    const ref sold = biller.invoice({{cement, 1, 19}, {transport, 1, 50}}), corrected = biller.invoice({{cement, 2, 19}});
    const ref issued = biller.documents(sold)[0], correction = biller.correct(corrected);
    setQuantity(biller.positions(correction)[0], 1);
    biller.approve(correction);
    const std::function<void(ref)> operations[] = {
        [&](ref invoice) { db.call("WU_UstawCenyAktualneDM_DH", invoice, administrator, 2, 0); },
        [&](ref invoice) { db.call("HX_PrzeliczPozDokAlgorytmem", invoice, 2, "Brutto", "0"); },
        [&](ref invoice) {
            for (ref document : biller.documents(invoice))
                db.call("HX_KopiaDataVAT_DokMag", invoice, document, TODAY() - 5, TODAY() - 6, 1, "");
        },
    };
    const std::string before = everything();
    for (const auto& operation : operations) {
        change(issued);  // its form has left the other document of the invoice shut
        operation(sold);
        cancel(issued);
        EXPECT_TRUE(everything() == before);
        biller.change(corrected);  // whose own document never opens
        EXPECT_REFUSED(operation(corrected), "");
        biller.cancel(corrected);
        EXPECT_TRUE(everything() == before);
    }
}

TEST_F(Invoices, ADeferredPurchaseCanBeCorrectedOnceAllItsReceiptsHaveComeIn)
{
    const std::vector<ref> receipts = {receipt({{soldOut, 2, 50}}, {.deferred = true}), receipt({{paint, 1, 30}}, {.deferred = true})};
    const ref id = biller.invoiceOf(receipts, {.type = type::FZ, .registration = 10});
    for (ref receipt : receipts) {
        EXPECT_REFUSED(biller.correct(id), "nie został jeszcze przyjęty");
        db.call("HX_ZatwierdzOdlozonyMP", company, receipt, administrator, 0, 0, 1);
    }
    biller.cancel(biller.correct(id));
}

TEST_F(Invoices, ADeferredPurchaseIsOwedWithItsTypedVatBeforeTheGoodsCome)
{
    const ref id = biller.open({.type = type::FZUE, .currency = "EUR", .rate = 4});
    biller.add(id, {soldOut, 2, 50});
    EXPECT_EQ(show("select dbo.HX_Func_PodajDoZaplatyRozniceDokMag({}, 1, 'z', 1)", biller.documents(id)[0]), "100");
    set(id, "TRYBREJESTRACJI = 10");
    db.call("QZ_ObliczVATDokumentuHandlowego", id, 0, "Netto");
    set(id, "VAT = 92.01, CZY_MODYFIKOWANO = 1", "INTER_DOKH_VAT_UE");
    biller.approve(id);
    EXPECT_EQ(vatTable(id) + " " + totals(id) + " " + levels(soldOut), "23|400|92.01 400|492.01|400 0|0|0");
    db.call("HX_ZatwierdzOdlozonyMP", company, id, administrator, 0, 0, 2);
    EXPECT_EQ(stock(soldOut), 2);
}

TEST_F(Invoices, GoodsThatHaveLeftAreRefusedOnlyBelowWhatTheyThemselvesCost)
{
    db.execute("insert or replace into PARAMETR_KONFIGURACJI values ('s', 1, 0, 'CenaZakSprz', 'Blokuj')");
    const auto costs = [&](decimal net) { db.execute("update ARTYKUL set CENA_ZAKUPU_NETTO = {} where ID_ARTYKULU = {}", net, soldOut); };
    const auto leave = [&](const std::vector<decimal>& bought = {14, 16}) {
        for (decimal price : bought) receipt({{soldOut, 5, price}});
        costs(15);
        return issue({{soldOut, 10, 18}});
    };
    const struct {
        const char* name;
        decimal costsNow, discount;
        bool passes;
        std::vector<decimal> bought = {14, 16};
    } cases[] = {{"dearer by now", 17.5, -5, true},
                 {"below its own cost too", 17.5, -17, false},
                 {"cheaper by now", 13, -25, true},
                 {"below that as well", 13, -30, false},
                 {"half of it still waits for its price", 17.5, -15, false, {0.01, 15}}};
    for (const auto& c : cases) {
        const std::vector<ref> issues = {leave(c.bought), leave(c.bought)};
        costs(c.costsNow);
        if (c.passes) EXPECT_NO_THROW(biller.invoiceOf(issues, {.discount = c.discount})) << c.name;
        else EXPECT_REFUSED(biller.invoiceOf(issues, {.discount = c.discount}), "niższa niż cena zakupu") << c.name;
    }

    const ref issued = leave();
    receipt({{soldOut, 1, 14}});
    costs(17.5);
    const ref id = biller.open();
    db.call("QZ_DolaczWZdoDokumentuHandlowego", id, issued, administrator);
    updatePosition(positions(issued)[0], "RABAT = -5");
    EXPECT_REFUSED(setQuantity(positions(issued)[0], 11), "niższa niż cena zakupu") << "the eleventh is still there";
    biller.approve(id);
    biller.change(id);
    updatePosition(positions(issued)[0], "RABAT = -6");
    EXPECT_REFUSED(biller.approve(id), "niższa niż cena zakupu") << "it has been invoiced";
    biller.cancel(id);
}

TEST_F(Invoices, PackagingIsLentForLessThanItCost)
{
    db.execute("insert or replace into PARAMETR_KONFIGURACJI values ('s', 1, 0, 'CenaZakSprz', 'Blokuj')");
    db.execute("update ARTYKUL set CENA_ZAKUPU_NETTO = 45 where ID_ARTYKULU = {}", pallet);
    issue({{pallet, 2, 40}});
    biller.invoice({{pallet, 2, 40}});
}
