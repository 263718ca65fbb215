// A transfer of 5,000 lines into another warehouse, whose articles and receipt it makes, and the approval of a receipt that was
// deferred. `times_bare` compares with as many bare positions: sending should take up to 20 times as long, receiving 4 times.
#include "bench/bare.hpp"
#include "bench/bulk.hpp"
#include "bench/timing.hpp"

using namespace sample;

namespace {
constexpr int lines = 5000, runs = 4;

BulkCompany& bulk()
{
    static BulkCompany made;
    return made;
}

ref filled()
{
    ref transfer;
    bulk().db.atomic([&] {
        transfer = bulk().open(type::MW);
        for (int i = 0; i < lines; ++i) bulk().add(transfer, {BulkCompany::firstArticle + i * std::int64_t(7)});
    });
    return transfer;
}

void compare(benchmark::State& state)
{
    state.counters["times_bare"] = state.counters["work_ms"].value / runs / barePositions(bulk().db, lines);
}

void send(benchmark::State& state)
{
    const bool deferred = state.range(0) == 1;
    bulk().approve(filled(), deferred);  // the first one makes the articles
    ref next = filled();
    measure(
        state, [&] { bulk().approve(next, deferred); }, [&] { next = filled(); });
    bulk().cancel(next);
    compare(state);
}

void receive(benchmark::State& state)
{
    ref receipt;
    const auto prepare = [&] {
        const ref sent = filled();
        bulk().approve(sent, true);
        receipt = bulk().db.value<ref>("select ID_MM from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {}", sent);
    };
    prepare();
    measure(
        state, [&] { bulk().db.call("HX_ZatwierdzOdlozonyMP", company, receipt, administrator, ref(), TODAY(), 1); }, prepare);
    compare(state);
}
#define FEW ->UseManualTime()->Iterations(runs)->Unit(benchmark::kMillisecond)
BENCHMARK(send)->Arg(0)->Arg(1) FEW;
BENCHMARK(receive) FEW;
}
