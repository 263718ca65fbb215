// A transfer of 5,000 lines into another warehouse, whose articles and receipt it makes, and the approval of a receipt that was
// deferred: 65 `keys` at most, a second where the bounds were set.
#include "bench/bulk.hpp"
#include "bench/timing.hpp"

using namespace sample;

namespace {
const int lines = unlessTrial(5000, 70);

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
        for (int i = 0; i < lines; ++i) bulk().add(transfer, {BulkCompany::firstArticle + i * std::int64_t(7), 2});
    });
    return transfer;
}

void send(benchmark::State& state)
{
    const bool deferred = state.range(0) == 1;
    bulk().approve(filled(), deferred);  // the first one makes the articles
    ref next = filled();
    measure(
        state, [&] { bulk().approve(next, deferred); }, [&] { next = filled(); });
    bulk().cancel(next);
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
}

// One piece of each line did not arrive and goes back.
void receiveLess(benchmark::State& state)
{
    ref receipt;
    const auto prepare = [&] {
        const ref sent = filled();
        bulk().approve(sent, true);
        receipt = bulk().db.value<ref>("select ID_MM from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {}", sent);
        bulk().change(receipt);
        bulk().db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ILOSC = ILOSC - 1 where ID_DOK_MAGAZYNOWEGO = {}", receipt);
    };
    prepare();
    measure(
        state, [&] { bulk().approve(receipt); }, prepare);
    bulk().cancel(receipt);
}
#define FEW ->UseManualTime()->Iterations(unlessTrial(4))->Unit(benchmark::kMillisecond)
BENCHMARK(send)->Arg(0)->Arg(1) FEW;
BENCHMARK(receive) FEW;
BENCHMARK(receiveLess) FEW;
}
