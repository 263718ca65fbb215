#include "platform/common/dialogs/dialogs.hpp"
#include "platform/common/dialogs/editors.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/kadris/lists.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/settingkeys.hpp"

namespace {

std::vector<Choice> offeredFor(const Setting& setting)
{
    if (setting.choices.starts_with("select ")) return choicesOf(replaced(setting.choices, "{}", std::to_string(GLO::ID_FIRMY)));
    if (setting.choices == "0|1") return {{"Nie", "0"}, {"Tak", "1"}};
    std::vector<Choice> choices;
    if (setting.choices.empty()) return choices;
    for (const std::string& part : split(setting.choices, '|')) {
        if (part.starts_with('#')) choices.back().value = part.substr(1);
        else choices.push_back({part.empty() ? "(zwykłe działanie)" : part, part});
    }
    return choices;
}

int placeAmong(const std::vector<Choice>& choices, text value)
{
    auto found = std::ranges::find_if(choices, [&](const Choice& choice) { return same(textOf(choice.value), value); });
    return found == choices.end() ? 0 : int(found - choices.begin()) + 1;
}

std::string readable(const Setting& setting, const std::string& value)
{
    if (setting.form == Setting::Day) return numberOf(value) > 0 ? isoDate(numberOf(value)) : "(brak)";
    if (setting.form == Setting::Contractor) {
        std::string name = one<std::string>("select NAZWA from KONTRAHENT where ID_KONTRAHENTA={}", fromValue<ref>(value));
        return name.empty() ? "(brak)" : name;
    }
    const std::vector<Choice> choices = offeredFor(setting);
    const int place = placeAmong(choices, value);
    return place ? choices[std::size_t(place - 1)].shown : value;
}

// A whole number or a day.
class FigureForm final : public WINDOWMANAGER {
public:
    FigureForm(const Setting& setting, std::string& stored)
        : WINDOWMANAGER("Ustawienie_Upd", "Zmiana ustawienia"), stored(stored), What(*this, setting.caption)
    {
        Day.Value.hidden = setting.form != Setting::Day;
        Figure.hidden = !Day.Value.hidden;
        Figure.picture = setting.form == Setting::Days ? "n-6" : "n6";
        layout(column(What, form(Figure, Day), Buttons));
    }
private:
    void keep() { stored = std::to_string(Figure.hidden ? int32(day) : figure); }
    std::string& stored;
    int16 figure = fromValue<int16>(stored);
    date day = numberOf(stored);
    Label What;
    Entry Figure{*this, "&Wartość", figure};
    DateEntry Day{*this, "&Data", day};
    FormButtons Buttons{*this, &FigureForm::keep};
};

bool pickContractor(const Setting& setting, std::string& stored)
{
    KON.ID_KONTRAHENTA = numberOf(stored);
    GLOBALREQUEST = selectRecord;
    Picker window("Ustawienie_Kontrahent_Brw", setting.caption, KON,
                  {{"Nazwa", KON.NAZWA, "", 40}, {"NIP", KON.NIP, "", 14}, {"Miejscowość", KON.MIEJSCOWOSC, "", 20}},
                  {.sorts = {{"nazwa", {KON.NAZWA}}}, .range = {{KON.ID_FIRMY, GLO::ID_FIRMY}}, .filter = contractorAccess()});
    if (window.Run() != completed) return false;
    stored = std::to_string(KON.ID_KONTRAHENTA);
    return true;
}

bool pickChoice(const Setting& setting, std::string& stored)
{
    const std::vector<Choice> choices = offeredFor(setting);
    std::vector<std::string> shown;
    for (const Choice& choice : choices) shown.push_back(choice.shown);
    const int chosen = shown.empty() ? 0 : askMenu(shown, placeAmong(choices, stored));
    if (chosen) stored = textOf(choices[std::size_t(chosen - 1)].value);
    return chosen;
}

// false = cancelled
bool askValue(const Setting& setting, std::string& stored)
{
    if (!setting.choices.empty()) return pickChoice(setting, stored);
    switch (setting.form) {
    case Setting::Count:
    case Setting::Days:
    case Setting::Day: return FigureForm{setting, stored}.Run() == completed;
    case Setting::Contractor: return pickContractor(setting, stored);
    case Setting::Folder: return !(stored = chooseFile(setting.caption, FileChoice::Folder, stored)).empty();
    default: return askText("Ustawienie_Upd", "Zmiana ustawienia", setting.caption, stored);
    }
}

class Settings final : public WINDOWMANAGER {
public:
    Settings() : WINDOWMANAGER("Ustawienia", "Konfiguracja")
    {
        std::string subjects = "wszystkie";
        for (const Setting& setting : allSettings())
            if (!subjects.ends_with(setting.subject)) subjects.append("|").append(setting.subject);
        Subject.setChoices(subjects);
        Values.chosen = &Settings::change;
        Values.emptyText = "Brak takich ustawień";
        leastHeight = 28;
        FirstField = &Search;
        narrow();
        layout(column(row(Subject, Search), Values, row(Change, Restore, stretch(), Close)));
    }
private:
    void narrow()
    {
        lines.clear();
        for (const Setting& setting : allSettings()) {
            if (setting.form == Setting::Unlisted || (subject != "wszystkie" && subject != setting.subject)) continue;
            if (contains(setting.caption, sought) || same(setting.key, sought)) lines.push_back(&setting);
        }
        Values.reload();
    }

    void fill(Row& row)
    {
        std::string stored = POBIERZPARAMKONF(current->scope, current->key);
        area = current->subject;
        caption = current->caption;
        value = readable(*current, stored);
        scope = current->scope == "s" ? "firmy" : "moje";
        row[value].bold = stored != current->standard;
        if (!mayChange()) row.colour = rgb(128, 128, 128);
    }

    bool mayChange() const { return current->scope == "u" || may("Konfig"); }
    bool allowed() { return current && (mayChange() || mayOrWarned("Konfig")); }

    void change()
    {
        if (!allowed()) return;
        const Setting& setting = *current;
        select(Values);  // the choices drop below their row
        std::string stored = POBIERZPARAMKONF(setting.scope, setting.key);
        if (askValue(setting, stored)) store(setting, stored);
    }

    void restore()
    {
        if (allowed()) store(*current, current->standard);
    }

    void store(const Setting& setting, text wanted)
    {
        USTAWPARAMKONF(setting.scope, setting.key, wanted);
        GLO::ILOSCARTBEZPRZECINKA = POBIERZPARAMKONF("u", "IloscArtBezPrzecinka");
        Values.reload();
    }

    std::vector<const Setting*> lines;
    const Setting* current = nullptr;
    std::string subject = "wszystkie", sought, area, caption, value, scope;
    DropList Subject{*this, "&Dział", subject, "", {.accepted = &Settings::narrow, .key = Key::F6}};
    Entry Search{*this, "&Szukaj", sought, {.changed = &Settings::narrow, .seeks = true, .width = 30}};
    MemoryList Values{*this,
                      lines,
                      current,
                      {{"Dział", area, "", 22}, {"Ustawienie", caption, "", 58}, {"Wartość", value, "", 26}, {"Zakres", scope, "", 7}},
                      &Settings::fill};
    Button Change{*this, command::change, &Settings::change};
    Button Restore{*this, "Przywróć domyś&lne", &Settings::restore, {.icon = "refresh2"}};
    Button Close{*this, command::close, &Settings::closes};
};

}

void editSettings() { Settings{}.Run(); }
