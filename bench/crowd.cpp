// Windows and positions while exactly four other programs issue documents in the same company. Nobody waits for them longer than for a write,
// so `keys` should be those of everyday.cpp; the time beside them holds the waiting too.
#include "bench/largedesk.hpp"
#include "dokument/frame.hpp"
#include "dokument/warehouse.hpp"
#include "kontrahent/articles.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include <array>
#include <climits>
#include <unistd.h>

namespace {

std::string barcodeOf(int n) { return fmt::format("20{:011}", std::int64_t(large::stockedArticle(n) - large::firstArticle)); }

// They start before this program has a thread or a database, and end with it.
class OtherPrograms {
public:
    static constexpr int count = 4;
    OtherPrograms()
    {
        if (pipe(ends.data()) != 0) throw std::runtime_error("pipe");
        for (int program = 0; program < count; ++program)
            if (fork() == 0) {
                work(program);
                _exit(0);
            }
    }
    void enter(const std::string& file)
    {
        std::array<char, PIPE_BUF> path{};
        file.copy(path.data(), path.size() - 1);
        for (int program = 0; program < count; ++program)
            if (write(ends[1], path.data(), path.size()) != ssize_t(path.size())) throw std::runtime_error("write");
    }
private:
    void work(int program)
    {
        close(ends[1]);
        const pid_t parent = getppid();
        std::array<char, PIPE_BUF> path{};
        if (read(ends[0], path.data(), path.size()) <= 0) return;
        useDatabase(std::make_unique<Server>(path.data()));
        sample::Clerk clerk(database());
        for (int article = program * 1000; getppid() == parent; usleep(100'000))
            clerk.issue({{large::stockedArticle(++article % 5000), 1}, {large::stockedArticle(++article % 5000), 1}});
    }
    std::array<int, 2> ends{};
} others;

Desk& crowdedDesk(benchmark::State& state)
{
    Desk& desk = deskFor(state);
    static const bool entered = (others.enter(desk.company.file()), true);
    benchmark::DoNotOptimize(entered);
    return desk;
}

void opening(benchmark::State& state, void (*window)())
{
    Desk& desk = crowdedDesk(state);
    measure(
        state, [&] { desk.open(window); }, [&] { desk.key(Key::Esc); });
}
void documents() { DOKUMENT_MAGAZYNOWY_BRW("1"); }
ON_LARGE(opening, documents);
ON_LARGE(opening, ARTYKUL_BRW);

void positions(benchmark::State& state)
{
    Desk& desk = crowdedDesk(state);
    desk.open([] {
        DOKMAG.ID_DOK_MAGAZYNOWEGO = 0;
        POZYCJE_DOKUMENTU_MAGAZYNOWEGO_BRW(FormMode::create, 0, {.type = "WZ", .contractor = large::bigCustomer});
    });
    int line = 0;
    measure(
        state, [&] { desk.scan(barcodeOf(++line * 7)); }, [] {});
    state.counters["issued_by_others"] = desk.company.db.value<double>(
        "select count(*) from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO >= {}", large::firstDocument + large::documents);
    while (desk.windows() > 0) {
        desk.key(Key::Esc);
        if (desk.box()) desk.answer("", "Nie");
    }
}
ON_LARGE(positions);

}
