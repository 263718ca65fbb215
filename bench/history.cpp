// The history of an article with 100 000 movements: a page by date should take 5 ms, in other orders and with the summary 50 ms (3 keys).
#include "bench/largedesk.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/tables/artykul.hpp"

namespace {

void key(benchmark::State& state, text order, int there, int back)
{
    Desk& desk = deskFor(state);
    desk.open([] {
        ART.read(large::busiestArticle);
        HISTORIA_ARTYKULU_BRW(large::bigCustomer);
    });
    desk.pick("Sortuj wg", order);
    measure(
        state, [&] { desk.key(there); }, [&] { desk.key(back); });
    desk.pick("Sortuj wg", "data");
    desk.key(Key::Esc);
}
ON_LARGE(key, "data", Key::End, Key::Home);
ON_LARGE(key, "data", Key::Shift + Key::F7, Key::Ctrl + Key::F7);
ON_LARGE(key, "zysk", Key::End, Key::Home);
ON_LARGE(key, "kontrahent", Key::End, Key::Home);
ON_LARGE(key, "data", Key::Ctrl + 'S', Key::Esc);

void sorting(benchmark::State& state, text order)
{
    Desk& desk = deskFor(state);
    desk.open([] {
        ART.read(large::busiestArticle);
        HISTORIA_ARTYKULU_BRW(0);
    });
    const auto back = [&] {
        desk.pick("Sortuj wg", "data");
        desk.company.db.run("update ARTYKUL set STAN = STAN where ID_ARTYKULU = 1");  // so that no page is kept
    };
    measure(
        state, [&] { desk.pick("Sortuj wg", order); }, back);
    desk.key(Key::Esc);
}
ON_LARGE(sorting, "numer");
ON_LARGE(sorting, "zysk");
ON_LARGE(sorting, "kontrahent");

}
