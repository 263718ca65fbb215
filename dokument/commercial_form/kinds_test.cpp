// The less usual kinds of documents, currencies and tax points.
#include "dokument/commercial_form/fixture.hpp"
#include "dokument/invoicelinks.hpp"
#include "kontrahent/prices.hpp"
#include "platform/services/marks.hpp"
#include "platform/tables/dokument_magazynowy.hpp"

using namespace sample;

namespace {

constexpr text costRate = "Kurs do podatku dochodow.", otherCurrency = "Waluta dokumentu i rachunku konta";

TEST_F(InvoiceForm, MarginInvoiceTaxesOnlyTheMargin)
{
    set("s", "DomOpisFaktMarza", "towary używane");
    db.execute("update ARTYKUL set MARZOWY=1 where ID_ARTYKULU={}", paint);
    openNew("FM", customer);
    EXPECT_FALSE(desk.enabled("Tryb sumowania"));
    add("Farba akrylowa biała 10", "2", {{"Cena sprzedaży", "184,50"}, {"Cena zakupu", "130,50"}});
    EXPECT_EQ(desk.field("VAT marża"), "8,00");
    save();
    EXPECT_EQ(amounts() + " " + header("MARZOWY, MARZOWY_OPIS"), "361|369|369 1|towary używane");
}

TEST_F(InvoiceForm, ATypeOfTheFirmsOwnIsPrintedAsAnInvoice)
{
    db.execute("update TYP_DOKUMENTU_HANDLOWEGO set SYGNATURA='FH', SYSTEMOWY=0 where SYGNATURA='RZ'");
    openNew("FH", customer);
    add("Cement portl", "10");
    desk.key(Key::Ctrl + 'D');
    EXPECT_EQ(desk.question(), "");
    EXPECT_EQ(desk.opened.size(), 1);
    save();
}

TEST_F(InvoiceForm, FarmersInvoiceBearsTheFlatRateAndABillIsASale)
{
    openNew("FR", supplier);
    EXPECT_TRUE(desk.has("Miejsce wystawienia") && desk.has("Data zakupu / PZ"));
    add("Cement portl", "10");
    desk.press("2) Informacje nagłówkowe");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("faktura_rolnika");
    desk.key(Key::F10);
    save();
    EXPECT_EQ(amounts(), "140|149.8|149.8");
    const ref receipt = invoices.documents(invoice)[0];
    clerk.change(receipt);
    open([=] {
        DOKMAG.ID_DOK_MAGAZYNOWEGO = receipt;
        POZYCJE_DOKUMENTU_MAGAZYNOWEGO_BRW(FormMode::change);
    });
    desk.key(Key::F2);
    EXPECT_TRUE(desk.control("Stawka VAT [kod]").readOnly);
    for (int windows = 0; windows < 2; ++windows) desk.key(Key::Esc);

    openNew("RZ", customer);
    add("Cement portl", "10");
    save();
    EXPECT_EQ(amounts(), "200|246|246");
}

TEST_F(InvoiceForm, UnregisteredDocumentAndTemplateBookNothing)
{
    for (auto [purpose, state] : {std::pair{CommercialPurpose::unregistered, "1|X 1"}, {CommercialPurpose::pattern, "4|Szablon1"}}) {
        openNew("FV", customer, purpose);
        EXPECT_FALSE(desk.has("Wpłata bieżąca") || desk.enabled("Realizacja zamówień") || desk.enabled("Dokumenty magazynowe"));
        if (purpose == CommercialPurpose::unregistered) {
            desk.key(Key::Insert);
            desk.answer("Proszę wprowadzić numer dokumentu!");
            desk.type("Numer", "X 1");
        }
        add("Cement portl", "10");
        save();
        EXPECT_EQ(header("TRYBREJESTRACJI, NUMER") + " " + amounts() + vatRegister("VAT"), state + std::string(" 200|246|0"));
    }
    EXPECT_EQ(clerk.stock(cement), 150);
}

TEST_F(InvoiceForm, DeferredPurchaseBringsNoGoodsYet)
{
    openNew("FZ");
    desk.press("PZ odłożony w czasie");
    desk.fill("Kontrahent", "Cementownia");
    desk.key(Key::Enter);
    desk.key(Key::Enter);
    findInvoice();
    add("Cement portl", "10", {{"Cena netto", "10"}});
    desk.key(Key::F10);
    desk.key(Key::F10);
    desk.answer("Tego towaru nie ma jeszcze na stanie");
    EXPECT_EQ(header("TRYBREJESTRACJI") + " " + amounts(), "10 100|123|123");
    EXPECT_EQ(clerk.stock(cement), 150);

    askDispatcher(changeRecord);
    desk.key(Key::Shift + Key::Plus);
    desk.key(Key::F10);
    save();
    EXPECT_EQ(header("TRYBREJESTRACJI") + " " + amounts(), "10 110|135.3|135.3");
}

TEST_F(InvoiceForm, WhatATypeForcedGoesWithTheChangeOfSide)
{
    openNew("FZUE");
    EXPECT_EQ(desk.field("Walutowy") + desk.field("Odwrotny") + desk.field("Wewnętrzny"), "111");
    desk.pick("Dokument", "Sprzedaż");
    EXPECT_EQ(desk.field("Walutowy") + desk.field("Odwrotny"), "00");
    desk.key(Key::Esc);
}

TEST_F(InvoiceForm, BeginsWhereTheListsTreeLeftOff)
{
    for (auto [level, field] : {std::pair{1, "Dokument"}, {3, "Typ"}, {4, "Kontrahent"}, {0, "Kontrahent"}}) {
        open([deep = level] { DOKUMENT_HANDLOWY_UPD(FormMode::create, CommercialPurpose::plain, "", {.treeLevel = deep}); });
        EXPECT_EQ(desk.focus(), field);
        desk.key(Key::Esc);
    }
}

TEST_F(InvoiceForm, TriangularPurchaseBearsNoVatUntilItIsUnticked)
{
    openNew("FZUE", supplier);
    add("Cement portl", "10", {{"Cena netto", "3"}});
    for (auto [vat, ticked] : {std::pair{"0\n", "1"}, {"23\n", "0"}, {"0\n", "1"}}) {
        desk.press("Trójstronny");
        EXPECT_EQ(desk.field("Trójstronny") + desk.field("Do zapłaty EUR"), ticked + std::string("30,00"));
        EXPECT_EQ(desk.rowsOnTab("Lp", {"VAT"}), vat);
    }
    desk.key(Key::F10);
    desk.answer(otherCurrency, "Tak");
    save();
    EXPECT_EQ(header("TROJSTRONNY_UE, WARTOSC_BRUTTO_WAL, POZOSTALO_WAL"), "1|30|30");
}

TEST_F(InvoiceForm, AnotherCurrencyConvertsThePricesAndTakesTheRateOfItsDay)
{
    db.execute("update KURS_WALUTY set KURS = case when SYM_WALUTY='EUR' then 5 when DATA >= {} then 4 else 2 end", TODAY() - 5);
    openNew("FW", customer);
    add("Cement portl", "10", {{"Cena netto", "8"}});
    pickRow("Wybierz: Waluta (kurs NBP)", "USD");
    desk.answer("Czy przeliczyć ceny walutowe na pozycjach dokumentu?", "Tak");
    EXPECT_EQ(desk.field(costRate) + " " + totals(), "4,000000 100,00 + 0,00 = 100,00");
    desk.type("Data kursu", daysAgo(10));
    desk.answer("Czy ustawić aktualny kurs waluty dla pola", "Tak");
    desk.key(Key::F10);
    desk.answer(otherCurrency, "Tak");
    EXPECT_EQ(header("SYM_WAL, PRZELICZNIK_WAL_PZ, PRZELICZNIK_WAL, WARTOSC_BRUTTO_WAL, WARTOSC_BRUTTO"), "USD|2|4|100|400");
}

TEST_F(InvoiceForm, RateMendedAfterAStoppedApprovalReachesTheVat)
{
    db.execute("delete from KURS_WALUTY");
    openNew("FW", customer);
    desk.type(costRate, "42,5");
    add("Cement portl", "10", {{"Cena netto", "5"}});
    desk.key(Key::F10);
    desk.answer(otherCurrency, "Nie");
    desk.type(costRate, "4,25");
    desk.key(Key::F10);
    desk.answer(otherCurrency, "Tak");
    EXPECT_EQ(header("PRZELICZNIK_WAL, WARTOSC_BRUTTO"), "4.25|212.5");
}

TEST_F(InvoiceForm, PurchaseIsTaxedWhenItWasReceivedAlsoAfterAStoppedApproval)
{
    openNew("FZ", supplier);
    for (text field : {"Data wystaw.", "Data zakupu", "Data przyjęcia towaru"}) desk.type(field, daysAgo(9));
    put({cement, 10, 10});
    desk.key(Key::F10);
    desk.answer("Data wystawienia dokumentu jest wcześniejsza", "Nie");
    desk.type("Data otrzymania", daysAgo(3));
    desk.key(Key::F10);
    desk.answer("Data wystawienia dokumentu jest wcześniejsza", "Tak");
    save();
    EXPECT_EQ(vatRegister(sqlText("{} - DATA_VAT", TODAY())), "3");
}

TEST_F(InvoiceForm, IssuesOfSeveralDaysGiveSeveralTaxPoints)
{
    openNew("FV", customer);
    for (int age : {9, 4})
        db.call("QZ_DolaczWZdoDokumentuHandlowego", invoice, clerk.issue({{cement, decimal(age)}}, {.day = TODAY() - age}), administrator);
    desk.key(Key::F5);
    desk.key(Key::F10);
    EXPECT_EQ(desk.title(), "Moment obowiązku podatkowego VAT");
    desk.key(Key::F10);
    desk.answer("Data zostanie ustawiona na " + daysAgo(4));
    EXPECT_EQ(response, completed);
    EXPECT_EQ(vatRegister(sqlText("{} - DATA_VAT, NETTO", TODAY())), "9|180; 4|80");
}

TEST_F(InvoiceForm, GoodsAddedBesideAnAttachedIssueLeaveToday)
{
    const ref earlier = clerk.issue({{cement, 1}}, {.day = TODAY() - 9});
    desk.run([&] { ZAZNACZSQL(MarkKind::warehouseDocuments, earlier); });
    openNew("FV", customer, CommercialPurpose::overMarked);
    add("Farba akrylowa biała 10", "1");
    desk.key(Key::F10);
    save();
    EXPECT_EQ(vatRegister(sqlText("{} - DATA_VAT, NETTO", TODAY())), "9|20; 0|100");
}

TEST_F(InvoiceForm, PurchaseInEuroTakesCostsAndTheSuppliersVatTogether)
{
    db.execute("update KURS_WALUTY set KURS=4");
    openNew("FZ", supplier, CommercialPurpose::plain, true);
    add("Cement portl", "10", {{"Cena netto", "3"}});
    desk.press("3) Składniki zwiększające koszt zakupu");
    desk.key(Key::Insert);
    for (auto [field, value] : {std::pair{"Nazwa", "Fracht"}, {"Ilość", "1"}, {"Cena netto", "6"}}) desk.type(field, value);
    desk.key(Key::F10);
    desk.key(Key::F10);
    desk.answer(otherCurrency, "Tak");
    desk.key(Key::F2);
    desk.fill("VAT", "27,61");
    desk.key(Key::F10);
    save();
    EXPECT_EQ(header("WARTOSC_NETTO_WAL, WARTOSC_BRUTTO_WAL, WARTOSC_NETTO, WARTOSC_BRUTTO") + " " + vatTable(),
              "30|36.9|120|147.61 23|120|27.61");
    EXPECT_EQ(db.value<decimal>("select CENA_NETTO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO={}", invoice), 14.4);
}

TEST_F(InvoiceForm, ASaleSaysHowTheFirmOwesItsVat)
{
    db.execute("update FIRMA set MP=1, METODA_KASOWA=1");
    desk.loginAs(administrator);
    openNew("FV", customer);
    add("Cement portl", "10");
    EXPECT_EQ(desk.field("Mały podatnik") + desk.field("Metoda kasowa"), "11");
    EXPECT_FALSE(desk.enabled("Metoda kasowa"));
    save();
    EXPECT_EQ(header("MP, METODA_KASOWA"), "1|1");
}

TEST_F(InvoiceForm, TheCashMethodTakenBackLaterLeavesNoSmallTaxpayer)
{
    invoice = invoices.invoice({{cement, 1, 10}}, {.type = type::FZ});
    db.execute("update DOKUMENT_HANDLOWY set MP=1, METODA_KASOWA=1 where ID_DOKUMENTU_HANDLOWEGO={}", invoice);
    askDispatcher(changeRecord);
    desk.press("Metoda kasowa");
    EXPECT_EQ(desk.field("Mały podatnik") + desk.field("Metoda kasowa"), "00");
    abandon();
}

TEST_F(InvoiceForm, TheFinalInvoiceOfATriangularAdvanceIsTriangularToo)
{
    const ref first = invoices.advance({{cement, 1, 20}}, 10, {.type = type::FUE, .currency = "EUR"});
    db.execute("update DOKUMENT_HANDLOWY set TROJSTRONNY_UE=1 where ID_DOKUMENTU_HANDLOWEGO={}", first);
    open([=] { DOKUMENT_HANDLOWY_UPD(FormMode::create, CommercialPurpose::finalInvoice, "s", {.firstAdvance = first}); });
    desk.answer("Czy utworzyć automatycznie dokumenty magazynowe", "Tak");
    findInvoice();
    EXPECT_EQ(header("TROJSTRONNY_UE"), "1");
    desk.key(Key::Esc);
}

TEST_F(InvoiceForm, CorrectedGoodsThatDoNotGetTheBuyersDiscountAreTold)
{
    const ref sold = clerk.issue({{cement, 2}}),
              lowered = db.value<ref>("call HX_DodajKorekteDokMag({},{},{},0)", sold, TODAY(), administrator);
    clerk.setQuantity(clerk.positions(lowered)[0], 1);
    db.call("HX_ZatwierdzKorekteDokMag", lowered, TODAY(), "", "", administrator);
    db.execute("update KONTRAHENT set DOMYSLNY_RABAT=-5 where ID_KONTRAHENTA={}", customer);
    desk.run([&] { ZAZNACZSQL(MarkKind::warehouseDocuments, lowered); });
    openNew("FV", customer, CommercialPurpose::overMarked);
    desk.answer("Rabat nie będzie dotyczył dokumentów magazynowych korekt");
    abandon();
}

TEST_F(InvoiceForm, AnotherContractorBringsHisCurrencyAndDiscountToThePositions)
{
    db.execute("update KURS_WALUTY set KURS=4");
    db.execute("update KONTRAHENT set DOM_SYM_WAL='EUR', SYM_KRAJU='PL' where ID_KONTRAHENTA={}", regularCustomer);
    set("s", "PrzelDokPoZmKontr", "Nie");
    openNew("FV", customer);
    add("Cement portl", "10");
    desk.fill("Kontrahent", "Dom i");
    desk.key(Key::Enter);
    desk.key(Key::Enter);
    desk.answer("Czy ustawić walutę kontrahenta na dokumencie?", "Tak");
    desk.answer("ustawić znacznik Krajowy?", "Tak");
    EXPECT_EQ(totals(), "47,50 + 10,93 = 58,43");
    desk.key(Key::F10);
    desk.answer(otherCurrency, "Tak");
    EXPECT_EQ(header("SYM_WAL, DOK_WAL_KRAJOWY, WARTOSC_NETTO"), "EUR|1|190");
}

TEST_F(InvoiceForm, APolishBuyerOfAnInvoiceInEuroIsAskedAboutWhoeverCameBefore)
{
    constexpr text question = "ustawić znacznik Krajowy?";
    db.execute("update KURS_WALUTY set KURS=4");
    db.execute("update KONTRAHENT set DOMYSLNY_RABAT=0, SYM_KRAJU=iif(ID_KONTRAHENTA={}, 'DE', 'PL')", regularCustomer);
    set("s", "PrzelDokPoZmKontr", "Nie");
    openNew("FV");
    desk.press("Walutowy");
    for (bool again : {false, true}) {
        for (auto [contractor, polish] : {std::pair{"Dom i", false}, {"Budomex", true}}) {
            desk.fill("Kontrahent", contractor);
            desk.key(Key::Enter);
            desk.key(Key::Enter);
            if (polish) desk.answer(question, "Tak");
            findInvoice();
            if (!again && !polish) add("Cement portl", "10");
            EXPECT_EQ(header("DOK_WAL_KRAJOWY") + " " + totals(), polish ? "1 45,00 + 10,35 = 55,35" : "0 45,00 + 0,00 = 45,00");
        }
    }
    abandon();
}

TEST_F(InvoiceForm, ARefusedDayOrDiscountIsNotSavedWithTheFormerOne)
{
    set("s", "DataZakSprzDostawa", "Blokuj");
    openNew("FV", customer);
    put({cement, 120});
    for (auto [field, value, refusal] : {std::tuple{text("Data wystaw."), daysAgo(70), "nie ma wystarczającej ilości"},
                                         {discount, std::string("-120"), "Rabat nie może być większy niż 100%!"}}) {
        desk.fill(field, value);
        desk.key(Key::F10);
        desk.answer(refusal);
        EXPECT_EQ(header("FLAGA_STANU"), "1") << field;
    }
    save();
    EXPECT_EQ(header(sqlText("DATA_WYSTAWIENIA - {}, NARZUT_RABAT", TODAY())), "0|0");
}

TEST_F(InvoiceForm, APromotionOfAnotherDayLeavesAnInvoiceInACurrencyWithThatDay)
{
    for (auto [age, rate] : {std::pair{8, 4.0}, {1, 5.0}})
        db.execute("update KURS_WALUTY set KURS={} where DATA > {}", rate, TODAY() - age - 3);
    db.execute("update ARTYKUL set PROMOCJA_OD={}, PROMOCJA_DO={}, CENA_PROMOCJI_N=10, CENA_PROMOCJI_B=12.3 where ID_ARTYKULU={}",
               TODAY() - 9, TODAY() - 5, cement);
    openNew("FW", customer);
    add("Cement portl", "10");
    for (auto [age, price] : {std::pair{7, "2.5|10"}, {0, "4|20"}}) {
        desk.type("Data wystaw.", daysAgo(age));
        EXPECT_EQ(
            shown(db.query("select CENA_NETTO_WAL, CENA_NETTO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO={}", invoice)),
            price)
            << age;
    }
    abandon();
}

TEST_F(InvoiceForm, WhatTheFormerContractorHasBroughtGoesWithHim)
{
    db.execute("update KURS_WALUTY set KURS=4");
    db.execute("update KONTRAHENT set NAZWA='777-105-49-25', DOM_SYM_WAL='EUR', DOMYSLNY_RABAT=0 where ID_KONTRAHENTA={}", regularCustomer);
    set("s", "PrzelDokPoZmKontr", "Nie");
    openNew("FV", customer);
    add("Cement portl", "10");
    const auto give = [&](text contractor) {
        desk.fill("Kontrahent", contractor);
        desk.key(Key::Enter);
        desk.key(Key::Enter);
    };
    give("777-105");
    desk.answer("Czy ustawić walutę kontrahenta na dokumencie?", "Tak");
    desk.answer("ustawić znacznik Krajowy?", "Nie");
    EXPECT_EQ(totals() + " " + header("UPROSZCZONY"), "50,00 + 0,00 = 50,00 1");
    give("Budomex");
    save();
    EXPECT_EQ(header("SYM_WAL, DOK_WAL, WARTOSC_NETTO, WARTOSC_BRUTTO, WARTOSC_BRUTTO_WAL, UPROSZCZONY"), "|0|200|246|0|0");
}

TEST_F(InvoiceForm, TermsThatAPersonHasChosenStayWithAnotherContractorAlsoAfterABreakdown)
{
    openNew("FV", customer);
    add("Cement portl", "10");
    payBy("pobranie");
    desk.restart([] {});
    openExisting(FormMode::resume);
    desk.fill("Kontrahent", "Dom i");
    desk.key(Key::Enter);
    desk.key(Key::Enter);
    EXPECT_EQ(desk.field("Forma płatności"), "pobranie");
    while (desk.box()) desk.answer("");
    abandon();
}

TEST_F(InvoiceForm, ThresholdLowersTheSaleAndItsCashPayment)
{
    set("u", "ProgiRabat", "Tak");
    openNew("FV", customer);
    payBy("gotówka");
    put({transport, 40});
    desk.key(Key::Alt + 'P');
    desk.picture("progi");
    desk.key(Key::Esc);
    desk.key(Key::F10);
    EXPECT_EQ(header("FLAGA_STANU, ZAPLACONO"), "1|0");
    EXPECT_EQ(desk.field("Warunki płatności zmienisz na zakładce „Informacje nagłówkowe”."),
              "Płatność: gotówka, Zapisz przyjmie wpłatę 7 232,40 PLN");
    desk.answer("Do zapłaty jest teraz 7 232,40 PLN.");  // the customer was asked for 7380.00
    EXPECT_EQ(response, completed);
    EXPECT_EQ(amounts() + " " + header("ZAPLACONO"), "5880|7232.4|0 7232.4");
}

TEST_F(InvoiceForm, ThresholdsThatAPersonEntersReplaceTheUsualDiscountAndNoneReplacesNothing)
{
    db.execute("delete from PROGI_RABATOWE");
    db.execute("update KONTRAHENT set DOMYSLNY_RABAT=-5 where ID_KONTRAHENTA={}", customer);
    for (text key : {"ProgiRabat", "ProgiRabatDeaktKontr"}) set("u", key, "Tak");
    const auto sold = [&] {
        openNew("FV", customer);
        add("Transport", "40");
        save();
        return amounts();
    };
    EXPECT_EQ(sold(), "5700|7011|7011");

    open(editDiscountThresholds);
    const auto enter = [&](text from, text percent) {
        desk.key(Key::Insert);
        desk.type("Wartość brutto od", from);
        desk.type("Rabat (-) lub narzut [%]", percent);
        desk.key(Key::F10);
    };
    enter("7000", "-10");
    enter("1000", "-3");
    for (auto [from, percent, refusal] :
         {std::tuple{"7000", "-12", "już istnieje!"}, {"9000", "-101", "Rabat nie może przekraczać 100%!"}}) {
        enter(from, percent);
        desk.answer(refusal);
        desk.picture("progi_rabatowe_upd");
        desk.key(Key::Esc);
        desk.answer("Czy zamknąć okno bez zapisywania?", "Tak");
    }
    EXPECT_EQ(desk.rows(), "1 000,00 | -3,00\n7 000,00 | -10,00\n");
    desk.picture("progi_rabatowe_brw");
    EXPECT_EQ(desk.flaws(), "");
    desk.key(Key::Esc);
    EXPECT_EQ(sold(), "5400|6642|6642");
}

TEST_F(InvoiceForm, AThresholdLowersTheInvoiceOfAnIssueTooAndIsReckonedAnewAfterAStop)
{
    db.execute("delete from PROGI_RABATOWE");
    db.execute("insert into PROGI_RABATOWE (ID_FIRMY, WARTOSC_OD, RABAT) values ({}, 200, -5), ({}, 100, -3)", company, company);
    set("u", "ProgiRabat", "Tak");
    open([] { POZYCJE_DOKUMENTU_MAGAZYNOWEGO_BRW(FormMode::create, false, {.type = "WZ", .contractor = customer}); });
    const ref issue = db.value<ref>("select max(ID_DOK_MAGAZYNOWEGO) from DOKUMENT_MAGAZYNOWY"), position = clerk.add(issue, {cement, 10});
    desk.key(Key::F5);
    desk.press("Rejestruj dok. handl.");
    desk.key(Key::F10);
    payBy("gotówka");
    db.execute("update STAWKA_VAT set AKTYWNY=0 where KOD_VAT='23'");
    desk.key(Key::F10);
    desk.answer("Do zapłaty jest teraz 233,70 PLN.");
    desk.answer("Stawka VAT pozycji została wycofana!");
    findInvoice();

    db.execute("update STAWKA_VAT set AKTYWNY=1 where KOD_VAT='23'");
    clerk.setQuantity(position, 8);
    desk.key(Key::F5);
    desk.key(Key::F10);
    desk.key(Key::F10);
    desk.answer("Do zapłaty jest teraz 190,90 PLN.");
    EXPECT_EQ(amounts() + " " + header("NARZUT_RABAT, ZAPLACONO") + " " + payments(), "155.2|190.9|0 0|190.9 KP");
}

TEST_F(InvoiceForm, AThresholdIsReckonedAnewAfterAnApprovalThatWasCutOff)
{
    set("u", "ProgiRabat", "Tak");
    openNew("FV", customer);
    put({transport, 40});
    db.execute("create trigger REFUSED before update of FLAGA_STANU on DOKUMENT_HANDLOWY begin select raise(abort, 'Nie tym razem!'); end");
    desk.key(Key::F10);
    desk.answer("Nie tym razem!");
    db.execute("drop trigger REFUSED");
    desk.restart([] {});
    openExisting(FormMode::resume);
    desk.press("1) Pozycje dokumentu");
    desk.press("Popraw");
    desk.type("Ilość", "1");
    desk.key(Key::F10);
    save();
    EXPECT_EQ(amounts(), "150|184.5|184.5");
}

TEST_F(InvoiceForm, ACopyGetsTheThresholdThatItReaches)
{
    set("u", "ProgiRabat", "Tak");
    openNew("FV", customer);
    put({transport, 40});
    save();
    const ref source = invoice;
    const std::pair<text, text> copies[] = {{"40", "5880|7232.4|7232.4"}, {"1", "150|184.5|184.5"}};
    for (auto [quantity, worth] : copies) {
        invoice = db.value<ref>("call HX_PowielDokHandl({},{},{},{})", mainWarehouse, administrator, source, TODAY());
        openExisting(FormMode::resume, CommercialPurpose::duplicate);
        desk.press("1) Pozycje dokumentu");
        desk.press("Popraw");
        desk.type("Ilość", quantity);
        desk.key(Key::F10);
        save();
        EXPECT_EQ(amounts(), worth);
    }
}

TEST_F(InvoiceForm, AFurtherPositionLeavesACopysOthersAtTheirPrice)
{
    db.execute("update KONTRAHENT set DOMYSLNY_RABAT=-10 where ID_KONTRAHENTA={}", customer);
    openNew("FV", customer);
    realize(clerk.order({{cement, 10}}));  // agreed without it
    save();
    invoice = db.value<ref>("call HX_PowielDokHandl({},{},{},{})", mainWarehouse, administrator, invoice, TODAY());
    openExisting(FormMode::resume, CommercialPurpose::duplicate);
    add("Farba akryl", "1");
    EXPECT_EQ(desk.rowsOnTab("Lp", {"R/N 2"}), "0,00\n-10,00\n");
    save();
}

TEST_F(InvoiceForm, AnIssueKeepsItsDiscountWhereNoThresholdIsReached)
{
    set("u", "ProgiRabat", "Tak");
    const ref issued = clerk.issue({{cement, 10}});
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set RABAT2=-10 where ID_DOK_MAGAZYNOWEGO={}", issued);
    desk.run([&] { ZAZNACZSQL(MarkKind::warehouseDocuments, issued); });
    openNew("FV", customer, CommercialPurpose::overMarked);
    save();
    EXPECT_EQ(amounts(), "180|221.4|221.4");
}

TEST_F(InvoiceForm, AnEmployeeThatItNeedsIsNamedThoughEmployeesAreFixed)
{
    set("s", "BlokDokPrac");
    GLO::ID_PRACOWNIKA = 0;
    openNew("FV", customer);
    put({cement, 1});
    desk.press("Pracownik");
    desk.answer("nie pozwala na zmianę pracownika");
    set("s", "WalPracPrzedZatwPar");
    desk.key(Key::F10);
    desk.answer("Proszę wybrać pracownika!");
    desk.choose(db.value<std::string>("select NAZWISKO from PRACOWNIK where ID_PRACOWNIKA={}", storemanEmployee));
    desk.key(Key::Enter);
    save();
    EXPECT_EQ(header("ID_PRACOWNIKA"), "2");
}

TEST_F(InvoiceForm, GoodsThatHaveLeftAreInvoicedToACustomerWhoWasBlockedSince)
{
    const ref issued = clerk.issue({{cement, 10}});
    db.execute("update KONTRAHENT set ZABLOKOWANY=1, BLOKOWANIE=Kontrahent::blocked, FORMA_PLATNOSCI='przelew' where ID_KONTRAHENTA={}",
               customer);
    desk.run([&] { ZAZNACZSQL(MarkKind::warehouseDocuments, issued); });
    openNew("FV", customer, CommercialPurpose::overMarked);
    desk.answer("Dla wybranego płatnika sprzedaż jest zablokowana!");
    findInvoice();
    save();
    EXPECT_EQ(amounts(), "200|246|246");
}

TEST_F(InvoiceForm, GoodsThatHaveLeftAreInvoicedToACustomerWhoIsOverdueButNoFurtherOnes)
{
    set("s", "WliczajWZDoLimitu", "Nie");
    set("s", "BlokFuncHaslo", "Nie");
    const ref overdue = invoices.invoice({{paint, 1, 100}}, {.day = TODAY() - 60});
    db.execute("update ROZRACHUNEK set TERMIN_PLATNOSCI={} where TYP_DOK='h' and ID_DOKUMENTU={}", TODAY() - 50, overdue);
    db.execute("update KONTRAHENT set BLOKOWANIE=Kontrahent::whenOverdue, FORMA_PLATNOSCI='przelew' where ID_KONTRAHENTA={}", customer);
    for (bool mixed : {false, true}) {
        const ref issued = clerk.issue({{cement, 10}});
        db.execute("delete from ZAZNACZONE");
        desk.run([&] { ZAZNACZSQL(MarkKind::warehouseDocuments, issued); });
        openNew("FV", customer, CommercialPurpose::overMarked);
        if (mixed) {
            desk.type("Termin płatności [dni]", "7");
            add("Cement portl", "1");
            desk.answer("Kwota limitu kupieckiego wynosi 0,00.");
            desk.key(Key::Esc);
            put({cement, 1});
            desk.key(Key::F10);
            desk.answer("Przekroczono limit kupiecki!");
            abandon();
        } else save();
    }
    EXPECT_EQ(db.value<int>("select count(*) from DOKUMENT_HANDLOWY where WARTOSC_BRUTTO=246 and FORMA_PLATNOSCI='przelew'"), 1);
}

TEST_F(InvoiceForm, ThresholdComesOnceOnTopOfTheDiscountAndLowersWhatTheCardIsChargedWith)
{
    set("u", "ProgiRabat", "Tak");
    openNew("FV", customer);
    put({transport, 40});
    desk.type(discount, "-10");
    enterWholeSumByCard();
    for (bool mended : {false, true}) {
        desk.key(Key::F10);
        desk.answer("Kwota do zapłaty zmieniła się po wprowadzeniu wpłat.");
        if (!mended) desk.key(Key::Esc);
    }
    desk.key(Key::F2);
    desk.fill("Wpłacono", "6509,16");
    desk.key(Key::F10);
    desk.key(Key::F10);
    desk.answer("kwota 6 509,16", "Tak");
    EXPECT_EQ(amounts(), "5292|6509.16|0");

    askDispatcher(changeRecord);
    add("Cement portl", "1");
    EXPECT_EQ(desk.rowsOnTab("Lp", {"R/N 2"}), "-11,80\n-10,00\n");
    abandon();
}

TEST_F(InvoiceForm, DeferredAdvanceNeedsItsAmountAndWaitsForTheMoney)
{
    openNew("FVZ", customer);
    add("Cement portl", "50");
    desk.key(Key::Shift + Key::Plus);
    desk.press("zaliczka odroczona");
    desk.key(Key::F10);
    desk.answer("bez określenia kwoty zaliczki odroczonej!");
    desk.type("Kwota zaliczki", "246");
    EXPECT_EQ(desk.field("Do zapłaty"), "1 230,00");
    save();
    EXPECT_EQ(amounts() + payments(), "200|246|246");

    invoices.prepayment(246);
    askDispatcher(changeRecord);
    desk.key(Key::Ctrl + 'L');
    desk.key(Key::Insert);
    desk.key(Key::Esc);
    save();
    EXPECT_EQ(amounts(), "200|246|0");
}

TEST_F(InvoiceForm, FurtherAdvanceTakesTheRateThatReplacedAWithdrawnOne)
{
    invoice = invoices.advance({{paint, 2, 108}}, 54);
    db.execute("update STAWKA_VAT set AKTYWNY=0 where KOD_VAT='8'");
    db.execute("update ARTYKUL set VAT_SPRZEDAZY='5' where VAT_SPRZEDAZY='8'");
    open([this] { FZAL_BRW(invoice); });
    desk.press("Dodaj fakturę zaliczkową");
    desk.answer("zmieniła się stawka VAT", "Netto");
    findInvoice();
    payBy("gotówka");
    desk.type("Wpłata bieżąca", "5000");
    desk.key(Key::F10);
    EXPECT_EQ(header("FLAGA_STANU, WARTOSC_BRUTTO") + " " + vatTable(), "0|157.5 5|150|7.5");
}

TEST_F(InvoiceForm, ChangedAdvanceStaysWorthWhatWasPaid)
{
    invoice = invoices.advance({{cement, 50}}, 246, {.paymentForm = "gotówka"});
    askDispatcher(changeRecord);
    add("Farba akrylowa biała 10", "1");
    desk.key(Key::F10);
    EXPECT_EQ(desk.title(), "Sposób opodatkowania zaliczki");
    desk.key(Key::Esc);
    EXPECT_EQ(response, completed);
    EXPECT_EQ(header("WARTOSC_BRUTTO, POZOSTALO"), "246|0");
}

TEST_F(InvoiceForm, PurchaseAsksBeforeItLeavesOutACostWhosePositionsAreGone)
{
    invoice = invoices.invoice({{cement, 10, 10}, {cable, 10, 30}}, {.type = type::FZ, .currency = "EUR"});
    db.execute("insert into KOSZT_DOK_HANDL (ID_DOKUMENTU_HANDLOWEGO, NAZWA, ILOSC, KOD_VAT, WARTOSC_NETTO, RODZAJ_KOSZTU)"
               " values ({}, 'Fracht', 1, '23', 20, 2)",
               invoice);
    const ref bearer = invoices.positions(invoice)[0];
    db.execute("insert into INTER_KOSZT_POZ (ID_KOSZTU, ID_POZ_DOK_MAG) select max(ID_KOSZTU), {} from KOSZT_DOK_HANDL", bearer);
    askDispatcher(changeRecord);
    db.call("QZ_AnulujPozycje", bearer, "P", "T", "FIFO");
    for (text button : {"Nie", "Tak"}) {
        desk.key(Key::F10);
        for (text question : {"Waluta dokumentu i rachunku konta", "niezerową stawkę VAT"}) desk.answer(question, "Tak");
        desk.answer("miał wpływ koszt Fracht, zostały usunięte", button);
    }
    save();
}

}

TEST_F(InvoiceForm, ThePagesOfEachKindFitTheScreen)
{
    for (text kind : {"FV", "FW", "FUE", "FM", "FZ", "FZUE", "FR"}) {
        openNew(kind, kind.starts_with("FZ") || kind == "FR" ? supplier : customer);
        for (text page : {"1) Pozycje dokumentu", "2) Informacje nagłówkowe"}) {
            desk.press(page);
            EXPECT_EQ(desk.flaws(), "") << kind << ", " << page;
            if (kind.ends_with("UE")) desk.picture("faktura_" + std::string(kind));
        }
        desk.key(Key::Esc);
    }
}
