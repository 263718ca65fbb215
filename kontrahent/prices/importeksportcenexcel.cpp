// Net sale prices as a spreadsheet: a row an article, known by its catalogue index, and a column a price, known by its name.
// Prices that are computed from others are neither written nor read. Articles of several warehouses are told apart by a column more.
#include "kontrahent/prices.hpp"
#include "kontrahent/prices/pricefields.hpp"
#include "platform/common/exchange/positions.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/kadris/listed.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/sessions/unsaved.hpp"
#include "platform/services/command.hpp"
#include "platform/services/csv.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/values/foreign.hpp"
#include <fmt/format.h>
#include <utility>

namespace {

constexpr byte importing = 1;
constexpr text indexHeader = "Indeks katalogowy", nameHeader = "Nazwa", warehouseHeader = "Magazyn";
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
    Server& db = database();
    const std::string chosen = " from ARTYKUL a where " + selection(maySeeSalePrices, "ArtykCenSprz");
    const bool severalWarehouses = db.value<int>("select count(distinct a.ID_MAGAZYNU)" + chosen) > 1;
    std::string file = "\xEF\xBB\xBF" + quotedCell(indexHeader) + ";" + quotedCell(nameHeader), columns;
    if (severalWarehouses) {
        file += ";" + quotedCell(warehouseHeader);
        columns = ", (select SYMBOL from MAGAZYN m where m.ID_MAGAZYNU=a.ID_MAGAZYNU)";
    }
    const std::size_t described = severalWarehouses ? 3 : 2;
    for (auto& [name, id] : rows<std::string, ref>(pricing::storedColumnsQuery())) {
        file += ";" + quotedCell(name);
        columns += sqlText(", (select CENA_NETTO from CENA_ARTYKULU c where c.ID_ARTYKULU=a.ID_ARTYKULU and c.ID_CENY={})", id);
    }
    Rows listed;
    asSaved(db, [&] { listed = db.run("select a.INDEKS_KATALOGOWY, a.NAZWA" + columns + chosen + " order by a.NAZWA"); });
    for (const auto& row : listed.rows) {
        text separator = "\r\n";
        for (std::size_t i = 0; i < row.size(); ++i)
            file.append(std::exchange(separator, ";")) += i < described ? quotedCell(textOf(row[i])) : replaced(textOf(row[i]), ".", ",");
    }
    showDocument("Ceny " + isoDate(TODAY()), "csv", file + "\r\n");
}

decimal priceIn(const std::string& cell, const std::string& index)
{
    const auto price = foreignPrice(cell);
    if (!price) throw Refusal("Niepoprawna cena \"" + cell + "\" artykułu " + index + ". Żadnej ceny nie zmieniono!");
    return *price;
}

class Import {
public:
    Import(const Cells& headers, std::string articles) : articles(std::move(articles))
    {
        for (std::size_t i = 0; i < headers.size(); ++i) {
            columns.push_back(db.value<ref>("select ID_CENY from CENA where ID_FIRMY={} and NAZWA={} and isnull(ID_CENY_ZAL,0)=0",
                                            GLO::ID_FIRMY, headers[i]));
            if (same(headers[i], nameHeader)) nameAt = i;
            if (same(headers[i], warehouseHeader)) warehouseAt = i;
        }
        if (std::ranges::all_of(columns, [](ref column) { return !column; }))
            throw Refusal("Żadna kolumna pliku nie ma nazwy ceny sprzedaży!");
    }
    // Answers why the row changes nothing. One whose name is that of another article had its index changed on the way.
    std::string store(const Cells& row)
    {
        const std::string index = cellOf(row, 0), name = cellOf(row, nameAt), warehouse = cellOf(row, warehouseAt);
        if (index.empty()) return "";
        std::string misfit = isMangledCode(index) ? "arkusz zamienił indeks na liczbę" : "nie ma takiego artykułu";
        bool fits = false;
        for (const auto& [article, own, inForm, holder] :
             db.select<ref, std::string, bool, ref>("select a.ID_ARTYKULU, a.NAZWA, " + isInForm("a.ID_ARTYKULU") + ", a.SEMAFOR"
                                                    + sqlText(" from ARTYKUL a join MAGAZYN m on m.ID_MAGAZYNU=a.ID_MAGAZYNU"
                                                              " where a.INDEKS_KATALOGOWY={} and {} in ('', m.SYMBOL) and ",
                                                              index, warehouse)
                                                    + articles)) {
            const bool another = !name.empty() && !same(name, own);
            if (another) misfit = "ten indeks ma " + CLIP(own);
            else if (inForm) return "artykuł jest właśnie poprawiany" + heldBy(db, holder);
            else storePrices(article, row);
            fits = fits || !another;
        }
        return fits ? "" : misfit;
    }
    std::int64_t changed = 0;  // prices that differed
private:
    static std::string cellOf(const Cells& row, std::size_t at) { return at < row.size() ? CLIP(plainCell(row[at])) : ""; }
    // An empty cell leaves its price alone.
    void storePrices(ref article, const Cells& row)
    {
        for (std::size_t i = 0; i < std::min(row.size(), columns.size()); ++i) {
            if (columns[i] == 0 || CLIP(row[i]).empty()) continue;
            const Decimal<4> net = priceIn(row[i], row[0]);
            const std::string price = sqlText(" where ID_CENY={} and ID_ARTYKULU={}", columns[i], article);
            if (db.execute("update CENA_ARTYKULU set CENA_NETTO={}" + price + " and CENA_NETTO<>{}", net, net) == 0) continue;
            db.run("update CENA_ARTYKULU set " + prices::otherSideOfPrice("Netto") + price);
            ++changed;
        }
    }

    Server& db = database();
    const std::string articles;
    std::vector<ref> columns;
    std::size_t nameAt = text::npos, warehouseAt = text::npos;
};

void importPrices()
{
    std::string articles = selection(mayChangePrices, "ArtykCenES");
    std::string path = chooseFile("Import cen", FileChoice::Open, "", "Pliki CSV (*.csv *.txt)");
    if (path.empty()) return;
    const std::vector<CsvRow> table = csvRows(readFile(path));
    if (table.empty() || !same(table[0].cells[0], indexHeader)) throw Refusal("Pierwszą kolumną pliku musi być \"Indeks katalogowy\"!");
    Import prices(table[0].cells, articles);
    std::string leftOut;
    database().atomic([&] {
        for (const auto& [line, cells] : std::span(table).subspan(1))
            if (const std::string misfit = prices.store(cells); !misfit.empty())
                leftOut += (leftOut.empty() ? "" : "|") + fmt::format("Wiersz {}, {}: {}", line, cells[0], misfit);
    });
    MSG_INFORMACJA(withLeftOut("Liczba zmienionych cen: " + std::to_string(prices.changed), leftOut));
}

}

void IMPORTEKSPORTCENEXCEL(byte direction)
{
    if (mayOrWarned(direction == importing ? "ArtykCenES" : "ArtykCenSprz", GLO::ID_MAGAZYNU))
        doneOrWarned(direction == importing ? importPrices : exportPrices);
}
