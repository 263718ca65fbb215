#include "dokument/payments.hpp"
#include "dokument/payments/fixture.hpp"
#include "platform/common/devices/simulation.hpp"
#include "platform/common/dialogs/change.hpp"
#include "platform/services/settings.hpp"
#include "platform/values/pictures.hpp"

using namespace sample;

namespace {
class Payments : public AroundInvoice {
protected:
    // 123,00 is due.
    void approval(text form = "gotówka", bool advance = false)
    {
        if (!invoice) begin({{paint, 1}}, {.paymentForm = std::string(form)});
        open([=, this] { result = ZatwierdzParagonNew(invoice, 123, paid, change, advance); });
    }
    void pickWith(int key, text row)
    {
        desk.key(key);
        desk.choose(row);
        desk.key(Key::Enter);
    }
    void payPart(text amount)
    {
        desk.fill("Wpłacono", amount);
        desk.key(Key::F10);
    }
    void settle(DocumentPayment payment)
    {
        payment.document = invoice;
        open([=, this] { settled = TERMINALGENERUJROZLICZENIE(payment); });
    }
    void approveUnpaid()
    {
        desk.run([] { USTAWPARAMKONF("s", "RozDokGot", "ręcznie"); });
        invoices.approve(invoice, 0);
        desk.run([] { USTAWPARAMKONF("s", "RozDokGot", "automatycznie"); });
    }
    void terminal(byte answer)
    {
        desk.run([=] { simulation::connect({.TERMINAL = answer}); });
    }
    std::string roll()
    {
        std::string summary;
        desk.run([&] { summary = simulation::rollSummary(); });
        return summary;
    }

    PaymentsEntered result{};
    Settling settled{};
    decimal paid = -1, change = -1;
};
}

TEST_F(Payments, ChangeFollowsTheTypingAndIsNoPartOfACashPayment)
{
    approval();
    EXPECT_EQ(desk.title(), "Dodawanie zapłaty");
    desk.fill("Wpłacono", "200");
    EXPECT_EQ(desk.field("Reszta"), "77,00");
    look("payment");
    desk.key(Key::Enter);
    EXPECT_EQ(desk.rows("Forma płatności", {"Forma płatności", "Kwota PLN"}), "gotówka | 123,00\n");
    desk.key(Key::Insert);
    desk.answer("Kwota pozostało wynosi 0.");
    desk.key(Key::F10);
    EXPECT_EQ(result, PaymentsEntered::confirmed);
    EXPECT_EQ(paid, 123);
    EXPECT_EQ(change, 77);
}

TEST_F(Payments, CardCashAndEuroAreBookedAsEnteredAndOnlyTheCardIsCharged)
{
    db.execute("delete from KURS_WALUTY");
    db.execute("insert into KURS_WALUTY (SYM_WALUTY, DATA, KURS) values ('EUR', {}, 4.5123)", TODAY());
    approval();
    payPart("10");
    desk.key(Key::F10);
    desk.answer("Proszę wprowadzić kwotę większą lub równą od kwoty do zapłaty!");
    desk.key(Key::Insert);
    pickWith(Key::F6, "karta kredytowa");
    payPart("150");
    desk.answer("Przy płatności karta kredytowa nie można zapłacić więcej niż 113");
    EXPECT_EQ(desk.field("Wpłacono"), "113,00");
    payPart("13");
    desk.key(Key::Insert);
    pickWith(Key::F7, "EUR");
    EXPECT_EQ(desk.field("Wpłata w walucie") + " " + desk.field("Wpłacono"), "22,17 100,04");
    desk.fill("Wpłata w walucie", "30");
    desk.key(Key::F10);
    EXPECT_EQ(desk.field("Gotówką") + " " + desk.field("Kartą") + " " + desk.field("Reszta - Kasa wyda"), "145,37 13,00 35,37");
    look("approval");
    desk.key(Key::Enter);
    EXPECT_DOUBLE_EQ(change, 35.37);

    approveUnpaid();
    terminal(simulation::Devices::accepts);
    settle({.amount = 123, .byTerminal = true});
    EXPECT_EQ(roll(), "karta 13,00\n");
    EXPECT_EQ(money(), "KP|10; IW|13; KP|135.37; KW|-35.37");
    EXPECT_EQ(leftToPay(), 0);
}

TEST_F(Payments, TheOnlyPaymentMayGiveTheDocumentItsFormAndPayer)
{
    desk.run([] { USTAWPARAMKONF("s", "PłatnikKarta", std::to_string(supplier)); });
    approval("przelew");
    pickWith(Key::F6, "karta kredytowa");
    desk.key(Key::F10);
    desk.answer("Czy zmienić formę płatności dokumentu handlowego na karta kredytowa?", "Tak");
    desk.key(Key::Esc);
    EXPECT_EQ(result, PaymentsEntered::leftUnconfirmed);
    EXPECT_EQ(header.FORMA_PLATNOSCI, "karta kredytowa");
    EXPECT_EQ(header.ID_PLATNIKA, supplier);

    db.execute("update DOKUMENT_HANDLOWY set FORMA_PLATNOSCI='karta kredytowa', ID_PLATNIKA={} where ID_DOKUMENTU_HANDLOWEGO={}", supplier,
               invoice);
    approval();
    desk.key(Key::F2);
    pickWith(Key::F6, "gotówka");
    desk.key(Key::F10);
    desk.answer("na gotówka?", "Tak");
    desk.key(Key::F10);
    EXPECT_EQ(header.ID_PLATNIKA, customer);
}

TEST_F(Payments, WhatStaysOpenIsOwedByWhoeverPaysInItsForm)
{
    constexpr text cash = "gotówka", card = "karta kredytowa", transfer = "przelew", credit = "kredyt gotówkowy";
    db.execute("insert into FORMA_PLATNOSCI (NAZWA, AKTYWNA, GEN_AUTO_ROZLICZ) values ({}, 1, 0)", credit);
    const ref cards = desk.company.contractor("Centrum kart"), bank = desk.company.contractor("Bank"),
              parent = desk.company.contractor("Spółka matka"), another = desk.company.contractor("Wskazany płatnik");
    db.execute("update KONTRAHENT set ID_PLATNIKA={} where ID_KONTRAHENTA={}", parent, regularCustomer);
    desk.run([=] {
        USTAWPARAMKONF("s", "PłatnikKarta", std::to_string(std::int64_t(cards)));
        USTAWPARAMKONF("s", "PłatnikKredyt", std::to_string(std::int64_t(bank)));
    });
    struct Part {
        text form, amount;
    };
    const struct {
        text what;
        ref buyer, payer;
        text form;
        std::vector<Part> parts;
        ref owes;
    } cases[] = {
        {"a transfer beside a card", customer, customer, transfer, {{card, "40"}, {transfer, "83"}}, customer},
        {"all by card", customer, customer, transfer, {{card, "123"}}, cards},
        {"card and cash", customer, customer, transfer, {{card, "40"}, {cash, "83"}}, cards},
        {"his payer is another firm", regularCustomer, parent, transfer, {{card, "40"}, {transfer, "83"}}, parent},
        {"a payer chosen by hand", customer, another, transfer, {{card, "40"}, {transfer, "83"}}, another},
        {"an agent chosen by hand", customer, bank, transfer, {{transfer, "83"}, {cash, "40"}}, bank},
        {"another agent", customer, customer, transfer, {{card, "40"}, {credit, "83"}}, bank},
        {"no agent has paid", customer, customer, cash, {{cash, "40"}, {credit, "83"}}, customer},
        {"the nameless buyer's credit", retail, retail, cash, {{cash, "40"}, {credit, "83"}}, bank},
        {"his transfer", retail, cards, card, {{card, "40"}, {transfer, "83"}}, retail},
        {"his card", retail, cards, card, {{card, "123"}}, cards},
    };
    for (const auto& [what, buyer, payer, form, parts, owes] : cases) {
        SCOPED_TRACE(what);
        begin({{paint, 1}}, {.contractor = buyer, .paymentForm = std::string(form)});
        db.execute("update DOKUMENT_HANDLOWY set ID_PLATNIKA={} where ID_DOKUMENTU_HANDLOWEGO={}", payer, invoice);
        approval();
        for (const auto& [way, amount] : parts) {
            if (desk.title() != "Dodawanie zapłaty") desk.key(Key::Insert);
            pickWith(Key::F6, way);
            payPart(amount);
            if (!desk.question().empty()) desk.answer("Czy zmienić formę płatności", "Tak");
        }
        desk.key(Key::F10);
        EXPECT_EQ(result, PaymentsEntered::confirmed);
        EXPECT_EQ(header.ID_PLATNIKA, owes);
    }

    db.execute("update KONTRAHENT set BLOKOWANIE=1 where ID_KONTRAHENTA={}", customer);
    const auto payByCardFirst = [&] {
        begin({{paint, 1}}, {.paymentForm = std::string(cash)});
        approval();
        pickWith(Key::F6, card);
        payPart("40");
        desk.answer("Czy zmienić formę płatności", "Tak");
        desk.key(Key::Insert);
    };
    const auto refusesAsCredit = [&](text form) {
        pickWith(Key::F6, form);
        desk.key(Key::F10);
        desk.answer("Przekroczono limit kupiecki!");
        desk.key(Key::Esc);
        desk.answer("Czy zamknąć okno bez zapisywania?", "Tak");
        desk.key(Key::Esc);
    };
    payByCardFirst();
    refusesAsCredit(transfer);
    EXPECT_EQ(header.ID_PLATNIKA, customer) << "an invoice can be saved with what was entered so far";

    payByCardFirst();
    pickWith(Key::F6, credit);
    payPart("83");
    desk.key(Key::F10);
    EXPECT_EQ(header.ID_PLATNIKA, bank) << "who lends it, whatever his customer owes";

    begin({{paint, 1}}, {.paymentForm = std::string(card)});
    approval();
    payPart("40");
    desk.key(Key::Insert);
    refusesAsCredit(credit);  // nothing has made the card's agent the payer, so he would owe it himself

    begin({{paint, 1}}, {.paymentForm = std::string(cash)});
    approval(cash, true);
    pickWith(Key::F6, card);
    payPart("40");
    desk.answer("Czy zmienić formę płatności", "Tak");
    desk.key(Key::F10);
    EXPECT_EQ(header.ID_PLATNIKA, cards) << "nothing of an advance stays open";
}

TEST_F(Payments, RightsAndTheCreditLimitHoldForPayments)
{
    begin({{paint, 1}}, {.contractor = retail, .paymentForm = "gotówka"});
    const ref payer = desk.company.contractor("Płatnik");
    db.execute("update KONTRAHENT set BLOKOWANIE=1 where ID_KONTRAHENTA={}", payer);
    db.execute("update DOKUMENT_HANDLOWY set ID_PLATNIKA={} where ID_DOKUMENTU_HANDLOWEGO={}", payer, invoice);
    approval();
    pickWith(Key::F6, "przelew");
    desk.key(Key::F10);
    desk.answer("Przekroczono limit kupiecki!");
    desk.press("Anuluj");
    desk.key(Key::Esc);
    EXPECT_EQ(result, PaymentsEntered::none);

    desk.loginAs(guest);
    approval();
    desk.key(Key::F6);
    EXPECT_EQ(desk.rows("", {"Nazwa"}), "gotówka\nkarta kredytowa\n");
    desk.key(Key::Esc);
    desk.key(Key::F10);
    desk.answer("Brak uprawnień na dodawanie kasowych dokumentów finansowych!");
}

TEST_F(Payments, AnAdvanceMayBePaidInPartAndManualSettlingAsksNothing)
{
    approval("przelew", true);
    payPart("50");
    desk.answer("na gotówka?", "Nie");
    desk.key(Key::F10);
    EXPECT_EQ(result, PaymentsEntered::confirmed);
    EXPECT_EQ(paid, 50);

    invoice = 0;
    desk.run([] { USTAWPARAMKONF("s", "RozDokGot", "ręcznie"); });
    approval();
    EXPECT_EQ(desk.windows(), 0);
    EXPECT_EQ(result, PaymentsEntered::confirmed);
    EXPECT_EQ(paid, 0);
}

TEST_F(Payments, NoCardIsChargedForWhatWouldBeRefused)
{
    begin({{paint, 1}}, {.paymentForm = "karta kredytowa"});
    terminal(simulation::Devices::accepts);
    settle({.amount = 123, .byTerminal = true});
    desk.answer("Dokument handlowy nie jest zatwierdzony!");
    EXPECT_EQ(settled, Settling::failed);
    EXPECT_EQ(roll(), "");

    approveUnpaid();
    db.run("create trigger FULL before insert on DOKUMENT_FINANSOWY begin select raise(abort, 'Brak miejsca'); end");
    settle({.amount = 123, .byTerminal = true});
    desk.answer("Brak miejsca");
    db.run("drop trigger FULL");
    EXPECT_EQ(settled, Settling::failed);
    EXPECT_EQ(roll(), "");

    terminal(simulation::Devices::refuses);
    settle({.amount = 123, .byTerminal = true});
    desk.answer("Terminal odrzucił");
    EXPECT_EQ(settled, Settling::cardRefused);
    EXPECT_EQ(leftToPay(), 123);
}

TEST_F(Payments, ADocumentIsOpenWhileTheTerminalAsksAndTheCardIsRefundedWhenItCannotBeApprovedThen)
{
    begin({{paint, 1}}, {.paymentForm = "karta kredytowa"});
    const std::string state = "FLAGA_STANU, ZAPLACONO";
    for (bool full : {true, false}) {
        terminal(simulation::Devices::asks);
        open([this] {
            settled = approveAndSettle(
                {.document = invoice, .amount = 123, .byTerminal = true}, [this](decimal) { invoices.approve(invoice, 0); },
                RefusedCard::leavesUnpaid);
        });
        EXPECT_EQ(ofInvoice(state, "DOKUMENT_HANDLOWY"), "1|0");
        if (full) db.run("create trigger FULL before insert on DOKUMENT_FINANSOWY begin select raise(abort, 'Brak miejsca'); end");
        desk.answer("kwota 123,00", "Tak");
        if (!full) break;
        desk.answer("Brak miejsca");
        desk.answer("123,00 została zwrócona");
        EXPECT_EQ(ofInvoice(state, "DOKUMENT_HANDLOWY"), "1|0");
        db.run("drop trigger FULL");
    }
    EXPECT_EQ(settled, Settling::done);
    EXPECT_EQ(ofInvoice(state, "DOKUMENT_HANDLOWY") + " " + money(), "0|123 IW|123");
    EXPECT_EQ(roll(), "karta 123,00\nzwrot na kartę -123,00\nkarta 123,00\n");
}

TEST_F(Payments, TheTerminalTakesACurrencyInvoiceInTheBaseCurrencyAndARefundAsANegativeAmount)
{
    begin({{paint, 1, 100}}, {.paymentForm = "karta kredytowa", .currency = "EUR", .rate = 4});
    approveUnpaid();
    terminal(simulation::Devices::accepts);
    settle({.amount = 123, .currency = "EUR", .byTerminal = true});
    EXPECT_EQ(leftToPay(), 0);

    invoice = invoices.correct(invoices.invoice({{paint, 2}}, {.paymentForm = "karta kredytowa"}));
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ILOSC=1 where ID_DOK_HANDLOWEGO={}", invoice);
    invoices.approve(invoice);
    settle({.amount = 123, .refund = true, .byTerminal = true});
    EXPECT_EQ(leftToPay(), 0);
    EXPECT_EQ(roll(), "karta 492,00\nzwrot na kartę -123,00\n");
}

TEST_F(Payments, TheListOfASettlementKeepsItsPaymentsOnlyWhenConfirmed)
{
    invoice = invoices.invoice({{paint, 1}});
    const ref settlement = db.value<ref>("select ID_ROZRACHUNKU from ROZRACHUNEK where TYP_DOK='h' and ID_DOKUMENTU={}", invoice);
    byte answer = 9;
    for (bool confirming : {false, true}) {
        open([&] { answer = ZAPLATY_WIELO_WAL_BRW(0, settlement, 123, &change, &paid); });
        desk.key(Key::Insert);
        EXPECT_EQ(desk.field("Forma płatności <F6>"), "przelew");  // as the invoice has it
        payPart("23");
        look("payments");
        desk.key(confirming ? Key::F10 : Key::Esc);
        if (confirming) desk.answer("Spowoduje to częściowe rozliczenie rozrachunku.", "Tak");
        EXPECT_EQ(answer, confirming);
        EXPECT_EQ(db.value<int>("select count(*) from ZAPLATA_WIELO_WAL where ID_ROZRACHUNKU={}", settlement), confirming);
    }
    EXPECT_EQ(paid, 23);
}

TEST_F(Payments, TwoCashiersAtOneDebtDoNotTouchEachOthersEntries)
{
    invoice = invoices.invoice({{paint, 1}});
    const Rozrachunek due = db.records<Rozrachunek>("select * from ROZRACHUNEK where TYP_DOK='h' and ID_DOKUMENTU={}", invoice).at(0);
    db.execute("insert into ZAPLATA_WIELO_WAL (ID_ROZRACHUNKU, ID_UZYTKOWNIKA, FORMA_PLAT, KWOTA) values ({}, {}, 'gotówka', 20)",
               due.ID_ROZRACHUNKU, storeman);
    terminal(simulation::Devices::asks);
    for (bool confirming : {false, true}) {
        open([=] { payOpenSettlement(due); });
        desk.key(Key::F10);
        desk.answer("Nie wprowadzono żadnej wpłaty!");
        desk.key(Key::Insert);
        pickWith(Key::F6, "karta kredytowa");
        payPart("100");
        desk.key(confirming ? Key::F10 : Key::Esc);
    }
    desk.answer("częściowe rozliczenie", "Tak");
    desk.answer("kwota 100,00", "Nie");
    EXPECT_EQ(desk.rows("Kurs waluty", {"Kwota"}), "100,00\n") << "another form can be chosen";
    desk.key(Key::F10);
    desk.answer("częściowe rozliczenie", "Tak");
    desk.answer("kwota 100,00", "Tak");
    EXPECT_EQ(money(), "IW|100");
    EXPECT_EQ(shown(db.query("select ID_UZYTKOWNIKA, KWOTA from ZAPLATA_WIELO_WAL")), std::to_string(std::int64_t(storeman)) + "|20");
}

TEST_F(Payments, AnInvoiceInEuroIsPaidAtItsOwnRateUntilTheCompanyHasALaterOne)
{
    const auto listed = [&](int32 daysAgo, decimal rate) {
        db.execute("insert or ignore into KURS_WALUTY (SYM_WALUTY, DATA, KURS) values ('EUR', {}, {})", TODAY() - daysAgo, rate);
    };
    db.execute("delete from KURS_WALUTY");
    listed(365, 3);
    invoice = invoices.invoice({{paint, 1, 100}}, {.day = TODAY() - 6, .currency = "EUR", .rate = 4});
    const Rozrachunek due = db.records<Rozrachunek>("select * from ROZRACHUNEK where TYP_DOK='h' and ID_DOKUMENTU={}", invoice).at(0);
    invoices.invoice({{paint}}, {.currency = "EUR", .rate = 6});  // what a later one has brought is its own
    for (const auto& [inBase, rate] : {std::pair("492,00", "4,000000"), {"615,00", "5,000000"}}) {
        open([=] { payOpenSettlement(due); });
        desk.key(Key::Insert);
        EXPECT_EQ(desk.field("Wpłacono"), inBase);
        pickWith(Key::F7, "EUR");
        EXPECT_EQ(desk.field("Kurs waluty") + " " + desk.field("Wpłata w walucie"), std::string(rate) + " 123,00");
        desk.key(Key::Esc);
        desk.answer("Czy zamknąć okno bez zapisywania?", "Tak");
        desk.key(Key::Esc);
        listed(1, 5);
    }
}

TEST_F(Payments, AdvancesAreLinkedWholeOrSplitUpToWhatIsDue)
{
    for (decimal amount : {60, 70, 5}) invoices.prepayment(amount);
    begin({{paint, 1}});
    open([] { KojarzenieRozliczen(changeRecord, 123); });
    desk.key(Key::Insert);
    desk.key(Key::Insert);
    desk.answer("Czy automatycznie wygenerować pozycję zaliczki na kwotę nadwyżki?", "Tak");
    EXPECT_EQ(desk.rows("Opis", {"Kwota"}), "5,00\n7,00\n");
    look("prepayments");
    desk.key(Key::Insert);
    desk.answer("Kwota pozostała do rozliczenia wynosi 0,00 !");
    EXPECT_FALSE(desk.enabled("Popraw kwotę"));
    desk.key(Key::Delete);
    EXPECT_EQ(desk.rows("Opis", {"Kwota"}), "70,00\n5,00\n");
    desk.key(Key::Esc);
    EXPECT_EQ(header.ZALICZKA, 60);
    invoices.approve(invoice);
    EXPECT_EQ(leftToPay(), 63);

    open([] { KojarzenieRozliczen(viewRecord, 123); });
    EXPECT_EQ(desk.field("Rozliczono"), "60,00");
    EXPECT_FALSE(desk.enabled("Dołącz  >>") || desk.enabled("<<  Odłącz"));
}

TEST_F(Payments, AnOtherPaymentIsNeverSplitButMayBeLowered)
{
    for (decimal amount : {50, 200})
        db.execute("update ROZRACHUNEK set ID_NAG_DOK_F=1 where ID_ROZRACHUNKU={}", invoices.prepayment(amount));
    begin({{paint, 1}});
    open([] { KojarzenieRozliczen(changeRecord, 123); });
    desk.press("2) Inne płatności (Varno)");
    desk.key(Key::Insert);
    desk.key(Key::Insert);
    desk.answer("Kwota pozostała do rozliczenia wynosi 73,00 !");
    desk.key(Key::F2);
    for (auto [typed, refusal] : {std::pair{"55", "Nie można zwiększyć kwoty"}, {"0", "większa od zera"}}) {
        desk.fill("Kwota", typed);
        desk.key(Key::F10);
        desk.answer(refusal);
    }
    desk.fill("Kwota", "30");
    desk.key(Key::F10);
    desk.key(Key::Esc);
    EXPECT_EQ(header.ZALICZKA, 30);
    invoices.approve(invoice);
    EXPECT_EQ(leftToPay(), 93);
}

TEST_F(Payments, ATypedRateIsTheCallersAloneAndOnlyWhenConfirmed)
{
    std::string currency = "EUR";
    decimal rate = 4;
    date day = TODAY();
    auto ask = [&] { PODAJKURSWALUTYDLADOKMAG(currency, rate, day, "", "100"); };
    open(ask);
    EXPECT_FALSE(desk.enabled("Waluta"));
    desk.type("Kurs", "4,75");
    look("rate");
    desk.key(Key::Esc);
    EXPECT_EQ(rate, 4);

    const auto listed = db.value<decimal>("select KURS from KURS_WALUTY where SYM_WALUTY='EUR' order by DATA desc limit 1");
    open(ask);
    desk.type("Data kursu", format(toValue(date(TODAY() + 1)), "@d17"));
    desk.answer("Czy pobrać aktualny przelicznik z tabeli kursów walut?", "Tak");
    desk.type("Kurs", "4,75");
    desk.key(Key::F10);
    EXPECT_EQ(rate, 4.75);
    EXPECT_EQ(day, TODAY() + 1);
    EXPECT_EQ(db.value<decimal>("select KURS from KURS_WALUTY where SYM_WALUTY='EUR' order by DATA desc limit 1"), listed);
}

TEST_F(Payments, TheCalculatorTellsChangeFromShortfall)
{
    open([] { WYDAWANIERESZTY(123); });
    desk.fill("Wpłacono", "100");
    EXPECT_EQ(desk.field("Brakuje"), "23,00");
    desk.fill("Wpłacono", "150");
    EXPECT_EQ(desk.field("Reszta"), "27,00");
    look("change");
}
