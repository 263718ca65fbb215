#include "platform/common/printouts/papers.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/settings.hpp"
#include "platform/testing/shown.hpp"
#include "zelkorin/contractors/kontrahent_brw/fixture.hpp"
#include <gmock/gmock.h>

namespace {

struct Loyalty : ContractorListFixture {
    Loyalty()
    {
        db.execute("insert into PROGRAM_LOJAL (ID_FIRMY, ID_KONTRAHENTA, RODZAJ, DATA_DOK, NR_DOK, ILOSC_PKT, WARTOSC, ID_UZYTKOWNIKA)"
                   " values (1, 2, 'A', {}, 'FV 1', 30, 300, {}), (1, 2, 'R', {}, 'ZERO', 0, 5, {})",
                   TODAY() - 400, sample::administrator, TODAY(), sample::guest);
    }
    void open()
    {
        desk.open([] { PRGLOJAL_BRW(sample::customer); });
    }
    std::string numbers() { return desk.rows("Nr dok. handl.", {"Nr dok. handl."}); }
    std::string totals() { return shown(db.run("select LOJAL_PKT, LOJAL_WARTOSC from KONTRAHENT where ID_KONTRAHENTA=2")); }
    std::string balances()
    {
        std::string all;
        for (text field : {"Saldo wartości dodatnich", "Saldo punktów dodatnich", "Saldo wartości ujemnych", "Saldo punktów ujemnych"})
            all += desk.field(field) + " ";
        return all;
    }
};

TEST_F(Loyalty, AValueTakesTheSignOfItsPointsAndEachBalanceItsOwnSide)
{
    open();
    EXPECT_EQ(desk.selected("Nr dok. handl."), "ZERO");
    desk.key(Key::Insert);
    desk.type("Nr dok.", "NAGRODA");
    desk.type("Ilość punktów", "-50");
    desk.type("Wartość", "120");
    desk.picture("loyalty-form");
    desk.key(Key::F10);
    EXPECT_EQ(desk.selected("Wartość"), "-120,00");
    EXPECT_EQ(totals(), "-20|185");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("loyalty");

    desk.key(Key::Space);
    desk.key(Key::Ctrl + 'S');
    EXPECT_EQ(balances(), "0,00 0 -120,00 -50 ");
    desk.press("sumuj pozycje filtrowane");
    EXPECT_EQ(balances(), "180,00 0 0,00 -20 ");
    desk.picture("loyalty-totals");
    desk.key(Key::Esc);

    desk.key(Key::F8);
    desk.fill("Wartość", "ero");
    desk.key(Key::F10);
    EXPECT_EQ(numbers(), "ZERO\n");
    desk.key(Key::Ctrl + Key::F10);
    desk.choose("Automatyczne");
    EXPECT_EQ(numbers(), "FV 1\n");
    desk.key(Key::F2);
    EXPECT_FALSE(desk.enabled("Ilość punktów"));
    desk.key(Key::Esc);
    desk.key(Key::Ctrl + 'D');
    EXPECT_EQ(desk.opened.size(), 1u);
    desk.run([] { EXPECT_THAT(loyaltyListPaper().tables.at(0).total, testing::ElementsAre("", "Razem", "", "", "", "30", "300,00")); });
    desk.key(Key::Esc);
    EXPECT_EQ(ILEZAZNACZONYCH(MarkKind::loyaltyEntries), 0);
}

TEST_F(Loyalty, CopiesAreManualEntriesOfToday)
{
    open();
    desk.choose("FV 1");
    desk.key(Key::Shift + Key::Insert);
    desk.answer("Czy powielić zapis nr FV 1?", "Tak");
    EXPECT_EQ(desk.selected("R"), "R");
    desk.key(Key::Plus);
    desk.key(Key::Shift + Key::Insert);
    desk.answer("Czy powielić zaznaczone zapisy?", "Tak");
    EXPECT_EQ(totals(), "120|1210");
    EXPECT_EQ(count(sqlText("PROGRAM_LOJAL where ID_KONTRAHENTA=2 and RODZAJ='R' and DATA_DOK={}", TODAY())), 5);
}

TEST_F(Loyalty, ARightMayCoverOnlyOwnEntries)
{
    db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD, TYLKO_WLASNE) values ({}, 'UProgLojal', 1)", sample::guest);
    loginWith({});
    open();
    desk.key(Key::Insert);
    desk.answer("Brak uprawnień na dodawanie zapisów w programie lojalnościowym!");
    desk.key(Key::Delete);
    desk.answer("usunąć wybrany zapis?", "Tak");
    desk.key(Key::Delete);
    desk.answer("Twoje uprawnienia pozwalają na usuwanie jedynie własnych zapisów");
    EXPECT_EQ(numbers(), "FV 1\n");
}

}
