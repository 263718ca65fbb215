#include "platform/siblings/darvone/intake.hpp"
#include "platform/services/vestran/messages.hpp"
#include "platform/siblings/halveto/files.hpp"
#include "platform/tables/globals.hpp"
#include "platform/values/foreign.hpp"
#include <algorithm>
#include <fmt/format.h>

namespace {
thread_local std::vector<SCANER_DATA> queue;
thread_local std::size_t current = 0;

std::string trimmed(text cell) { return CLIP(cell.substr(std::min(cell.find_first_not_of(" \t"), cell.size()))); }

SCANER_DATA recordOf(text line, std::size_t number)
{
    enum Cell { code, quantity, price, name, document, cells };
    constexpr decimal largestQuantity = 1e9;
    auto fault = [&](text what) {
        return BadFile(fmt::format("Plik kolektora jest uszkodzony, dlatego nic nie zostało wczytane.|Wiersz {}: {}.", number, what));
    };
    if (std::ranges::any_of(line, [](unsigned char c) { return c < ' ' && c != '\t'; })) throw fault("to nie jest tekst");
    std::vector<std::string> cell = split(line, ';');
    cell.resize(cells);
    for (std::string& each : cell) each = trimmed(each);
    const auto counted = cell[quantity].empty() ? std::optional<decimal>(1) : foreignNumber(cell[quantity]);
    const auto priced = foreignPrice(cell[price]);
    if (cell[code].empty() && cell[name].empty()) throw fault("brak kodu");
    if (!counted || *counted < 0 || *counted >= largestQuantity) throw fault("błędna ilość");
    if (!priced) throw fault("błędna cena");
    return {cell[document], cell[code], cell[name], toPlaces(*counted, 4), *priced};
}
}

void DCOLLFROMBUFFER(text)
{
    queue.clear();
    const std::string path = chooseFile("Plik z kolektora", FileChoice::Open, GLO::CUDOCUMENTS, "Pliki tekstowe (*.txt *.csv)");
    if (path.empty()) return;
    doneOrWarned([&] {
        std::vector<SCANER_DATA> read;
        std::size_t number = 0;
        for (const std::string& line : split(replaced(fromUtf8OrWindows1250(readFile(path)), "\r", ""), '\n'))
            if (++number; !trimmed(line).empty() && line != "\x1a") read.push_back(recordOf(line, number));
        queue = std::move(read);
    });
}

byte QSCANDATA_TOFIRST() { return (current = 0) < queue.size(); }
void QSCANDATA_GET(SCANER_DATA& line) { line = current < queue.size() ? queue[current] : SCANER_DATA(); }
byte QSCANDATA_TONEXT() { return ++current < queue.size(); }
byte QSCANDATA_ISNEXTDOC() { return current > 0 && current < queue.size() && queue[current].CNOBILL != queue[current - 1].CNOBILL; }
