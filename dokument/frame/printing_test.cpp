#include "dokument/frame.hpp"
#include "platform/desk/desk.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/typ_dokumentu_handlowego.hpp"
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

TEST(Printing, KindAndTypeDecideWhatComesOut)
{
    struct {
        text kind, signature;
        byte correction;
        text fiscalInvoice, file;
        byte fiscalised;
        Registration::Mode registration = Registration::ordinary;
    } cases[] = {
        {"s", "FV", 0, "Tak", ".txt", 0},
        {"s", "FN", 0, "", ".pdf", 0},
        {"s", "PR", 0, "", ".txt", 1},
        {"s", "PM", 0, "", ".txt", 1},
        {"s", "FW", 0, "", ".pdf", 0},
        {"s", "FUE", 0, "", ".pdf", 0},
        {"s", "RZ", 0, "", ".pdf", 0},
        {"s", "FM", 0, "", ".pdf", 0},
        {"z", "FR", 0, "", ".pdf", 0},
        {"z", "FZ", 0, "", ".pdf", 0},
        {"s", "FV", 1, "", "", 0},
        {"s", "DRS", 0, "", "", 0},
        {"s", "FV", 0, "", ".pdf", 0, Registration::unregistered},
        {"s", "PR", 0, "", ".pdf", 0, Registration::pattern},
    };
    Desk desk;
    for (auto c : cases) {
        SCOPED_TRACE(c.signature);
        desk.company.db.execute("update DOKUMENT_HANDLOWY set FISKALNY_OK=0");
        desk.opened.clear();
        byte fiscalised = 0;
        desk.open([&] {
            DOKH.read(anInvoice(desk));
            DOKH.TYP_DOKUMENTU = c.kind;
            DOKH.DOK_KOREKTY = c.correction;
            DOKH.TRYBREJESTRACJI = c.registration;
            TYPDH.SYGNATURA = c.signature;
            DrukujDokumentHandlowy(0, fiscalised);
        });
        if (!c.fiscalInvoice.empty()) desk.answer("na drukarce fiskalnej", c.fiscalInvoice);
        ASSERT_EQ(desk.question(), "");
        std::string files;
        for (const std::string& path : desk.opened) files += path.substr(path.rfind('.'));
        EXPECT_EQ(files, c.file);
        EXPECT_EQ(fiscalised, c.fiscalised);
    }
}

TEST(Printing, ReceiptThatTheFiscalPrinterRefusesGoesOnPaper)
{
    Desk desk;
    desk.company.db.execute("update DOKUMENT_HANDLOWY set FLAGA_STANU=2");
    byte fiscalised = 0;
    for (text signature : {"PR", "PM"}) {
        desk.open([&] {
            DOKH.read(anInvoice(desk));
            TYPDH.SYGNATURA = signature;
            DrukujDokumentHandlowy(0, fiscalised);
        });
        desk.answer("Nie można zafiskalizować");
    }
    ASSERT_EQ(desk.opened.size(), 2u);
    EXPECT_TRUE(desk.opened[0].ends_with(".pdf") && desk.opened[1].ends_with(".pdf"));
    EXPECT_EQ(fiscalised, 0);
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
