// What the tests of the order's form share.
#pragma once
#include "dokument/frame.hpp"
#include "dokument/orders.hpp"
#include "platform/desk/fixture.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/orders/reservations.hpp"
#include "platform/services/settings.hpp"
#include "platform/tables/zamowienie.hpp"
#include "platform/testing/shown.hpp"
#include <gmock/gmock.h>

class OrderForm : public testing::Test, public AtDesk {
protected:
    static constexpr text unsavedQuestion = "Czy chcesz zapisać wprowadzone zmiany?";

    void TearDown() override
    {
        EXPECT_THAT(inconsistencies(db), testing::IsEmpty());
        delete ownDesk.release();  // here, as it may throw
    }

    void open(byte request, ref id = 0, OrderChange change = {})
    {
        order = id;
        response = 0;
        desk.open([=, this] {
            ZAM.ID_ZAMOWIENIA = id;
            GLOBALREQUEST = request;
            ZAMOWIENIE_UPD(change);
            response = GLOBALRESPONSE;
        });
    }
    void openNew(ref contractor = sample::customer, ref type = sample::type::ZO)
    {
        open(insertRecord, 0,
             {.added = {.side = type == sample::type::ZO ? orders::fromCustomer : orders::toSupplier, .contractor = contractor}});
        findOrder();
    }
    void findOrder() { order = db.value<ref>("select max(ID_ZAMOWIENIA) from ZAMOWIENIE where FLAGA_STANU=EditState::added"); }
    // Up to the window of its position.
    void chooseArticle(text name)
    {
        desk.key(Key::Insert);
        desk.keys(name);
        desk.key(Key::Enter);
    }
    void add(text name, text quantity)
    {
        chooseArticle(name);
        desk.type("Ilość zamówiono", quantity);
        desk.key(Key::F10);
    }
    void abandon()
    {
        desk.key(Key::Esc);
        desk.answer(unsavedQuestion, "Nie");
    }

    std::string header(text columns)
    {
        return shown(db.query("select " + std::string(columns) + " from ZAMOWIENIE where ID_ZAMOWIENIA={}", order));
    }
    std::string positions(text columns)
    {
        return shown(db.query(
            "select " + std::string(columns) + " from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA={} order by ID_POZYCJI_ZAMOWIENIA", order));
    }
    std::string listed(std::vector<std::string> headers) { return desk.rowsOnTab("LP", std::move(headers)); }
    std::string totals() { return desk.field("Netto") + " + " + desk.field("VAT") + " = " + desk.field("Brutto"); }

    Company& clerk = desk.company;
    ref order;
    byte response = 0;
};
