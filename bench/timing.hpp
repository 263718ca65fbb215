// Timing one step of a person at a window.
#pragma once
#include <benchmark/benchmark.h>
#include <chrono>

// Times `step` alone; `back` undoes it.
template <class Step, class Back> void measure(benchmark::State& state, Step step, Back back)
{
    for (auto _ : state) {
        auto from = std::chrono::steady_clock::now();
        step();
        state.SetIterationTime(std::chrono::duration<double>(std::chrono::steady_clock::now() - from).count());
        back();
    }
}
#define TIMED ->UseManualTime()->Iterations(20)->Unit(benchmark::kMillisecond)
