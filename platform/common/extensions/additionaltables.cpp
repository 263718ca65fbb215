#include "platform/common/extensions/additionaltables.hpp"
#include "platform/services/extensions/tables.hpp"
#include "platform/services/settings.hpp"
#include "platform/tables/maggen_v.hpp"
#include <utility>

namespace {

constexpr auto parameter = "id_tabeli_dodatkowej", noTable = "Tabela dodatkowa";
constexpr auto howToChoose = "Kliknij prawym klawiszem myszy aby wybrać inną tabelę.";
constexpr int columnWidth = 20;

std::vector<Column> allColumns()
{
    std::vector<Column> columns;
    while (Field field = MAGGENV.record().field("P" + std::to_string(columns.size() + 1)))
        columns.push_back({.field = field, .width = columnWidth, .forbidden = true});
    return columns;
}

void colourByLabel(Row& row)
{
    const LabelColours* label = ETYKIETYTABDOD.find(&LabelColours::ID_ETYKIETY, MAGGENV.ID_ETYKIETY_SYS);
    if (!label) return;
    row.colour = row.selectedColour = label->KOLOR_NAPISU;
    row.background = label->KOLOR_TLA;
}

}

AdditionalTables::AdditionalTables(WINDOWMANAGER& window, Browse& master, text table)
    : Component(window), Page(window, noTable),
      Rows(window, MAGGENV, allColumns(), {.range = {{MAGGENV.ID_TABELI, chosen}, {MAGGENV.ID_NADRZEDNEGO, link}}, .row = &colourByLabel}),
      Edit(window, "Tabele", [this] { edit(); }, {.icon = "tabele", .key = Key::Ctrl + 'T'}), manager(window), master(master), table(table)
{
    Rows.tip = howToChoose;
    Page.hidden = Edit.hidden = SPRAWDZTABELEDODATKOWE(table) == 0;
}

void AdditionalTables::open()
{
    if (Page.hidden) return;
    POPUPADDTABELEDODATKOWE(table, Rows.Popup);
    Rows.Popup.other = [this](text name) { choose(numberOf(std::string(name))); };
    master.tableKey = [this](int key) { return editByKey(key); };
    choose(windowNumber(manager.parameters, parameter));
}

void AdditionalTables::prepare()
{
    if (!Rows.inSight()) return;
    ref record = followed ? *followed : master.id();
    if (std::exchange(linked, record) == record) return;
    link = record ? linkOf(chosen, record) : "";
    Rows.first();  // reads now: the lists have had their turn
}

void AdditionalTables::close()
{
    if (!Page.hidden) ZAPISZPARAMETROKNA(manager.parameters, parameter, chosen);
}

void AdditionalTables::choose(ref id)
{
    std::string caption, linkType, linkColumn, view;
    PODAJNAZWYTABDOD(id, caption, linkType, linkColumn, view);
    chosen = id;
    linked = 0;
    link.clear();
    Page.caption = chosen ? caption : noTable;
    Rows.emptyText = chosen ? "Brak danych" : howToChoose;
    std::vector<std::string> captions = columnsOfTable(chosen);
    for (std::size_t i = 0; i < Rows.columns.size(); ++i) {
        Rows.columns[i].forbidden = i >= captions.size();
        Rows.columns[i].header = i < captions.size() ? captions[i] : "";
    }
    Rows.reload();
}

void AdditionalTables::edit()
{
    if (ref record = master.id()) {
        std::string statement = master.statement();
        const SortOrder& order = master.sorts.at(std::size_t(master.sortNumber() - 1));
        TABELE_DODATKOWE(table, record, request, statement.substr(statement.find("FROM ")), master.buffer.record().nameOf(order.fields[0]));
        Rows.reload();
    }
    owner.select(master);
}

bool AdditionalTables::editByKey(int key)
{
    if (!TESTUJKLAWISZTABEL(table, master.id(), key)) return false;
    Rows.reload();
    return true;
}
