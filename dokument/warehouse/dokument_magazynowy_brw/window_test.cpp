#include "dokument/warehouse/dokument_magazynowy_brw/listtest.hpp"
#include "platform/vestran/marks.hpp"
#include <fstream>

namespace {

using testing::HasSubstr;
using testing::Not;

TEST_F(WarehouseList, FitsTheScreenOpensOnTheNewestAndRemembersHowItWasLeft)
{
    FILTRYDOSTEPU = {};
    std::string newest = clerk.number(clerk.issue({{sample::cement, 2}, {sample::cable, 12.5}, {sample::paint}}));
    open();
    EXPECT_EQ(desk.flaws(), "");
    EXPECT_EQ(desk.selected("Numer"), newest);
    desk.picture("documents");
    desk.menu("");
    desk.picture("documents-menu");
    desk.answerWith("");
    desk.pick("Sortuj wg", "numer");
    desk.key(Key::Ctrl + Key::Up);
    desk.choose("WZ-Wydanie", kinds);
    desk.press("Adres dostawy");
    desk.press("Zamknij");
    EXPECT_EQ(response, completed);

    open("");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("documents-browsed");
    EXPECT_EQ(desk.field("Sortuj wg"), "numer");
    EXPECT_TRUE(numbers().starts_with(newest));
    EXPECT_THAT(numbers(), Not(HasSubstr("PZ")));
    EXPECT_TRUE(desk.control("Adres dostawy").on);
}

}
