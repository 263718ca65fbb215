#include "platform/procedures/commercial/fixture.hpp"

using namespace sample;

namespace {
struct InvoiceCorrections : InvoicedCompany {
    // Changes every position of a new correction.
    ref corrected(ref invoice, const std::string& changes)
    {
        const ref id = biller.correct(invoice);
        for (ref position : biller.positions(id)) updatePosition(position, changes);
        biller.approve(id);
        return id;
    }
    std::string chain(ref first)
    {
        return show("select round(total(v.NETTO), 2), round(total(v.VAT), 2), round(total(v.NETTO_WAL), 2), round(total(v.VAT_WAL), 2)"
                    " from DOKUMENT_HANDLOWY h join INTER_DOK_VAT v on v.ID_DOKUMENTU_HANDLOWEGO = h.ID_DOKUMENTU_HANDLOWEGO"
                    " where h.ID_DOK_ORYGINALNEGO = {}",
                    first);
    }
};
}

TEST_F(InvoiceCorrections, HoldAfterLessBeforeAndRefundCash)
{
    const ref sold = biller.invoice({{cement, 3, 0.07}, {paint, 1, 100}, {transport, 1, 50}}, {.paymentForm = "gotówka"});
    const ref cheaper = corrected(sold, "RABAT = -10"), nothing = corrected(cheaper, "ILOSC = 0");
    EXPECT_EQ(vatTable(sold) + " " + vatTable(cheaper) + " " + payments(cheaper), "23|150.21|34.55 23|-15.03|-3.46 KW|18.49");
    EXPECT_EQ(vatTable(nothing) + " " + of(nothing, "NUMER, POZOSTALO"), "23|-135.18|-31.09 FVk 0002/24|0");
    EXPECT_EQ(stock(paint), 40);
    EXPECT_REFUSED(biller.change(cheaper), "tylko ostatnią");
    EXPECT_REFUSED(biller.remove(sold), "istnieją korekty");
    biller.change(sold);
    biller.approve(sold);
    biller.change(sold);
    biller.add(sold, {cable});
    EXPECT_REFUSED(biller.approve(sold), "tylko jego dane opisowe");
    biller.cancel(sold);
    EXPECT_REFUSED(db.call("HX_UsunKorekteDokMag", biller.documents(nothing)[0], administrator), "od strony dokumentów handlowych");
}

TEST_F(InvoiceCorrections, ToZeroGiveBackExactlyWhatWasBooked)
{
    const ref sold = biller.invoice({{cement, 7, 1.13}, {cable, 3.3, 0.77}}, {.currency = "EUR", .rate = 4.3217});
    corrected(corrected(corrected(sold, "ILOSC = 2"), "KOD_VAT = '8'"), "ILOSC = 0");
    EXPECT_EQ(chain(sold), "0|0|0|0");

    const ref bought = biller.open({.type = type::FZ});
    biller.add(bought, {soldOut, 3, 33.33});
    db.call("QZ_ObliczVATDokumentuHandlowego", bought, 0, "Netto");
    set(bought, "VAT = 23.02, CZY_MODYFIKOWANO = 1", "INTER_DOKH_VAT");
    biller.approve(bought);
    EXPECT_EQ(vatTable(corrected(bought, "ILOSC = 0")), "23|-99.99|-23.02");
    EXPECT_EQ(stock(soldOut), 0);

    const ref european = biller.invoice({{soldOut, 2, 10}}, {.type = type::FZUE, .currency = "EUR", .rate = 4});
    EXPECT_EQ(of(corrected(european, "ILOSC = 1"), "SYGNATURA, abs(POZOSTALO_WAL)"), "FZk|10");
}

TEST_F(InvoiceCorrections, CancelledOrDeletedLeaveEverythingAsItWas)
{
    const ref sold = biller.invoice({{cement, 120, 20}, {transport, 1, 50}}, {.paymentForm = "gotówka"});
    const ref first = corrected(sold, "CENA_NETTO = 10");
    const std::string before = everything();
    ref id = biller.correct(sold);
    EXPECT_REFUSED(biller.correct(sold), "nie została jeszcze zatwierdzona");
    EXPECT_REFUSED(biller.approve(id), "nie zmienia");
    updatePosition(biller.positions(id)[0], "ILOSC = 130");
    biller.cancel(id);
    EXPECT_TRUE(everything() == before);

    biller.change(first);
    updatePosition(biller.positions(first)[0], "ILOSC = 5");
    biller.cancel(first);
    EXPECT_TRUE(everything() == before);

    biller.change(first);
    updatePosition(biller.positions(first)[0], "ILOSC = 100");
    biller.approve(first);
    EXPECT_EQ(of(first, "WARTOSC_NETTO") + " " + levels(cement), "-1440 50|0|0");
    biller.remove(first);
    EXPECT_EQ(levels(cement) + " " + chain(sold), "30|0|0 2450|563.5|0|0");
    biller.remove(sold);
}

TEST_F(InvoiceCorrections, OfADocumentFromOutsideAreRegisteredAndMoveNoGoods)
{
    const ref outside = biller.invoice({{paint, 2, 100}}, {.registration = 1}), id = corrected(outside, "ILOSC = 1");
    EXPECT_EQ(chain(outside) + " " + levels(paint), "-100|-23|0|0 40|0|0");
    biller.remove(id);
    EXPECT_REFUSED(biller.correct(biller.advance({{paint, 1, 123}}, 10, {.mode = "Brutto"})), "zaliczkowej");
}
