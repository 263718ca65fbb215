#include "platform/common/dialogs/dialogs.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/additionalfields.hpp"
#include <deque>
#include <utility>

namespace {

class NameForm final : public WINDOWMANAGER {
public:
    NameForm(text procedure, text title, FILEMANAGER& record, Field name)
        : WINDOWMANAGER(procedure, title), Name(*this, "&Nazwa", name, {.required = true, .width = 40})
    {
        edits(record);
        layout(column(form(Name), Buttons));
    }
private:
    Entry Name;
    FormButtons Buttons{*this};
};

class TextForm final : public WINDOWMANAGER {
public:
    TextForm(text procedure, text title, text caption, std::string& value)
        : WINDOWMANAGER(procedure, title), What(*this, caption), Typed(*this, "&Wartość", value, {.width = 50})
    {
        layout(column(What, form(Typed), Buttons));
    }
private:
    Label What;
    Entry Typed;
    FormButtons Buttons{*this};
};

class FieldsForm final : public WINDOWMANAGER {
public:
    FieldsForm(text procedure, text title, Asking asking, std::vector<AskedField>& fields)
        : WINDOWMANAGER(procedure, title), asking(asking), fields(fields), atOpening(fields)
    {
        constexpr std::size_t mostInColumn = 15;
        Node lines = formOf(fields.size() > mostInColumn ? 2 : 1);
        for (AskedField& field : fields) lines.parts.push_back(lineOf(field));
        Clear.hidden = asking != Asking::Criteria;
        Hint.hidden = asking != Asking::Changes;
        FirstField = &entries.front();
        layout(column(Hint, lines, row(Clear, Buttons)));
    }
private:
    Node lineOf(AskedField& field)
    {
        std::string caption = replaced(field.caption, "&", "&&");
        Entry& entry = entries.emplace_back(*this, caption, field.value, Setup{.required = field.required, .width = 30});
        entry.length = field.length;
        if (asking == Asking::Changes) {
            entry.accepted = &FieldsForm::flagChanged;
            return row(entry, flags.emplace_back(*this, "zmień", field.extra, "1", "", Setup{.skipped = true, .tip = "Zapisz to pole"}));
        }
        if (asking != Asking::Criteria) return entry;
        if (CLIP(field.extra).empty()) field.extra = std::string(fieldOperators[0]);
        DropList& operation = operators.emplace_back(*this, "", field.extra);
        operation.tip = "Warunek: " + field.caption;
        std::vector<Choice> choices;
        for (text sign : fieldOperators) choices.push_back({std::string(sign), sign});
        operation.setChoices(std::move(choices));
        return row(entry, operation);
    }

    void flagChanged()
    {
        for (std::size_t i = 0; i < fields.size(); ++i)
            if (std::exchange(atOpening[i].value, fields[i].value) != fields[i].value) fields[i].extra = "1";
    }

    void clear()
    {
        Update();
        for (AskedField& field : fields) field.value.clear();
        select(entries.front());
    }

    Asking asking;
    std::vector<AskedField>& fields;
    std::vector<AskedField> atOpening;
    std::deque<Entry> entries;
    std::deque<Check> flags;
    std::deque<DropList> operators;
    Label Hint{*this, "Zapisane zostaną tylko pola z zaznaczonym \"zmień\", także puste."};
    Button Clear{*this, "&Wyczyść", &FieldsForm::clear, {.icon = "czysc"}};
    FormButtons Buttons{*this, {}, asking == Asking::Criteria ? "&Zastosuj" : "&Zapisz"};
};

}

void editName(text procedure, text title, FILEMANAGER& record, Field name) { NameForm{procedure, title, record, name}.Run(); }

bool askText(text procedure, text title, text caption, std::string& value)
{
    std::string typed = value;
    GLOBALREQUEST = changeRecord;
    if (TextForm{procedure, title, caption, typed}.Run() != completed) return false;
    value = typed;
    return true;
}

int askMenu(const std::vector<std::string>& items, int checked)
{
    screen::Question menu{.kind = screen::Question::Menu, .standard = checked};
    for (const std::string& item : items) menu.items.push_back({.text = item, .checked = int(menu.items.size()) + 1 == checked});
    return ask(std::move(menu));
}

bool askFields(text procedure, text title, Asking asking, std::vector<AskedField>& fields)
{
    GLOBALREQUEST = asking == Asking::View ? viewRecord : changeRecord;
    bool accepted = FieldsForm{procedure, title, asking, fields}.Run() == completed && asking != Asking::View;
    GLOBALRESPONSE = accepted ? completed : cancelled;
    return accepted;
}

void endCancelled()
{
    GLOBALREQUEST = 0;
    GLOBALRESPONSE = cancelled;
}
