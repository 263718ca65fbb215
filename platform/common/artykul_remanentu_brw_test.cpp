#include "platform/common/stocktaking.hpp"
#include "platform/desk/desk.hpp"
#include <gmock/gmock.h>

TEST(StockTaking, ShowsDifferencesInTheCountedUnit)
{
    Desk desk;
    Server& db = desk.company.db;
    const ref document = desk.company.open(sample::type::PZ);
    db.execute("update DOKUMENT_MAGAZYNOWY set RODZAJ_DOKUMENTU='REM' where ID_DOK_MAGAZYNOWEGO={}", document);
    db.execute("insert into REM_ARTYKUL (ID_DOK_MAGAZYNOWEGO, ID_ARTYKULU, JEDNOSTKA, PRZELICZNIK, STAN, ILOSC)"
               " values ({},{},'op',100,5000,4800), ({},{},'szt',1,150,150)",
               document, sample::screws, document, sample::cement);
    desk.open([&] { ARTYKUL_REMANENTU_BRW(document); });
    desk.picture("stocktaking");
    desk.press("Tylko różnice");
    EXPECT_EQ(desk.rows("", {"Stan przed", "Policzono", "Różnica"}), "50,000 | 48,000 | -2,000\n");
    desk.press("Drukuj");
    EXPECT_EQ(desk.opened.size(), 1u);
    desk.key(Key::Esc);

    desk.loginAs(sample::storeman);  // who counts without knowing the stock
    desk.open([&] { ARTYKUL_REMANENTU_BRW(document); });
    EXPECT_EQ(desk.rows("", {"Policzono"}), "150,000\n48,000\n");
    EXPECT_THROW(desk.rows("", {"Różnica"}), std::runtime_error);
    EXPECT_FALSE(desk.has("Tylko różnice"));
}
