#include "platform/common/production.hpp"
#include "platform/desk/desk.hpp"
#include <gmock/gmock.h>

TEST(Production, AShortageWaitsInTheListUntilItIsMade)
{
    Desk desk;
    desk.open([] {
        REALIZUJZLECENIEWTLE(sample::bricks, 250, 0, sample::customer, 0);
        showProductionOrders();
    });
    EXPECT_EQ(desk.rows("", {"Numer", "Produkt", "Ilość", "Dla kontrahenta"}), "ZP 0001/24 | Cegła pełna | 250,000 | Budomex\n");
    desk.picture("production");
    desk.press("Wykonane");
    EXPECT_EQ(desk.rows(), "");
}
