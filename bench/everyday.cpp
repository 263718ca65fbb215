// The keys of a working day, on the sample company and on the large one.
#include "bench/largedesk.hpp"
#include "kontrahent/articles.hpp"

namespace {

void openArticles(benchmark::State& state)
{
    Desk& desk = deskFor(state);
    measure(
        state, [&] { desk.open(ARTYKUL_BRW); }, [&] { desk.key(Key::Esc); });
}
ON_BOTH(openArticles);

}
