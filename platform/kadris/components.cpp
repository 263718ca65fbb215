// The small parts of forms.
#include "platform/kadris/window.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/values/pictures.hpp"

namespace {

Setup withoutKey(Setup setup)
{
    setup.key = 0;
    setup.icon = "";
    return setup;
}

}

FormButtons::FormButtons(WINDOWMANAGER& window, Handler check, text okCaption)
    : Component(window), Ok(window, command::save,
                            [&window, check] {
                                if (window.Request == viewRecord || !(window.acceptTyped() || check(window))) window.saves();
                            }),
      Cancel(window, command::cancel, &WINDOWMANAGER::cancels)
{
    Ok.caption = okCaption;
    Ok.standard = true;
}

void FormButtons::open()
{
    if (static_cast<WINDOWMANAGER&>(owner).Request == viewRecord) Ok.disabled = true;
}

PickEntry::PickEntry(Window& window, text caption, Field field, Handler pick, const Setup& setup)
    : Component(window), Value(window, caption, field, withoutKey(setup)),
      Pick(window, "", std::move(pick),
           {.hidden = setup.hidden, .icon = *setup.icon ? setup.icon : "szukaj", .key = setup.key, .skipped = true}),
      typing(!setup.readOnly)
{
    Pick.tip = "Wybierz: " + CLIP(replaced(replaced(caption, "&", ""), ":", ""));
    Pick.abandons = true;
    Value.onKey(Key::Ctrl + Key::Down, [this] {
        if (Pick.usable()) Pick.press();
    });
}

void PickEntry::prepare()
{
    auto* manager = dynamic_cast<WINDOWMANAGER*>(&owner);
    Pick.hidden = Value.hidden;
    Pick.disabled = Value.disabled || (typing ? Value.readOnly : manager && manager->Request == viewRecord);
    Pick.forbidden = Value.forbidden;
    Pick.skipped = typing;
    if (!typing) Value.readOnly = true;
}

DateEntry::DateEntry(Window& window, text caption, Field field, const Setup& setup)
    : PickEntry(
        window, caption, field,
        [this] {
            date present = Value.variable.asNumber();
            date chosen = KALENDARZ(Value, present);
            if (chosen == present || (!Value.hasFocus() && owner.acceptTyped())) return;
            owner.select(Value);
            Value.type(isoDate(chosen));
            owner.acceptTyped();
        },
        setup)
{
    Pick.icon = "kalendarz";
    typing = true;
}

ScannerMode::ScannerMode(Window& window, std::vector<Mode> given, int key, Handler changed)
    : Component(window), mode(given.at(0).number),
      Switch(window, "",
             [this, changed] {
                 auto present = std::ranges::find(modes, mode, &Mode::number);
                 mode = (present == modes.end() || present + 1 == modes.end() ? modes.front() : present[1]).number;
                 changed(owner);
             },
             {.key = key, .skipped = true}),
      modes(std::move(given))
{}

void ScannerMode::prepare()
{
    auto present = std::ranges::find(modes, mode, &Mode::number);
    if (present == modes.end()) return;
    Switch.icon = present->icon;
    Switch.tip = present->tip;
}

PleaseWait::PleaseWait(text caption, text what, bool stoppable)
    : Window("Postep", caption), What(*this, what, {.width = 50}), Stop(*this, "&Przerwij", {}, {.hidden = !stoppable, .key = Key::Esc})
{
    layout(column(What, Bar, row(stretch(), Stop)));
    appear(stoppable ? &Stop : nullptr);
    if (alone()) alert(Key::Esc);  // or it would leave the window that comes next
    show();
}

bool PleaseWait::step(std::int64_t done, std::int64_t all, text what)
{
    constexpr int leastInterval = 5;  // hundredths: the screen need not follow every row
    if (done > 0 && clockNow() - shownAt < leastInterval && done % 100) return !closed;
    shownAt = clockNow();
    Bar.value = all > 0 ? int(100 * done / all) : 0;
    if (!what.empty()) What.caption = what;
    return takeWaitingEvents();
}

date KALENDARZ(const Control& below, date chosen)
{
    std::string answer;
    screen::Question day{.kind = screen::Question::Day, .control = below.number, .value = std::to_string(chosen ? chosen : TODAY())};
    ask(std::move(day), &answer);
    return numberOf(answer) > 0 ? date(numberOf(answer)) : chosen;
}

void WALIDACJA(text message, Control* focus)
{
    if (focus) focus->window().select(*focus);
    MSG_OSTRZEZENIE(message);
}

std::vector<Choice> choicesOf(text sql)
{
    std::vector<Choice> choices;
    auto found = runSql(sql);
    if (!found) throw DatabaseError(FILEERRORMSG());
    for (const auto& row : found->rows) choices.push_back({textOf(row.front()), row.back()});
    return choices;
}
