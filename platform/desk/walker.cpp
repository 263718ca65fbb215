#include "platform/desk/walker.hpp"
#include "platform/tables/globals.hpp"

using screen::Gesture, screen::Look, screen::Question;

void Walker::walk()
{
    if (!reach({})) return closeAll();
    seen.insert(desk.window().procedure);
    answerAndLook("");
    if (reach({})) walkFrom({}, "");
    closeAll();
}

void Walker::answer()
{
    const auto isYes = [](const Question::Item& item) { return replaced(item.text, "&", "") == "Tak"; };
    if (desk.box()->kind == Question::SaveFile) desk.answerWith(std::string(GLO::CUTEMP) + "/saved");
    else desk.answer("", agrees && std::ranges::any_of(desk.box()->items, isYes) ? "Tak" : "");
}

// What a question offers besides its usual answer, as the list of documents in place of the document.
std::vector<std::string> Walker::otherAnswers()
{
    std::vector<std::string> all;
    if (!desk.box() || desk.box()->kind != Question::Message) return all;
    const int usual = std::max(desk.box()->standard, 1);
    for (int place = 0; const Question::Item& item : desk.box()->items)
        if (const std::string name = replaced(item.text, "&", "");
            ++place != usual && name != "Tak" && name != "Nie" && name != "Anuluj" && name != "OK")
            all.push_back(name);
    return all;
}

void Walker::answerAndLook(const std::string& way)
{
    for (int boxes = 0; boxes < 10 && desk.box(); ++boxes) {
        look(way);
        answer();
    }
    if (desk.box()) return;
    look(way);
    if (desk.title().empty()) return;
    const int window = desk.window().id;
    for (std::size_t i = 0; i < desk.window().controls.size(); ++i) {
        const auto control = desk.window().controls[i];
        if (control->look != Look::Tab || control->on || control->hidden || control->disabled) continue;
        desk.send({.gesture = Gesture::Press, .control = control->number, .on = true});
        if (desk.box() || desk.title().empty() || desk.window().id != window) return;
        look(way);
    }
}

// Without saving anything.
void Walker::closeAll()
{
    for (int steps = 0; desk.box() || desk.windows() > 0; ++steps)
        if (steps > 100) throw std::runtime_error("Does not close: " + desk.title() + "\n" + desk.question());
        else if (!desk.box() && desk.title().empty()) desk.activate("");  // the article list waits for the next document
        else if (!desk.box()) desk.key(Key::Esc);
        else if (steps % 10 == 9 && !desk.box()->items.empty()) desk.answer("", desk.box()->items[0].text);  // the usual one leads nowhere
        else if (contains(desk.question(), "bez zapisywania")) desk.answer("", "Tak");
        else if (contains(desk.question(), "zapisać")) desk.answer("", "Nie");
        else desk.answer("");
}

bool Walker::reach(const Way& way)
{
    closeAll();
    open();
    if (desk.box() || desk.title().empty()) return false;
    desk.key(Key::Ctrl + Key::F10);     // the filters that the last door has left
    desk.key(Key::Shift + Key::Space);  // marks the row for what asks for marked ones
    for (const Door& door : way) {
        if (desk.box() || desk.title().empty()) return false;
        door.open();
        for (int boxes = 0; boxes < 5 && desk.box(); ++boxes) answer();
    }
    return !desk.box() && !desk.title().empty();
}

Walker::Way Walker::doors()
{
    Way all;
    const int window = desk.window().id;
    for (const auto& control : std::vector(desk.window().controls)) {
        if (control->hidden || control->disabled) continue;
        const int number = control->number;
        const std::string name = control->caption.empty() ? control->tip : control->caption;
        if (control->look == Look::Button)
            all.push_back({name, [this, number] { desk.send({.gesture = Gesture::Press, .control = number}); }});
        if (!control->list || !desk.inSight(*control)) continue;
        const auto openMenu = [this, number, row = control->list->selected] {
            desk.send({.gesture = Gesture::ContextMenu, .control = number, .row = row});
        };
        openMenu();
        if (desk.box() && desk.box()->kind == Question::Menu)
            for (const auto& item : desk.box()->items)
                if (item.text != "-" && !item.disabled)
                    all.push_back({item.text, [this, openMenu, item = item.text] {
                                       openMenu();
                                       if (desk.box()) desk.answer("", item);
                                   }});
        while (desk.box()) desk.answer("");
        if (desk.title().empty() || desk.window().id != window) break;
    }
    // A form is walked once, and a new record has nothing to show.
    std::ranges::stable_partition(all, [](const Door& door) { return contains(door.name, "Popraw"); });
    return all;
}

bool Walker::hasRows() const { return desk.focus() == "lista" && !desk.rows().empty(); }

void Walker::walkFrom(const Way& way, const std::string& told)
{
    constexpr std::size_t farthest = 2;
    const std::string here = desk.window().procedure;
    const bool hadRows = hasRows();
    const auto returned = [&] { return reach(way) && desk.window().procedure == here; };
    const Door* last = nullptr;
    for (const Door& door : doors()) {
        bool back = returned();
        // A switch that has hidden all rows is pressed on until they are there again: behind an empty list nothing opens.
        for (int presses = 0; presses < 3 && back && hadRows && !hasRows() && last; ++presses) {
            last->open();
            back = returned();
        }
        last = &door;
        if (!back) continue;
        const std::string there = told + " > " + door.name;
        door.open();
        for (const std::string& other : otherAnswers()) {
            desk.answer("", other);
            answerAndLook(there + " > " + other);
            if (!reach(way)) break;
            door.open();
            if (!desk.box()) break;
        }
        answerAndLook(there);
        if (desk.box() || desk.title().empty()) continue;
        const std::string reached = desk.window().procedure;
        if (!seen.insert(reached).second) continue;
        if (use) {
            use();
            answerAndLook(there);
        }
        if (way.size() + 1 >= farthest) continue;
        Way farther = way;
        farther.push_back(door);
        if (reach(farther) && desk.window().procedure == reached) walkFrom(farther, there);
    }
}
