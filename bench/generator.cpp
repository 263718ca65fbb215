// Orders to suppliers for every article of the warehouse, through the generator's window.
#include "bench/largedesk.hpp"
#include "dokument/orders.hpp"
#include <chrono>

namespace {
void generateForAll(benchmark::State& state)
{
    Desk& desk = deskFor(state);
    Server& db = desk.company.db;
    db.execute("update ARTYKUL set ID_DOSTAWCY_PREFEROWANEGO = {}", sample::supplier);
    desk.open(GENZAM);
    desk.press("określonego wzoru obliczenia ilości");
    desk.fill("Wzór na ilość", "10+PROGNOZA+ZAM_ODBIORCY");
    const auto start = std::chrono::steady_clock::now();
    desk.press("Generuj zamówienia");  // too long to repeat: every iteration reports this one run
    const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;
    for (auto _ : state) state.SetIterationTime(taken.count());
    const std::string generated = " from ZAMOWIENIE where NR_ZAMOWIENIA_KLIENTA like 'wygenerowane%'";
    state.counters["orders"] = db.value<int>("select count(*)" + generated);
    state.counters["positions"] =
        db.value<int>("select count(*) from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA in (select ID_ZAMOWIENIA" + generated + ")");
}
ON_BOTH(generateForAll);
}
