// Timing one step of a person at a window.
//
// Machines differ, so the bounds hold for the counter `keys`: the step's processor time beside that of a bare statement of the same run,
// which took 16 ms where they were set. 1 is what a key may take, 3 a page (50 ms), 25 the totals of everything (400 ms).
#pragma once
#include "bench/trial.hpp"
#include "platform/engine/server.hpp"
#include <algorithm>
#include <benchmark/benchmark.h>
#include <chrono>
#include <ctime>

inline std::clock_t bareStatement()
{
    std::clock_t least = CLOCKS_PER_SEC;
    for (int again = 0; again < 5; ++again) {
        const std::clock_t from = std::clock();
        database().run("with recursive n(i) as (select 1 union all select i + 1 from n where i < 110000) select sum(i) from n");
        least = std::min(least, std::clock() - from);
    }
    return least;
}

// Times `step` alone; `back` undoes it. The counters are the processor time of all threads, which a busy machine hardly changes.
template <class Step, class Back> void measure(benchmark::State& state, Step step, Back back)
{
    const std::clock_t bare = bareStatement();
    std::clock_t worked = 0;
    for (auto _ : state) {
        const auto from = std::chrono::steady_clock::now();
        worked -= std::clock();
        step();
        worked += std::clock();
        state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - from).count());
        back();
    }
    state.counters["work_ms"] = {1000.0 * double(worked) / CLOCKS_PER_SEC, benchmark::Counter::kAvgIterations};
    state.counters["keys"] = {double(worked) / double(bare), benchmark::Counter::kAvgIterations};
}
#define TIMED ->UseManualTime()->Iterations(unlessTrial(20))->Unit(benchmark::kMillisecond)
