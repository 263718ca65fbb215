// Payments and the credit limit, changes of documents that are bound, and what follows an approval.
#include "dokument/commercial_form/fixture.hpp"
#include "dokument/frame.hpp"
#include "dokument/warehouse.hpp"
#include "platform/common/devices/simulation.hpp"
#include "platform/services/passwords.hpp"
#include "platform/tables/dokument_magazynowy.hpp"

using namespace sample;

namespace {

constexpr text noAccount = "Nie wybrano numeru rachunku bankowego";

TEST_F(InvoiceForm, LinkedPaymentLowersTheCashAndMustFitTheDocument)
{
    invoices.prepayment(100);
    openNew("FV", customer);
    payBy("gotówka");
    add("Cement portl", "10");
    desk.key(Key::Ctrl + 'L');
    desk.key(Key::Insert);
    desk.key(Key::Esc);
    EXPECT_EQ(desk.field("Wpłata bieżąca"), "146,00");
    desk.press("Wybierz: Płatnik");
    desk.answer("Odłącz zaliczki od dokumentu");
    save();
    EXPECT_EQ(amounts() + " " + header("ZALICZKA"), "200|246|0 100");

    askDispatcher(changeRecord);
    desk.type(discount, "-20");
    desk.key(Key::F10);
    desk.answer("Suma skojarzonych płatności nie może być większa");
    desk.key(Key::Ctrl + 'L');
    desk.key(Key::Delete);
    desk.key(Key::Insert);
    desk.answer("automatycznie wygenerować pozycję zaliczki na kwotę nadwyżki", "Tak");
    desk.key(Key::Esc);
    save();
    EXPECT_EQ(amounts() + " " + header("ZALICZKA"), "160|196.8|0 50.8");
}

TEST_F(InvoiceForm, TakesOfAnOrdersAdvanceWhatItIsWorth)
{
    const ref order = clerk.order({{cement, 10}});
    invoices.payInAdvance(order, 200);
    openNew("FV", customer);
    payBy("gotówka");
    realize(order);
    EXPECT_EQ(paid(), "200,00 + 46,00");
    sell("5");
    EXPECT_EQ(paid(), "123,00 + 0,00");
    sell("9");
    EXPECT_EQ(paid(), "200,00 + 21,40");
    save();

    askDispatcher(changeRecord);
    sell("4");
    desk.key(Key::F10);
    desk.answer("Zaliczki przekraczały wartość dokumentu o 123,00 PLN");
    EXPECT_EQ(response, completed);
    EXPECT_EQ(amounts() + " " + header("ZALICZKA, ZAPLACONO"), "80|98.4|0 77|98.4");
}

TEST_F(InvoiceForm, OfSeveralAdvancesTakesNoMoreThanItIsWorth)
{
    const ref order = clerk.order({{cement, 10}});
    for (decimal amount : {123, 60}) invoices.payInAdvance(order, amount);
    const ref byHand = invoices.prepayment(40);
    openNew("FV", customer);
    payBy("gotówka");
    realize(order);
    desk.key(Key::Ctrl + 'L');
    desk.key(Key::Insert);
    desk.key(Key::Esc);
    EXPECT_EQ(paid(), "223,00 + 23,00");
    sell("5");
    EXPECT_EQ(paid(), "123,00 + 0,00");
    save();
    EXPECT_EQ(amounts() + " " + header("ZALICZKA"), "100|123|0 123");
    EXPECT_EQ(db.value<ref>("select ID_FAKTURY from INTER_FIN_ROZRACH where ID_ROZRACHUNKU={}", byHand), invoice);
}

TEST_F(InvoiceForm, WhoHasNoCreditGetsWhatHeHasPaidFor)
{
    set("s", "BlokFuncHaslo", "Nie");
    const ref buyer = clerk.contractor("Odbiorca"), order = clerk.order({{cement, 10}}, buyer);
    db.execute(
        "update KONTRAHENT set NIP='7770000000', BLOKOWANIE=4, FORMA_PLATNOSCI='przelew', TERMIN_NALEZNOSCI=7 where ID_KONTRAHENTA={}",
        buyer);
    invoices.payInAdvance(order, 246);
    openNew("FV", buyer);
    realize(order);
    EXPECT_EQ(desk.field("Suma skojarzonych płatności"), "246,00");
    add("Farba akrylowa biała 10", "1");
    desk.answer("Kwota limitu kupieckiego wynosi 0,01");
    desk.key(Key::Esc);
    save();
    EXPECT_EQ(amounts(), "200|246|0");
}

TEST_F(InvoiceForm, PaymentsInSeveralFormsAreBookedAndPrinted)
{
    for (text choice : {"WydrDokHandlPoZap", "WydrDokFinPoHan", "WydrDokMagPoHan", "WydrPrzelewPoHan"}) set("u", choice, "Tak");
    openNew("FV", customer);
    payBy("gotówka");
    add("Cement portl", "10");
    desk.key(Key::Ctrl + 'I');
    desk.fill("Wpłacono", "46");
    desk.key(Key::F10);
    desk.key(Key::Insert);
    desk.key(Key::F6);
    desk.choose("karta kredytowa");
    desk.key(Key::Enter);
    desk.key(Key::F10);
    desk.key(Key::F10);
    EXPECT_EQ(desk.field("Wpłata bieżąca"), "0,00");
    desk.key(Key::F10);
    desk.answer("Czy płatność kartą przyjęta?", "Tak");
    desk.answer("Czy wydrukować fakturę na drukarce fiskalnej", "Nie");
    EXPECT_EQ(amounts() + " " + payments(), "200|246|0 KP; IW");
    EXPECT_EQ(desk.opened.size(), 4);
}

TEST_F(InvoiceForm, NothingIsPaidWhereDocumentsAreSettledByHand)
{
    set("s", "RozDokGot", "ręcznie");
    openNew("FV", customer);
    payBy("gotówka");
    put({cement, 10});
    desk.key(Key::Ctrl + 'I');
    EXPECT_FALSE(desk.has("Inne ✓"));
    put({cement, 1});
    save();
    EXPECT_EQ(amounts(), "220|270.6|270.6");
}

TEST_F(InvoiceForm, ACardsAgentDoesNotPayTheCopy)
{
    set("s", "PłatnikKarta", std::to_string(std::int64_t(supplier)));
    openNew("FV", customer);
    put({cement, 10});
    enterWholeSumByCard();
    desk.key(Key::F10);
    desk.answer("kwota 246,00", "Tak");
    EXPECT_EQ(header("PLATNIK"), "Cementownia Odra");
    invoice = db.value<ref>("call HX_PowielDokHandl({},{},{},{})", mainWarehouse, administrator, invoice, TODAY());
    EXPECT_EQ(header("PLATNIK"), "Budomex");
}

TEST_F(InvoiceForm, ACardThatIsRefusedLeavesItsBuyerTheDebt)
{
    desk.run([] { simulation::connect({.TERMINAL = simulation::Devices::refuses}); });
    set("s", "PłatnikKarta", std::to_string(std::int64_t(supplier)));
    db.execute("update KONTRAHENT set TERMIN_NALEZNOSCI=iif(ID_KONTRAHENTA={}, 3, 21)", supplier);
    for (bool byTransfer : {false, true}) {
        openNew("FV", customer);
        put({cement, 10});
        enterWholeSumByCard();
        desk.key(Key::F10);
        desk.answer("Terminal odrzucił");
        replaceRefusedCard(byTransfer ? "przelew" : "");
        EXPECT_EQ(header("PLATNIK, POZOSTALO, TERMIN_PLAT-DATA_WYSTAWIENIA"), "Budomex|246|21");
    }
}

TEST_F(InvoiceForm, AnAdvanceIsPaidWhereDocumentsAreSettledByHandToo)
{
    set("s", "RozDokGot", "ręcznie");
    for (auto [form, booked] : {std::pair<text, text>("gotówka", "KP"), {"karta kredytowa", "IW"}, {"przelew", "IW"}}) {
        openNew("FVZ", customer);
        payBy(form);
        put({cement, 10});
        desk.type("Wpłata bieżąca", "123");
        desk.key(Key::F10);
        if (form == "karta kredytowa") desk.answer("kwota 123,00", "Tak");
        EXPECT_EQ(amounts() + " " + header("ZAPLACONO") + " " + payments(), "100|123|0 123 " + std::string(booked)) << form;
        askDispatcher(changeRecord);
        save();
        EXPECT_EQ(payments(), booked) << "only once";
    }
}

TEST_F(InvoiceForm, TheTerminalIsAskedForAnInvoiceOfTheWarehouseFormAndARefusedCardReplaced)
{
    desk.run([] { simulation::connect({.TERMINAL = simulation::Devices::asks}); });
    for (auto [other, booked] : {std::pair{"gotówka", "0 KP"}, {"przelew", "246 "}, {"", "246 "}}) {
        open([] { POZYCJE_DOKUMENTU_MAGAZYNOWEGO_BRW(FormMode::create, false, {.type = "WZ", .contractor = customer}); });
        const ref issue = db.value<ref>("select max(ID_DOK_MAGAZYNOWEGO) from DOKUMENT_MAGAZYNOWY");
        clerk.add(issue, {cement, 10});
        desk.key(Key::F5);
        desk.press("Rejestruj dok. handl.");
        desk.key(Key::F10);
        payBy("karta kredytowa");
        desk.key(Key::F10);
        desk.answer("kwota 246,00", "Nie");
        replaceRefusedCard(other);
        invoice = db.value<ref>("select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", issue);
        EXPECT_EQ(header("FLAGA_STANU, POZOSTALO") + " " + payments(), "0|" + std::string(booked)) << other;
    }
}

TEST_F(InvoiceForm, ABarcodeIsNoPayment)
{
    openNew("FV", customer);
    put({cement, 10});
    desk.type("Wpłata bieżąca", screwsBarcode);
    desk.answer("nieprawdopodobnie wysoka");
    EXPECT_EQ(desk.field("Wpłata bieżąca"), "0,00");
    save();
    EXPECT_EQ(amounts(), "200|246|246");
}

TEST_F(InvoiceForm, CashBesideARefusedCardIsBooked)
{
    desk.run([] { simulation::connect({.TERMINAL = simulation::Devices::refuses}); });
    for (bool byTransfer : {true, false}) {
        openNew("FV", customer);
        payBy("gotówka");
        put({cement, 10});
        desk.key(Key::Ctrl + 'I');
        desk.fill("Wpłacono", "46");
        desk.key(Key::F10);
        desk.key(Key::Insert);
        desk.key(Key::F6);
        desk.choose("karta kredytowa");
        desk.key(Key::Enter);
        desk.key(Key::F10);
        desk.key(Key::F10);
        desk.key(Key::F10);
        desk.answer("Terminal odrzucił");
        replaceRefusedCard(byTransfer ? "przelew" : "");
        EXPECT_EQ(header("POZOSTALO, ZAPLACONO, FORMA_PLATNOSCI") + " " + payments(),
                  byTransfer ? "200|46|przelew KP" : "200|46|gotówka KP");
    }
}

TEST_F(InvoiceForm, PaymentsOfAnInvoiceThatIsNowFreeCanBeTakenBack)
{
    openNew("FV", customer);
    payBy("gotówka");
    put({cement, 10});
    desk.key(Key::Ctrl + 'I');
    desk.key(Key::F10);
    desk.key(Key::F10);
    EXPECT_TRUE(desk.has("Inne ✓"));
    desk.type(discount, "-100");
    desk.key(Key::F10);
    desk.answer("Kwota do zapłaty zmieniła się po wprowadzeniu wpłat.");
    desk.key(Key::Delete);
    desk.answer("usunąć wybrany zapis?", "Tak");
    desk.key(Key::F10);
    desk.key(Key::F10);
    desk.answer("Wartość dokumentu jest zerowa", "Tak");
    EXPECT_EQ(amounts() + " " + payments(), "0|0|0 ");
}

TEST_F(InvoiceForm, CardIsNotChargedWithMoreThanALoweredDocument)
{
    openNew("FV", customer);
    put({cement, 10});
    enterWholeSumByCard();
    desk.type(discount, "-50");
    desk.key(Key::F10);
    desk.answer("Kwota do zapłaty zmieniła się po wprowadzeniu wpłat.");
    desk.key(Key::F10);
    desk.answer("Wpłaty przekraczają kwotę do zapłaty");
    desk.key(Key::Esc);
    EXPECT_THAT(desk.title(), testing::StartsWith("Dodawanie dokumentu handlowego"));

    desk.key(Key::F10);
    desk.answer("Kwota do zapłaty zmieniła się po wprowadzeniu wpłat.");
    desk.key(Key::F2);
    desk.fill("Wpłacono", "123");
    desk.key(Key::F10);
    desk.key(Key::F10);
    desk.answer("kwota 123,00", "Tak");
    EXPECT_EQ(amounts() + " " + payments(), "100|123|0 IW");
}

TEST_F(InvoiceForm, ChangeOfAPaidInvoiceTellsWhatIsToBeGivenBackOrTaken)
{
    for (auto [type, key, told] : {std::tuple{type::FV, Key::Minus, "nadpłata 12,30 PLN"},
                                   {type::FV, Key::Plus, "do zapłaty 12,30 PLN"},
                                   {type::FZ, Key::Minus, "nadpłata 12,30 PLN"}}) {
        invoice = invoices.invoice({{cement, 10, 10}}, {.type = type, .paymentForm = "gotówka"});
        askDispatcher(changeRecord);
        desk.key(Key::Shift + key);
        desk.type(type == type::FZ ? "Odebrał" : "Miejsce wystawienia", "Opole");
        desk.key(Key::F10);
        if (type == type::FZ) desk.key(Key::F10);
        desk.answer(told);
        EXPECT_EQ(response, completed);
    }
}

TEST_F(InvoiceForm, AnotherFormOfPaymentTellsWhatStands)
{
    const struct {
        ref type;
        text was, becomes;
        decimal paid;
        text told;
    } cases[] = {
        {type::FV, "gotówka", "przelew", -1, "Dokument jest już zapłacony: gotówka 123,00 (KP"},
        {type::FZ, "gotówka", "przelew", -1, "Dokument jest już zapłacony: gotówka 123,00 (KW"},
        {type::FV, "przelew", "gotówka", -1, "Zapłata 123,00 nie została zaksięgowana."},
        {type::FV, "przelew", "karta kredytowa", 23, "Płatność można cofnąć w rozrachunkach.\nReszta 100,00 nie została zaksięgowana."},
        {type::FV, "przelew", "pobranie", -1, ""},
    };
    for (const auto& [type, was, becomes, paid, told] : cases) {
        invoice = invoices.open({.type = type, .paymentForm = std::string(was)});
        invoices.add(invoice, {cement, 10, 10});
        invoices.approve(invoice, paid);
        for (bool again : {false, true}) {
            askDispatcher(changeRecord);
            if (!again) payBy(becomes);
            desk.type("Uwagi", again ? "Jeszcze raz" : "Pomyłka");
            desk.key(Key::F10);
            if (type == type::FZ) desk.key(Key::F10);
            if (desk.question().starts_with(noAccount)) desk.answer(noAccount, "Tak");
            if (!again && !told.empty()) desk.answer(told);
            EXPECT_EQ(response, completed) << was << ' ' << becomes << ": " << desk.question();
        }
    }
}

TEST_F(InvoiceForm, ATypedBeginningIsTheFormOfPaymentThatItFitsAlone)
{
    openNew("FV", customer);
    const auto terms = [this] { return desk.field("Forma płatności") + " " + desk.field("Termin płatności [dni]"); };
    desk.type("Forma płatności", "GOT");
    EXPECT_EQ(terms(), "gotówka 0");
    desk.type("Forma płatności", "PRZ");
    EXPECT_EQ(terms(), "przelew 14");
    desk.type("Forma płatności", "p");
    EXPECT_EQ(desk.title() + ": " + desk.selected("Nazwa"), "Formy płatności: przelew");
    desk.key(Key::Esc);
    EXPECT_EQ(terms(), "przelew 14");
    desk.fill("Termin płatności [dni]", "3");
    for (text same : {"Przelew", "prz"}) {
        desk.type("Forma płatności", same);
        EXPECT_EQ(terms(), "przelew 3") << same;
    }
    abandon();
}

TEST_F(InvoiceForm, AnotherFormCanBeTypedOverThatOfARealizedOrder)
{
    const ref order = clerk.order({{cement, 2}});
    db.execute("update ZAMOWIENIE set FORMA_PLATNOSCI='pobranie' where ID_ZAMOWIENIA={}", order);
    openNew("FV", customer);
    realize(order, "pobranie");
    EXPECT_EQ(desk.field("Forma płatności"), "pobranie");
    desk.keys("got");
    desk.key(Key::F10);
    EXPECT_EQ(header("FORMA_PLATNOSCI, POZOSTALO"), "gotówka|0");
}

TEST_F(InvoiceForm, PaidInvoiceGoesToAnotherContractorWithItsIssue)
{
    set("s", "PrzelDokPoZmKontr", "Nie");
    invoice = invoices.invoice({{cement, 10}}, {.paymentForm = "gotówka"});
    askDispatcher(changeRecord);
    desk.fill("Kontrahent", "Dom i");
    desk.key(Key::Enter);
    desk.key(Key::Enter);
    desk.answer("Domyślny narzut/rabat kontrahenta (-5 %)", "Nie");
    desk.answer("Forma/termin płatności kontrahenta są inne", "Nie");
    desk.type("Miejsce wystawienia", "Nysa");
    save();
    EXPECT_EQ(amounts() + " " + header("ID_PLATNIKA"), "200|246|0 4");
    EXPECT_EQ(db.value<ref>("select ID_KONTRAHENTA from DOKUMENT_MAGAZYNOWY where ID_DOKUMENTU_HANDLOWEGO={}", invoice), regularCustomer);
}

TEST_F(InvoiceForm, GivenContractorsOrdersAreOfferedAndTheHeaderMustBeSeen)
{
    set("u", "SprNFZamKon", "1");
    set("s", "WerDanDokHandl", "ostrzegaj");
    set("u", "WydrPrzelewPoHan", "Tak");
    openNew("FV", customer);
    desk.answer("istnieją niezrealizowane zamówienia", "Nie");
    put({cement, 1});
    desk.key(Key::F10);
    desk.answer("Proszę sprawdzić dane nagłówkowe dokumentu!");
    save();
    EXPECT_EQ(desk.opened.size(), 1) << "the transfer order";
}

TEST_F(InvoiceForm, PasswordLiftsTheBlockOfOnePayerOnly)
{
    db.execute("update KONTRAHENT set BLOKOWANIE=1 where ID_KONTRAHENTA in ({}, {})", customer, regularCustomer);
    openNew("FV", customer);
    desk.answer("Dla wybranego płatnika sprzedaż jest zablokowana!");
    desk.answer("Sprzedaż zablokowana!");
    findInvoice();
    put({cement, 1});
    desk.key(Key::F10);
    desk.answer("Sprzedaż zablokowana!");

    set("s", "BlokFuncHaslo", "Tak");
    db.execute("insert or replace into HASLO_FUNKCJI (KOD, HASLO) values ('LIMIT_KUPIECKI', {})", hashOfPassword("szef"));
    auto unlock = [&] {
        desk.fill("Hasło", "szef");
        desk.press("OK");
    };
    desk.type("Termin płatności [dni]", "7");
    unlock();
    desk.press("Wybierz: Płatnik");
    desk.keys("Dom i");
    desk.key(Key::Enter);
    unlock();
    save();
}

TEST_F(InvoiceForm, ClerkWithoutTheRightPicksOnlyPaymentsOnTheSpot)
{
    loginWith({"DDokHandl", "ODokHandl", "PodglCen"});
    openNew("FV", customer);
    desk.press("Wybierz: Forma płatności");
    desk.answer("Brak uprawnień do zmiany warunków płatności");
    EXPECT_EQ(desk.rows("", {"Nazwa"}), "gotówka\nkarta kredytowa\nprzelew\n");
    desk.key(Key::Enter);
    EXPECT_EQ(desk.field("Forma płatności") + desk.field("Termin płatności [dni]"), "gotówka0");
    abandon();
}

TEST_F(InvoiceForm, TermsGoWithTheContractorUnlessAPersonHasChosenThem)
{
    db.execute("update KONTRAHENT set FORMA_PLATNOSCI='przelew', TERMIN_NALEZNOSCI=ID_KONTRAHENTA, DOMYSLNY_RABAT=0");
    openNew("FV", customer);
    const auto terms = [this] { return desk.field("Forma płatności") + " " + desk.field("Termin płatności [dni]"); };
    EXPECT_EQ(terms(), "przelew 2");
    pickRow("Wybierz: Kontrahent", "Dom i Ogród");
    EXPECT_EQ(terms(), "przelew 4");
    payBy("pobranie");
    const std::string chosen = terms();
    pickRow("Wybierz: Kontrahent", "Budomex");
    EXPECT_EQ(terms(), chosen);
    abandon();
}

TEST_F(InvoiceForm, CorrectedOrFiscalisedInvoiceChangesOnlyItsDescription)
{
    for (bool corrected : {true, false}) {
        invoice = invoices.invoice({{cement, 10}});
        if (corrected) {
            const ref correction = invoices.correct(invoice);
            clerk.setQuantity(invoices.positions(correction).at(0), 8);
            invoices.approve(correction);
        } else db.execute("update DOKUMENT_HANDLOWY set FISKALNY_OK=1 where ID_DOKUMENTU_HANDLOWEGO={}", invoice);
        askDispatcher(changeRecord);
        if (corrected) desk.answer("Czy chcesz zmienić dane opisowe", "Tak");
        for (text control : {discount, text("Dodaj"), text("Popraw"), text("Data wystaw."), text("Skojarz"), text("Realizacja zamówień")})
            EXPECT_FALSE(desk.enabled(control)) << control;
        desk.type("Miejsce wystawienia", "Nysa");
        desk.key(Key::F10);
        desk.answer(noAccount, "Tak");
        EXPECT_EQ(amounts() + " " + header("MIEJSCE, FISKALNY_OK"), corrected ? "200|246|196.8 Nysa|0" : "200|246|246 Nysa|1");
    }
}

TEST_F(InvoiceForm, ResumedChangeIsApprovedOrTakenBack)
{
    invoice = invoices.invoice({{cement, 10}});
    for (bool saved : {false, true}) {
        askDispatcher(changeRecord);
        desk.key(Key::Shift + Key::Minus);
        desk.restart([] {});
        openExisting(FormMode::resume);
        EXPECT_THAT(desk.title(), testing::StartsWith("Edycja dokumentu handlowego"));
        if (saved) {
            desk.type("Miejsce wystawienia", "Nysa");
            desk.key(Key::F10);
            desk.answer(noAccount, "Tak");
        } else abandon();
        EXPECT_EQ(amounts(), saved ? "180|221.4|221.4" : "200|246|246");
    }
    EXPECT_EQ(clerk.stock(cement), 141);
}

TEST_F(InvoiceForm, ResumedChangeHasNumberPartiesTermsAndRemarksAsTyped)
{
    invoice = invoices.invoice({{cement, 10, 10}}, {.type = type::FZ, .contractor = supplier});
    db.execute("delete from FORMAT_NUMERACJI where RODZAJ=4 and ID_TYPU={}", type::FZ);
    set("s", "PrzelDokPoZmKontr", "Nie");
    const text columns = "NUMER, KONTRAHENT, FORMA_PLATNOSCI, TERMIN_PLAT - DATA_WYSTAWIENIA, UWAGI";
    const std::string before = header(columns);
    const std::string other = "Ceramika Wielkopolska";
    for (bool saved : {false, true}) {
        askDispatcher(changeRecord);
        desk.type("Numer", "78/2024");
        pickRow("Wybierz: Kontrahent", other);
        if (desk.question().starts_with("Forma/termin")) desk.answer("Forma/termin", "Nie");
        payBy("przelew");
        desk.type("Termin płatności [dni]", "9");
        desk.type("Uwagi", "Dostawa\nw dwóch częściach");
        EXPECT_EQ(header("NUMER, KONTRAHENT"), "FZ 0006/24|" + other) << "the number waits for the approval";
        desk.restart([] {});
        openExisting(FormMode::resume);
        EXPECT_EQ(desk.field("Numer") + "|" + desk.field("Kontrahent") + "|" + desk.field("Termin płatności [dni]"),
                  "78/2024|" + other + "|9");
        if (saved) {
            desk.key(Key::F10);
            save();
        } else abandon();
        EXPECT_EQ(header(columns), saved ? "78/2024|" + other + "|przelew|9|Dostawa\nw dwóch częściach" : before);
    }
}

TEST_F(InvoiceForm, ResumedPurchaseKeepsItsNumberTermsAndPaymentAndMayRetypeTheNumber)
{
    db.execute("delete from FORMAT_NUMERACJI where RODZAJ=4 and ID_TYPU={}", type::FZ);
    openNew("FZ", supplier);
    desk.type("Numer", "77/2024");
    put({cement, 10, 10});
    desk.type("Termin płatności [dni]", "5");
    desk.type("Wypłata bieżąca", "23,07");
    desk.restart([] {});
    openExisting(FormMode::resume);
    desk.key(Key::F10);
    save();
    EXPECT_EQ(header("NUMER, TERMIN_PLAT - DATA_WYSTAWIENIA, ZAPLACONO"), "77/2024|5|23.07");

    askDispatcher(changeRecord);
    for (text number : {"78/2024", "77/2024"}) desk.type("Numer", number);
    desk.key(Key::F10);
    save();
}

TEST_F(InvoiceForm, InvoiceOverAReceiptIsChangedAfterItsVatCheckWasRefused)
{
    open([] { POZYCJE_DOKUMENTU_MAGAZYNOWEGO_BRW(FormMode::create, false, {.type = "PZ", .contractor = supplier}); });
    const ref receipt = db.value<ref>("select max(ID_DOK_MAGAZYNOWEGO) from DOKUMENT_MAGAZYNOWY");
    clerk.add(receipt, {cement, 10, 10});
    desk.key(Key::F5);
    desk.press("Rejestruj dok. handl.");
    desk.key(Key::F10);
    desk.key(Key::F10);
    desk.key(Key::Esc);
    findInvoice();

    desk.key(Key::F10);
    EXPECT_THAT(desk.title(), testing::StartsWith("Edycja dokumentu handlowego"));
    desk.type(discount, "-50");
    abandon();
    EXPECT_EQ(header("NARZUT_RABAT") + " " + totals(), "0 100,00 + 23,00 = 123,00");
    desk.key(Key::F10);
    desk.type(discount, "-10");
    payBy("gotówka");
    desk.key(Key::F10);
    save();
    EXPECT_EQ(amounts() + " " + payments(), "90|110.7|0 KW");
}

TEST_F(InvoiceForm, UnapprovedInvoiceFollowsAResumedReceiptToAnotherSupplierWithItsDiscount)
{
    open([] { POZYCJE_DOKUMENTU_MAGAZYNOWEGO_BRW(FormMode::create, false, {.type = "PZ", .contractor = supplier}); });
    const ref receipt = db.value<ref>("select max(ID_DOK_MAGAZYNOWEGO) from DOKUMENT_MAGAZYNOWY");
    clerk.add(receipt, {cement, 10, 10});
    desk.key(Key::F5);
    desk.press("Rejestruj dok. handl.");
    desk.key(Key::F10);
    desk.type(discount, "-10");
    desk.key(Key::F10);
    findInvoice();
    desk.restart([] {});

    open([=] {
        DOKMAG.read(receipt);
        POZYCJE_DOKUMENTU_MAGAZYNOWEGO_BRW(FormMode::resume);
    });
    EXPECT_FALSE(desk.enabled("Przychód odłożony w czasie"));
    const std::string other = "Ceramika Wielkopolska";
    pickRow("Wybierz: Kontrahent", other);
    desk.answer("zmieniono kontrahenta", "Nie");
    desk.key(Key::F10);
    EXPECT_EQ(desk.field("Kontrahent") + "|" + desk.field("Płatnik"), other + "|" + other);
    desk.key(Key::F10);
    save();
    EXPECT_EQ(header("KONTRAHENT, PLATNIK") + " " + amounts(), other + "|" + other + " 90|110.7|110.7");
    EXPECT_EQ(db.value<std::string>("select KONTRAHENT from DOKUMENT_MAGAZYNOWY_V where ID_DOK_MAGAZYNOWEGO={}", receipt), other);

    open([=] {
        DOKMAG.read(receipt);
        POZYCJE_DOKUMENTU_MAGAZYNOWEGO_BRW(FormMode::change);
    });
    EXPECT_FALSE(desk.enabled("Kontrahent"));  // only on the invoice now
}

TEST_F(InvoiceForm, ApprovalFilesTheImageAndMakesTheExciseDocument)
{
    db.execute("update ARTYKUL set AKCYZA=1 where ID_ARTYKULU={}", paint);
    db.execute("update KONTRAHENT set AKCYZA_ZWOLNIONY=1 where ID_KONTRAHENTA={}", customer);
    set("s", "AutoGenDokAkcyza", "Tak");
    set("s", "ZapiszObrazEDok", "Po zatwierdzeniu");
    openNew("FV", customer);
    put({paint, 1});
    desk.key(Key::F10);
    desk.answer("Wygenerowano dokumenty dostawy akcyzowej");
    desk.answer("Czy wydrukować", "Nie");
    EXPECT_EQ(shown(db.query("select UZYCIE, cast(substr(TRESC, 1, 4) as text) from EDOKUMENT where ID_OBIEKTU={}", invoice)), "4|%PDF");
    EXPECT_THAT(desk.opened, testing::IsEmpty());
}

TEST_F(InvoiceForm, ViewFindsAScannedArticleAndPrints)
{
    invoice = invoices.invoice({{paint, 1}, {cement, 2}});
    openExisting(FormMode::view);
    desk.scan(cementBarcode);
    EXPECT_EQ(desk.selected("Ilość"), "2,0000");
    desk.key(Key::Ctrl + 'D');
    desk.answer("Czy wydrukować fakturę na drukarce fiskalnej", "Nie");
    EXPECT_EQ(desk.opened.size(), 1);
    desk.key(Key::Esc);
}

TEST_F(InvoiceForm, SlotsOfAnOperationAndOfTheOpeningSeeAndChangeTheDocument)
{
    db.execute("insert into OPERACJA_DODATKOWA (KONTEKST, KOD, NAZWA, KLAWISZ, TRESC) values ('POZ_DOKHAN', 'NIC', 'Nic', {}, 'select 1')",
               Key::Ctrl + 'J');
    slot("XGHOPoNIC", "select $CzyKorekta + $WartoscNettoPLN / 10 as TerminPlatnosci");
    slot("XGHOPO1", "select -10 as RabatProcentowy");
    invoice = invoices.invoice({{cement, 10}});
    askDispatcher(changeRecord);
    desk.key(Key::Ctrl + 'J');
    EXPECT_EQ(totals() + " " + desk.field("Termin płatności [dni]"), "180,00 + 41,40 = 221,40 18");
    abandon();
}

}
