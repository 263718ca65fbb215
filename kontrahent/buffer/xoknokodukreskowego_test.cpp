#include "kontrahent/buffer.hpp"
#include "platform/desk/desk.hpp"
#include <gtest/gtest.h>

TEST(CodeWindow, EnterOrLeavingTheFieldConfirms)
{
    Desk desk;
    std::string code = "ABC";
    byte result = 0;
    desk.open([&] { result = OKNOKODUKRESKOWEGO(code, 0); });
    EXPECT_EQ(desk.field("Kod kreskowy") + desk.field("Nie znaleziono kodu"), "ABCABC");
    EXPECT_EQ(desk.flaws(), "");
    desk.keys("12");
    desk.scan("5901");
    EXPECT_EQ(desk.field("Zamiast kodu"), "ABC");
    desk.picture("code_window");
    desk.scan("5902");
    desk.answer("Poprzedni kod czeka na zatwierdzenie!|Zeskanowany teraz kod 5902 nie został przyjęty.");
    EXPECT_EQ(desk.title(), "Szukaj zapisu wg kodu kreskowego");
    desk.key(Key::Enter);
    EXPECT_EQ(result, 1);
    EXPECT_EQ(code, "5901");
    desk.open([&] { result = OKNOKODUKRESKOWEGO(code, 1); });
    desk.type("Kod kreskowy", "77");
    EXPECT_EQ(code, "77");
}

TEST(CodeWindow, CancelEmptiesTheCode)
{
    Desk desk;
    std::string code = "ABC";
    byte result = 1;
    desk.open([&] { result = OKNOKODUEGZSERII(code, 2, "Nr serii"); });
    EXPECT_EQ(desk.title(), "Szukaj dostawy wg nr serii");
    EXPECT_EQ(desk.field("Nr serii"), "");
    desk.keys("S1");
    desk.key(Key::Esc);
    EXPECT_EQ(result, 0);
    EXPECT_EQ(code, "");
}
