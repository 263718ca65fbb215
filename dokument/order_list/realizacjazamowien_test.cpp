#include "dokument/orders.hpp"
#include "platform/desk/desk.hpp"
#include "platform/testing/shown.hpp"
#include <gtest/gtest.h>

namespace {

// As the order list starts it: the order locked and named in RELZAM, a new document open.
class OrderFromList : public testing::Test {
protected:
    ~OrderFromList() noexcept override {}
    void realize(ref type)
    {
        document = desk.company.open(type);
        db.execute("update ZAMOWIENIE set FLAGA_STANU=5, SEMAFOR={} where ID_ZAMOWIENIA={}", sample::administrator, order);
        desk.open([this, type] {
            RELZAM.WYSTAWDM = 1;
            RELZAM.ID_TYPU_DMH = type;
            RELZAM.ID_ZAM_REALIZ = order;
            realized = REALIZACJAZAMOWIEN(document, TODAY(), WarehouseOrCommercial::warehouse, sample::customer, RealizedAs::issue);
            showsRest = PokazNiezrealizowanePozycje;
            left = RELZAM;
        });
    }
    std::string positions()
    {
        return shown(db.query("select ID_ARTYKULU, ILOSC from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO={}", document));
    }
    bool locked() { return db.value<bool>("select SEMAFOR from ZAMOWIENIE where ID_ZAMOWIENIA={}", order); }

    Desk desk;
    Server& db = desk.company.db;
    ref order, document, realized = -1;
    byte showsRest = 0;
    Realization left;
};

TEST_F(OrderFromList, GoodsInStockGoOntoTheIssueWithTheRemarks)
{
    order = desk.company.order({{sample::cement, 5}, {sample::transport}, {sample::paint, 50}});
    db.execute("update ZAMOWIENIE set UWAGI='Na budowę' where ID_ZAMOWIENIA={}", order);
    realize(sample::type::WZ);
    desk.key(Key::F10);
    desk.answer("zrealizowane częściowo", "Tak");
    EXPECT_EQ(desk.question(), "");
    EXPECT_EQ(positions(), "1|5; 4|40");
    EXPECT_EQ(std::tuple(realized, showsRest, left.WYSTAWDM), std::tuple(order, 1, 0));
    EXPECT_EQ(left.UWAGI, "Na budowę");
    desk.company.approve(document);
    EXPECT_EQ(inconsistencies(db), std::vector<std::string>());
}

TEST_F(OrderFromList, NothingToTakeFreesTheOrder)
{
    order = desk.company.order({{sample::soldOut}});
    for (auto [type, told] : {std::pair(sample::type::WZ, "brakuje towaru na magazynie!"), {sample::type::SU, "zawierające usługi!"}}) {
        realize(type);
        desk.answer(told);
        EXPECT_EQ(realized, 0);
        EXPECT_FALSE(locked());
    }
}

}
