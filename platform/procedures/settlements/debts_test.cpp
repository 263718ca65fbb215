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
    void pay(ref invoice, decimal amount)
    {
        const ref settlement = db.value<ref>("select ID_ROZRACHUNKU from ROZRACHUNEK where TYP_DOK = 'h' and ID_DOKUMENTU = {}", invoice);
        db.execute("insert into ZAPLATA_WIELO_WAL (ID_ROZRACHUNKU, FORMA_PLAT, KWOTA) values ({}, 'przelew', {})", settlement, amount);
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

TEST_F(Debts, OfAnotherPayerIsHisOwn)
{
    const ref sold = biller.invoice({{paint, 10, 100}});
    corrected(sold, 6);
    biller.change(sold);
    set(sold, "ID_PLATNIKA = " + std::to_string(std::int64_t(regularCustomer)));
    biller.approve(sold);
    EXPECT_EQ(left(sold), "1230; -492");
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
