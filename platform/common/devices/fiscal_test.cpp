#include "platform/common/devices/fiscal.hpp"
#include "platform/common/devices/simulation.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/desk/desk.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/marks.hpp"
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
    EXPECT_THAT(readFile(desk.opened.at(0)),
                testing::ContainsRegex("^ *SYMULACJA - WYDRUK NIEFISKALNY\n.*SUMA +" + amountText(gross) + ".*NIEFISKALNY\n$"));
}

TEST(FiscalPrinter, MarkedReceiptsArePrintedOnceAndAFaultChosenInTheWindowStopsThem)
{
    Desk desk;
    sample::InvoiceClerk clerk(desk.company.db);
    const ref marked[] = {clerk.invoice({{sample::cement, 1, 10}}, {.type = sample::type::PR}), clerk.invoice({{sample::cement}}),
                          clerk.invoice({{sample::cement, 1, 10}, {sample::paint, 1, 90}}, {.type = sample::type::PR})};
    desk.run([&] {
        for (ref document : marked) ZAZNACZSQL(MarkKind::commercialDocuments, document);
    });
    desk.open(editSimulatedDevices);
    desk.pick("Awaria drukarki", "od podanej linii");
    desk.type("Linia", "2");
    desk.open([] { FPRNFROMDOCH(); });
    desk.answer("awaria przy drukowaniu linii 2");
    desk.answer("1 z 2");
    desk.pick("Awaria drukarki", "brak");
    desk.open([] { FPRNFROMDOCH(); });
    desk.answer("1 z 1");
    EXPECT_EQ(simulation::rollSummary(), "sprzedaż 10,00\nparagon anulowany 0,00\nsprzedaż 100,00\n");
    desk.key(Key::Esc);
    desk.open(editSimulatedDevices);
    EXPECT_THAT(desk.field("Wydruk"), testing::HasSubstr("Farba akrylowa"));
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("urzadzenia");
}

TEST(CardTerminal, ChargesOnlyWhatItAcceptsAndIsNotThereUntilChosen)
{
    Desk desk;
    const ref document = sample::InvoiceClerk(desk.company.db).invoice({{sample::cement}});
    int32 authorised = -1;
    const auto charge = [&] { desk.open([&] { authorised = AUTHORIZATIONEFT(0, 24.6, document); }); };
    charge();
    desk.answer("Czy płatność kartą przyjęta?", "Nie");
    EXPECT_EQ(authorised, 0);
    charge();
    desk.answer("SYMULACJA", "Tak");
    EXPECT_EQ(authorised, 1);
    desk.open([&] { EXPECT_TRUE(voidCardCharge({document}) && voidCardCharge({document})); });
    desk.answer("24,60 została zwrócona");
    EXPECT_EQ(simulation::rollSummary(), "odmowa terminala 24,60\nkarta 24,60\nzwrot na kartę -24,60\n");

    desk.company.db.execute("delete from URZADZENIA_SYMULOWANE");
    desk.run([&] { EXPECT_EQ(ISDEFAULTEFT() + ISDEFAULTFPRN() + XPRINTFISCALBILL(0, document) + XPRINTFISCALINVOICE(0, document), 0); });
}
