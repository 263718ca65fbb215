#include "dokument/order_form/fixture.hpp"

namespace {
using namespace sample;

// Of the 40 tins of paint the first order holds 30 and the second the other 10, of 25 that it wants.
class MovingReservations : public OrderForm {
protected:
    void manage(ref id)
    {
        open(changeRecord, id);
        desk.key(Key::Ctrl + 'O');
        desk.choose("Zarządzanie rezerwacjami pozycji");
        desk.key(Key::Enter);
    }
    void enter(text quantity)
    {
        desk.key(Key::F2);
        desk.keys(quantity);
        desk.key(Key::Enter);
    }
    std::string held()
    {
        return shown(db.query("select ZAREZERWOWANO from POZYCJA_ZAMOWIENIA where ID_ARTYKULU={} order by ID_ZAMOWIENIA", paint));
    }
    void save()
    {
        desk.key(Key::Esc);
        desk.key(Key::F10);
    }
    const ref first = clerk.order({{paint, 30}}), second = clerk.order({{paint, 25}});
};

TEST_F(MovingReservations, FromTheChosenPositionNoMoreThanTheOtherWants)
{
    manage(first);
    EXPECT_EQ(desk.flaws(), "");
    desk.key(Key::F10);
    desk.answer("Proszę określić ilość do przeniesienia rezerwacji!");
    enter("20");
    desk.answer("która wynosi 15.");
    desk.key(Key::Enter);
    EXPECT_EQ(desk.field("RAZEM do przeniesienia"), "15");
    desk.picture("rezerwacje");
    desk.key(Key::F10);
    EXPECT_EQ(desk.rows("", {"Do rezerwacji", "Zarezerwow.", "Do przeniesienia"}), "25 | 25 | 0\n");
    save();
    EXPECT_EQ(held(), "15; 25");
}

TEST_F(MovingReservations, OntoAPositionThatHoldsNothingButNotFromALockedOrder)
{
    manage(clerk.order({{paint, 12}}));
    db.call("WU_UstawBlokadeNaZamowieniu", second, storeman, 2, 0);
    enter("8");
    enter("11");
    desk.answer("ilości zarezerwowanej w pozycji zamówienia");
    desk.key(Key::Enter);
    desk.key(Key::F10);
    desk.answer("Zamówienie");
    EXPECT_EQ(held(), "22; 10; 8");

    db.call("WU_UsunBlokadeZamowienia", second, 0);
    desk.key(Key::F10);
    desk.answer("Przeniesiono 4 z 10.");
    save();
    EXPECT_EQ(held(), "22; 6; 12");
}

TEST_F(MovingReservations, AnEditEndsByEscapeF10OrClosingAndNeverExceedsWhatTheChosenHolds)
{
    clerk.order({{paint, 50}});
    manage(first);
    desk.key(Key::Down);
    enter("40");
    desk.answer("(Zarezerwowano) tej pozycji zamówienia  która wynosi 30.");
    EXPECT_FALSE(desk.enabled("Przenieś rezerwacje"));
    desk.key(Key::Esc);
    EXPECT_EQ(desk.field("RAZEM do przeniesienia"), "0");
    desk.key(Key::F2);
    desk.keys("5");
    desk.closeBox();
    EXPECT_EQ(desk.field("RAZEM do przeniesienia"), "5");
    desk.key(Key::F2);
    desk.keys("6");
    desk.key(Key::F10);
    EXPECT_EQ(held(), "30; 10; 0");
    desk.key(Key::F10);
    save();
    EXPECT_EQ(held(), "24; 10; 6");
}

TEST_F(MovingReservations, CountsInStorageUnitsAndHidesCustomersFromWhoMayNotSeeThem)
{
    const ref loose = clerk.order({{screws, 4900}}), boxed = clerk.order({{screws, 300}});
    db.execute("update POZYCJA_ZAMOWIENIA set JEDNOSTKA='op', PRZELICZNIK=100 where ID_ZAMOWIENIA={}", boxed);
    db.call("WU_SumujZamowienie", boxed);
    const ref position = db.value<ref>("select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA={}", loose);
    loginWith({"OKontr"});
    desk.open([&] { PrzenoszenieRezerwacji(position, screws); });
    enter("200");
    const std::vector<std::string> columns{"Zamówiono", "Zarezerwow.", "Do przeniesienia", "Kontrahent", "Wartość netto"};
    EXPECT_EQ(desk.rows("", columns), "300 | 100 | 200 | ***** | \n");
    desk.key(Key::F10);
    EXPECT_EQ(desk.rows("", columns), "300 | 300 | 0 | ***** | \n");
    desk.key(Key::Esc);
}
}
