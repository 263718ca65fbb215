#include "platform/services/csv.hpp"
#include "platform/services/texts.hpp"
#include "platform/values/foreign.hpp"
#include <algorithm>

namespace {

char separatorOf(text content)
{
    const text header = content.substr(0, content.find('\n'));
    std::string unquoted;
    for (bool quoted = false; char c : header)
        if (c == '"') quoted = !quoted;
        else if (!quoted) unquoted += c;
    for (text searched : {text(unquoted), header})
        for (char candidate : {';', '\t', ','})
            if (searched.find(candidate) != text::npos) return candidate;
    return ';';
}

// Takes one cell off, up to its separator or line break.
std::string takeCell(text& rest, char separator)
{
    std::string cell;
    bool quoted = rest.starts_with('"');
    for (rest.remove_prefix(quoted); !rest.empty() && (quoted || (rest[0] != separator && rest[0] != '\n')); rest.remove_prefix(1)) {
        if (quoted && rest[0] == '"' && !rest.starts_with("\"\"")) {
            quoted = false;
            continue;
        }
        if (quoted && rest[0] == '"') rest.remove_prefix(1);
        cell += rest[0];
    }
    cell = CLIP(cell.erase(0, cell.find_first_not_of(' ')));
    const bool keptAsText = cell.size() > 2 && cell.starts_with("=\"") && cell.ends_with('"');
    return keptAsText ? replaced(text(cell).substr(2, cell.size() - 3), "\"\"", "\"") : cell;
}

}

std::vector<CsvRow> csvRows(text bytes, char separator)
{
    std::string content = replaced(replaced(fromUtf8OrWindows1250(bytes), "\r\n", "\n"), "\r", "\n");
    if (!content.ends_with('\n')) content += '\n';
    if (!separator) separator = separatorOf(content);
    std::vector<CsvRow> table;
    CsvRow row{1, {}};
    const char* begun = content.data();
    for (text rest = content; !rest.empty(); rest.remove_prefix(!rest.empty())) {
        row.cells.push_back(takeCell(rest, separator));
        if (rest.starts_with(separator)) continue;
        const std::size_t next = row.line + 1 + std::size_t(std::count(begun, rest.data(), '\n'));
        if (!std::ranges::all_of(row.cells, &std::string::empty)) table.push_back(row);
        row = {next, {}};
        begun = rest.data() + 1;
    }
    return table;
}

std::vector<std::vector<std::string>> parseCsv(text bytes)
{
    std::vector<std::vector<std::string>> table;
    for (CsvRow& row : csvRows(bytes)) table.push_back(std::move(row.cells));
    return table;
}

std::vector<CsvRow> csvRecords(text bytes)
{
    auto table = csvRows(bytes, bytes.find(';') == text::npos ? '\t' : ';');
    const auto hasDigit = [](const std::string& cell) { return cell.find_first_of("0123456789") != text::npos; };
    if (!table.empty() && std::ranges::none_of(table[0].cells, hasDigit)) table.erase(table.begin());
    return table;
}

std::string csvCell(text cell, bool number)
{
    if (number && cell.find_first_not_of("0123456789 ,-") == text::npos) return replaced(cell, " ", "");
    bool formula = !cell.empty() && text("=+-@").find(cell[0]) != text::npos;
    return (formula ? "\"'" : "\"") + replaced(cell, "\"", "\"\"") + '"';
}

std::string spreadsheetCell(text cell, bool number)
{
    const bool likeNumber = cell.find_first_of("0123456789") != text::npos && cell.find_first_not_of("0123456789 .,:/+-Ee") == text::npos;
    return number || !likeNumber ? csvCell(cell, number) : "\"=\"\"" + std::string(cell) + "\"\"\"";
}

std::string simpleCell(text cell)
{
    const std::string plain = replaced(WYTNIJZNAKIZOPISU(CLIP(cell)), ";", ",");
    return plain.starts_with('"') ? csvCell(plain, false) : plain;
}

bool isMangledCode(text cell)
{
    const auto exponent = cell.find_first_of("eE");
    return exponent != text::npos && exponent > 0 && cell.substr(exponent + 1).starts_with('+')
           && cell.substr(0, exponent).find_first_not_of("0123456789,.") == text::npos
           && cell.substr(exponent + 2).find_first_not_of("0123456789") == text::npos;
}
