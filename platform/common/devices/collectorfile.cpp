#include "platform/common/devices/collectorfile.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/services/csv.hpp"
#include "platform/services/messages.hpp"
#include "platform/tables/globals.hpp"
#include "platform/values/foreign.hpp"
#include <algorithm>
#include <fmt/format.h>

namespace {
thread_local std::vector<SCANER_DATA> queue;
thread_local std::size_t current = 0;

BadFile damage(std::size_t line, text what)
{
    return BadFile(fmt::format("Plik kolektora jest uszkodzony, dlatego nic nie zostało wczytane.|Wiersz {}: {}.", line, what));
}

// Semicolons part them; tabs do in a line that has none. A comma never does: it belongs to the numbers.
std::vector<std::string> cellsOf(const std::string& line, std::size_t number)
{
    constexpr text noCharacter = "\uFFFD";
    if (std::ranges::any_of(line, [](unsigned char c) { return c < ' ' && c != '\t'; }) || line.find(noCharacter) != text::npos)
        throw damage(number, "to nie jest tekst");
    const auto parsed = parseCsv(replaced(line, "\t", line.find(';') == text::npos ? ";" : " ") + ";");
    if (parsed.empty()) return {};
    if (parsed[0].back().ends_with('\n')) throw damage(number, "niezamknięty cudzysłów");
    return {parsed[0].begin(), parsed[0].end() - 1};
}

SCANER_DATA recordOf(std::vector<std::string> cell, std::size_t number)
{
    enum Cell { code, quantity, price, name, document, cells };
    constexpr decimal largestQuantity = 1e9;
    while (cell.back().empty()) cell.pop_back();
    if (cell.size() > cells) throw damage(number, "za dużo pól");
    cell.resize(cells);
    const auto counted = cell[quantity].empty() ? std::optional<decimal>(1) : foreignNumber(cell[quantity]);
    const auto priced = foreignPrice(cell[price]);
    if (cell[code].empty() && cell[name].empty()) throw damage(number, "brak kodu");
    if (!counted || *counted < 0 || *counted >= largestQuantity) throw damage(number, "błędna ilość");
    if (!priced) throw damage(number, "błędna cena");
    return {cell[document], cell[code], cell[name], toPlaces(*counted, 4), *priced};
}

// A last line without its end that has fewer cells than any before it was cut off.
std::vector<SCANER_DATA> recordsOf(text bytes)
{
    constexpr char endOfFile = '\x1a';
    std::string content = replaced(replaced(fromUtf8OrWindows1250(bytes), "\r\n", "\n"), "\r", "\n");
    if (content.ends_with(endOfFile)) content.back() = '\n';
    const std::vector<std::string> lines = split(content, '\n');
    std::vector<SCANER_DATA> read;
    std::size_t fewestCells = 0;
    for (std::size_t number = 1; number <= lines.size(); ++number) {
        const std::vector<std::string> cells = cellsOf(lines[number - 1], number);
        if (cells.empty()) continue;
        if (number == lines.size() && !content.ends_with('\n') && cells.size() < fewestCells) throw damage(number, "plik jest urwany");
        fewestCells = read.empty() ? cells.size() : std::min(fewestCells, cells.size());
        read.push_back(recordOf(cells, number));
    }
    return read;
}
}

void DCOLLFROMBUFFER(text)
{
    queue.clear();
    const std::string path = chooseFile("Plik z kolektora", FileChoice::Open, GLO::CUDOCUMENTS, "Pliki tekstowe (*.txt *.csv)");
    if (!path.empty()) doneOrWarned([&] { queue = recordsOf(readFile(path)); });
}

byte QSCANDATA_TOFIRST() { return (current = 0) < queue.size(); }
void QSCANDATA_GET(SCANER_DATA& line) { line = current < queue.size() ? queue[current] : SCANER_DATA(); }
byte QSCANDATA_TONEXT() { return ++current < queue.size(); }
byte QSCANDATA_ISNEXTDOC() { return current > 0 && current < queue.size() && queue[current].CNOBILL != queue[current - 1].CNOBILL; }
