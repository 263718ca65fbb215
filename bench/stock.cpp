// Storing a position and approving an issue on 50 000 articles and a million past positions, each beside the bare statements
// that it cannot do without. An approval waits for the disk: its own work is the CPU column.
#include "bench/bulk.hpp"
#include "platform/procedures/warehouse/calls.hpp"
#include <benchmark/benchmark.h>
#include <utility>

using namespace sample;

namespace {
constexpr int positionsOfIssue = 100;

BulkCompany& bulk()
{
    static BulkCompany made;
    return made;
}

ref nextArticle()
{
    static int turn = 0;
    return BulkCompany::firstArticle + ++turn * std::int64_t(4999) % bulk().articles;
}

ref filledIssue()
{
    ref issue = bulk().open(type::WZ);
    for (int i = 0; i < positionsOfIssue; ++i) bulk().add(issue, {nextArticle()});
    return issue;
}

// In issues of the usual size, each approved apart from the timing.
template <void (*store)(Server&, ref issue, ref article)> void positions(benchmark::State& state)
{
    ref issue = bulk().open(type::WZ);
    int stored = 0;
    for (auto _ : state) {
        store(bulk().db, issue, nextArticle());
        if (++stored % positionsOfIssue) continue;
        state.PauseTiming();
        bulk().approve(std::exchange(issue, bulk().open(type::WZ)));
        state.ResumeTiming();
    }
    bulk().approve(issue);
}

void byProcedure(Server& db, ref issue, ref article)
{
    db.query(call(QZ_ZatwierdzPozycje{.document = issue,
                                      .article = article,
                                      .direction = "R",
                                      .articleKind = "T",
                                      .unit = "szt",
                                      .factor = 1,
                                      .quantity = 1,
                                      .vatCode = "23",
                                      .net = 15,
                                      .gross = 18.45,
                                      .discountSign = 2,
                                      .documentDiscountSign = 2,
                                      .withdrawal = "FIFO",
                                      .isNew = 1,
                                      .day = TODAY(),
                                      .valuation = "S",
                                      .priceSource = "k"}));
}

void bare(Server& db, ref issue, ref article)
{
    db.atomic([&] {
        ref delivery = db.value<ref>("select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_ARTYKULU = {} and POZ_PRZYCHODU_OK"
                                     " and POZ_PRZYCHODU_OK = 1 and ILOSC > WYDANO order by DATA limit 1",
                                     article);
        db.execute("insert into POZYCJA_DOKUMENTU_MAGAZYNOWEGO (ID_DOK_MAGAZYNOWEGO, ID_ARTYKULU, DATA, RODZAJ_POZYCJI, RODZAJ_ARTYKULU,"
                   " ILOSC, CENA_NETTO, CENA_BRUTTO, FLAGA_STANU) values ({}, {}, {}, 'R', 'T', 1, 15, 18.45, 1)",
                   issue, article, TODAY());
        db.execute("insert into TABELA_POWIAZAN_POZYCJI (ID_POZ_DOK_ROZCH, ID_POZ_DOK_PRZYCH, ILOSC) values ({}, {}, 1)", db.lastId(),
                   delivery);
        db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set WYDANO = WYDANO + 1 where ID_POZ_DOK_MAG = {}", delivery);
        db.execute("update ARTYKUL set ILOSC_EDYTOWANA = ILOSC_EDYTOWANA + 1 where ID_ARTYKULU = {}", article);
    });
}
BENCHMARK(positions<byProcedure>)->Name("storePosition")->Iterations(unlessTrial(3000))->Unit(benchmark::kMicrosecond);
BENCHMARK(positions<bare>)->Name("storePosition/bare")->Iterations(unlessTrial(3000))->Unit(benchmark::kMicrosecond);

template <void (*finish)(ref issue)> void issues(benchmark::State& state)
{
    for (auto _ : state) {
        state.PauseTiming();
        ref issue = filledIssue();
        state.ResumeTiming();
        finish(issue);
    }
}

void approve(ref issue) { bulk().approve(issue); }
void cancel(ref issue) { bulk().cancel(issue); }

void approveBare(ref issue)
{
    Server& db = bulk().db;
    db.atomic([&] {
        const std::string ofIssue = sqlText(" where ID_DOK_MAGAZYNOWEGO = {}", issue);
        db.commitDurably();
        db.execute("update DOKUMENT_MAGAZYNOWY set FLAGA_STANU = EditState::atRest, SEMAFOR = null" + ofIssue);
        db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set FLAGA_STANU = EditState::atRest" + ofIssue);
        db.execute("update ARTYKUL set STAN = STAN - 1, ILOSC_EDYTOWANA = ILOSC_EDYTOWANA - 1"
                   " where ID_ARTYKULU in (select ID_ARTYKULU from POZYCJA_DOKUMENTU_MAGAZYNOWEGO"
                   + ofIssue + ")");
        db.execute("insert into HISTORIA_MAGAZYNU (ID_ARTYKULU, ID_POZYCJI, ID_DOKUMENTU, RODZAJ, NUMER, DATA, ILOSC, ILOSC2)"
                   " select ID_ARTYKULU, ID_POZ_DOK_MAG, ID_DOK_MAGAZYNOWEGO, 'R', '<auto>', DATA, ILOSC, ILOSC"
                   " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO"
                   + ofIssue);
    });
}

void changeOnePosition(ref issue)
{
    bulk().approve(issue);
    bulk().change(issue);
    bulk().setQuantity(bulk().positions(issue)[0], 2);
    bulk().approve(issue);
}
BENCHMARK(issues<approve>)->Name("approveIssue")->Iterations(unlessTrial(30))->Unit(benchmark::kMillisecond);
BENCHMARK(issues<approveBare>)->Name("approveIssue/bare")->Iterations(unlessTrial(30))->Unit(benchmark::kMillisecond);
BENCHMARK(issues<changeOnePosition>)->Name("approveIssueAndItsChange")->Iterations(unlessTrial(30))->Unit(benchmark::kMillisecond);
BENCHMARK(issues<cancel>)->Name("cancelIssue")->Iterations(unlessTrial(30))->Unit(benchmark::kMillisecond);

void deliveriesOfArticle(benchmark::State& state)
{
    Server& db = bulk().db;
    for (auto _ : state)
        if (db.query("select * from HX_Func_RozchodyDostaw({}, {})", nextArticle(), TODAY()).empty()) state.SkipWithError("no delivery");
}
BENCHMARK(deliveriesOfArticle)->Iterations(unlessTrial(200))->Unit(benchmark::kMicrosecond);
}
