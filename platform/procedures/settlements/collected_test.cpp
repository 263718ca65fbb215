// The cash that a payer leaves for his receipts of a day is one document, from which each receipt can go its own way.
#include "platform/procedures/commercial/fixture.hpp"

using namespace sample;

namespace {
class CollectedPayments : public InvoicedCompany {
protected:
    void SetUp() override
    {
        db.execute("update KONTRAHENT set ZBIORCZE_PLATNOSCI = 1");
        collect("Zbiorcze");
    }
    void collect(text how)
    {
        db.execute("insert or replace into PARAMETR_KONFIGURACJI (ZAKRES, ID_FIRMY, ID_UZYTKOWNIKA, KLUCZ, WARTOSC)"
                   " values ('s', {}, 0, 'KPDoDetalu', {})",
                   company, how);
    }
    ref sell(decimal price, Terms terms = {})
    {
        if (terms.type == type::FV) terms.type = type::PR;
        if (!terms.contractor) terms.contractor = payer;
        if (terms.paymentForm == "przelew") terms.paymentForm = "gotówka";
        return biller.invoice({{transport, 1, price}}, terms);
    }
    // "KP|300|2": amount, and how many documents it pays.
    std::string inHand()
    {
        return show(
            "select left(NUMER, 2), KWOTA, (select count(*) from INTER_FIN_ROZRACH i where i.ID_DOKUMENTU_FINANSOWEGO ="
            " f.ID_DOKUMENTU_FINANSOWEGO) from DOKUMENT_FINANSOWY f where ID_DOKUMENTU_FINANSOWEGO > {} order by 0 + f.ID_DOKUMENTU_FINANSOWEGO",
            before);
    }
    std::string owed(ref receipt) { return of(receipt, "POZOSTALO"); }
    ref lastPayment() { return db.value<ref>("select max(ID_DOKUMENTU_FINANSOWEGO) from DOKUMENT_FINANSOWY"); }

    ref payer = contractor("Stały klient");
    ref before = lastPayment();
};
}

TEST_F(CollectedPayments, JoinOnlyWhatIsTrueOfAllOfThem)
{
    const std::string single = "KP|100|1; KP|200|1";
    const struct {
        text told;
        Terms second;
        std::string between, inHand;
    } cases[] = {
        {"the same", {}, "", "KP|300|2"},
        {"another payer", {.contractor = customer}, "", single},
        {"another cashier", {.user = storeman}, "", single},
        {"another day", {.day = TODAY() - 1}, "", single},
        {"by card", {.paymentForm = "karta kredytowa"}, "", "KP|100|1; IW|200|1"},
        {"a payer who wants each", {}, "update KONTRAHENT set ZBIORCZE_PLATNOSCI = 0", single},
        {"a firm that makes each", {}, "update PARAMETR_KONFIGURACJI set WARTOSC = 'Pojedyncze' where KLUCZ = 'KPDoDetalu'", single},
        {"printed", {}, "update DOKUMENT_FINANSOWY set ZBIORCZY = 2 where ZBIORCZY = 1", single},
    };
    for (const auto& [told, second, between, expected] : cases) {
        SCOPED_TRACE(told);
        payer = contractor("Klient " + std::string(told));
        SetUp();
        before = lastPayment();
        sell(100);
        if (!between.empty()) db.execute(between);
        const ref receipt = sell(200, second);
        EXPECT_EQ(inHand(), expected);
        EXPECT_EQ(owed(receipt), "0");
        EXPECT_SOUND();
    }
    payer = contractor("Klient z fakturą");
    before = lastPayment();
    sell(100);
    biller.invoice({{transport, 1, 100}}, {.contractor = payer, .paymentForm = "gotówka"});
    EXPECT_EQ(inHand(), "KP|100|1; KP|123|1");
}

TEST_F(CollectedPayments, EachReceiptGoesItsOwnWay)
{
    const ref first = sell(100), second = sell(200), third = sell(300), fourth = sell(400);
    EXPECT_EQ(inHand(), "KP|1000|4");

    const ref settlement = db.value<ref>("select ID_ROZRACHUNKU from ROZRACHUNEK where TYP_DOK = 'h' and ID_DOKUMENTU = {}", second);
    db.call("HX_CofnijPlatnosc", lastPayment(), administrator, settlement);
    EXPECT_EQ(inHand(), "KP|800|3");
    EXPECT_EQ(owed(first) + owed(second) + owed(third), "02000");
    EXPECT_SOUND();

    biller.remove(first);  // the money stays, as a free payment
    EXPECT_EQ(inHand(), "KP|700|2; KP|100|1");
    EXPECT_SOUND();

    biller.change(third);
    set(third, "ID_PLATNIKA = " + std::to_string(customer));
    biller.approve(third);
    EXPECT_EQ(inHand(), "KP|400|1; KP|100|1; KP|300|1");
    EXPECT_EQ(owed(third), "0");
    EXPECT_SOUND();

    for (ref receipt : {fourth, sell(50)}) {
        const ref correction = biller.correct(receipt);
        updatePosition(biller.positions(correction)[0], "ILOSC = 0");
        set(correction, "FORMA_PLATNOSCI = 'gotówka'");
        biller.approve(correction);
    }
    EXPECT_EQ(inHand(), "KP|450|2; KP|100|1; KP|300|1; KW|450|2");
    EXPECT_SOUND();

    db.call("HX_CofnijPlatnosc", lastPayment(), administrator);
    EXPECT_EQ(inHand(), "KP|450|2; KP|100|1; KP|300|1");
    EXPECT_SOUND();
}

TEST_F(CollectedPayments, PartOfThemThatWasTooMuchPaysTheNextInvoice)
{
    const ref returned = sell(500);
    sell(600);
    const ref correction = biller.correct(returned);
    updatePosition(biller.positions(correction)[0], "ILOSC = 0");
    set(correction, "FORMA_PLATNOSCI = 'przelew'");
    biller.approve(correction);
    EXPECT_EQ(inHand(), "KP|1100|2");

    const auto overpaid = db.value<ref>("select id_rozrachunku from dbo.HX_Func_PodajZaliczkiPlatnika(1, 'f', {}, 0, 's', '')", payer);
    const ref next = biller.open({.contractor = payer});
    biller.add(next, {transport, 1, 100});
    db.call("HX_PodlaczZaliczkeDo", next, 123, overpaid, 1, administrator);
    biller.approve(next);
    EXPECT_EQ(owed(next), "0");
    EXPECT_EQ(show("select KWOTA, ZBIORCZY from DOKUMENT_FINANSOWY where ID_DOKUMENTU_FINANSOWEGO > {} order by 1", before),
              "500|0; 600|1");
    EXPECT_SOUND();
}
