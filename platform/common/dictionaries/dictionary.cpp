#include "platform/common/dictionaries/dictionary.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include <fmt/format.h>

namespace {
using Look = Dictionary::Look;

Field keyOf(const Dictionary& dictionary) { return dictionary.key ? dictionary.key : dictionary.record.id(); }

std::string equals(const Dictionary& dictionary, const Field& column, const Value& value)
{
    return fmt::format("A.{}={}", dictionary.record.record().nameOf(column), literalOf(value));
}

// A statement that fails counts as a use.
bool inUse(const Dictionary& dictionary)
{
    if (dictionary.kept && dictionary.kept()) return true;
    const std::string key = literalOf(keyOf(dictionary).value());
    for (const auto& [column, only] : dictionary.uses)
        for (const TableInfo* table : tables()) {
            if (table->isView() || table == &dictionary.record.table() || !table->layout->find(column)) continue;
            if (!only.empty() && !same(only, table->name)) continue;
            if (tryOne<int>(fmt::format("select top 1 1 from {} where {}={}", table->name, column, key)) != 0) return true;
        }
    return false;
}

class DictionaryForm final : public WINDOWMANAGER {
public:
    explicit DictionaryForm(const Dictionary& dictionary)
        : WINDOWMANAGER(replaced(dictionary.procedure, "_Brw", "_Upd"), dictionary.formTitle), dictionary(dictionary)
    {
        edits(dictionary.record);
        Node fields = form();
        for (const auto& input : dictionary.inputs) fields.parts.push_back(*controls.emplace_back(controlOf(input)));
        fields.parts.push_back(Sample);
        layout(column(fields, Buttons));
    }
private:
    std::unique_ptr<Control> controlOf(const Dictionary::Input& input)
    {
        constexpr int widest = 50, longestLine = 255;
        const Setup setup{.picture = input.picture,
                          .required = bool(input.rules & Dictionary::required),
                          .width = input.field.type().length > widest ? widest : 0};
        if (input.field.type().length > longestLine) return std::make_unique<Memo>(*this, input.caption, input.field, setup);
        if (input.look == Look::Entry) return std::make_unique<Entry>(*this, input.caption, input.field, setup);
        if (input.look == Look::Check) return std::make_unique<Check>(*this, input.caption, input.field);
        if (input.look == Look::Colour) {
            auto button = std::make_unique<Button>(*this, input.caption, &DictionaryForm::pickColour);
            button->variable = input.field;
            return button;
        }
        auto list = std::make_unique<DropList>(*this, input.caption, input.field);
        if (input.choices.starts_with("select ")) list->setChoices(choicesOf(input.choices));
        else list->setChoices(input.choices);
        return list;
    }

    byte Init() override
    {
        used = Request != insertRecord && inUse(dictionary);
        if (used && Request == deleteRecord) return refuse("Nie można usunąć zapisu, który jest używany!");
        if (Request != insertRecord) original = equals(dictionary, ownKey(), ownKey().value());
        if (const byte refused = WINDOWMANAGER::Init()) return refused;
        if (dictionary.prepare) dictionary.prepare(Request);
        return goOn;
    }

    void Open() override
    {
        WINDOWMANAGER::Open();
        for (std::size_t i = 0; i < controls.size(); ++i) {
            if (!used || !(dictionary.inputs[i].rules & Dictionary::fixedInUse)) continue;
            controls[i]->disabled = true;
            controls[i]->tip = "Zapis jest używany, więc tego pola nie można zmienić";
        }
    }

    void Reset() override
    {
        if (dictionary.sample) Sample.style = dictionary.sample();
    }

    void pickColour()
    {
        const Field colour = field()->variable;
        if (const auto chosen = chooseColour(replaced(field()->caption, "&", ""), int32(colour.asNumber()))) colour.set(toValue(*chosen));
    }

    byte check()
    {
        for (std::size_t i = 0; i < controls.size(); ++i) {
            const auto& input = dictionary.inputs[i];
            if ((input.rules & Dictionary::unique) == Dictionary::unique && controls[i]->enabled() && taken(input.field))
                return refuse(fmt::format("Zapis \"{}\" już istnieje!", CLIP(input.field.asText())), *controls[i]);
        }
        const Dictionary::Fault fault = dictionary.fault ? dictionary.fault() : "";
        if (fault.said.empty()) return goOn;
        for (std::size_t i = 0; i < controls.size(); ++i)
            if (dictionary.inputs[i].field == fault.field) return refuse(fault.said, *controls[i]);
        return refuse(fault.said);
    }

    bool taken(const Field& field) const
    {
        std::string condition = equals(dictionary, field, field.value());
        for (const Range& range : dictionary.list.range) condition += " and " + equals(dictionary, range.column, range.variable.value());
        if (!original.empty()) condition += " and not " + original;
        return one<int>(fmt::format("select count(*) from {} A where {}", dictionary.record.table().name, condition)) > 0;
    }

    Field ownKey() const { return dictionary.record.id() ? dictionary.record.id() : dictionary.key; }

    const Dictionary& dictionary;
    bool used = false;
    std::string original;
    std::vector<std::unique_ptr<Control>> controls;
    Label Sample{*this, " Tak będzie wyglądać ", {.hidden = !dictionary.sample}};
    FormButtons Buttons{*this, &DictionaryForm::check};
};

BrowseSetup withForm(BrowseSetup setup, RowForm form)
{
    setup.form = std::move(form);
    return setup;
}
}

DictionaryWindow::DictionaryWindow(Dictionary described)
    : Picker(described.procedure, described.title, described.record, described.columns,
             withForm(described.list, {described.rights, &DictionaryWindow::edit})),
      dictionary(std::move(described))
{
    if (!dictionary.record.id()) Rows.VIEWMANAGER::key = dictionary.key;
    Buttons.Insert.hidden = Buttons.Delete.hidden = dictionary.fixedRows;
    const Field key = keyOf(dictionary);
    if (Request == selectRecord && !CLIP(key.asText()).empty()) wanted = equals(dictionary, key, key.value());
}

void DictionaryWindow::Open()
{
    Picker::Open();
    if (wanted.empty() || !Rows.locateWhere(wanted)) Rows.first();
}

void DictionaryWindow::edit() { runForm(dictionary); }

void runForm(const Dictionary& dictionary)
{
    const byte request = GLOBALREQUEST;
    if (DictionaryForm(dictionary).Run() == completed && request != viewRecord && dictionary.stored) dictionary.stored(request);
}
