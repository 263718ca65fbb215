// Pages of a list at every node of the tree beside it.
#pragma once
#include "bench/timing.hpp"
#include "platform/desk/desk.hpp"
#include "platform/tables/globals.hpp"
#include <ctime>
#include <fmt/format.h>

inline double millisecondsOf(const std::function<void()>& work)
{
    const auto start = std::clock();
    work();
    return 1000.0 * double(std::clock() - start) / CLOCKS_PER_SEC;
}

// Times the step to the next node, which reads its page; tells the slowest node, and the slowest jump to an end of its list.
inline void measureEveryNode(benchmark::State& state, Desk& desk, const Queue<TreeNode>& nodes, text tree)
{
    std::vector<double> pages(nodes.size(), 1e9), ends = pages;
    for (auto _ : state) {
        desk.choose(CLIP(nodes[0].NAZWA), tree);
        for (std::size_t node = 0; node < pages.size(); ++node) {
            pages[node] = std::min(pages[node], millisecondsOf([&] { desk.key(node ? Key::Down : Key::Home); }));
            desk.key(Key::Tab);
            ends[node] = std::min(ends[node], millisecondsOf([&] { desk.key(Key::Ctrl + Key::End); }));
            desk.key(Key::Ctrl + Key::Home);
            desk.key(Key::Shift + Key::Tab);
        }
        state.SetIterationTime(std::ranges::max(pages) / 1000);
    }
    const auto slowest = std::ranges::max_element(pages);
    state.counters["slowest_node_ms"] = *slowest;
    state.counters["slowest_end_ms"] = std::ranges::max(ends);
    state.SetLabel(fmt::format("{} {}", slowest - pages.begin() + 1, CLIP(nodes[std::size_t(slowest - pages.begin())].NAZWA)));
}
