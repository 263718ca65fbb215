// The rows that one record has in additional tables, and criteria over them.
#include "platform/common/dialogs/dialogs.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/extensions/tables.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/registers.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/subjects.hpp"
#include "platform/tables/tabela_dodatkowa_wiersz.hpp"
#include <fmt/format.h>
#include <utility>

namespace {

BUFFER(TabelaDodatkowaWiersz, TDW);

constexpr int cellLength = decltype(TDW.P1)::maximum;

std::vector<std::tuple<ref, std::string>> tablesOf(text table)
{
    return rows<ref, std::string>("select ID_TABELI, NAZWA from TABELA_DODATKOWA where TABELA={} order by NAZWA", table);
}

Field cellOf(std::size_t place) { return TDW.record().field(fmt::format("P{}", place + 1)); }

void tellThereIsNone(text table)
{
    MSG_INFORMACJA(fmt::format("Nie zdefiniowano tabel dodatkowych dla kartoteki: {}.", registerOf(table).caption));
    endCancelled();
}

class TabeleDodatkowe final : public WINDOWMANAGER {
public:
    TabeleDodatkowe(text table, ref record, ref first)
        : WINDOWMANAGER("Tabele_Dodatkowe", fmt::format("Tabele dodatkowe: {}", registerOf(table).caption)), record(record), tableId(first)
    {
        std::vector<Choice> choices;
        for (const auto& [id, name] : tablesOf(table)) choices.push_back({name, id});
        Which.setChoices(std::move(choices));
        showTable();
        FirstField = &Lines;
        layout(column(row(Which, stretch()), Lines, Buttons));
    }
private:
    void Open() override
    {
        WINDOWMANAGER::Open();
        Which.disabled = false;
    }

    void showTable()
    {
        captions = columnsOfTable(tableId);
        link = linkOf(tableId, record);
        std::vector<Column> columns;
        for (const std::string& caption : captions) columns.push_back({caption, cellOf(columns.size()), "", 22});
        Lines.setColumns(std::move(columns));
    }

    void edit()
    {
        byte request = std::exchange(GLOBALREQUEST, 0);
        GLOBALRESPONSE = cancelled;
        if (request == deleteRecord ? !confirmedFor("Czy usunąć wybrany wiersz?", subjectOf(TDW)) : !askRow(request)) return;
        byte failed = request == deleteRecord ? TDW.remove() : request == insertRecord ? TDW.insert() : TDW.update();
        if (failed) MSG_OSTRZEZENIE(FILEERRORMSG());
        GLOBALRESPONSE = failed ? cancelled : completed;
    }

    bool askRow(byte request)
    {
        std::vector<AskedField> cells;
        for (const std::string& caption : captions)
            cells.push_back({.caption = caption, .value = cellOf(cells.size()).asText(), .length = cellLength});
        text name = Which.choices.at(Which.choice() - 1);
        if (cells.empty() || !askFields("Tabela_Dodatkowa_Wiersz", name, request == viewRecord ? Asking::View : Asking::Values, cells))
            return false;
        for (std::size_t i = 0; i < cells.size(); ++i) cellOf(i).set(cells[i].value);
        return true;
    }

    ref record, tableId;
    Text<100> link;
    std::vector<std::string> captions;
    DropList Which{*this, "&Tabela", tableId, "", {.accepted = &TabeleDodatkowe::showTable, .key = Key::F6}};
    Browse Lines{
        *this, TDW, {}, {.range = {{TDW.ID_TABELI, tableId}, {TDW.ID_NADRZEDNEGO, link}}, .form = {askedByWindow, &TabeleDodatkowe::edit}}};
    ListButtons Buttons{*this, Lines};
};

// Who may not change the record only looks.
void openTables(text table, ref record, ref first, byte request)
{
    const bool looks = request == viewRecord || !objection(Action::change, table, record).empty();
    GLOBALREQUEST = looks ? viewRecord : 0;
    TabeleDodatkowe{table, record, first}.Run();
}

// The only table, or the one that the user picks; 0 = none.
ref pickTable(text table, ref present)
{
    auto tables = tablesOf(table);
    if (tables.size() == 1) return std::get<0>(tables[0]);
    std::vector<std::string> names;
    int checked = 0;
    for (const auto& [id, name] : tables) {
        names.push_back(name);
        if (id == present) checked = int(names.size());
    }
    int chosen = askMenu(names, checked);
    return chosen ? std::get<0>(tables[chosen - 1]) : ref();
}

std::string conditionOf(ref tableId, text table, const std::vector<AskedField>& criteria)
{
    std::string cells;
    for (std::size_t i = 0; i < criteria.size(); ++i)
        if (!CLIP(criteria[i].value).empty())
            cells += " and " + comparison(fmt::format("P{}", i + 1), criteria[i].extra, criteria[i].value);
    if (cells.empty()) return "";
    std::string link = one<std::string>("select KLUCZ from TABELA_DODATKOWA where ID_TABELI={}", tableId);
    return fmt::format("cast(A.{} as text) in (select ID_NADRZEDNEGO from TABELA_DODATKOWA_WIERSZ where {}{})",
                       link.empty() ? registerOf(table).keyColumn : link, sqlText("ID_TABELI={}", tableId), cells);
}

}

void TABELE_DODATKOWE(text table, ref id, byte request, text, text)
{
    auto tables = tablesOf(table);
    if (tables.empty()) return tellThereIsNone(table);
    openTables(table, id, std::get<0>(tables[0]), request);
}

byte TESTUJKLAWISZTABEL(text table, ref id, int32 keyCode)
{
    ref tableId = one<ref>("select ID_TABELI from TABELA_DODATKOWA where TABELA={} and KLAWISZ>0 and KLAWISZ={}", table, keyCode);
    if (tableId == 0 || id == 0) return 0;
    openTables(table, id, tableId, 0);
    return 1;
}

void POPUPADDTABELEDODATKOWE(text table, POPUPCLASS& popup)
{
    for (const auto& [id, name] : tablesOf(table)) popup.ADDITEM(name, std::to_string(id), 1);
}

std::string TABELA_DODATKOWA_UPD(ref& tableId, text table)
{
    constexpr std::size_t longestCondition = 499;
    if (SPRAWDZTABELEDODATKOWE(table) == 0) return tellThereIsNone(table), "";
    ref chosen = pickTable(table, tableId);
    std::vector<AskedField> criteria;
    for (const std::string& caption : columnsOfTable(chosen)) criteria.push_back({.caption = caption, .length = cellLength});
    while (!criteria.empty() && askFields("Tabela_Dodatkowa_Upd", "Filtr tabeli dodatkowej", Asking::Criteria, criteria)) {
        std::string condition = conditionOf(chosen, table, criteria);
        if (lengthOf(condition) <= longestCondition) {
            tableId = chosen;
            return condition;
        }
        MSG_OSTRZEZENIE("Warunek jest za długi. Podaj mniej kryteriów.");
    }
    endCancelled();
    return "";
}
