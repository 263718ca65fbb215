#include "platform/runtime/popup.hpp"
#include "platform/runtime/window.hpp"
#include "platform/values/tips.hpp"
#include <algorithm>

namespace {

void name(POPUPCLASS::Item& item, text shown)
{
    item.shown = shown;
    if (auto open = shown.rfind('<'); open != text::npos && open > 0 && shown.ends_with('>')) {
        item.key = shown.substr(open + 1, shown.size() - open - 2);
        item.shown = CLIP(shown.substr(0, open));
    }
}

screen::Question::Item shownAs(const POPUPCLASS::Item& item)
{
    screen::Question::Item made{item.shown, item.icon, item.key, item.disabled, item.checked, item.level - 1};
    if (const Control* control = item.mimicked) {
        if (made.text.empty())
            made.text = !control->caption.empty() ? control->caption : control->key ? withoutKeyName(control->tip) : control->tip;
        if (made.icon.empty()) made.icon = control->icon;
        if (made.key.empty() && control->key) made.key = keyName(control->key);
        made.disabled = made.disabled || !control->enabled();
        made.checked = made.checked || (control->look == screen::Look::Check && control->on);
    }
    return made;
}

}

POPUPCLASS::Item& POPUPCLASS::ADDITEM(text shown, text itemName, int level)
{
    Item item{.name = std::string(itemName), .level = level ? level : items.empty() ? 1 : items.back().level};
    name(item, shown);
    return items.emplace_back(std::move(item));
}

POPUPCLASS::Item& POPUPCLASS::add(text shown, Handler chosen, text icon, int level)
{
    Item& item = ADDITEM(shown, "", level);
    item.name = item.shown;
    item.icon = icon;
    item.chosen = std::move(chosen);
    return item;
}

POPUPCLASS::Item& POPUPCLASS::add(Control& mimicked, text shown, int level)
{
    Item& item = add(shown, {}, "", level);
    if (item.name.empty()) item.name = mimicked.caption + mimicked.tip;
    item.mimicked = &mimicked;
    return item;
}

void POPUPCLASS::separator(int level) { ADDITEM("-", "", level); }

POPUPCLASS::Item* POPUPCLASS::find(text itemName)
{
    auto found = std::ranges::find_if(items, [&](const Item& item) { return same(item.name, itemName); });
    return found == items.end() ? nullptr : &*found;
}

void POPUPCLASS::set(text itemName, text shown, text icon)
{
    Item* item = find(itemName);
    if (!item) return;
    name(*item, shown);
    if (!icon.empty()) item->icon = icon;
}

void POPUPCLASS::enable(text itemName, bool enabled)
{
    if (Item* item = find(itemName)) item->disabled = !enabled;
}

void POPUPCLASS::check(text itemName, bool checked)
{
    if (Item* item = find(itemName)) item->checked = checked;
}

std::string POPUPCLASS::ASK(const Control* below)
{
    if (opening(owner)) return {};
    std::vector<const Item*> offered;
    bool underHidden = false;
    for (const Item& item : items) {
        bool hidden = item.hidden || (item.mimicked && !item.mimicked->visible());
        if (item.level == 1) underHidden = hidden;
        if (hidden || underHidden || (item.shown == "-" && (offered.empty() || offered.back()->shown == "-"))) continue;
        offered.push_back(&item);
    }
    if (!offered.empty() && offered.back()->shown == "-") offered.pop_back();
    if (offered.empty()) return {};

    screen::Question menu{.kind = screen::Question::Menu, .control = below ? below->number : 0};
    for (const Item* item : offered) menu.items.push_back(shownAs(*item));
    int place = ask(std::move(menu));
    if (place < 1 || place > std::ssize(offered)) return {};
    Item chosen = *offered[std::size_t(place - 1)];  // its handler may build the menu anew
    if (chosen.chosen) chosen.chosen(owner);
    else if (chosen.mimicked) chosen.mimicked->press();
    else other(owner, chosen.name);
    return chosen.name;
}
