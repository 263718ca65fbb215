// Timing one step of a person at a window.
#pragma once
#include <benchmark/benchmark.h>
#include <chrono>
#include <ctime>

// Times `step` alone; `back` undoes it. The counter is the processor time of all threads, which a busy machine hardly changes.
template <class Step, class Back> void measure(benchmark::State& state, Step step, Back back)
{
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
}
#define TIMED ->UseManualTime()->Iterations(20)->Unit(benchmark::kMillisecond)
