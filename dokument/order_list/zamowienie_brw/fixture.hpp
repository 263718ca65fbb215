// What the tests of the list of orders share.
#pragma once
#include "dokument/orders.hpp"
#include "platform/desk/fixture.hpp"
#include "platform/kadris/window.hpp"
#include "platform/testing/shown.hpp"
#include <gmock/gmock.h>

class OrderList : public testing::Test, public AtDesk {
protected:
    static constexpr auto list = "Termin realizacji", tree = "Rejestry zamówień";

    // The list shows only what the test makes.
    OrderList()
    {
        FILTRYDOSTEPU.ZAMOWIENIA = own = sqlText("A.ID_ZAMOWIENIA>{}", db.value<ref>("select max(ID_ZAMOWIENIA) from ZAMOWIENIE"));
    }

    ref order(text number, const std::vector<sample::Line>& lines = {{sample::cement, 10}}, ref contractor = sample::customer,
              const std::string& columns = "")
    {
        const ref id = clerk.order(lines, contractor);
        db.execute("update ZAMOWIENIE set NUMER={}" + (columns.empty() ? "" : ", " + columns) + " where ID_ZAMOWIENIA={}", number, id);
        return id;
    }
    std::string stored(text columns) { return shown(db.query("select " + std::string(columns) + " from ZAMOWIENIE A where " + own)); }
    void loginWith(std::initializer_list<text> rights)
    {
        loginWithOnly(rights);
        FILTRYDOSTEPU.ZAMOWIENIA = own;
    }
    void standOn(text number)
    {
        desk.choose(number, list);
        desk.wait(10);
    }
    void mark(std::initializer_list<text> numbers)
    {
        for (text number : numbers) {
            standOn(number);
            desk.key(Key::Shift + Key::Space);
        }
    }
    void operate(text operation) { desk.menu(operation, list); }
    void say(text question, text button = "Tak") { desk.answer(question, button); }
    std::string numbers() { return CLIP(replaced(desk.rows(list, {"Numer"}), "\n", " ")); }

    sample::Clerk clerk{db};
    std::string own;
};
