// 50 000 open orders, a quarter of them one customer's: a page should take 50 ms (3 keys), a key 16.
#include "bench/largedesk.hpp"
#include "dokument/orders.hpp"
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/orders.hpp"
#include "platform/tables/artykul.hpp"

namespace {

// The newest orders, as if nothing had been realized of them.
Desk& deskWithOpenOrders(benchmark::State& state)
{
    Desk& desk = deskFor(state);
    static bool opened = false;
    if (std::exchange(opened, true)) return desk;
    const int from = large::documents / 2;
    const ref order = large::firstDocument + from, position = large::firstPosition + from * large::positionsOfDocument;
    Server& db = desk.company.db;
    db.execute("delete from TABELA_POWIAZAN_ZAMOWIEN where ID_ZAMOWIENIA >= {}", order);
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ID_POZ_ZAM = null where ID_POZ_ZAM >= {}", position);
    db.execute("update POZYCJA_ZAMOWIENIA set ZREALIZOWANO = 0 where ID_ZAMOWIENIA >= {}", order);
    db.execute("update ZAMOWIENIE set STAN_REALIZ = 'N' where ID_ZAMOWIENIA >= {}", order);
    return desk;
}

void filtered(benchmark::State& state, text criterion)
{
    Desk& desk = deskWithOpenOrders(state);
    Record(GLOFZ).field(criterion.substr(0, criterion.find('='))).set(std::string(criterion.substr(criterion.find('=') + 1)));
    measure(
        state, [&] { desk.open(ZAMOWIENIE_BRW); }, [&] { desk.key(Key::Esc); });
    clearOrderCriteria();
}
ON_LARGE(filtered, "STANZAM=N");
ON_LARGE(filtered, "FLAGAPRZETERM=1");
ON_LARGE(filtered, "CZESCOWOGOTOWEDOREALIZ=1");
ON_LARGE(filtered, "CALEGOTOWEDOREALIZ=1");
ON_LARGE(filtered, "ASORTYMENT=1000");

void key(benchmark::State& state, void (*window)(), int there, int back)
{
    Desk& desk = deskWithOpenOrders(state);
    desk.open(window);
    measure(
        state, [&] { desk.key(there); }, [&] { desk.key(back); });
    desk.key(Key::Esc);
}
void ordersOfBusiestArticle()
{
    ART.read(large::busiestArticle);
    HISTORIAZAMOWIENASORT(1);
}
ON_LARGE(key, ZAMOWIENIE_BRW, Key::Ctrl + Key::End, Key::Ctrl + Key::Home);
ON_LARGE(key, ordersOfBusiestArticle, Key::Ctrl + Key::End, Key::Ctrl + Key::Home);

void chooseForRealization(benchmark::State& state)
{
    Desk& desk = deskWithOpenOrders(state);
    const auto open = [] {
        Zamowienie_Select(RealizedAs::issue, RealizationMode::chosen, {ref(), WarehouseOrCommercial::warehouse}, large::bigCustomer);
    };
    measure(
        state, [&] { desk.open(open); }, [&] { desk.key(Key::Esc); });
}
ON_LARGE(chooseForRealization);

// Of the order that has the busiest article.
void procedures(benchmark::State& state, const char* there, const char* back)
{
    Server& db = deskWithOpenOrders(state).company.db;
    const ref order = db.value<ref>(
        "select max(ID_ZAMOWIENIA) from POZYCJA_ZAMOWIENIA where ID_ARTYKULU = {} and TYP = Zamowienie::fromCustomer and ZREALIZOWANO = 0",
        large::busiestArticle);
    const auto call = [&](const char* name) { db.call(name, order, sample::administrator, sample::company, "Y"); };
    measure(
        state, [&] { call(there); }, [&] { call(back); });
}
ON_LARGE(procedures, "WU_UstawStanZamowien", "WU_PrzywrocStanZamowien");

}
