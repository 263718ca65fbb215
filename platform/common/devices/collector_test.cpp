#include "platform/common/devices/collector.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/desk/desk.hpp"
#include "platform/services/marks.hpp"
#include <gmock/gmock.h>

using namespace sample;

TEST(Collector, GetsALineAPositionWithThePricesThatTheUserMaySee)
{
    Desk desk;
    const ref receipt = desk.company.receipt({{cement, 7, 13.5}});
    const auto sent = [&] {
        desk.run([&] {
            ZAZNACZSQL(MarkKind::warehouseDocuments, receipt);
            DCOLLFROMDOCM();
        });
        return readFile(desk.opened.back());
    };
    EXPECT_EQ(sent(), "5901234000017;7;13.50;Cement portlandzki 25 kg;" + desk.company.number(receipt) + "\r\n");
    desk.run([] {
        ZAZNACZSQL(MarkKind::articles, cement);
        DCOLLFROMKART();
    });
    EXPECT_EQ(readFile(desk.opened.back()), "5901234000017;157;24.60;Cement portlandzki 25 kg;\r\n");
    desk.company.db.execute("update ARTYKUL set PROMOCJA_OD={}, PROMOCJA_DO={}, CENA_PROMOCJI_N=15, CENA_PROMOCJI_B=18.45"
                            " where ID_ARTYKULU={}",
                            TODAY(), TODAY(), cement);
    desk.run([] { DCOLLFROMKART(); });
    EXPECT_THAT(readFile(desk.opened.back()), testing::HasSubstr(";157;18.45;")) << "on promotion";
    desk.company.db.execute("update ARTYKUL set PROMOCJA_OD=0, PROMOCJA_DO=0");
    desk.company.db.execute("update KURS_WALUTY set KURS=4 where SYM_WALUTY='EUR'");
    desk.company.db.execute("update CENA_ARTYKULU set SYM_WAL='EUR', PRZELICZNIK_WAL=4.3 where ID_ARTYKULU={}", cement);
    desk.run([] { DCOLLFROMKART(); });
    EXPECT_THAT(readFile(desk.opened.back()), testing::HasSubstr(";157;98.40;")) << "in zloty, as the till charges";
    desk.loginAs(storeman);
    EXPECT_THAT(sent(), testing::HasSubstr(";7;0.00;"));
}

TEST(Collector, GetsQuantitiesInTheUnitOfTheCode)
{
    Desk desk;
    Server& db = desk.company.db;
    const ref pieces = desk.company.issue({{screws, 150}}), boxes = desk.company.issue({{screws, 200}});
    const auto sent = [&](ref document) {
        desk.run([&] {
            ODZNACZALLSQL(MarkKind::warehouseDocuments);
            ZAZNACZSQL(MarkKind::warehouseDocuments, document);
            DCOLLFROMDOCM();
        });
        const auto cells = split(readFile(desk.opened.back()), ';');
        return cells[0] + " " + cells[1];
    };
    db.execute("update ARTYKUL set KOD_KRESKOWY={} where ID_ARTYKULU={}", screwsBoxBarcode, screws);
    EXPECT_EQ(sent(boxes), std::string(screwsBarcode) + " 200");
    db.execute("delete from KOD_KRESKOWY where KOD_KRESKOWY={}", screwsBarcode);
    EXPECT_EQ(sent(boxes), std::string(screwsBoxBarcode) + " 2");
    EXPECT_EQ(sent(pieces), db.value<std::string>("select INDEKS_KATALOGOWY from ARTYKUL where ID_ARTYKULU={}", screws) + " 150");
}

TEST(Telephone, DialsOnlyTheFirstNumber)
{
    Desk desk;
    desk.open([] { PBXFROMKONT(customer, 0, "tel. +48 (77) 456-78-90 wew. 12", ""); });
    desk.answer("Budomex");
    EXPECT_THAT(desk.opened, testing::ElementsAre("tel:+48774567890"));
    EXPECT_EQ(desk.clipboard, "+48774567890");
}
