#include "platform/kadris/lists.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/vestran/rights.hpp"
#include "platform/services/vestran/settings.hpp"
#include "platform/siblings/vestran/dialogs.hpp"
#include "platform/siblings/vestran/editors.hpp"

namespace {

std::string readable(const Setting& setting, text value)
{
    if (setting.choices == "0|1") return value == "1" ? "Tak" : "Nie";
    return value.empty() && !setting.choices.empty() ? "(zwykłe działanie)" : std::string(value);
}

class Settings final : public WINDOWMANAGER {
public:
    Settings() : WINDOWMANAGER("Ustawienia", "Ustawienia")
    {
        std::string subjects = "wszystkie";
        for (const Setting& setting : allSettings())
            if (!subjects.ends_with(setting.subject)) subjects.append("|").append(setting.subject);
        Subject.setChoices(subjects);
        Values.chosen = &Settings::change;
        Values.emptyText = "Brak takich ustawień";
        leastHeight = 28;
        narrow();
        layout(column(row(Subject, Search), Values, row(Change, Restore, stretch(), Close)));
    }
private:
    void narrow()
    {
        Search.update();
        lines.clear();
        for (const Setting& setting : allSettings())
            if ((subject == "wszystkie" || subject == setting.subject) && (contains(setting.caption, sought) || same(setting.key, sought)))
                lines.push_back(&setting);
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

    bool mayChange() const { return current->scope == "u" || POBIERZUPRAWNIENIE("Konfig"); }
    bool allowed() { return current && (mayChange() || allowedOrWarned("Konfig")); }

    void change()
    {
        if (!allowed()) return;
        const Setting& setting = *current;
        std::string stored = POBIERZPARAMKONF(setting.scope, setting.key);
        if (setting.choices.empty() ? askText("Ustawienie_Upd", "Zmiana ustawienia", setting.caption, stored) : pick(setting, stored))
            store(setting, stored);
    }

    static bool pick(const Setting& setting, std::string& stored)
    {
        std::vector<std::string> choices = split(setting.choices, '|'), shown;
        for (const std::string& choice : choices) shown.push_back(readable(setting, choice));
        int chosen = askMenu(shown, int(std::ranges::find(choices, stored) - choices.begin()) + 1);
        if (chosen) stored = choices[chosen - 1];
        return chosen;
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
    Entry Search{*this, "&Szukaj", sought, {.changed = &Settings::narrow, .width = 30}};
    MemoryList Values{*this,
                      lines,
                      current,
                      {{"Dział", area, "", 22}, {"Ustawienie", caption, "", 58}, {"Wartość", value, "", 26}, {"Zakres", scope, "", 7}},
                      &Settings::fill};
    Button Change{*this, "&Popraw", &Settings::change, {.key = Key::F2}};
    Button Restore{*this, "Przywróć domyś&lne", &Settings::restore, {.icon = "refresh2"}};
    Button Close{*this, "&Zamknij", &Settings::closes, {.icon = "zamknij", .key = Key::Esc}};
};

}

void editSettings() { Settings{}.Run(); }
