// The check of the whole database on the large company: how long it takes, and that the bulk rows pass it.
#include "bench/largecompany.hpp"
#include <benchmark/benchmark.h>

namespace {
void wholeCheck(benchmark::State& state)
{
    copyCompaniesFrom(large::file());
    Company company;
    for (auto _ : state)
        if (auto found = inconsistencies(company.db); !found.empty()) state.SkipWithError(found[0].c_str());
}
BENCHMARK(wholeCheck)->Iterations(1)->Unit(benchmark::kSecond);
}
