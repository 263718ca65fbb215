#include "platform/kadris/columns.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/kadris/lists.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/csv.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/registers.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/session.hpp"
#include "platform/services/sql.hpp"
#include "platform/values/pictures.hpp"
#include <filesystem>
#include <fmt/format.h>
#include <fstream>
#include <utility>

namespace {

void applyLayout(List& list, const ColumnLayout& layout)
{
    std::vector<int> order;
    for (auto [place, width] : layout.places) {
        if (place < 0 || place >= std::ssize(list.columns) || std::ranges::count(order, place)) continue;
        order.push_back(place);
        Column& column = list.columns[std::size_t(place)];
        column.hidden = width <= 0;
        if (width <= 0 || width == List::widthOf(column)) continue;
        column.width = width;
        column.byHand = true;
    }
    for (int place : list.order)  // columns that came after the layout was saved
        if (!std::ranges::count(order, place)) order.push_back(place);
    list.order = order;
}

// Columns "POLE 1" to "POLE 10" of a register's list show only for the fields that the company has named.
void hideUnnamedFields(Browse& list)
{
    constexpr text prefix = "POLE ";
    auto isField = [&](const Column& column) { return column.header.starts_with(prefix); };
    if (std::ranges::none_of(list.columns, isField)) return;
    auto owner = std::ranges::find(registers, list.buffer.record().nameOf(list.key), &Register::keyColumn);
    if (owner == std::end(registers)) return;
    const std::vector<AdditionalField> named = additionalFieldsOf(owner->table);
    for (Column& column : list.columns) {
        if (!isField(column)) continue;
        auto found = std::ranges::find(named, fromValue<int>(column.header.substr(prefix.size())), &AdditionalField::number);
        if (found == named.end()) column.hidden = true;
        else column.tip = found->caption;
    }
}

class KonfiguracjaKolumn final : public WINDOWMANAGER {
public:
    explicit KonfiguracjaKolumn(List& list) : WINDOWMANAGER("Konfiguracja_Kolumn", "Konfiguracja kolumn"), list(list)
    {
        for (int place : list.order)
            if (const Column& c = list.columns[std::size_t(place)]; !c.forbidden)
                lines.push_back({place, c.header.empty() ? (c.tip.empty() ? "(ikona)" : c.tip) : c.header, List::widthOf(c), !c.hidden});
        Lines.clicked = [this](const Column& clicked) { return clicked.header.empty() ? toggle() : void(); };
        layout(column(row(Lines, column(Shown, Width, Up, Down, stretch())), Buttons));
        leastHeight = 20;
    }
private:
    struct Line {
        int place = 0;
        std::string header;
        int width = 0;
        bool shown = false;
    };
    Line& highlighted() { return lines.at(std::size_t(Lines.selectedRow())); }
    void fill(Row& row) { row.cells[0].icon = line.shown ? "boxon" : "boxoff"; }
    void toggle()
    {
        highlighted().shown = !highlighted().shown;
        Lines.reload();
    }
    void shift(int by)
    {
        int from = Lines.selectedRow();
        if (!Lines.move(by)) return;
        std::swap(lines[std::size_t(from)], highlighted());
        Lines.reload();
    }
    void up() { shift(-1); }
    void down() { shift(1); }
    void editWidth()
    {
        Lines.edit(line.width, [this] { highlighted().width = std::clamp(line.width, 2, 200); });
    }
    byte store()
    {
        if (std::ranges::none_of(lines, &Line::shown)) return refuse("Co najmniej jedna kolumna musi być widoczna!");
        ColumnLayout chosen;
        for (const Line& one : lines) chosen.places.push_back({one.place, one.shown ? one.width : 0});
        applyLayout(list, chosen);
        if (!saveColumns(list)) MSG_OSTRZEZENIE(FILEERRORMSG());
        return goOn;
    }
    List& list;
    std::vector<Line> lines;
    Line line;
    MemoryList Lines{
        *this, lines, line, {{"", {}}, {"Kolumna", line.header, "", 32}, {"Szerokość", line.width}}, &KonfiguracjaKolumn::fill};
    Button Shown{*this, "&Pokaż / ukryj", &KonfiguracjaKolumn::toggle, {.key = Key::Space}};
    Button Width{*this, "&Szerokość", &KonfiguracjaKolumn::editWidth, {.key = Key::F2}};
    Button Up{*this, "&Wyżej", &KonfiguracjaKolumn::up, {.icon = "up", .key = Key::Ctrl + Key::Up}};
    Button Down{*this, "&Niżej", &KonfiguracjaKolumn::down, {.icon = "dn", .key = Key::Ctrl + Key::Down}};
    FormButtons Buttons{*this, &KonfiguracjaKolumn::store};
};

// A number loses its grouping; a text can never be taken for a formula.
std::string freshFile(text key)
{
    std::string stem = fmt::format("{}_{}", key.empty() ? "LISTA" : key, isoDate(TODAY()));
    std::filesystem::path folder(GLO::CUDOCUMENTS), file = folder / (stem + ".csv");
    for (int n = 2; std::filesystem::exists(file); ++n) file = folder / fmt::format("{}_{}.csv", stem, n);
    return file;
}

}

ColumnLayout layoutOfColumns(const List& list)
{
    ColumnLayout layout;
    for (int place : list.order) {
        const Column& column = list.columns[std::size_t(place)];
        layout.places.push_back({place, column.hidden ? 0 : List::widthOf(column)});
    }
    return layout;
}

void loadColumns(List& list)
{
    ColumnLayout saved;
    for (auto [column, width] :
         rows<int, int>("select FORMAT, ROZMIAR from KOLUMNA_OKNA where ID_UZYTKOWNIKA={} and OKNO={} order by KOLUMNA",
                        GLO::ID_UZYTKOWNIKA, list.layoutKey))
        saved.places.push_back({column, width});
    applyLayout(list, saved);
}

bool saveColumns(const List& list)
{
    if (list.layoutKey.empty()) return true;
    std::string values;
    for (int place = 1; auto [column, width] : layoutOfColumns(list).places)
        values += (values.empty() ? "" : ",")
                  + sqlText("({},{},{},{},{})", GLO::ID_UZYTKOWNIKA, list.layoutKey, place++, std::to_string(column), width);
    return storeWindowState({sqlText("delete from KOLUMNA_OKNA where ID_UZYTKOWNIKA={} and OKNO={}", GLO::ID_UZYTKOWNIKA, list.layoutKey),
                             "insert into KOLUMNA_OKNA (ID_UZYTKOWNIKA, OKNO, KOLUMNA, FORMAT, ROZMIAR) values " + values});
}

void ListLayouts::load(const Window& window)
{
    for (Control* control : window.controls()) {
        if (control->look != screen::Look::List) continue;
        auto& list = static_cast<List&>(*control);
        if (!list.rowHeight) list.rowHeight = GLO::CONTR_LIST_HEIGHT;
        if (list.style.font.empty()) list.style.font = GLO::CONTR_LIST_FONT;
        if (!list.style.size) list.style.size = GLO::CONTR_LIST_FONT_SIZE;
        if (auto* browse = dynamic_cast<Browse*>(&list)) hideUnnamedFields(*browse);
        if (list.layoutKey.empty()) continue;
        loadColumns(list);
        loaded.emplace_back(&list, layoutOfColumns(list));
    }
}

bool ListLayouts::save() const
{
    return std::ranges::all_of(loaded,
                               [](const auto& one) { return layoutOfColumns(*one.first) == one.second || saveColumns(*one.first); });
}

bool KONFIGURACJA_KOLUMN(List& list)
{
    GLOBALREQUEST = 0;
    return KonfiguracjaKolumn{list}.Run() == completed;
}

void configureColumns(List& list, CompanyRight right)
{
    if (mayOrWarned(right, "Brak uprawnień na konfigurację kolumn!")) KONFIGURACJA_KOLUMN(list);
}

void EXPORTBROWSERTOEXCEL(List& list, text key)
{
    std::string file = freshFile(key);
    std::ofstream out(file);
    std::vector<const Column*> columns;
    std::vector<std::string> headers;
    for (int place : list.columnsInSight()) {
        columns.push_back(&list.columns[std::size_t(place)]);
        headers.push_back(replaced(columns.back()->header, "\n", " "));
    }
    auto write = [&](const std::vector<std::string>& cells) {
        text separator;
        for (std::size_t i = 0; i < cells.size(); ++i) {
            if (!columns[i]->field || columns[i]->picture == Column::iconOnly) continue;
            out << std::exchange(separator, ";") << spreadsheetCell(cells[i], columns[i]->field.type().kind != Kind::Text);
        }
        return bool(out << "\r\n");
    };
    out << "\xEF\xBB\xBF";  // spreadsheets know UTF-8 by this mark
    if (write(headers)) list.eachRow(write);
    out.close();
    if (out) display().openOutside(file);
    else MSG_OSTRZEZENIE("Nie można zapisać pliku " + file);
}
