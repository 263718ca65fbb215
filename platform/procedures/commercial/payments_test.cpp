#include "platform/procedures/commercial/fixture.hpp"
#include "platform/tables/kontrahent.hpp"

using namespace sample;

namespace {
class Payments : public InvoicedCompany {
protected:
    ref open246(const Terms& terms = {})
    {
        ref id = biller.open(terms);
        biller.add(id, {paint, 2, 100});
        return id;
    }
    void list(ref invoice, text form, decimal amount, decimal euro = 0)
    {
        db.execute(
            "insert into ZAPLATA_WIELO_WAL (ID_DOKUMENTU_HANDLOWEGO, FORMA_PLAT, KWOTA, KWOTA_WAL, SYM_WAL) values ({}, {}, {}, {}, {})",
            invoice, form, amount, euro, euro > 0 ? "EUR" : "");
    }
    void settle(ref invoice, decimal amount)
    {
        db.run(call(HX_GenerujRozliczenieDokumentuHandlowego{.invoice = invoice, .amount = amount}));
    }
    void setting(text key, text value)
    {
        db.execute(
            "insert or replace into PARAMETR_KONFIGURACJI (ZAKRES, ID_FIRMY, ID_UZYTKOWNIKA, KLUCZ, WARTOSC) values ('s', 1, 0, {}, {})",
            key, value);
    }
    std::string free(int kind = 1)
    {
        return show("select kwota from dbo.HX_Func_PodajZaliczkiPlatnika({}, 'f', {}, 0, 's', '')", kind, customer);
    }
};
}

TEST_F(Payments, TheFormDecidesWhatIsBookedAndOnlyOnce)
{
    const struct {
        Terms terms;
        decimal entered;
        text booked;
    } cases[] = {
        {{.paymentForm = "gotówka"}, 246, "KP|246"},
        {{.paymentForm = "gotówka"}, 100, "KP|100"},
        {{.paymentForm = "karta kredytowa"}, 300, "IW|246"},
        {{.paymentForm = "przelew"}, 0, ""},
        {{.paymentForm = "przelew"}, 46, "KP|46"},
        {{.type = type::FZ, .paymentForm = "gotówka"}, 246, "KW|246"},
        {{.type = type::FZ, .paymentForm = "karta kredytowa"}, 246, "IY|246"},  // by our own card
        {{.paymentForm = "gotówka", .currency = "EUR", .rate = 4}, 246, "KP|984"},
        {{.paymentForm = "gotówka", .registration = 1}, 246, ""},
    };
    for (const auto& [terms, entered, booked] : cases) {
        ref id = open246(terms);
        biller.approve(id, entered);
        settle(id, 246);
        EXPECT_EQ(payments(id), booked) << terms.paymentForm << entered;
    }
    setting("RozDokGot", "ręcznie");
    EXPECT_EQ(payments(biller.invoice({{paint}}, {.paymentForm = "gotówka"})), "");
    for (auto [form, booked] : {std::pair("gotówka", "KP|100"), {"karta kredytowa", "IW|100"}, {"przelew", "IW|100"}}) {
        const ref advance = biller.advance({{paint, 2, 123}}, 100, {.paymentForm = form});
        settle(advance, 100);
        EXPECT_EQ(payments(advance) + " " + totals(advance).substr(totals(advance).rfind('|')), std::string(booked) + " |0")
            << "an advance is worth what was paid";
    }
}

TEST_F(Payments, OnTheSpotOrByCardNeedNoCredit)
{
    db.execute("update KONTRAHENT set BLOKOWANIE = 1 where ID_KONTRAHENTA = {}", customer);
    const struct {
        text form;
        int days;
        text checksCash;
        bool lent;
    } cases[] = {
        {"gotówka", 0, "Nie", false}, {"gotówka", 14, "Nie", true}, {"karta kredytowa", 14, "Nie", false},
        {"przelew", 0, "Nie", true},  {"gotówka", 0, "Tak", true},
    };
    for (const auto& [form, days, checksCash, lent] : cases) {
        setting("LimitGotowka0Dni", checksCash);
        const ref id = open246({.paymentForm = std::string(form)});
        set(id, "TERMIN_PLAT = DATA_WYSTAWIENIA + " + std::to_string(days));
        std::string told;
        try {
            biller.approve(id);
        } catch (const Refusal& refusal) {
            told = refusal.what();
        }
        EXPECT_EQ(told, lent ? "Przekroczono limit kupiecki!|Sprzedaż zablokowana!" : "") << form << ' ' << days;
    }
}

TEST_F(Payments, GoodsThatHaveLeftMeetTheLimitOnceAndAreInvoicedWhenTheirCustomerIsBlockedOrOverdue)
{
    const ref late = biller.invoice({{paint, 1, 1000}}, {.day = TODAY() - 60});
    db.execute("update ROZRACHUNEK set TERMIN_PLATNOSCI = {} where TYP_DOK = 'h' and ID_DOKUMENTU = {}", TODAY() - 50, late);
    constexpr text refusal = "Przekroczono limit kupiecki!|Sprzedaż zablokowana!";
    const struct {
        text issuesCount;
        int blocking;
        decimal limit;
        text told, toldOfFurtherGoods;
    } cases[] = {
        {"Tak", Kontrahent::allAboveLimit, 1, "", refusal},  // they met it as they left
        {"Nie", Kontrahent::unblocked, 1, "", ""},
        {"Nie", Kontrahent::blocked, 1, "", refusal},
        {"Nie", Kontrahent::allAboveLimit, 1, refusal, refusal},
        {"Nie", Kontrahent::allAboveLimit, 10000, "", ""},
        {"Nie", Kontrahent::whenOverdue, 1, "", refusal},
        {"Nie", Kontrahent::overdueAboveLimit, 500, "", refusal},
        {"Nie", Kontrahent::overdueAboveLimit, 1, refusal, refusal},
        {"Nie", Kontrahent::allAboveLimitOrOverdue, 10000, "", refusal},
        {"Nie", Kontrahent::allAboveLimitOrOverdue, 1, refusal, refusal},
    };
    const auto answer = [&](auto&& invoicing) {
        try {
            invoicing();
        } catch (const Refusal& refused) {
            return std::string(refused.what());
        }
        return std::string();
    };
    for (const auto& [issuesCount, blocking, limit, told, toldOfFurtherGoods] : cases) {
        SCOPED_TRACE(std::string(issuesCount) + ' ' + std::to_string(blocking) + ' ' + std::to_string(limit));
        const ref issued = issue({{cement, 1}});
        setting("WliczajWZDoLimitu", issuesCount);
        db.execute("update KONTRAHENT set BLOKOWANIE = {}, LIMIT_KUPIECKI = {} where ID_KONTRAHENTA = {}", blocking, limit, customer);
        EXPECT_EQ(answer([&] { biller.invoiceOf({issued}); }), told);
        EXPECT_EQ(answer([&] { biller.invoice({{cement, 1}}); }), toldOfFurtherGoods);
        db.execute("update KONTRAHENT set BLOKOWANIE = 0 where ID_KONTRAHENTA = {}", customer);
    }
}

TEST_F(Payments, SeveralFormsAndForeignMoneyWithChange)
{
    ref id = open246();
    list(id, "gotówka", 129, 30);
    list(id, "karta kredytowa", 130);
    biller.approve(id);
    EXPECT_EQ(payments(id) + " " + of(id, "ROZLICZONY, ZAPLACONO"), "IW|130; KP|129; KW|-13 2|246");
    biller.remove(id);
    EXPECT_EQ(free(), "130; 116") << "the money that came is not the invoice's, and the change has gone back";

    setting("PomijajKWWielowal", "50");
    id = open246();
    list(id, "gotówka", 246.5, 57);
    biller.approve(id);
    EXPECT_EQ(payments(id), "KP|246");
}

TEST_F(Payments, ARefusedCardIsPaidAnotherWay)
{
    setting("PłatnikKarta", std::to_string(supplier));
    for (auto [form, booked] : {std::pair{"gotówka", "KP|46; KP|200"}, {"przelew", "KP|46"}}) {
        ref id = open246({.paymentForm = "karta kredytowa"});
        list(id, "gotówka", 46);
        list(id, "karta kredytowa", 200);
        db.run(call(QZ_ZatwierdzDokumentHandlowy{.invoice = id,
                                                 .number = form,
                                                 .paymentForm = "karta kredytowa",
                                                 .issueDay = TODAY(),
                                                 .contractor = customer,
                                                 .payer = supplier}));
        db.call("HX_ZmienFormePlatnosci", company, id, form);
        settle(id, 200);
        EXPECT_EQ(payments(id), booked);
        EXPECT_EQ(of(id, "ID_PLATNIKA"), std::to_string(customer)) << "the card's agent pays nothing";
    }
}

TEST_F(Payments, LoweringAPaidInvoiceLeavesAnOverpayment)
{
    ref id = biller.invoice({{paint, 2, 100}}, {.paymentForm = "gotówka"});
    biller.change(id);
    setQuantity(biller.positions(id)[0], 1);
    biller.approve(id);
    EXPECT_EQ(totals(id) + " " + of(id, "ZAPLACONO"), "100|123|-123 246");
}

TEST_F(Payments, AnAdvanceIsSplitUsedAndGivenBack)
{
    ref advance = biller.prepayment(300), euro = biller.prepayment(5, {.currency = "EUR"});
    std::string before = everything();
    auto linked = [&] {
        ref id = open246({.paymentForm = "gotówka"});
        db.call("HX_PodlaczZaliczkeZRozbiciemDo", id, 300, 200, advance, 1, administrator);
        return id;
    };
    ref id = linked();
    EXPECT_EQ(free(), "100");
    EXPECT_REFUSED(db.call("HX_PodlaczZaliczkeDo", id, 200, advance, 1, administrator), "już skojarzona");
    EXPECT_REFUSED(db.call("HX_PodlaczZaliczkeDo", id, 5, euro, 1, administrator), "innej walucie");
    biller.cancel(id);
    EXPECT_TRUE(everything() == before);

    biller.approve(id = linked());
    EXPECT_EQ(payments(id) + " " + of(id, "ZALICZKA, ZAPLACONO, POZOSTALO"), "IW|200; KP|46 200|246|0");
    before = everything();
    for (bool keep : {false, true}) {
        biller.change(id);
        db.call("HX_OdlaczZaliczkeOd", id, "f", advance, administrator);
        EXPECT_EQ(show("select count(*) from dbo.HX_Func_PodajZaliczkiFaktury('f', 2, {}, 's')", id) + " " + free(), "0 100");
        if (keep) biller.approve(id);
        else biller.cancel(id);
        EXPECT_EQ(everything() == before, !keep);
    }
    EXPECT_EQ(totals(id) + " " + free(), "200|246|200 300");
}

TEST_F(Payments, AnOtherPaymentSettlesAsMuchAsTheUserSays)
{
    ref payment = biller.prepayment(50), id = open246();
    db.execute("update ROZRACHUNEK set ID_NAG_DOK_F = 1 where ID_ROZRACHUNKU = {}", payment);
    db.call("HX_PodlaczZaliczkeDo", id, 50, payment, 1, administrator);
    set(id, "KWOTA = 30", "DOK_ROZLICZ_TMP");
    biller.approve(id);
    EXPECT_EQ(totals(id) + " " + free(2), "200|246|216 20");
    biller.remove(id);
    EXPECT_EQ(free(2), "50");
}

TEST_F(Payments, AnOrdersAdvanceWaitsForTheInvoice)
{
    ref ordered = order({{paint, 2}});
    db.run(call(HX_DodajZaliczke{.company = company, .contractor = customer, .side = "w", .amount = 80, .order = ordered, .day = TODAY()}));
    auto onOrder = [&] { return show("select ZALICZKA from ZAMOWIENIE where ID_ZAMOWIENIA = {}", ordered); };
    EXPECT_EQ(onOrder() + " " + free(), "80 80");
    ref payment = db.value<ref>("select id_rozrachunku from dbo.HX_Func_PodajZaliczkiFaktury('z', {}, {}, 's')", customer, ordered);
    db.call("HX_OdlaczZaliczkeOd", ordered, "z", payment, administrator);
    EXPECT_EQ(onOrder(), "0");
    db.call("HX_PodlaczZaliczkeDo", ordered, 80, payment, 2, administrator);
    EXPECT_EQ(onOrder(), "80");
}
