// Net sale prices as a spreadsheet: a row an article, known by its catalogue index, and a column a price, known by its name.
// Prices that are computed from others are neither written nor read.
#include "kontrahent/prices.hpp"
#include "kontrahent/prices/pricefields.hpp"
#include "platform/common/exchange/positions.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/kadris/listed.hpp"
#include "platform/services/command.hpp"
#include "platform/services/csv.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/values/foreign.hpp"
#include <fmt/format.h>

namespace {

constexpr byte importing = 1;
constexpr text indexHeader = "Indeks katalogowy", nameHeader = "Nazwa";
using Cells = std::vector<std::string>;

bool mayChangePrices(ref warehouse) { return may("ArtykCenES", warehouse); }

// Over ARTYKUL a: the articles that the list showed or had marked, which may be those of any warehouse of the company.
std::string selection(bool (*allowed)(ref warehouse), text right)
{
    std::string warehouses;
    for (auto [warehouse] : rows<ref>("select ID_MAGAZYNU from MAGAZYN where ID_FIRMY={}", GLO::ID_FIRMY))
        if (allowed(warehouse)) warehouses += sqlText(warehouses.empty() ? "{}" : ", {}", warehouse);
    if (warehouses.empty()) throw Refusal(withMissingRight("Brak uprawnień do cen sprzedaży!", right));
    return listedCondition(ART) + " and a.ID_MAGAZYNU in (" + warehouses + ")";
}

std::string quotedCell(text value) { return spreadsheetCell(CLIP(value), false); }
// Without the sign that keeps a text from being taken for a formula.
std::string plainCell(const std::string& cell)
{
    return cell.size() > 1 && cell[0] == '\'' && text("=+-@").find(cell[1]) != text::npos ? cell.substr(1) : cell;
}

void exportPrices()
{
    std::string file = "\xEF\xBB\xBF" + quotedCell(indexHeader) + ";" + quotedCell(nameHeader), columns;
    for (auto& [name, id] : rows<std::string, ref>(pricing::storedColumnsQuery())) {
        file += ";" + quotedCell(name);
        columns += sqlText(", (select CENA_NETTO from CENA_ARTYKULU c where c.ID_ARTYKULU=a.ID_ARTYKULU and c.ID_CENY={})", id);
    }
    for (const auto& row : database()
                               .run("select a.INDEKS_KATALOGOWY, a.NAZWA" + columns + " from ARTYKUL a where "
                                    + selection(maySeeSalePrices, "ArtykCenSprz") + " order by a.NAZWA")
                               .rows) {
        file += "\r\n" + quotedCell(textOf(row[0])) + ";" + quotedCell(textOf(row[1]));
        for (std::size_t i = 2; i < row.size(); ++i) file += ";" + replaced(textOf(row[i]), ".", ",");
    }
    showDocument("Ceny " + isoDate(TODAY()), "csv", file + "\r\n");
}

decimal priceIn(const std::string& cell, const std::string& index)
{
    const auto price = foreignPrice(cell);
    if (!price) throw Refusal("Niepoprawna cena \"" + cell + "\" artykułu " + index + ". Żadnej ceny nie zmieniono!");
    return *price;
}

// Answers how many prices differed. An empty cell leaves its price alone.
std::int64_t storePrices(Server& db, ref article, const Cells& row, const std::vector<ref>& columns)
{
    const std::string& index = row[0];
    std::int64_t changed = 0;
    for (std::size_t i = 0; i < std::min(row.size(), columns.size()); ++i) {
        if (columns[i] == 0 || CLIP(row[i]).empty()) continue;
        const Decimal<4> net = priceIn(row[i], index);
        const std::string price = sqlText(" where ID_CENY={} and ID_ARTYKULU={}", columns[i], article);
        if (db.execute("update CENA_ARTYKULU set CENA_NETTO={}" + price + " and CENA_NETTO<>{}", net, net) == 0) continue;
        db.run("update CENA_ARTYKULU set " + prices::otherSideOfPrice("Netto") + price);
        ++changed;
    }
    return changed;
}

// A row whose name is that of another article had its index changed on the way. `misfit` gets why a row changes nothing.
std::int64_t storeRow(Server& db, const Cells& row, bool named, const std::vector<ref>& columns, const std::string& articles,
                      std::string& misfit)
{
    const std::string index = CLIP(plainCell(row[0])), name = named && row.size() > 1 ? CLIP(plainCell(row[1])) : "";
    if (index.empty()) return 0;
    bool fits = false;
    std::int64_t changed = 0;
    misfit = isMangledCode(index) ? "arkusz zamienił indeks na liczbę" : "nie ma takiego artykułu";
    for (const auto& [article, own] : db.select<ref, std::string>(
             sqlText("select a.ID_ARTYKULU, a.NAZWA from ARTYKUL a where a.INDEKS_KATALOGOWY={} and ", index) + articles)) {
        if (!name.empty() && !same(name, own)) {
            misfit = "ten indeks ma " + CLIP(own);
            continue;
        }
        fits = true;
        changed += storePrices(db, article, row, columns);
    }
    if (fits) misfit.clear();
    return changed;
}

void importPrices()
{
    std::string articles = selection(mayChangePrices, "ArtykCenES");
    std::string path = chooseFile("Import cen", FileChoice::Open, "", "Pliki CSV (*.csv *.txt)");
    if (path.empty()) return;
    const std::vector<CsvRow> table = csvRows(readFile(path));
    if (table.empty() || !same(table[0].cells[0], indexHeader)) throw Refusal("Pierwszą kolumną pliku musi być \"Indeks katalogowy\"!");
    Server& db = database();
    std::vector<ref> columns;
    const Cells& headers = table[0].cells;
    for (const std::string& header : headers)
        columns.push_back(
            db.value<ref>("select ID_CENY from CENA where ID_FIRMY={} and NAZWA={} and isnull(ID_CENY_ZAL,0)=0", GLO::ID_FIRMY, header));
    std::int64_t changed = 0;
    std::string leftOut;
    const bool named = headers.size() > 1 && same(headers[1], nameHeader);
    db.atomic([&] {
        for (const auto& [line, cells] : std::span(table).subspan(1)) {
            std::string misfit;
            changed += storeRow(db, cells, named, columns, articles, misfit);
            if (!misfit.empty()) leftOut = joined({leftOut, fmt::format("Wiersz {}, {}: {}", line, cells[0], misfit)}, "|");
        }
    });
    MSG_INFORMACJA(withLeftOut("Liczba zmienionych cen: " + std::to_string(changed), leftOut));
}

}

void IMPORTEKSPORTCENEXCEL(byte direction)
{
    if (mayOrWarned(direction == importing ? "ArtykCenES" : "ArtykCenSprz", GLO::ID_MAGAZYNU))
        doneOrWarned(direction == importing ? importPrices : exportPrices);
}
