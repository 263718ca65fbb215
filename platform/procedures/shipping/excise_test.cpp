#include "platform/procedures/warehouse/header.hpp"
#include "platform/testing/fixture.hpp"

using namespace sample;

struct ExciseDeliveries : CheckedCompany {
    ref issued()
    {
        const ref id = issue({{paint}});
        db.call("HX_GenerujDostaweAkcyzowa", company, id, administrator);
        return id;
    }
    std::string of(ref document) { return show("select NUMER, DATA from AKCYZA_DOSTAWA where ID_DOK_MAGAZYNOWEGO = {}", document); }
};

TEST_F(ExciseDeliveries, NeverShareANumberAndFollowTheDayOfTheirDocument)
{
    db.execute("update ARTYKUL set AKCYZA = 1 where ID_ARTYKULU = {}", paint);
    db.execute("update KONTRAHENT set AKCYZA_ZWOLNIONY = 1 where ID_KONTRAHENTA = {}", customer);
    const ref first = issued(), second = issued();
    const std::string today = std::to_string(TODAY());
    EXPECT_EQ(of(first) + " " + of(second), "1/2024|" + today + " 2/2024|" + today);
    remove(second);
    const ref third = issued();
    EXPECT_EQ(of(third), "3/2024|" + today);

    const auto move = [&](date day) {
        change(third);
        warehouse::changeDay(db, warehouse::readDocument(db, third), day);
    };
    move(TODAY() - 1);
    cancel(third);
    EXPECT_EQ(of(third), "3/2024|" + today);
    move(TODAY() - 1);
    approve(third);
    EXPECT_EQ(of(third), "3/2024|" + std::to_string(TODAY() - 1));
}
