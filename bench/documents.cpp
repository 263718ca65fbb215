// The list of warehouse documents over a thousand and over a million, from the key to the rows on the screen, each step beside
// the bare statement for as many rows. Filling the larger company takes about a minute.
#include "bench/bulk.hpp"
#include "dokument/frame.hpp"
#include "dokument/warehouse.hpp"
#include "platform/desk/desk.hpp"
#include "platform/engine/body.hpp"
#include "platform/engine/tokens.hpp"
#include "platform/services/marks.hpp"
#include <benchmark/benchmark.h>
#include <fmt/format.h>

namespace {

constexpr auto documents = "Data VAT", kinds = "Rodzaje dokumentów", sortBox = "Sortuj wg";
constexpr int rowsOfPage = 45, rowsAround = 70;

// Only one desk can stand at a time, so the steps are registered size by size.
struct Office {
    explicit Office(int size) : rows(desk.company.db, size / BulkRows::positionsOfArticle, 1) {}
    static Office& of(int size)
    {
        static std::optional<Office> present;
        if (!present || present->rows.documents() != size) present.emplace(size);
        return *present;
    }
    ref documentAt(double share) const { return BulkRows::firstDocument + int(rows.documents() * share); }
    std::string numberAt(double share) const { return fmt::format("A {:07}", std::int64_t(documentAt(share))); }
    void openList()
    {
        desk.open([] { DOKUMENT_MAGAZYNOWY_BRW("1"); });
    }
    void goTo(double share)
    {
        desk.pick(sortBox, "numer");
        desk.fill("Szukaj", numberAt(share));
        desk.key(Key::Enter);
        desk.pick(sortBox, "data");
    }
    Desk desk;
    BulkRows rows;
};

using Action = std::function<void(Office&)>;
struct Step {
    std::string name;
    Action prepare, timed;                        // in an open list, sorted by date and standing in its middle
    std::string condition = "1", order = "DATA";  // of the bare statement
    int rows = rowsAround;
};

Action pressing(int key)
{
    return [key](Office& office) { office.desk.key(key); };
}
Action sortingBy(text order)
{
    return [order](Office& office) { office.desk.pick(sortBox, order); };
}
Action choosing(text node)
{
    return [node](Office& office) { office.desk.choose(node, kinds); };
}
Action inMenuOf(text button, text item)
{
    return [button, item](Office& office) {
        office.desk.press(button);
        office.desk.menu(item);
    };
}
void nothing(Office&) {}

void threeScreensDown(Office& office)
{
    for (int screen = 0; screen < 3; ++screen) office.desk.key(Key::PageDown);
}

void standLateInLastYear(Office& office)
{
    office.goTo(0.91);
    inMenuOf("Wariantowy filtr dat.", "poprzedni rok")(office);
}

void markThree(Office& office)
{
    office.desk.run([&] {
        for (double share : {0.1, 0.5, 0.9}) ZAZNACZSQL(MarkKind::warehouseDocuments, office.documentAt(share));
    });
    office.desk.key(Key::F5);
}

std::vector<Step> steps()
{
    const auto overdue = [](Office& office) { office.desk.press("Dokumenty magazynowe po terminie wystawienia dokumentu handlowego."); };
    const auto jump = [](Office& office) { office.desk.fill("Szukaj", office.numberAt(0.25)); };
    const std::string today = std::to_string(Company::today());
    return {
        {"firstPage", nothing, pressing(Key::Home), "1", "DATA", rowsOfPage},
        {"lastPage", nothing, pressing(Key::End), "1", "DATA desc", rowsOfPage},
        {"nextPage", nothing, threeScreensDown, "DATA>" + today + "-1500", "DATA", rowsOfPage},
        {"jumpToNumber", sortingBy("numer"), jump, "NUMER>='A 0001250'", "NUMER"},
        {"sortByNumber", nothing, sortingBy("numer"), "NUMER>='A 0001500'", "NUMER"},
        {"sortByContractor", nothing, sortingBy("kontrahent"), "KONTRAHENT>='M'", "KONTRAHENT"},
        {"sortByValue", nothing, sortingBy("kwota"), "WARTOSC_NETTO>=5000", "WARTOSC_NETTO"},
        {"sortByBarcode", nothing, sortingBy("kod kreskowy"), "1", "KOD_KRESKOWY"},
        {"filterContractor", nothing, pressing(Key::Shift + Key::F7), "ID_KONTRAHENTA=7"},
        {"filterCommonType", nothing, choosing("WZ-Wydanie"), "ID_TYPU=2"},
        {"filterRareType", nothing, choosing("RW-Rozchód"), "ID_TYPU=7"},
        {"filterPackaging", nothing, choosing("Rozliczenie opakowań"), "RODZAJ_DOKUMENTU='RO'"},
        {"filterDeferred", nothing, choosing("Przychód odłożony w czasie"), "TRYBREJESTRACJI and TRYBREJESTRACJI=Registration::deferred"},
        {"filterCorrections", nothing, choosing("Dokumenty korygujące"), "DOK_KOREKTY=1"},
        {"filterLastYear", nothing, inMenuOf("Wariantowy filtr dat.", "poprzedni rok"), "DATA between " + today + "-530 and " + today},
        {"nextPageLateInYear", standLateInLastYear, threeScreensDown, "DATA>" + today + "-180", "DATA", rowsOfPage},
        {"filterBlocked", nothing, inMenuOf("Dokumenty zablokowane.", "Pokaż zablokowane"), "DOK_ZABLOKOWANY and DOK_ZABLOKOWANY=1"},
        {"filterOverdue", nothing, overdue, "ID_DOKUMENTU_HANDLOWEGO is null and DATA_DH_WYMAGANA and DATA_DH_WYMAGANA<" + today},
        {"filterReceipts", nothing, choosing("Przychód"), "PRZYCHOD and DATA>" + today + "-1460"},
        {"filterIssues", nothing, choosing("Rozchód"), "ROZCHOD=1 and DATA>" + today + "-1460"},
        {"filterStocktaking", nothing, choosing("Inwentaryzacja"), "RODZAJ_DOKUMENTU='REM'"},
        {"filterUnregistered", nothing, choosing("Dokumenty nierejestrowane"),
         "TRYBREJESTRACJI and TRYBREJESTRACJI=Registration::unregistered"},
        {"filterMarked", markThree, pressing(Key::Shift + Key::F5), "ID_DOK_MAGAZYNOWEGO in (1100,1500,1900)", "DATA"}};
}

template <class Work> double secondsOf(Work work)
{
    auto from = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - from).count();
}

void inWindow(benchmark::State& state, int size, const Step& step)
{
    Office& office = Office::of(size);
    Desk& desk = office.desk;
    office.openList();
    for (auto _ : state) {
        office.goTo(0.5);
        step.prepare(office);
        state.SetIterationTime(secondsOf([&] { step.timed(office); }));
        desk.choose("Wszystko", kinds);
        desk.menu("Odznacz wszystko", documents);
        desk.key(Key::Ctrl + Key::F10);
    }
    desk.pick(sortBox, "data");
    desk.key(Key::Esc);
}

void bare(benchmark::State& state, int size, const Step& step)
{
    Server::Body& sqlite = Office::of(size).desk.company.db.body();
    const std::string sql = fmt::format("select * from DOKUMENT_MAGAZYNOWY_V where {}ID_MAGAZYNU=1 and {} order by {} limit {}",
                                        step.condition.starts_with("ID_DOK_MAG") ? "+" : "", step.condition, step.order, step.rows);
    engine::Statement statement = sqlite.prepare(engine::withoutNames(sql));
    for (auto _ : state) state.SetIterationTime(secondsOf([&] { sqlite.step(statement.get()); }));
}

void opening(benchmark::State& state, int size, void (*window)())
{
    Desk& desk = Office::of(size).desk;
    for (auto _ : state) {
        state.SetIterationTime(secondsOf([&] { desk.open(window); }));
        desk.key(Key::Esc);
    }
}

template <class Body, class... A> void add(text name, int size, Body body, A... arguments)
{
    benchmark::RegisterBenchmark(fmt::format("{}/{}", name, size).c_str(), body, size, arguments...)
        ->UseManualTime()
        ->Iterations(unlessTrial(20))
        ->Unit(benchmark::kMillisecond);
}

const bool registered = [] {
    for (int size : isTrial() ? std::vector{1'000} : std::vector{1'000, 1'000'000}) {
        add("openSmallWindow", size, opening, &WYBIERZVAT);
        add(
            "openList", size, opening, +[] { DOKUMENT_MAGAZYNOWY_BRW("1"); });
        for (const Step& step : steps()) {
            add(step.name + "/window", size, inWindow, step);
            add(step.name + "/bare", size, bare, step);
        }
    }
    return true;
}();

}
