// Importing 2 000 positions should take 2 s, the margins of 500 positions 50 ms, and the generator of serial documents at most a tenth
// more than its bare calls.
#include "dokument/analyses.hpp"
#include "bench/largedesk.hpp"
#include "dokument/analyses/serial.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/procedures/commercial/copies.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/marks.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/values/dbase.hpp"

namespace {
using namespace sample;

std::string fileOfNewArticles(int records)
{
    constexpr auto C = DbaseTable::Characters, N = DbaseTable::Number;
    static int made = 0;
    DbaseTable table{{{"TOW_USL", N, 1},
                      {"NAZWA_ART", C, 35},
                      {"NR_KATAL", C, 20},
                      {"BARKOD", C, 20},
                      {"JEDN_M", C, 7},
                      {"NAZWA_KAT", C, 25},
                      {"ILOSC", N, 11, 3},
                      {"CENA", N, 11, 2},
                      {"CENAX", N, 11, 2},
                      {"STAWKAVATP", N, 5, 2}}};
    for (int i = 0; i < records; ++i) {
        const std::string code = "IMP" + std::to_string(++made);
        table.lines.push_back({1.0, "Towar " + code, code, code, "szt", "Z importu", 5.0, 10.0, 12.3, 23.0});
    }
    const std::string path = documentPath("pozycje", "dbf");
    writeFile(path, table.bytes(DbaseTable::Letters::Mazovia));
    return path;
}

void import(benchmark::State& state, int records)
{
    Desk& desk = deskFor(state);
    const auto prepare = [&] {
        desk.open([id = desk.company.open(type::PZ)] {
            DOKMAG.read(id);
            ImportZPeltraDos();
        });
        desk.fill("Plik z pozycjami", fileOfNewArticles(records));
        desk.key(Key::F10);
    };
    prepare();
    measure(
        state, [&] { desk.answer("Czy aktualizować", "Tak"); }, prepare);
    desk.answer("Czy aktualizować", "Nie");
}
ON_LARGE(import, 2000);

void margins(benchmark::State& state)
{
    Desk& desk = deskFor(state);
    std::vector<Line> lines;
    for (int i = 0; i < 500; ++i) lines.push_back({desk.company.article("Marża " + std::to_string(desk.company.db.changes())), 2});
    desk.company.receipt(lines);
    const auto show = [id = desk.company.issue(lines)] {
        DOKMAG.read(id);
        SpecyfikacjaMarzy(Specified::warehouseDocument, id, 0, "");
    };
    measure(
        state, [&] { desk.open(show); }, [&] { desk.key(Key::Esc); });
}
ON_LARGE(margins);

void hundredSerialDocuments(benchmark::State& state, bool bare)
{
    Desk& desk = deskFor(state);
    Server& db = desk.company.db;
    db.execute("delete from ZAZNACZONE");
    const ref pattern = InvoiceClerk(db).invoice({{transport}, {transport, 2}}, {.registration = invoices::pattern});
    std::vector<ref> contractors;
    for (auto [each] : db.select<ref>("select ID_KONTRAHENTA from KONTRAHENT where not ZABLOKOWANY and BLOKOWANIE = Kontrahent::unblocked"
                                      " limit 100"))
        contractors.push_back(each);
    const auto call100 = [&] {
        for (ref each : contractors)
            db.call(
                "WU_GenAktRozrach", administrator,
                db.value<ref>(call(WU_GenerujDokSeryjne{.user = administrator, .pattern = pattern, .day = TODAY(), .contractor = each})));
    };
    const auto generate = [&] {
        desk.open([&] {  // marks belong to the list that opens the run
            ZAZNACZSQL(MarkKind::commercialDocuments, pattern);
            GENERUJDOKSERYJNE_SRC({.recipients = serial::markedOnes, .contractors = contractors, .day = TODAY(), .skipIssued = 0});
        });
        desk.answer("Wygenerowano 100");
    };
    measure(
        state, [&] { bare ? call100() : generate(); }, [] {});
}
ON_LARGE(hundredSerialDocuments, true);
ON_LARGE(hundredSerialDocuments, false);

}
