#include "platform/common/printouts/files.hpp"
#include "platform/common/printouts/labels.hpp"
#include "platform/desk/desk.hpp"
#include "platform/services/marks.hpp"
#include <gmock/gmock.h>

using namespace sample;

TEST(Labels, OneForEachPieceWithinReason)
{
    Desk desk;
    const auto print = [&](const std::vector<Line>& lines) {
        ODZNACZALLSQL(MarkKind::warehouseDocuments);
        ZAZNACZSQL(MarkKind::warehouseDocuments, desk.company.receipt(lines));
        desk.open([] { LPRNFROMDOCM(0); });
    };
    print({{cement, 21}, {cable, 2.5}});
    EXPECT_THAT(readFile(desk.opened.back()), testing::HasSubstr("/Count 1"));
    print({{cement, 22}, {cable, 2.5}});
    EXPECT_THAT(readFile(desk.opened.back()), testing::HasSubstr("/Count 2"));
    print({{screws, 100000}, {cement, 3}, {screws, 5}});
    desk.answer("po jednej na sztukę: 100 008", "Tak");
    EXPECT_THAT(readFile(desk.opened.back()), testing::HasSubstr("/Count 1"));
    print({{screws, 100000}});
    desk.answer("tylko po jednej na artykuł?", "Nie");
    desk.answer("Za dużo etykiet: 100 000");
}

TEST(Labels, APieceBearsNoBarcodeOfABox)
{
    Desk desk;
    Server& db = desk.company.db;
    const auto label = [&] {
        ODZNACZALLSQL(MarkKind::articles);
        ZAZNACZSQL(MarkKind::articles, screws);
        desk.open([] { LPRNFROMKART(0); });
        return desk.drawing();
    };
    const std::string ofPiece = label();
    db.execute(
        "insert into KOD_KRESKOWY (KOD_KRESKOWY, ID_MAGAZYNU, ID_ARTYKULU, ID_JEDNOSTKI, DOM_ILOSC)"
        " select '5550001112223', ID_MAGAZYNU, ID_ARTYKULU, (select ID_JEDNOSTKI from JEDNOSTKA where ID_ARTYKULU={} and PRZELICZNIK=100),"
        " 1 from ARTYKUL where ID_ARTYKULU={}",
        screws, screws);
    db.execute("update ARTYKUL set KOD_KRESKOWY='5550001112223' where ID_ARTYKULU={}", screws);
    EXPECT_TRUE(label() == ofPiece);
    db.execute("delete from KOD_KRESKOWY where ID_ARTYKULU={} and KOD_KRESKOWY<>'5550001112223'", screws);
    EXPECT_FALSE(label() == ofPiece);  // it goes by its index
}
