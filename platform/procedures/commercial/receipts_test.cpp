#include "platform/procedures/commercial/calls.hpp"
#include "platform/procedures/commercial/fixture.hpp"
#include "platform/procedures/warehouse/calls.hpp"

using namespace sample;

class InvoicedReceipts : public InvoicedCompany {
protected:
    ref receiptFor(const std::vector<Line>& lines) { return biller.invoice(lines, {.type = type::PR, .contractor = customer}); }
    ref invoiceFor(const std::vector<ref>& receipts)
    {
        db.execute("delete from ZAZNACZONE where UZYCIE = 4");
        for (ref receipt : receipts) mark(4, receipt);
        const ref id = biller.open({.type = type::FN, .contractor = customer, .registration = 2});
        db.run(call(WU_FakturaNieobrotowaDoWieluParagonow{.invoice = id,
                                                          .kind = "s",
                                                          .contractor = customer,
                                                          .day = TODAY(),
                                                          .mode = "Brutto",
                                                          .company = 1,
                                                          .warehouse = 1,
                                                          .user = administrator}));
        return id;
    }
    ref correctTo(ref document, decimal quantity)
    {
        const ref id = biller.correct(document);
        setQuantity(biller.positions(id)[0], quantity);
        return id;
    }
};

TEST_F(InvoicedReceipts, NeitherCanBeChangedWithoutTheOther)
{
    const ref receipt = receiptFor({{paint, 3, 100}, {cement, 1, 24.6}}), other = receiptFor({{cement, 2, 20}});
    const ref id = invoiceFor({receipt, other});
    const ref paintOnInvoice = biller.positions(id)[0];
    for (const char* wrong : {"ILOSC = 2", "CENA_BRUTTO = 90", "KOD_VAT = '8'", "RABAT2 = -5"}) {
        SCOPED_TRACE(wrong);
        updatePosition(paintOnInvoice, wrong);
        EXPECT_REFUSED(biller.approve(id), "musi zgadzać się z paragonem");
        updatePosition(paintOnInvoice, "ILOSC = 3, CENA_BRUTTO = 100, KOD_VAT = '23', RABAT2 = 0");
    }
    const ref extra = biller.add(id, {cement, 1, 1});
    EXPECT_REFUSED(biller.approve(id), "tylko jego pozycje");
    setQuantity(extra, 0);
    biller.approve(id);
    EXPECT_EQ(totals(id), "296.42|364.6|0");

    biller.change(receipt);
    setQuantity(biller.positions(receipt)[0], 2);
    EXPECT_REFUSED(biller.approve(receipt), "wystawiono do niego fakturę FN");
    setQuantity(biller.positions(receipt)[0], 3);
    biller.approve(receipt);
}

TEST_F(InvoicedReceipts, KeepTheirCorrectionsWhileTheInvoiceIsBeingChanged)
{
    const ref receipt = receiptFor({{paint, 3, 100}}), returned = correctTo(receipt, 1);
    biller.approve(returned);
    const ref id = invoiceFor({receipt});
    biller.approve(id);
    biller.change(id);
    setQuantity(biller.positions(id)[0], 2);
    EXPECT_REFUSED(biller.remove(returned), "jest właśnie poprawiana");
    biller.cancel(id);
}

TEST_F(InvoicedReceipts, KeepTheirIssues)
{
    const ref issued = issue({{paint}}), receipt = biller.invoiceOf({issued}, {.type = type::PR});
    biller.approve(invoiceFor({receipt}));
    biller.change(receipt);
    EXPECT_REFUSED(db.call("QZ_OdlaczWZdoDokumentuHandlowego", receipt, issued, 2), "wystawiono fakturę FN");
    biller.approve(receipt);
}

TEST_F(InvoicedReceipts, AReturnCorrectsTheReceiptAndThenItsInvoice)
{
    const ref receipt = receiptFor({{paint, 3, 100}}), id = invoiceFor({receipt});
    biller.approve(id);
    const auto behind = [&] { return show("select dbo.HX_Func_FakturaNiezgodnaZParagonem({}) <> ''", receipt); };
    const ref early = correctTo(id, 1);
    EXPECT_REFUSED(biller.approve(early), "najpierw skorygować na paragonie");
    biller.cancel(early);

    const ref returned = correctTo(receipt, 1);
    biller.approve(returned);
    EXPECT_EQ(behind() + " " + totals(returned), "1 -162.6|-200|0");
    const ref corrected = correctTo(id, 1);
    biller.approve(corrected);
    EXPECT_EQ(behind() + " " + totals(corrected), "0 -162.6|-200|0");
    EXPECT_REFUSED(biller.change(returned), "uwzględnia już faktura FN");
    EXPECT_REFUSED(biller.remove(returned), "uwzględnia już faktura FN");
    biller.remove(corrected);
    biller.remove(returned);
    EXPECT_EQ(behind(), "0");
}
