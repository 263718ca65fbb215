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
