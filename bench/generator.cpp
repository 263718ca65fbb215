// Orders to suppliers through the generator's window, and a large order through the clipboard.
#include "bench/largedesk.hpp"
#include "dokument/orders.hpp"
#include <chrono>
#include <ctime>

namespace {
const std::string generated = " from ZAMOWIENIE where NR_ZAMOWIENIA_KLIENTA like 'wygenerowane%'";

// For what is too long to repeat: every iteration reports this one run.
void measureOnce(benchmark::State& state, const std::function<void()>& work)
{
    const auto start = std::chrono::steady_clock::now();
    const std::clock_t processorAtStart = std::clock();
    work();
    const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;
    state.counters["cpu_ms"] = 1000.0 * double(std::clock() - processorAtStart) / CLOCKS_PER_SEC;
    for (auto _ : state) state.SetIterationTime(taken.count());
}

void generate(benchmark::State& state, text formula, text proposal)
{
    Desk& desk = deskFor(state);
    Server& db = desk.company.db;
    db.execute("update ARTYKUL set ID_DOSTAWCY_PREFEROWANEGO = {}", sample::supplier);
    db.execute("delete" + generated);
    db.run("pragma wal_checkpoint(truncate)");
    desk.open(GENZAM);
    desk.key(Key::Ctrl + 'U');
    desk.pick("Proponuj dostawców", proposal);
    desk.press("określonego wzoru obliczenia ilości");
    desk.fill("Wzór na ilość", formula);
    measureOnce(state, [&] { desk.press("Generuj zamówienia"); });
    state.counters["positions"] =
        db.value<int>("select count(*) from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA in (select ID_ZAMOWIENIA" + generated + ")");
}

void everyArticle(benchmark::State& state) { generate(state, "10+PROGNOZA+ZAM_ODBIORCY", "ostatnio dostarczających"); }
ON_BOTH(everyArticle);

void clipboardOfEveryArticle(benchmark::State& state)
{
    Desk& desk = deskFor(state);
    desk.run([&] {
        for (auto [order] : desk.company.db.select<ref>("select ID_ZAMOWIENIA" + generated)) SCHOWEKPOZYCJI("C", order, "ZAM", true);
    });
    measureOnce(state, [&] { desk.open([] { SCHOWEKPOZYCJI("V", 0, "ZAM"); }); });
    desk.key(Key::Esc);
}
ON_BOTH(clipboardOfEveryArticle);

void awaitedFromCheapest(benchmark::State& state) { generate(state, "ZAM_ODBIORCY", "najtańszych z najszybszych"); }
ON_BOTH(awaitedFromCheapest);
}
