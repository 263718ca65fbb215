#include "dokument/retail/desk/sidepanel.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/pictures.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/texts.hpp"
#include <utility>

namespace retail_desk {
namespace {
constexpr int keysInRow = 4, keyPoints = 14, articlePoints = 14;
constexpr int32 reminderColour = rgb(176, 80, 0);
constexpr text keyCaptions[] = {"Back", "Del", "*", "-", "7", "8", "9", "+", "4", "5", "6", ",", "1", "2", "3", "0", "Enter"};
}

Keypad::Keypad(Window& window, Lines& lines) : Component(window), lines(lines)
{
    for (text key : keyCaptions)
        keys.emplace_back(
                window, key, [this, key] { pressed(key); }, Setup{.skipped = true})
            .style.size = keyPoints;
    Typed.style.size = keyPoints;
}

Node Keypad::place()
{
    Node square = grid(keysInRow);
    for (Button& key : keys)
        if (&key != &keys.back()) square.parts.emplace_back(key);
    return column(square, grid(1, keys.back()), Typed, stretch());
}

void Keypad::prepare() { Typed.caption = lines.target == &lines.Price ? "Cena:" : "Ilość:"; }

void Keypad::pressed(text key)
{
    if (key == "Back") typed = typed.substr(0, typed.size() - !typed.empty());
    else if (key == "Del") typed.clear();
    else if (key == "*") owner.press(Key::Multiply);
    else if (key == "-") owner.press(Key::Minus);
    else if (key == "+") owner.press(Key::Plus);
    else if (key != "Enter") typed = key == "," && contains(typed, ",") ? std::string(typed) : typed + std::string(key);
    else if (!lines.target) MSG_OSTRZEZENIE("Proszę podświetlić pole ilości lub ceny!");
    else if (!typed.empty()) lines.typeInto(*lines.target, numberOf(toValue(replaced(std::exchange(typed, {}), ",", "."))));
}

SidePanel::SidePanel(WINDOWMANAGER& window, Lines& lines, Handler suspend, Handler switchTo) : Component(window), lines(lines)
{
    window.remember("panelartykulu", articleOn);
    window.remember("panelklawiatury", keypadOn);
    window.remember("panelzdjecia", pictureOn);
    window.remember("panelzawieszonych", suspendedOn);
    Article.style.size = articlePoints;
    Reminder.style.colour = reminderColour;
    Picture.on = settingNumber("u", "TrybOgladZdjec") == 1;
    Suspend.accepted = std::move(suspend);
    Suspended.chosen = Switch.accepted = std::move(switchTo);
    Suspended.emptyText = "Brak zawieszonych";
    window.onKey(Key::Alt + '3', [this] {
        if (suspendedOn != "Tak" || owner.acceptTyped()) return;
        readSuspended();
        owner.select(Suspended);
    });
}

Node SidePanel::place()
{
    return tabs(Pages, tab(KeypadPage, Keys), tab(PicturePage, Picture), tab(SuspendedPage, Suspended, ::row(Suspend, Switch)));
}

void SidePanel::addItems(POPUPCLASS& menu)
{
    const auto add = [&](text item, char letter, text icon, Text<3>& option, const Tab* page) {
        const auto toggled = [this, &option, page] { toggle(option, page); };
        menu.add(item, toggled, icon);
        lines.List.Rows.onKey(Key::Shift + letter, toggled);
    };
    add("Panel artykułu <Shift+A>", 'A', "panel_dolny", articleOn, nullptr);
    add("Panel klawiatury <Shift+K>", 'K', "panel_dolny", keypadOn, &KeypadPage);
    add("Panel zdjęcia <Shift+Z>", 'Z', "foto", pictureOn, &PicturePage);
    add("Panel zawieszonych <Shift+W>", 'W', "smpropti", suspendedOn, &SuspendedPage);
}

void SidePanel::toggle(Text<3>& option, const Tab* page)
{
    option = option == "Tak" ? "Nie" : "Tak";
    prepare();
    if (page && option == "Tak") Pages.bringForward(*page);
    owner.select(lines.List.Rows);
}

void SidePanel::prepare()
{
    Article.hidden = articleOn == "Nie";
    KeypadPage.hidden = keypadOn != "Tak";
    PicturePage.hidden = pictureOn != "Tak";
    SuspendedPage.hidden = suspendedOn != "Tak";
    Pages.hidden = KeypadPage.hidden && PicturePage.hidden && SuspendedPage.hidden;
    Reminder.hidden = !showsSuspended();
    Switch.disabled = Suspended.empty();
    if (!Picture.inSight() || pictured == lines.pictureIndex) return;
    pictured = lines.pictureIndex;
    const std::vector<ref> pictures = pictured.empty() ? std::vector<ref>() : picturesOf(pictured);
    Picture.bytes = pictures.empty() ? std::string() : pictureOf(pictures.front()).bytes;
}

void SidePanel::readSuspended()
{
    suspended = Receipt::suspended();
    Suspended.reload();
}

ref SidePanel::highlighted()
{
    Suspended.UpdateViewRecord();
    return row.id;
}

}
