// The retail desk on the large company: a scan should show the new total of 100 lines in 10 ms, and the last F10 of 20 lines
// bring the next empty receipt in 50 ms.
#include "dokument/retail.hpp"
#include "bench/largedesk.hpp"
#include "platform/common/devices/simulation.hpp"

namespace {

Desk& deskWithReceipt(benchmark::State& state)
{
    Desk& desk = deskFor(state);
    simulation::connect({.DRUKARKA = simulation::Devices::receipts});
    desk.open(SPRZEDAZDETALICZNA);
    return desk;
}

std::vector<std::string> barcodes(Desk& desk, int count)
{
    std::vector<std::string> codes;
    for (auto [code] : desk.company.db.select<std::string>(
             "select min(k.KOD_KRESKOWY) from ARTYKUL a join KOD_KRESKOWY k on k.ID_ARTYKULU=a.ID_ARTYKULU where a.ID_MAGAZYNU={}"
             " and a.STAN - a.ZAREZERWOWANO >= 50 and a.RODZAJ='Towar' and k.DOM_ILOSC=1 group by a.ID_ARTYKULU limit {}",
             sample::mainWarehouse, count))
        codes.push_back(code);
    if (std::ssize(codes) < count) throw std::logic_error("Too few articles with stock and a barcode.");
    return codes;
}

void expectLines(Desk& desk, int count)
{
    if (std::ranges::count(desk.rows("Nazwa artykułu"), '\n') != count) throw std::logic_error(desk.shown() + desk.question());
}

void leave(Desk& desk)
{
    desk.key(Key::Esc);
    if (desk.box()) desk.answer("", "Nie");
}

void scanOnHundredLines(benchmark::State& state, bool newLine)
{
    Desk& desk = deskWithReceipt(state);
    const auto codes = barcodes(desk, 101);
    for (int line = 0; line < 100; ++line) desk.scan(codes[line]);
    measure(
        state, [&] { desk.scan(codes[newLine ? 100 : 50]); },
        [&] {
            expectLines(desk, 100 + newLine);
            desk.key(Key::Minus);
            if (newLine) desk.answer("", "Tak");
        });
    leave(desk);
}
ON_LARGE(scanOnHundredLines, false);
ON_LARGE(scanOnHundredLines, true);

void nextReceipt(benchmark::State& state)
{
    Desk& desk = deskWithReceipt(state);
    const auto sell = [&] {
        expectLines(desk, 0);
        for (const std::string& code : barcodes(desk, 20)) desk.scan(code);
        desk.key(Key::F10);
        desk.key(Key::Enter);
    };
    sell();
    measure(
        state, [&] { desk.key(Key::F10); }, sell);
    desk.key(Key::F10);
    leave(desk);
}
ON_LARGE(nextReceipt);

}
