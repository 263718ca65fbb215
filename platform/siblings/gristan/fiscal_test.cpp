#include "platform/desk/desk.hpp"
#include "platform/siblings/gristan/fiscal.hpp"
#include "platform/siblings/halveto/files.hpp"
#include "platform/siblings/halveto/words.hpp"
#include "platform/tables/globals.hpp"
#include <gmock/gmock.h>

TEST(FiscalPrinter, ADocumentCountsAsFiscalisedOnlyWhenItsSlipExists)
{
    Desk desk;
    Server& db = desk.company.db;
    const auto [invoice, gross] = db.select<ref, decimal>("select ID_DOKUMENTU_HANDLOWEGO, WARTOSC_BRUTTO from DOKUMENT_HANDLOWY"
                                                          " where TYP_DOKUMENTU='s' and FISKALNY_OK=0")
                                      .at(0);
    const auto fiscalised = [&] {
        return db.value<bool>("select FISKALNY_OK from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", invoice);
    };

    const std::string folder = std::exchange(GLO::CUDOCUMENTS, desk.company.file());
    desk.open([&] { EXPECT_EQ(XPRINTFISCALBILL(0, invoice), 0); });
    desk.answer("Nie można zapisać pliku");
    GLO::CUDOCUMENTS = folder;
    desk.open([&] { EXPECT_EQ(XPRINTFISCALINVOICE(0, invoice), 0); });
    desk.answer("na drukarce fiskalnej", "Nie");
    EXPECT_FALSE(fiscalised());

    desk.run([&] { EXPECT_EQ(XPRINTFISCALBILL(0, invoice), 1); });
    EXPECT_TRUE(fiscalised());
    EXPECT_THAT(readFile(desk.opened.at(0)), testing::ContainsRegex("wydruk nr 1\n.*SUMA +" + amountText(gross)));
}
