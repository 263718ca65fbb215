#include "platform/procedures/numbering/numbering.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/numbering/formats.hpp"

namespace numbering {
namespace {
std::string padded(int figure, std::size_t width)
{
    std::string digits = std::to_string(figure);
    return std::string(width > digits.size() ? width - digits.size() : 0, '0') + digits;
}

// The key of the series, in the order of its columns.
std::string seriesOf(const Subject& s, const Format& format)
{
    Calendar day = calendarOf(s.day);
    int period = format.restart == monthly ? day.year * 100 + day.month : format.restart == yearly ? day.year : 0;
    return sqlText("{}, {}, {}, {}, {}", std::int64_t(s.company), format.perWarehouse ? std::int64_t(s.warehouse) : 0, s.kind,
                   std::int64_t(s.type), period);
}
const std::string seriesColumns = "ID_FIRMY, ID_MAGAZYNU, RODZAJ, ID_TYPU, OKRES";
std::string whereSeries(const std::string& series) { return " where (" + seriesColumns + ") = (" + series + ")"; }

Format usualFinancialFormat(Server& db, ref type)
{
    auto signature = db.value<std::string>("select SYGNATURA from TYP_DOKUMENTU_FINANSOWEGO where ID_TYPU = {}", type);
    return {CLIP(signature) + " ####/RR", false, automatic, yearly};
}
}

Format formatOf(Server& db, const Subject& s)
{
    auto found = db.select<std::string, bool, int, int>(
        "select FORMAT, FLAGA1, TRYB, FLAGA3 from FORMAT_NUMERACJI where ID_FIRMY = {} and RODZAJ = {} and ID_TYPU = {}"
        " and ID_MAGAZYNU in (0, {}) order by ID_MAGAZYNU desc",
        s.company, s.kind, std::int64_t(s.type), s.warehouse);
    if (found.empty()) return s.kind == financialDocument ? usualFinancialFormat(db, s.type) : Format{};
    auto& [pattern, perWarehouse, mode, restart] = found[0];
    return {CLIP(pattern), perWarehouse, mode, restart};
}

std::string faultOf(const Format& format)
{
    if (format.mode != automatic) return "";
    auto has = [&](text word) { return format.pattern.find(word) != std::string::npos; };
    if (!has("#")) return "Format numeracji nie zawiera miejsca na numer kolejny (#)!";
    if (format.restart != never && !has("RR")) return "Numeracja, która zaczyna się od nowa, musi mieć w formacie rok (RR)!";
    if (format.restart == monthly && !has("MM")) return "Numeracja miesięczna musi mieć w formacie miesiąc (MM)!";
    if (format.perWarehouse && !has("MAG")) return "Numeracja osobna w każdym magazynie musi mieć w formacie jego symbol (MAG)!";
    return "";
}

void setFormat(Server& db, const Subject& s, const Format& format)
{
    auto warehouse = db.value<std::int64_t>(
        "select ID_MAGAZYNU from FORMAT_NUMERACJI where ID_FIRMY = {} and RODZAJ = {} and ID_TYPU = {} and ID_MAGAZYNU = {}", s.company,
        s.kind, std::int64_t(s.type), s.warehouse);
    db.execute("insert or replace into FORMAT_NUMERACJI (ID_FIRMY, RODZAJ, ID_TYPU, ID_MAGAZYNU, FORMAT, FLAGA1, TRYB, FLAGA3)"
               " values ({}, {}, {}, {}, {}, {}, {}, {})",
               s.company, s.kind, std::int64_t(s.type), warehouse, format.pattern, format.perWarehouse, format.mode, format.restart);
}

int nextFigure(Server& db, const Subject& s, const Format& format)
{
    return db.value<int>("select NUMER from NUMERACJA" + whereSeries(seriesOf(s, format))) + 1;
}

void setNextFigure(Server& db, const Subject& s, const Format& format, int figure)
{
    db.execute("insert or replace into NUMERACJA (" + seriesColumns + ", NUMER) values (" + seriesOf(s, format) + ", {})", figure - 1);
}

std::string spell(text pattern, int figure, date when, text warehouseSymbol)
{
    Calendar day = calendarOf(when);
    const std::pair<text, std::string> words[] = {
        {"RRRR", padded(day.year, 4)},
        {"RR", padded(day.year % 100, 2)},
        {"MM", padded(day.month, 2)},
        {"MAG", CLIP(warehouseSymbol)},
    };
    std::string number;
    while (!pattern.empty()) {
        std::size_t length = std::min(pattern.find_first_not_of('#'), pattern.size());
        if (length > 0) number += padded(figure, length);
        for (const auto& [word, meaning] : words) {
            if (length > 0 || !pattern.starts_with(word)) continue;
            number += meaning;
            length = word.size();
        }
        if (length == 0) number += pattern[length++];
        pattern.remove_prefix(length);
    }
    return CLIP(number);
}

Number take(Server& db, const Subject& s, const Format& format)
{
    if (format.mode != automatic) return {std::string(pending)};
    if (format.pattern.find('#') == std::string::npos) throw Refusal("Format numeracji nie zawiera miejsca na numer kolejny (#)!");
    auto symbol = db.value<std::string>("select SYMBOL from MAGAZYN where ID_MAGAZYNU = {}", s.warehouse);
    Number number{.figure = nextFigure(db, s, format) - 1};
    do {
        number.shown = spell(format.pattern, ++number.figure, s.day, symbol);
        if (lengthOf(number.shown) > longestNumber)
            throw Refusal("Numer " + number.shown + " jest za długi. Proszę skrócić format numeracji!");
    } while (isTaken(db, s, number.shown));
    setNextFigure(db, s, format, number.figure + 1);
    return number;
}

void giveBack(Server& db, const Subject& s, int figure)
{
    if (figure <= 0) return;
    db.execute("update NUMERACJA set NUMER = NUMER - 1" + whereSeries(seriesOf(s, formatOf(db, s))) + " and NUMER = {}", figure);
}

bool isTaken(Server& db, const Subject& s, text number, ref except, ref contractor)
{
    if (same(number, pending)) return false;
    if (s.kind == order)
        return anyRow(db, "from ZAMOWIENIE where NUMER = {} and +ID_MAGAZYNU = {} and ID_ZAMOWIENIA is not {}", number, s.warehouse,
                      except);
    if (s.kind == financialDocument) return anyRow(db, "from DOKUMENT_FINANSOWY where NUMER = {} and +ID_TYPU = {}", number, s.type);
    if (s.kind != warehouseDocument && s.kind != commercialDocument) return false;
    std::string from = s.kind == warehouseDocument
                           ? "from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO is not {} and +DATA between {} and {}"
                           : "from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO is not {} and +DATA_WYSTAWIENIA between {} and {}";
    from += " and NUMER = {} and ID_FIRMY = {}";
    if (contractor) from += sqlText(" and +ID_KONTRAHENTA = {}", contractor);
    else if (s.type) from += sqlText(" and +ID_TYPU = {}", s.type);
    int year = calendarOf(s.day).year;
    return anyRow(db, from, except, dateOf(year, 1, 1), dateOf(year, 12, 31), number, s.company);
}

void refuseTaken(Server& db, const Subject& s, text number, ref except, ref contractor)
{
    if (isTaken(db, s, number, except, contractor)) throw Refusal("Dokument o numerze " + CLIP(number) + " już istnieje!");
}
}
