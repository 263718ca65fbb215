#include "dokument/orders.hpp"
#include "platform/desk/desk.hpp"
#include "platform/testing/shown.hpp"
#include <gtest/gtest.h>

namespace {

// As the order list starts it: the order locked, a new document open.
class RealizingFromList : public testing::Test {
protected:
    ~RealizingFromList() noexcept override {}
    void realize(ref type)
    {
        document = desk.company.open(type);
        db.execute("update ZAMOWIENIE set FLAGA_STANU=5, SEMAFOR={} where ID_ZAMOWIENIA={}", sample::administrator, order);
        desk.open([this, type] {
            realized = REALIZACJAZAMOWIEN(document, TODAY(), WarehouseOrCommercial::warehouse, sample::customer, RealizedAs::issue,
                                          RealizationMode::chosen, {.id = order, .contractor = sample::customer, .type = type});
        });
    }
    std::string positions()
    {
        return shown(db.query("select ID_ARTYKULU, ILOSC from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO={}", document));
    }
    bool locked() { return db.value<bool>("select SEMAFOR from ZAMOWIENIE where ID_ZAMOWIENIA={}", order); }

    Desk desk;
    Server& db = desk.company.db;
    ref order, document;
    RealizedOrder realized;
};

TEST_F(RealizingFromList, GoodsInStockGoOntoTheIssueWithTheRemarks)
{
    order = desk.company.order({{sample::cement, 5}, {sample::transport}, {sample::paint, 50}});
    db.execute("update ZAMOWIENIE set UWAGI='Na budowę' where ID_ZAMOWIENIA={}", order);
    realize(sample::type::WZ);
    desk.key(Key::F10);
    desk.answer("zrealizowane częściowo", "Tak");
    EXPECT_EQ(desk.question(), "");
    EXPECT_EQ(positions(), "1|5; 4|40");
    EXPECT_EQ(std::tuple(realized.order, realized.showsRest, realized.remarks), std::tuple(order, true, "Na budowę"));
    desk.company.approve(document);
    EXPECT_EQ(inconsistencies(db), std::vector<std::string>());
}

TEST_F(RealizingFromList, NothingToTakeFreesTheOrder)
{
    order = desk.company.order({{sample::soldOut}});
    for (auto [type, told] : {std::pair(sample::type::WZ, "brakuje towaru na magazynie!"), {sample::type::SU, "zawierające usługi!"}}) {
        realized.order = order;
        realize(type);
        desk.answer(told);
        EXPECT_FALSE(realized);
        EXPECT_FALSE(locked());
    }
}

}
