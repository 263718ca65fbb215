#include "platform/procedures/commercial/fixture.hpp"

using namespace sample;

namespace {
struct Debts : InvoicedCompany {
    ref corrected(ref invoice, int quantity, const std::string& header = "ID_UZYTKOWNIKA = ID_UZYTKOWNIKA")
    {
        const ref id = biller.correct(invoice);
        updatePosition(biller.positions(id)[0], "ILOSC = " + std::to_string(quantity));
        set(id, header);
        biller.approve(id);
        return id;
    }
    ref settlementOf(ref invoice)
    {
        return db.value<ref>("select ID_ROZRACHUNKU from ROZRACHUNEK where TYP_DOK = 'h' and ID_DOKUMENTU = {}", invoice);
    }
    void pay(ref invoice, decimal amount)
    {
        const ref settlement = settlementOf(invoice);
        db.execute("insert into ZAPLATA_WIELO_WAL (ID_ROZRACHUNKU, ID_UZYTKOWNIKA, FORMA_PLAT, KWOTA) values ({}, {}, 'przelew', {})",
                   settlement, administrator, amount);
        db.call("HX_RozliczZaplatyRozrachunku", settlement, TODAY(), till, administrator, 0);
    }
    // What is left of each document of the chain, positive when owed to us.
    std::string left(ref first)
    {
        return show("select 0 + r.KIERUNEK_ZAPLATY * iif(r.SYM_WAL = '', r.POZOSTALO, r.POZOSTALO_WAL) from DOKUMENT_HANDLOWY h"
                    " join ROZRACHUNEK r on r.TYP_DOK = 'h' and r.ID_DOKUMENTU = h.ID_DOKUMENTU_HANDLOWEGO"
                    " where h.ID_DOK_ORYGINALNEGO = {} order by h.ID_DOKUMENTU_HANDLOWEGO",
                    first);
    }
};
}

TEST_F(Debts, OfADocumentIsLoweredByItsCorrections)
{
    for (auto [type, side] : {std::pair{type::FV, ""}, {type::FZ, "-"}})
        for (std::string currency : {"", "EUR"}) {
            const ref bill = biller.invoice({{paint, 10, 100}}, {.type = type, .currency = currency});
            const ref returned = corrected(bill, 6);
            EXPECT_EQ(left(bill), side + std::string("738; 0"));
            biller.remove(returned);
            EXPECT_EQ(left(bill), side + std::string("1230"));
            corrected(corrected(bill, 6), 0);
            EXPECT_EQ(left(bill), "0; 0; 0");
        }
}

TEST_F(Debts, OnlyWhatWasOverpaidGoesBackAtACorrection)
{
    const ref sold = biller.invoice({{paint, 10, 100}});
    pay(sold, 1000);
    const ref returned = corrected(sold, 5, "FORMA_PLATNOSCI = 'gotówka'");
    EXPECT_EQ(payments(returned) + " " + left(sold), "KW|385 0; 0");
    EXPECT_EQ(left(biller.invoice({{paint, 1, 100}})), "123");

    const ref promised = biller.invoice({{paint, 10, 100}}, {.paymentForm = "gotówka"});
    const ref first = corrected(promised, 9, "FORMA_PLATNOSCI = 'przelew', TERMIN_PLAT = TERMIN_PLAT + 14");
    const ref second = corrected(first, 7, "FORMA_PLATNOSCI = 'gotówka'");
    EXPECT_EQ(payments(second) + " " + left(promised), "KW|246 0; -123; 0") << "an earlier correction is paid by transfer when it is due";

    const ref open = biller.invoice({{paint, 10, 100}});
    EXPECT_EQ(payments(corrected(open, 5, "FORMA_PLATNOSCI = 'gotówka'")), "");
    EXPECT_EQ(left(open), "615; 0");
    pay(open, 615);
    EXPECT_EQ(left(open), "0; 0");
}

TEST_F(Debts, AreGivenBackByTheWayThatTheyWerePaid)
{
    const ref sold = biller.open({.paymentForm = "gotówka"});
    biller.add(sold, {paint, 2, 100});
    for (auto [form, amount] : {std::pair{"gotówka", 46}, {"karta kredytowa", 200}})
        db.execute("insert into ZAPLATA_WIELO_WAL (ID_DOKUMENTU_HANDLOWEGO, FORMA_PLAT, KWOTA) values ({}, {}, {})", sold, form, amount);
    biller.approve(sold);
    EXPECT_EQ(payments(corrected(sold, 1)), "KW|46; IY|77");
}

TEST_F(Debts, GoOverToAnotherPayerWhole)
{
    const ref sold = biller.invoice({{paint, 10, 100}});
    corrected(sold, 6);
    pay(sold, 38);
    biller.change(sold);
    set(sold, "ID_PLATNIKA = " + std::to_string(std::int64_t(regularCustomer)));
    biller.approve(sold);
    EXPECT_EQ(left(sold), "700; 0");
}

TEST_F(Debts, KeepTheMoneyWhenADocumentIsDeleted)
{
    const ref sold = biller.invoice({{paint, 2, 100}}, {.paymentForm = "gotówka"}), returned = corrected(sold, 1);
    biller.remove(returned);
    EXPECT_EQ(payments(sold) + " " + left(sold), "KP|246; KW|-123 123");
    biller.remove(sold);
    EXPECT_EQ(show("select kwota from dbo.HX_Func_PodajZaliczkiPlatnika(1, 'f', {}, 0, 's', '')", customer), "123");

    const ref bought = biller.invoice({{paint, 2, 100}}, {.type = type::FZ, .paymentForm = "gotówka", .currency = "EUR"});
    biller.remove(bought);
    EXPECT_EQ(show("select kwota from dbo.HX_Func_PodajZaliczkiPlatnika(1, 'f', {}, 0, 'z', 'EUR')", supplier), "246");
}

TEST_F(Debts, InACurrencyArePaidAtTheRateOfTheDay)
{
    const ref sold = biller.invoice({{paint, 2, 100}}, {.currency = "EUR", .rate = 4});
    const ref settlement = settlementOf(sold);
    db.execute("insert into ZAPLATA_WIELO_WAL (ID_ROZRACHUNKU, ID_UZYTKOWNIKA, FORMA_PLAT, KWOTA, SYM_WAL, KWOTA_WAL, PRZELICZNIK_WAL)"
               " values ({}, {}, 'przelew', 450, 'EUR', 100, 4.5), ({}, {}, 'gotówka', 207, '', 0, 1)",
               settlement, administrator, settlement, administrator);
    EXPECT_REFUSED(db.call("HX_RozliczZaplatyRozrachunku", settlement, TODAY(), till, administrator, 0), "kursu waluty");
    db.call("HX_RozliczZaplatyRozrachunku", settlement, TODAY(), till, administrator, 0, 4.5);
    EXPECT_EQ(left(sold), "100");
    EXPECT_EQ(
        show("select left(NUMER, 2), SYM_WAL, KWOTA_WAL, KWOTA from DOKUMENT_FINANSOWY order by ID_DOKUMENTU_FINANSOWEGO desc limit 2"),
        "KP||0|207; IW|EUR|100|450");
}

TEST_F(Debts, WithAWrongPaymentArePutRight)
{
    const auto lastPayment = [&] { return db.value<ref>("select max(ID_DOKUMENTU_FINANSOWEGO) from DOKUMENT_FINANSOWY"); };
    const auto takeBack = [&](ref payment) { db.call("HX_CofnijPlatnosc", payment, administrator); };
    const auto giveBack = [&](ref settlement, decimal amount) {
        db.call("HX_ZwrocNadplate", settlement, amount, 0, "gotówka", TODAY(), till, administrator);
    };
    const ref sold = biller.invoice({{paint, 2, 100}}, {.paymentForm = "gotówka"}), taken = lastPayment();
    corrected(sold, 1);
    EXPECT_REFUSED(takeBack(taken), "cofnąć tamten dokument");
    takeBack(lastPayment());
    EXPECT_EQ(left(sold), "0; -123");
    takeBack(taken);
    EXPECT_EQ(left(sold) + " " + of(sold, "ZAPLACONO"), "123; 0 0");

    const ref advance = biller.advance({{paint, 2, 123}}, 100);
    EXPECT_REFUSED(takeBack(lastPayment()), "faktura zaliczkowa");
    biller.remove(advance);
    const ref free = db.value<ref>("select max(ID_ROZRACHUNKU) from ROZRACHUNEK where TYP_DOK = 'f'");
    giveBack(free, 40);
    EXPECT_EQ(show("select kwota from dbo.HX_Func_PodajZaliczkiPlatnika(1, 'f', {}, 0, 's', '')", customer), "60");
    EXPECT_REFUSED(giveBack(settlementOf(sold), 1), "najwyżej kwotę nadpłaty");
}

TEST_F(Debts, AreNotPaidWithAnotherPayersAdvance)
{
    const ref free = biller.prepayment(50), sold = biller.open();
    biller.add(sold, {paint, 1, 100});
    db.call("HX_PodlaczZaliczkeDo", sold, 50, free, 1, administrator);
    set(sold, "ID_PLATNIKA = " + std::to_string(std::int64_t(regularCustomer)));
    EXPECT_REFUSED(biller.approve(sold), "innego płatnika");
    biller.cancel(sold);
}
