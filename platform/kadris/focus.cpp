#include "platform/kadris/focus.hpp"
#include "platform/runtime/window.hpp"
#include <algorithm>

using screen::Look;

namespace {

std::vector<int> keysOf(Look look, bool listsKeepArrows)
{
    switch (look) {
    case Look::Entry: return {Key::Down, Key::Enter, Key::Up};
    case Look::Spin:
    case Look::Combo:
    case Look::Radio:
    case Look::Slider: return {Key::Enter};
    case Look::List:
    case Look::DropList: return listsKeepArrows ? std::vector{Key::Enter} : std::vector{Key::Enter, Key::Right, Key::Left};
    case Look::Button: return {Key::Up, Key::Down, Key::Right, Key::Left};
    case Look::Check: return {Key::Enter, Key::Up, Key::Down, Key::Right, Key::Left};
    default: return {};  // in a multi-line text Enter stays
    }
}

}

bool lacksValue(const Control& control)
{
    if (!control.required) return false;
    if (auto* entry = dynamic_cast<const Entry*>(&control)) return entry->empty();
    return control.look == Look::DropList && !static_cast<const DropList&>(control).choice();
}

void EnterAsTabClass::AddExcludedControl(Control& control) { EXCLUDEDCONTROL.push_back(&control); }
void EnterAsTabClass::PressKey(int key) { owner.press(key); }
bool EnterAsTabClass::excluded(const Control& control) const { return std::ranges::count(EXCLUDEDCONTROL, &control); }

void EnterAsTabClass::Init(bool listsKeepArrows)
{
    arrowsStay = listsKeepArrows;
    for (Control* control : owner.controls())
        if (!excluded(*control))
            for (int key : keysOf(control->look, arrowsStay)) control->alert(key);
    INITED = true;
}

bool EnterAsTabClass::TakeEvent()
{
    const Control* focus = owner.focused();
    int key = owner.keyCode();
    if (!INITED || !focus || owner.event() != Event::Alert || focus->binds(key)) return false;
    if ((key & ~Key::Shift) == Key::Tab) return false;
    if (excluded(*focus) || !std::ranges::count(keysOf(focus->look, arrowsStay), key)) return false;
    if (key != Key::Enter && owner.binds(key)) return false;
    PressKey(key == Key::Left || key == Key::Up ? Key::Shift + Key::Tab : Key::Tab);
    return true;
}

void FocusHighlightClass::Init(const Settings& given)
{
    settings = given;
    for (Look look : {Look::Text, Look::Image, Look::Prompt, Look::Group, Look::Progress, Look::Region, Look::Sheet, Look::Tab,
                      Look::Splitter, Look::Slider, Look::Button})
        AddExcludedControlType(look);
}

void FocusHighlightClass::AddExcludedControlType(Look look) { EXCLUDEDCONTROLTYPE.push_back(look); }

bool FocusHighlightClass::IsEligible(const Control* control) const
{
    return control && control->usable() && !std::ranges::count(EXCLUDEDCONTROLTYPE, control->look);
}

void FocusHighlightClass::Highlight(Control* control)
{
    SCFIELD = IsEligible(control) ? control : nullptr;
    if (!SCFIELD) return;
    saved = control->style;
    if (settings.CHANGECOLOR && control->look != Look::List && control->look != Look::DropList) {
        control->style.background = control->required ? settings.BACKGROUNDCOLORREQUIRED : settings.BACKGROUNDCOLOR;
        if (settings.USEBOLDTEXT) control->style.bold = true;
    }
    if (settings.DISPLAYBOX) control->box = lacksValue(*control) ? settings.BOXBORDERCOLORREQUIRED : settings.BOXBORDERCOLOR;
}

void FocusHighlightClass::Restore()
{
    if (!SCFIELD) return;
    if (settings.CHANGECOLOR) SCFIELD->style.background = saved.background;
    if (settings.CHANGECOLOR && settings.USEBOLDTEXT) SCFIELD->style.bold = saved.bold;
    SCFIELD->box = noColour;
}

void FocusHighlightClass::TakeEvent()
{
    Event event = owner.event();
    if (event != Event::Selected && event != Event::TabChanged && event != Event::Maximised && event != Event::Highlight) return;
    Restore();
    Highlight(owner.focused());
}
