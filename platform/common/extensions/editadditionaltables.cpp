#include "platform/common/dialogs/editors.hpp"
#include "platform/common/extensions/definitions.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/services/extensions/tables.hpp"
#include "platform/services/registers.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/tabela_dodatkowa.hpp"
#include <fmt/format.h>

namespace {

BUFFER(TabelaDodatkowa, TDOD);

class TableForm final : public WINDOWMANAGER {
public:
    TableForm() : WINDOWMANAGER("Tabela_Dodatkowa_Definicja", "Tabela dodatkowa")
    {
        edits(TDOD);
        if (Request != insertRecord) captions = fmt::format("{}", fmt::join(columnsOfTable(TDOD.ID_TABELI), "\n"));
        Shortcut.setChoices(digitKeys(Key::Alt));
        layout(column(form(Name, Shortcut), Captions, Hint, Buttons));
    }
private:
    byte check()
    {
        std::vector<std::string> columns = split(replaced(captions, "\r", ""), '\n');
        while (!columns.empty() && CLIP(columns.back()).empty()) columns.pop_back();
        if (columns.empty() || std::ranges::any_of(columns, [](const std::string& caption) { return CLIP(caption).empty(); }))
            return refuse("Każda kolumna musi mieć nazwę!", Captions);
        if (columns.size() > mostTableColumns)
            return refuse(fmt::format("Tabela może mieć najwyżej {} kolumn!", mostTableColumns), Captions);
        if (TDOD.KLAWISZ
            && one<bool>("select 1 from TABELA_DODATKOWA where TABELA={} and KLAWISZ={} and ID_TABELI<>{}", TDOD.TABELA, TDOD.KLAWISZ,
                         std::int64_t(TDOD.ID_TABELI)))
            return refuse("Ten klawisz ma już inna tabela tej kartoteki!", Shortcut);
        TDOD.FORMAT = formatOfColumns(columns);
        return goOn;
    }

    std::string captions;
    Entry Name{*this, "&Nazwa", TDOD.NAZWA, {.required = true, .width = 40}};
    DropList Shortcut{*this, "K&lawisz", TDOD.KLAWISZ};
    Memo Captions{*this, "&Kolumny, każda w osobnym wierszu", captions, {.lines = 10, .required = true, .width = 50}};
    Label Hint{*this, "Dane należą do miejsca kolumny: nowe kolumny dopisuj na końcu."};
    FormButtons Buttons{*this, &TableForm::check};
};

class Tables final : public WINDOWMANAGER {
public:
    Tables() : WINDOWMANAGER("Tabele_Dodatkowe_Definicje", "Definicje tabel dodatkowych")
    {
        std::vector<Choice> choices;
        for (const Register& known : registers) choices.push_back({std::string(known.caption), known.table});
        Owner.setChoices(std::move(choices));
        Defined.before = &Tables::allow;
        Defined.after = &Tables::forgetRows;
        layout(column(row(Owner, stretch()), Defined, Buttons));
    }
private:
    void fill(Row&) { captions = fmt::format("{}", fmt::join(columnsOfTable(TDOD.ID_TABELI), ", ")); }
    void edit() { TableForm{}.Run(); }

    // The rows of deleted records lie where nobody can see or delete them.
    byte allow(byte request)
    {
        if (request != deleteRecord) return goOn;
        const Register& owner = registerOf(table);
        const std::string key(TDOD.KLUCZ.blank() ? owner.keyColumn : text(TDOD.KLUCZ));
        if (tryOne<bool>(fmt::format("select top 1 1 from TABELA_DODATKOWA_WIERSZ where ID_TABELI={{}} and ID_NADRZEDNEGO in"
                                     " (select cast({} as text) from {})",
                                     key, owner.table),
                         Defined.id())
            == false)
            return goOn;
        return refuse("Nie można usunąć tabeli, w której są dane!");
    }

    static void forgetRows(byte request, byte response)
    {
        if (request == deleteRecord && response == completed)
            runOrWarn("delete from TABELA_DODATKOWA_WIERSZ where ID_TABELI not in (select ID_TABELI from TABELA_DODATKOWA)");
    }

    Text<50> table = registers[0].table;
    std::string captions;
    DropList Owner{*this, "&Kartoteka", table, "", {.key = Key::F6}};
    Browse Defined{*this,
                   TDOD,
                   {{"Nazwa", TDOD.NAZWA, "", 30}, {"Kolumny", captions, "", 50}},
                   {.sorts = {{"nazwa", {TDOD.NAZWA}}},
                    .range = {{TDOD.TABELA, table}},
                    .row = &Tables::fill,
                    .form = {only(extensionsRight), &Tables::edit}}};
    ListButtons Buttons{*this, Defined};
};

}

void editAdditionalTables()
{
    if (mayOrWarned(extensionsRight)) Tables{}.Run();
}
