// The form of an order of 500 positions. Storing one should take 16 ms at most; opening, saving and cancelling 100 ms each.
#include "bench/largedesk.hpp"
#include "dokument/orders.hpp"
#include "platform/kadris/window.hpp"
#include "platform/tables/zamowienie.hpp"

namespace {

struct LongOrder {
    explicit LongOrder(benchmark::State& state) : desk(deskFor(state))
    {
        std::vector<sample::Line> lines;
        for (int n = 1; n < 500; ++n) lines.push_back({large::stockedArticle(n), 1, 20});
        id = desk.company.order(lines);
        open();
        desk.key(Key::F10);  // as the form leaves it
    }
    void open()
    {
        desk.open([this] {
            ZAM.ID_ZAMOWIENIA = id;
            GLOBALREQUEST = changeRecord;
            ZAMOWIENIE_UPD();
        });
    }
    void add()
    {
        desk.scan(sample::cementBarcode);
        if (desk.company.db.value<int>("select count(*) from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA={}", id) != 500)
            throw std::logic_error("The position was not stored: " + desk.question());
    }
    void removeAdded()
    {
        desk.key(Key::Delete);
        desk.answer("usunąć pozycję", "Tak");
    }
    void leave()
    {
        desk.key(Key::Esc);
        if (desk.box()) desk.answer("", "Nie");
    }
    Desk& desk;
    ref id;
};

void storeLastPosition(benchmark::State& state)
{
    LongOrder order(state);
    order.open();
    measure(
        state, [&] { order.add(); }, [&] { order.removeAdded(); });
    order.leave();
}
ON_LARGE(storeLastPosition);

void openOrder(benchmark::State& state)
{
    LongOrder order(state);
    measure(
        state, [&] { order.open(); }, [&] { order.leave(); });
}
ON_LARGE(openOrder);

void closeOrder(benchmark::State& state, int key)
{
    LongOrder order(state);
    order.open();
    measure(
        state, [&] { order.desk.key(key); }, [&] { order.open(); });
    order.leave();
}
void saveOrder(benchmark::State& state) { closeOrder(state, Key::F10); }
void cancelOrder(benchmark::State& state) { closeOrder(state, Key::Esc); }
ON_LARGE(saveOrder);
ON_LARGE(cancelOrder);

// Every position differs from its copy: in its price alone, or in the goods that it holds.
void cancelChanged(benchmark::State& state, text change)
{
    LongOrder order(state);
    const auto openAndChange = [&] {
        order.open();
        order.desk.company.db.execute("update POZYCJA_ZAMOWIENIA set " + std::string(change) + " where ID_ZAMOWIENIA={}", order.id);
    };
    openAndChange();
    measure(
        state, [&] { order.desk.key(Key::Esc); }, openAndChange);
    order.leave();
}
void cancelRepriced(benchmark::State& state) { cancelChanged(state, "NARZUT = -5"); }
void cancelRaised(benchmark::State& state) { cancelChanged(state, "ZAMOWIONO = ZAMOWIONO + 1"); }
ON_LARGE(cancelRepriced);
ON_LARGE(cancelRaised);

// From F10 in the choice of positions until all are on the issue: 250 ms.
void realizeOrder(benchmark::State& state)
{
    LongOrder order(state);
    Desk& desk = order.desk;
    const std::string number = desk.company.db.value<std::string>("select NUMER from ZAMOWIENIE where ID_ZAMOWIENIA={}", order.id);
    ref issue;
    const auto choose = [&] {
        issue = desk.company.open(sample::type::WZ, {.contractor = sample::customer});
        desk.open([&] { REALIZACJAZAMOWIEN(issue, TODAY(), WarehouseOrCommercial::warehouse, sample::customer, RealizedAs::issue); });
        desk.choose(number);
        desk.key(Key::Enter);
    };
    choose();
    measure(
        state, [&] { desk.key(Key::F10); },
        [&] {
            if (desk.company.positions(issue).size() != 499) throw std::logic_error("The order was not realized: " + desk.question());
            desk.company.cancel(issue);
            choose();
        });
    desk.key(Key::Esc);
}
ON_LARGE(realizeOrder);

}
