// Timing keys through the real windows, on the large company and on the sample one beside it.
//
//   void nextPage(benchmark::State& state)
//   {
//       Desk& desk = deskFor(state);
//       desk.open(ARTYKUL_BRW);
//       measure(state, [&] { desk.key(Key::PageDown); }, [&] { desk.key(Key::PageUp); });
//       desk.key(Key::Esc);
//   }
//   ON_BOTH(nextPage);  // or ON_LARGE; further arguments are passed on after the state
#pragma once
#include "bench/largecompany.hpp"
#include "bench/timing.hpp"
#include "platform/desk/desk.hpp"
#include <algorithm>

enum class Size { sample, large };

// The desk stays for the next benchmark of the same size, with all that was done at it; so each closes its windows.
inline Desk& deskAt(Size size)
{
    const std::string original = size == Size::large ? large::file() : "";
    static std::optional<Desk> desk;
    static Size present;
    if (desk && present == size) return *desk;
    desk.reset();
    copyCompaniesFrom(original);
    present = size;
    return desk.emplace();
}
inline bool isLarge(const benchmark::State& state) { return Size(state.range(0)) == Size::large; }
inline Desk& deskFor(const benchmark::State& state) { return deskAt(Size(state.range(0))); }

// Only one desk can stand at a time, and a large one takes seconds to set up: so all of one size run before those of the other.
// The benchmarks are handed over when `main` asks for them.
class SizedBenchmarks {
public:
    using Body = std::function<void(benchmark::State&)>;
    static bool add(std::string name, std::initializer_list<Size> sizes, const Body& body)
    {
        for (Size size : sizes) waiting.push_back({name + (size == Size::large ? "/large" : "/sample"), size, body});
        return true;
    }
    static int run(int count, char** arguments)
    {
        std::ranges::stable_sort(waiting, {}, &Entry::size);
        for (const Entry& one : waiting) benchmark::RegisterBenchmark(one.name.c_str(), one.body)->Arg(int(one.size)) TIMED;
        benchmark::Initialize(&count, arguments);
        benchmark::RunSpecifiedBenchmarks();
        return 0;
    }
private:
    struct Entry {
        std::string name;
        Size size;
        Body body;
    };
    static inline std::vector<Entry> waiting;
};
int main(int count, char** arguments) { return SizedBenchmarks::run(count, arguments); }

#define SIZED_NAME_(LINE) sized##LINE
#define SIZED_NAME(LINE) SIZED_NAME_(LINE)
#define ON_SIZES(SIZES, BODY, ...)                                                                                                         \
    static const bool SIZED_NAME(__COUNTER__) = SizedBenchmarks::add(                                                                      \
        #BODY __VA_OPT__("(" #__VA_ARGS__ ")"), SIZES, [](benchmark::State& state) { BODY(state __VA_OPT__(, ) __VA_ARGS__); })
inline const std::initializer_list<Size> bothSizes = {Size::sample, Size::large};
#define ON_BOTH(...) ON_SIZES(bothSizes, __VA_ARGS__)
#define ON_LARGE(...) ON_SIZES({Size::large}, __VA_ARGS__)
