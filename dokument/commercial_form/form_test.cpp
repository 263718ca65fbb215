#include "dokument/commercial_form/fixture.hpp"
#include "dokument/warehouse.hpp"
#include "platform/common/devices/simulation.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/services/marks.hpp"
#include "platform/tables/dokument_magazynowy.hpp"

using namespace sample;

namespace {

TEST_F(InvoiceForm, SaleByNetPricesWithTwoRatesAndBothDiscounts)
{
    openNew("FV");
    EXPECT_FALSE(desk.enabled("Zapisz"));
    desk.fill("Kontrahent", "Budomex");
    desk.key(Key::Enter);
    desk.key(Key::Enter);
    findInvoice();
    add("Cement portl", "10", {{discount, "-5"}});
    desk.type(discount, "-10");
    add("Farba akrylowa biała 10", "2");
    EXPECT_EQ(desk.rows("Lp", {"C.netto z rab.", "Wartość netto", "Kwota VAT"}), "17,10 | 171,00 | 39,33\n90,00 | 180,00 | 14,40\n");
    EXPECT_EQ(totals(), "351,00 + 53,73 = 404,73");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("faktura_pozycje");
    desk.type("Odebrał", "Jan O'Neil");
    desk.picture("faktura_naglowek");
    save();
    EXPECT_EQ(amounts(), "351|404.73|404.73");
    EXPECT_EQ(header("substr(NUMER, 1, 3), FORMA_PLATNOSCI, TERMIN_PLAT - DATA_WYSTAWIENIA, ID_RACHUNKU"), "FV |przelew|14|1");
    EXPECT_EQ(clerk.stock(cement), 140);
    EXPECT_EQ(db.value<ref>("select ID_KONTRAHENTA from OSOBA_POWIAZANA where NAZWA={}", "Jan O'Neil"), customer);

    openExisting(FormMode::view);
    EXPECT_EQ(totals(), "351,00 + 53,73 = 404,73");
    EXPECT_FALSE(desk.has("Zapisz") || desk.enabled("Dodaj"));
    desk.menu("Generuj kody kreskowe", "Lp");
    desk.answer("Operacja nie może być wykonana w trybie podglądu dokumentu!");
    desk.key(Key::Esc);
    EXPECT_EQ(response, cancelled);
}

TEST_F(InvoiceForm, SaleByGrossPricesIsPaidInCash)
{
    openNew("FV", customer);
    desk.pick("Tryb sumowania", "Brutto");
    payBy("gotówka");
    add("Cement portl", "10", {{discount, "-5"}});
    add("Farba akrylowa biała 10", "2", {{"Cena brutto", "108"}});
    desk.type(discount, "-10");
    EXPECT_EQ(desk.field("Wpłata bieżąca"), "404,70");
    EXPECT_FALSE(desk.enabled("Wpłata bieżąca"));
    save();
    EXPECT_EQ(amounts(), "350.98|404.7|0");
    EXPECT_EQ(payments(), "KP");
}

TEST_F(InvoiceForm, CardIsAuthorisedAndARefusedOneGivesWayToCash)
{
    for (bool accepted : {true, false}) {
        desk.run([=] { simulation::connect({.TERMINAL = accepted ? simulation::Devices::asks : simulation::Devices::refuses}); });
        openNew("FV", customer);
        invoices.add(invoice, {cement, 5});
        desk.key(Key::F5);
        payBy("karta kredytowa");
        desk.key(Key::F10);
        if (accepted) desk.answer("Czy płatność kartą przyjęta?", "Tak");
        else {
            desk.answer("Terminal odrzucił");
            replaceRefusedCard("gotówka");
        }
        EXPECT_EQ(header("FORMA_PLATNOSCI, POZOSTALO") + " " + payments(), accepted ? "karta kredytowa|0 IW" : "gotówka|0 KP");
    }
}

TEST_F(InvoiceForm, InvoiceWhoseCardWasRefusedDoesNotClaimToBePaid)
{
    desk.run([] { simulation::connect({.TERMINAL = simulation::Devices::refuses}); });
    openNew("FV", customer);
    put({cement, 5});
    payBy("karta kredytowa");
    desk.key(Key::F10);
    desk.answer("Terminal odrzucił");
    replaceRefusedCard("");
    EXPECT_EQ(header("ZAPLACONO, POZOSTALO"), "0|123");
}

TEST_F(InvoiceForm, SaleInEuro)
{
    db.execute("delete from KURS_WALUTY");
    openNew("FW", customer);
    desk.key(Key::Insert);
    desk.answer("Kurs waluty musi być większy od zera!");
    for (auto [day, rateDay] : {std::pair{"17.06.2024", "2024-06-14"}, {"14.06.2024", "2024-06-13"}}) {
        desk.type("Data wystaw.", day);
        EXPECT_EQ(desk.field("Data kursu"), rateDay) << "of which a rate is to be typed";
    }
    desk.type("Kurs do podatku dochodow.", "4,25");
    add("Cement portl", "10", {{"Cena netto", "5"}});
    EXPECT_EQ(totals(), "50,00 + 0,00 = 50,00");
    desk.press("2) Informacje nagłówkowe");
    desk.type("Wpłata bieżąca", "20");
    desk.key(Key::Ctrl + 'E');
    EXPECT_TRUE(desk.has("EUR") && !desk.has("PLN"));
    desk.key(Key::Esc);
    desk.type("Wpłata bieżąca", "0");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("faktura_walutowa");
    desk.key(Key::F10);
    desk.answer("Waluta dokumentu i rachunku konta wystawcy nie jest zgodna!", "Tak");
    EXPECT_EQ(header("SYM_WAL, WARTOSC_BRUTTO_WAL, WARTOSC_BRUTTO, POZOSTALO_WAL"), "EUR|50|212.5|50");
}

TEST_F(InvoiceForm, ATypedRateIsThatOfItsDocumentAlone)
{
    db.execute("update KURS_WALUTY set KURS=4");
    openNew("FW", customer);
    const std::string listed = desk.field("Kurs do podatku dochodow.");
    desk.type("Kurs do podatku dochodow.", "5");
    EXPECT_TRUE(desk.has("Waluta (kurs wpisany)"));
    put({cement, 10, 20});
    abandon();
    openNew("FW", customer);
    EXPECT_EQ(desk.field("Kurs do podatku dochodow."), listed);
    desk.type("Kurs do podatku dochodow.", "5");
    add("Cement portl", "10", {{"Cena netto", "10"}});
    desk.key(Key::F10);
    desk.answer("Waluta dokumentu i rachunku konta wystawcy nie jest zgodna!", "Tak");
    EXPECT_EQ(header("WARTOSC_BRUTTO_WAL, WARTOSC_BRUTTO, ID_BANKU"), "100|500|-2");
}

TEST_F(InvoiceForm, ADiscountTypedAsAnAmountLeavesDepositsAlone)
{
    openNew("FV", customer);
    put({cement, 10, 20});
    put({pallet, 2, 40});
    desk.press("Kwotowo");
    EXPECT_EQ(desk.field("Przed rabatem"), "200,00");
    desk.type("Kwota rabatu", "33");
    desk.key(Key::F10);
    EXPECT_EQ(totals().substr(0, 6), "247,00");
    abandon();
}

TEST_F(InvoiceForm, ABarcodeIsAScanAlsoWhereAnIndexIsAwaited)
{
    openNew("FV", customer);
    desk.pick("Szybki rozchód", "Indeks handlowy");
    for (text code : {cementBarcode, screwsBoxBarcode, cementBarcode}) {
        desk.keys(code);
        desk.key(Key::Enter);
    }
    EXPECT_EQ(desk.rows("Lp", {"Nazwa artykułu", "Ilość"}), "Cement portlandzki 25 kg | 2,0000\nWkręt do drewna 4x40 | 1,0000\n");
    abandon();
}

TEST_F(InvoiceForm, ABoxInEuroIsRoundedAsABox)
{
    db.execute("update KURS_WALUTY set KURS=4.3");
    openNew("FW", customer);
    desk.scan(screwsBoxBarcode);
    EXPECT_EQ(shown(db.query("select JEDNOSTKA, CENA_NETTO_WAL from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO={}", invoice)),
              "op|4.65");
    EXPECT_EQ(totals(), "4,65 + 0,00 = 4,65");
    abandon();
}

TEST_F(InvoiceForm, MarkedIssuesAreInvoicedAndACancelLetsThemGoUnchanged)
{
    const ref first = clerk.issue({{cement, 10}}), second = clerk.issue({{cement, 5}});
    for (bool saved : {false, true}) {
        desk.run([&] {
            for (ref issue : {first, second}) ZAZNACZSQL(MarkKind::warehouseDocuments, issue);
        });
        openNew("FV", customer, CommercialPurpose::overMarked);
        desk.type(discount, "-10");
        EXPECT_EQ(totals(), "270,00 + 62,10 = 332,10");
        saved ? save() : abandon();
        EXPECT_EQ(db.value<decimal>("select WARTOSC_NETTO from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", first),
                  saved ? 180 : 200);
    }
    EXPECT_THAT(invoices.documents(invoice), testing::ElementsAre(first, second));
    EXPECT_EQ(clerk.stock(cement), 135);
}

TEST_F(InvoiceForm, PurchaseTakesTheSuppliersVatAndThePaymentFollows)
{
    db.execute("delete from FORMAT_NUMERACJI where RODZAJ=4 and ID_TYPU={}", type::FZ);
    openNew("FZ", supplier);
    EXPECT_EQ(desk.focus(), "Numer");
    desk.type("Numer", "77/2024");
    add("Cement portl", "10", {{"Cena netto", "12,35"}});
    payBy("gotówka");
    EXPECT_EQ(desk.field("Wypłata bieżąca"), "151,91");
    desk.key(Key::F10);
    desk.key(Key::F2);
    desk.fill("VAT", "28,40");
    desk.key(Key::F10);
    desk.key(Key::F10);
    desk.answer("Czy zmodyfikować wpłatę bieżącą?", "Tak");
    EXPECT_EQ(amounts() + " " + payments(), "123.5|151.9|0 KW");
    EXPECT_EQ(clerk.stock(cement), 160);

    openNew("FZ", supplier);
    desk.type("Numer", "77/2024");
    desk.answer("77/2024");
    desk.press("Anuluj");
    desk.answer(unsavedQuestion, "Nie");
}

TEST_F(InvoiceForm, ASuppliersInvoiceIsNotEnteredTwiceUnasked)
{
    invoices.invoice({{cement, 1}}, {.type = type::FZ});
    db.execute("update DOKUMENT_HANDLOWY set NUMER_PARAGONU='F/7', ID_KONTRAHENTA={} where TYP_DOKUMENTU='z'", supplier);
    openNew("FZ", supplier);
    add("Cement portl", "10");
    desk.fill("Nr podstawy", "f/7");
    desk.key(Key::F10);
    desk.answer("numerze f/7 jest już wprowadzony", "Nie");
    EXPECT_EQ(desk.title(), "Dodawanie dokumentu handlowego");
    desk.press("Anuluj");
    desk.answer(unsavedQuestion, "Nie");
}

TEST_F(InvoiceForm, CostsOfAPurchaseInACurrencyRaiseThePriceOfTheGoods)
{
    db.execute("delete from KURS_WALUTY");
    openNew("FZUE", supplier);
    desk.type("Kurs do podatku dochodow.", "4");
    add("Cement portl", "10", {{"Cena netto", "3"}});
    desk.press("3) Składniki zwiększające koszt zakupu");
    desk.key(Key::Insert);
    desk.type("Nazwa", "Fracht");
    desk.type("Ilość", "1");
    desk.type("Cena netto", "6");
    desk.key(Key::F10);
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("faktura_koszty");
    desk.key(Key::F10);
    desk.answer("Waluta dokumentu i rachunku konta odbiorcy nie jest zgodna!", "Tak");
    save();
    EXPECT_EQ(db.value<decimal>("select CENA_NETTO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO={}", invoice), 14.4);
    EXPECT_EQ(header("ODWROTNY, WEWNETRZNY"), "1|1");
}

TEST_F(InvoiceForm, ChangeIsCancelledOrApprovedAndTheInvoiceDeleted)
{
    invoice = invoices.invoice({{cement, 10}});
    const std::string before = header("*");
    for (bool saved : {false, true}) {
        askDispatcher(changeRecord);
        desk.key(Key::F2);
        desk.type("Ilość", "4");
        desk.key(Key::F10);
        desk.type(discount, "-50");
        desk.type("Termin płatności [dni]", "30");
        desk.key(Key::Esc);
        desk.answer(unsavedQuestion, saved ? "Tak" : "Nie");
        if (saved) desk.answer("Nie wybrano numeru rachunku bankowego wystawcy.", "Tak");
        else {
            EXPECT_EQ(header("*"), before);
        }
    }
    EXPECT_EQ(amounts() + " " + header("TERMIN_PLAT - DATA_WYSTAWIENIA"), "40|49.2|49.2 30");
    EXPECT_EQ(clerk.stock(cement), 146);
    askDispatcher(deleteRecord);
    desk.press("Tak");
    EXPECT_EQ(clerk.stock(cement), 150);
}

TEST_F(InvoiceForm, TwoAdvancesAndTheFinalInvoice)
{
    openNew("FVZ", customer);
    const ref first = invoice;
    add("Cement portl", "50");
    desk.key(Key::F10);
    desk.answer("bez wpłaty bieżącej lub powiązania z płatnością!");
    desk.type("Wpłata bieżąca", "246");
    save();
    EXPECT_EQ(amounts(), "200|246|0");

    open([=] { FZAL_BRW(first); });
    desk.press("Dodaj fakturę zaliczkową");
    findInvoice();
    EXPECT_FALSE(desk.enabled("Dodaj"));
    desk.type("Wpłata bieżąca", "5000");
    EXPECT_EQ(desk.field("Wpłata bieżąca"), "984,00");
    desk.type("Wpłata bieżąca", "369");
    desk.key(Key::F10);
    EXPECT_EQ(amounts(), "300|369|0");
    EXPECT_EQ(clerk.stock(cement), 150);

    desk.press("Dodaj fakturę końcową");
    findInvoice();
    desk.answer("Czy utworzyć automatycznie dokumenty magazynowe", "Tak");
    EXPECT_EQ(desk.field("Do zapłaty"), "615,00");
    desk.key(Key::F10);
    EXPECT_EQ(amounts(), "500|615|615");
    EXPECT_EQ(clerk.stock(cement), 100);
}

TEST_F(InvoiceForm, AnAdvanceKeepsItsPaymentWhileACustomerOfTheFirmIsChosenByMistake)
{
    db.execute("update KONTRAHENT set WEWNETRZNY=1, DOMYSLNY_RABAT=0 where ID_KONTRAHENTA={}", regularCustomer);
    set("s", "PrzelDokPoZmKontr", "Nie");
    openNew("FVZ", customer);
    add("Cement portl", "50");
    desk.type("Wpłata bieżąca", "246");
    pickRow("Wybierz: Kontrahent", "Dom i Ogród");
    EXPECT_EQ(desk.field("Wpłata bieżąca"), "0,00");
    pickRow("Wybierz: Kontrahent", "Budomex");
    save();
    EXPECT_EQ(amounts(), "200|246|0");
}

TEST_F(InvoiceForm, DocumentOfAKilledProgramIsResumed)
{
    openNew("FV", customer);
    add("Cement portl", "10");
    desk.type(discount, "-10");
    desk.restart([] {});
    openExisting(FormMode::resume);
    EXPECT_THAT(desk.title(), testing::StartsWith("Dodawanie dokumentu handlowego"));
    add("Farba akrylowa biała 10", "1");
    save();
    EXPECT_EQ(amounts() + " " + header("TERMIN_PLAT - DATA_WYSTAWIENIA"), "270|318.6|318.6 14");
    EXPECT_EQ(invoices.documents(invoice).size(), 1);
}

TEST_F(InvoiceForm, AReceiptThatTheRetailDeskSuspendedKeepsItsTermsBesideItsTypedNumber)
{
    db.execute("update FORMAT_NUMERACJI set TRYB=2 where RODZAJ=4");
    openNew("FV", customer);
    add("Cement portl", "10");
    const std::string terms = desk.field("Forma płatności") + desk.field("Data wystaw.");
    desk.restart([] {});
    db.execute("update DOKUMENT_WPISANY set WARTOSCI='<GRUPA><NUMER>PAR/7</NUMER></GRUPA>'");
    openExisting(FormMode::resume);
    EXPECT_EQ(desk.field("Forma płatności") + desk.field("Data wystaw."), terms);
    EXPECT_EQ(desk.field("Numer"), "PAR/7");
}

TEST_F(InvoiceForm, CopyWaitsForTheUserOrIsApprovedAtOnce)
{
    const ref original = invoices.invoice({{cement, 10}}, {.paymentForm = "gotówka", .discount = -10});
    for (text kind : {"j", "w"}) {
        invoice = db.value<ref>("call HX_PowielDokHandl({},{},{},{})", mainWarehouse, administrator, original, TODAY());
        openExisting(FormMode::resume, CommercialPurpose::duplicate, kind);
        if (kind == "j") save();
        EXPECT_EQ(amounts() + " " + payments(), "180|221.4|0 KP");
    }
}

TEST_F(InvoiceForm, WarehouseFormRegistersItsInvoice)
{
    open([] { POZYCJE_DOKUMENTU_MAGAZYNOWEGO_BRW(FormMode::create, false, {.type = "WZ", .contractor = customer}); });
    const ref issue = db.value<ref>("select max(ID_DOK_MAGAZYNOWEGO) from DOKUMENT_MAGAZYNOWY");
    clerk.add(issue, {cement, 10});
    desk.key(Key::F5);
    desk.press("Rejestruj dok. handl.");
    desk.key(Key::F10);
    desk.type(discount, "-50");
    abandon();
    EXPECT_EQ(totals(), "200,00 + 46,00 = 246,00");

    desk.key(Key::F10);
    desk.type(discount, "-10");
    payBy("gotówka");
    desk.picture("faktura_do_wz");
    desk.key(Key::F10);
    invoice = db.value<ref>("select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", issue);
    EXPECT_EQ(amounts() + " " + payments(), "180|221.4|0 KP");
}

TEST_F(InvoiceForm, ReceiptIsFiscalisedAndGetsAnInvoiceThatMovesNothing)
{
    set("u", "WydrDokHandlPoZap", "Tak");
    openNew("PR");
    add("Cement portl", "2");
    save();
    EXPECT_EQ(header("WARTOSC_BRUTTO, POZOSTALO, FISKALNY_OK, SEMAFOR is null"), "49.2|0|1|1");

    set("u", "WydrPrzelewPoHan", "Tak");  // there is nothing to transfer, and nothing to record once more
    open([this] {
        ZAZNACZSQL(MarkKind::commercialDocuments, invoice);
        DOKUMENT_HANDLOWY_UPD(FormMode::create, CommercialPurpose::forReceipts);
    });
    findInvoice();
    desk.key(Key::F10);
    desk.answer("Nieprawidłowy kontrahent dla wybranego typu dokumentu!");
    db.execute("update KONTRAHENT set NIP='' where ID_KONTRAHENTA={}", customer);
    desk.fill("Kontrahent", "budo");
    desk.key(Key::F10);
    desk.key(Key::Enter);
    desk.answer("Dla wybranego płatnika nie wprowadzono NIP-u!");
    EXPECT_EQ(response, completed) << "what is said of a contractor who was found stops no save";
    EXPECT_EQ(header("SYGNATURA, WARTOSC_BRUTTO, POZOSTALO"), "FN|49.2|0");
    EXPECT_EQ(clerk.stock(cement), 148);
}

TEST_F(InvoiceForm, ItsFiscalReceiptComesOutOnceWhetherOrNotThePaperDoes)
{
    const struct {
        text setting;
        int consumer;
        text paper, question, receipts;
    } cases[] = {{"Nie", 0, "Nie", "", "0"},
                 {"Tak", 0, "Nie", "", "1"},
                 {"Pytaj", 0, "Nie", "Czy drukować paragon fiskalny?", "1"},
                 {"Nie", 1, "Nie", "", "1"},
                 {"Tak", 1, "Tak", "Czy wydrukować fakturę na drukarce fiskalnej", "1"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(std::string(c.setting) + std::to_string(c.consumer) + std::string(c.paper));
        set("u", "AutoParPoFak", c.setting);
        set("u", "WydrDokHandlPoZap", c.paper);
        db.execute("update KONTRAHENT set AUTOFISKALIZACJA={} where ID_KONTRAHENTA={}", c.consumer, customer);
        openNew("FV", customer);
        put({cement, 1});
        desk.key(Key::F10);
        if (!c.question.empty()) desk.answer(c.question, "Tak");
        EXPECT_EQ(response, completed) << desk.question();
        EXPECT_EQ(shown(db.query("select count(*) from WYDRUK_FISKALNY where ID_DOKUMENTU_HANDLOWEGO={}", invoice)), c.receipts);
    }
}

TEST_F(InvoiceForm, TakesAnIssueAndAnOrderOfItsContractor)
{
    const ref buyer = clerk.contractor("Odbiorca");
    clerk.issue({{cement, 10}}, {.contractor = buyer});
    clerk.order({{cement, 5}}, buyer);
    openNew("FV", buyer);
    EXPECT_FALSE(desk.has("Data otrzymania"));
    desk.answer("Dla wybranego płatnika nie wprowadzono NIP-u!");
    findInvoice();
    desk.key(Key::Ctrl + 'M');
    desk.key(Key::Insert);
    desk.key(Key::Esc);
    EXPECT_EQ(totals(), "200,00 + 46,00 = 246,00");
    desk.key(Key::Ctrl + 'R');
    desk.key(Key::Enter);
    desk.key(Key::Plus);
    desk.key(Key::F10);
    EXPECT_EQ(desk.title(), "Weryfikacja formy płatności");
    desk.press("Anuluj");
    EXPECT_EQ(totals(), "300,00 + 69,00 = 369,00");
    desk.fill("Kontrahent", "dom i ogród");
    desk.key(Key::F10);
    desk.key(Key::Esc);
    EXPECT_EQ(header("FLAGA_STANU"), "1") << "another was typed and nobody chosen";
    save();
    EXPECT_EQ(clerk.stock(cement), 135);
}

TEST_F(InvoiceForm, CreditLimitHoldsForATransferButNotForCash)
{
    set("s", "BlokFuncHaslo", "Nie");
    const ref buyer = clerk.contractor("Odbiorca");
    db.execute("update KONTRAHENT set NIP='7770000000', BLOKOWANIE=4, LIMIT_KUPIECKI=300, FORMA_PLATNOSCI='przelew', TERMIN_NALEZNOSCI=7"
               " where ID_KONTRAHENTA={}",
               buyer);
    openNew("FV", buyer);
    EXPECT_EQ(desk.question(), "");
    add("Cement portl", "10");
    add("Farba akrylowa biała 10", "1");
    desk.answer("Kwota limitu kupieckiego wynosi 54");
    desk.key(Key::Esc);
    payBy("gotówka");
    add("Farba akrylowa biała 10", "1");
    payBy("przelew");
    desk.answer("Przekroczono limit kupiecki!");
    desk.key(Key::F10);
    desk.answer("Przekroczono limit kupiecki!");
    payBy("gotówka");
    save();
    EXPECT_EQ(amounts(), "300|354|0");

    db.execute("update KONTRAHENT set LIMIT_KUPIECKI=234, DOMYSLNY_RABAT=-5 where ID_KONTRAHENTA={}", buyer);
    openNew("FV", buyer);
    add("Cement portl", "10");
    save();
    EXPECT_EQ(amounts(), "190|233.7|233.7") << "his discount leaves him within his limit";
}

TEST_F(InvoiceForm, ClerkWithFewRightsKeepsToTheContractorsTerms)
{
    loginWith({"DDokHandl", "ODokHandl", "DDokMag", "Artyk", "PodglCen"});
    openNew("FV", customer);
    for (text field : {discount, text("Data wystaw."), text("Termin płatności [dni]"), text("Data płatności")}) {
        EXPECT_FALSE(desk.enabled(field)) << field;
        EXPECT_TRUE(desk.control(field).tip.starts_with("Brak uprawnienia: Dokumenty handlowe: Zmiana")) << field;
    }
    EXPECT_TRUE(desk.enabled("Kontrahent")) << "a wrongly picked customer is no dead end";
    desk.key(Key::F10);
    desk.answer("Brak uprawnień na zatwierdzanie dokumentów bez pozycji!");
    add("Cement portl", "10");
    desk.type("Wpłata bieżąca", "100");
    desk.key(Key::F10);
    desk.answer("Brak uprawnień na dodawanie kasowych dokumentów finansowych!");
    desk.type("Wpłata bieżąca", "0");
    save();
    EXPECT_EQ(amounts() + " " + header("TERMIN_PLAT - DATA_WYSTAWIENIA"), "200|246|246 14");
}

TEST_F(InvoiceForm, ServicesNeedNoRightToWarehouseDocuments)
{
    loginWith({"DDokHandl", "ODokHandl", "Artyk", "PodglCen"});
    openNew("FV", customer);
    desk.key(Key::Insert);
    desk.keys("Cement portl");
    desk.key(Key::Enter);
    desk.answer("wiąże się z utworzeniem dokumentu magazynowego");
    desk.key(Key::Esc);
    add("Transport", "2");
    save();
    EXPECT_EQ(amounts(), "300|369|369");
}

// He adds issues with his invoices, and changes none.
TEST_F(InvoiceForm, WhoMayNotChangeIssuesStillDoesWhatLeavesThemAlone)
{
    const ref others = invoices.invoice({{cement, 10}}), services = invoices.invoice({{transport, 1}});
    loginWith({"DDokHandl", "ODokHandl", "EDokHandl", "DDokMag", "Artyk", "PodglCen", "DokHandlFormaPlat", "DokHandlEdytKontr",
               "DDokFinKas", "ArtykCenESDok", "CenyDokMagOglCenSpr"});
    openNew("FV", customer);
    add("Cement portl", "10");
    desk.key(Key::F2);
    desk.type("Ilość", "4");
    desk.key(Key::F10);
    add("Transport", "1");
    desk.key(Key::Delete);
    desk.answer("Czy", "Tak");
    save();
    EXPECT_EQ(amounts(), "80|98.4|98.4");
    openNew("FV", customer);
    add("Cement portl", "10");
    abandon();
    EXPECT_EQ(clerk.stock(cement), 136);

    invoice = others;
    askDispatcher(changeRecord);
    payBy("gotówka");
    desk.key(Key::F10);
    desk.answer("Zapłata 246,00 nie została zaksięgowana.");
    EXPECT_EQ(header("FORMA_PLATNOSCI"), "gotówka");
    askDispatcher(changeRecord);
    desk.key(Key::F2);
    desk.answer("Brak uprawnień na edycję dokumentów magazynowych!");
    desk.key(Key::Esc);
    EXPECT_EQ(amounts(), "200|246|246");

    invoice = services;
    askDispatcher(changeRecord);
    desk.key(Key::F2);
    desk.type("Cena netto", "100");
    desk.key(Key::F10);
    desk.key(Key::F10);
    desk.answer("Nie wybrano numeru rachunku bankowego wystawcy.", "Tak");
    EXPECT_EQ(amounts(), "100|123|123");
}

TEST_F(InvoiceForm, ClerkWhoMayNotSeePricesSeesNoSumEither)
{
    loginWith({"DDokHandl", "ODokHandl", "DDokMag", "Artyk", "DokHandlFormaPlat", "DokHandlEdytRabat", "DDokFinKas"});
    openNew("FV", customer);
    add("Cement portl", "10");
    payBy("gotówka");
    for (bool saved : {false, true}) {
        for (text amount : {"Brutto", "Do zapłaty", "Wpłata bieżąca", "Reszta", "Skojarz", "Inne", "Kwotowo"})
            EXPECT_FALSE(desk.has(amount)) << amount;
        if (saved) break;
        save();
        EXPECT_EQ(amounts(), "200|246|0");
        openExisting(FormMode::view);
    }
    desk.key(Key::Esc);
}

TEST_F(InvoiceForm, WhoMayApprovesADocumentWithoutPositions)
{
    openNew("FV", customer);
    desk.key(Key::F10);
    desk.answer("Wartość dokumentu jest zerowa, czy zapisać dokument mimo to?", "Tak");
    EXPECT_EQ(header("substr(NUMER, 1, 3)") + amounts(), "FV 0|0|0");
}

TEST_F(InvoiceForm, ReverseChargeIsOfferedAtTheApproval)
{
    db.execute("update ARTYKUL set ODWROTNY=1 where ID_ARTYKULU={}", cement);
    db.execute("update KONTRAHENT set VAT_CZYNNY=1 where ID_KONTRAHENTA={}", customer);
    openNew("FV", customer);
    payBy("gotówka");
    invoices.add(invoice, {cement, 10});
    add("Farba akrylowa biała 10", "1");
    desk.key(Key::F10);
    desk.answer("Czy zmienić kod vat w pozycjach dokumentów na '--'?", "Tak");
    EXPECT_EQ(totals(), "300,00 + 8,00 = 308,00");
    save();
    EXPECT_EQ(amounts() + " " + header("ODWROTNY"), "300|308|0 1");
}

TEST_F(InvoiceForm, AnInvoiceThatIsGivenUpOverAnIssueLeavesItTaxedAtHome)
{
    db.execute("update ARTYKUL set ODWROTNY=1 where ID_ARTYKULU={}", cement);
    db.execute("update KONTRAHENT set VAT_CZYNNY=1 where ID_KONTRAHENTA={}", customer);
    open([] { POZYCJE_DOKUMENTU_MAGAZYNOWEGO_BRW(FormMode::create, false, {.type = "WZ", .contractor = customer}); });
    const ref issue = db.value<ref>("select max(ID_DOK_MAGAZYNOWEGO) from DOKUMENT_MAGAZYNOWY");
    const ref position = clerk.add(issue, {cement, 10});
    const auto taxed = [&] {
        return shown(db.query("select trim(KOD_VAT), CENA_BRUTTO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG={}", position));
    };
    desk.key(Key::F5);
    desk.press("Rejestruj dok. handl.");
    desk.key(Key::F10);
    desk.key(Key::F10);
    desk.answer("Czy zmienić kod vat w pozycjach dokumentów na '--'?", "Tak");
    EXPECT_EQ(taxed(), "--|20");
    abandon();
    EXPECT_EQ(taxed(), "23|24.6");
    abandon();
}

TEST_F(InvoiceForm, PayerWithoutATaxNumberIsPointedOut)
{
    clerk.contractor("Odbiorca");
    db.execute("update KONTRAHENT set ODBIORCA=1 where NAZWA='Odbiorca'");
    openNew("FV", customer);
    desk.press("Wybierz: Płatnik");
    desk.keys("Odbiorca");
    desk.key(Key::Enter);
    desk.answer("Dla wybranego kontrahenta nie wprowadzono NIP-u");
    abandon();
}

TEST_F(InvoiceForm, AnInvoiceIsNotBegunForTheRetailContractor)
{
    openNew("FV");
    desk.fill("Kontrahent", "detaliczna");
    desk.key(Key::Enter);
    desk.key(Key::Enter);
    desk.answer("Nieprawidłowy kontrahent dla wybranego typu dokumentu.");
    EXPECT_TRUE(desk.title().starts_with("Kontrahenci")) << "another one is asked for";
}

TEST_F(InvoiceForm, SlotsChangeTheTermsAndMayRefuseTheApproval)
{
    slot("XGHODDND2", "select 21 as TerminPlatnosci, -10 as RabatProcentowy, $RodzajDokHan as DokHanPole03");
    slot("XGHOAZ1", "select $WartoscNettoPLN > 100");
    openNew("FV", customer);
    add("Cement portl", "5");
    desk.key(Key::F10);
    EXPECT_EQ(response, 0);
    add("Farba akrylowa biała 10", "1");
    save();
    EXPECT_EQ(header("WARTOSC_NETTO, TERMIN_PLAT - DATA_WYSTAWIENIA, POLE3"), "180|21|s");
}

TEST_F(InvoiceForm, AViewThatOneComesBackToHasTheSumsOfItsRows)
{
    InvoiceClerk biller(db);
    invoice = biller.invoice({{bricks, 10}});
    openExisting(FormMode::view);
    EXPECT_EQ(desk.field("Netto"), "16,00");
    desk.open([] { KRAJ_BRW(); });
    biller.change(invoice);
    biller.add(invoice, {cement});
    biller.approve(invoice);
    desk.activate("Podgląd");
    EXPECT_EQ(desk.rows("Lp", {"Wartość netto"}) + desk.field("Netto"), "16,00\n20,00\n36,00");
    desk.key(Key::Esc);
}

}
