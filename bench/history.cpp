// The history of an article with 100 000 movements: a page by date should take 5 ms, other orders and the summary 150 ms.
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

}
