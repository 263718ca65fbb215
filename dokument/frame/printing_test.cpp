#include "dokument/frame.hpp"
#include "platform/desk/desk.hpp"
#include "platform/kadris/tables/dokument_handlowy.hpp"
#include "platform/kadris/tables/typ_dokumentu_handlowego.hpp"
#include <gtest/gtest.h>

namespace {

ref anInvoice(Desk& desk)
{
    return desk.company.db.value<ref>("select min(ID_DOKUMENTU_HANDLOWEGO) from DOKUMENT_HANDLOWY where TYP_DOKUMENTU='s'");
}

TEST(Printing, FiscalisedReceiptNeedsARightToBePrintedAgain)
{
    Desk desk;
    desk.loginAs(sample::guest);
    byte fiscalised = 0;
    desk.open([&] {
        DOKH.read(anInvoice(desk));
        DOKH.FISKALNY_OK = 1;
        TYPDH.SYGNATURA = "PR";
        DrukujDokumentHandlowy(0, fiscalised);
    });
    desk.answer("Brak uprawnień na ponowną fiskalizację dokumentu!");
    EXPECT_EQ(fiscalised, 0);
    EXPECT_TRUE(desk.opened.empty());
}

TEST(Printing, EachWarehouseDocumentOfAnInvoiceIsPrinted)
{
    Desk desk;
    ref invoice = anInvoice(desk);
    auto carriers = desk.company.db.value<unsigned>("select count(*) from DOKUMENT_MAGAZYNOWY where ID_DOKUMENTU_HANDLOWEGO={}", invoice);
    desk.company.db.execute("update DOKUMENT_MAGAZYNOWY set ID_DOKUMENTU_HANDLOWEGO={} where ID_DOK_MAGAZYNOWEGO={}", invoice,
                            desk.company.issue({{sample::cement}}));
    desk.run([&] { DrukujDokumentyMagazynoweDokHandl(invoice, "s"); });
    desk.run([] { DrukujDokumentyMagazynoweDokHandl(0, "s"); });
    EXPECT_EQ(desk.opened.size(), carriers + 1);
}

}
