#include "platform/runtime/controls.hpp"
#include "platform/runtime/refusals.hpp"
#include "platform/runtime/window.hpp"
#include "platform/values/pictures.hpp"
#include <algorithm>
#include <fmt/format.h>

using screen::Look;

namespace {

constexpr std::pair<int, text> namedKeys[] = {
    {Key::Back, "Backspace"}, {Key::Tab, "Tab"},       {Key::Enter, "Enter"}, {Key::Esc, "Esc"},      {Key::Space, "Spacja"},
    {Key::PageUp, "PgUp"},    {Key::PageDown, "PgDn"}, {Key::End, "End"},     {Key::Home, "Home"},    {Key::Left, "←"},
    {Key::Up, "↑"},           {Key::Right, "→"},       {Key::Down, "↓"},      {Key::Insert, "Ins"},   {Key::Delete, "Del"},
    {Key::Multiply, "Num *"}, {Key::Plus, "Num +"},    {Key::Minus, "Num -"}, {Key::Divide, "Num /"}, {Key::Quote, "'"},
};

bool sameValue(const Value& a, const Value& b)
{
    if (std::holds_alternative<std::string>(a) || std::holds_alternative<std::string>(b)) return same(textOf(a), textOf(b));
    return numberOf(a) == numberOf(b);
}

void bindVariable(Control& control, Field field)
{
    control.variable = field;
    if (control.picture.empty()) control.picture = defaultPicture(field.type());
    control.length = field.type().length;
}

// A click or key on a check box or radio leaves the field that has the focus.
bool takeFocus(Control& control)
{
    if (control.window().acceptTyped()) return false;
    if (!control.skipped && !control.hasFocus()) control.window().select(control);
    return true;
}

// Windows rename the buttons that end them; the icon follows the name.
void followName(Button& button)
{
    constexpr std::pair<text, text> endings[] = {
        {"Zapisz", "zapisz"}, {"Zatwierdź", "wybierz"}, {"Zastosuj", "wybierz"}, {"Anuluj", "anuluj"}, {"Zamknij", "zamknij"}};
    const std::string name = replaced(button.caption, "&", "");
    for (auto [known, icon] : endings)
        if (name == known) button.icon = icon;
}

// A common command has its access letter only while nothing else in sight wants it.
void yieldLetter(Button& button)
{
    for (const CommonCommand& common : {command::add, command::change, command::remove, command::close, command::save, command::cancel}) {
        const text lettered = common.caption, plain = lettered.substr(1);
        if (button.key != common.key || (button.caption != lettered && button.caption != plain)) continue;
        const int key = Key::Alt + plain.front();
        auto wantsIt = [&](const Control* other) {
            if (other == &button || !other->inSight()) return false;
            const std::size_t mark = other->caption.find('&');
            return other->binds(key) || (mark != text::npos && std::toupper(byte(other->caption[mark + 1])) == plain.front());
        };
        button.caption = button.window().binds(key) || std::ranges::any_of(button.window().controls(), wantsIt) ? plain : lettered;
    }
}

}

std::string keyName(int key)
{
    std::string name = std::string(key & Key::Ctrl ? "Ctrl+" : "") + (key & Key::Alt ? "Alt+" : "") + (key & Key::Shift ? "Shift+" : "");
    int plain = key & 255;
    if (plain >= Key::F1 && plain <= Key::F12) return name + "F" + std::to_string(plain - Key::F1 + 1);
    for (auto [code, word] : namedKeys)
        if (code == plain) return name.append(word);
    return name + char(plain);
}

// --- Control

Control::Control(Window& window, Look kind, text label, const Setup& setup)
    : key(setup.key), accepted(setup.accepted), changed(setup.changed), selected(setup.selected), column(setup.column), owner(window)
{
    look = kind;
    caption = label;
    style.bold = setup.bold;
    everyChange = bool(setup.changed);
    disabled = setup.disabled;
    hidden = setup.hidden;
    icon = setup.icon;
    if (setup.lines) lines = setup.lines;
    password = setup.password;
    picture = setup.picture;
    readOnly = setup.readOnly;
    required = setup.required;
    seeks = setup.seeks;
    skipped = setup.skipped;
    tip = setup.tip;
    width = setup.width;
    window.members.push_back(this);
}

bool Control::visible() const { return !hidden && (!parent || parent->visible()); }
bool Control::enabled() const { return !disabled && forbidden.empty() && (!parent || parent->enabled()); }
bool Control::inSight() const { return !hidden && (!parent || (parent->inSight() && (parent->look != Look::Tab || parent->on))); }
bool Control::hasFocus() const { return owner.focused() == this; }
bool Control::within(const Control& outer) const { return parent && (parent == &outer || parent->within(outer)); }

const std::string& Control::reason() const
{
    static const std::string none;
    const std::string* found = &none;
    for (const Control* one = this; one; one = one->parent) {
        if (one->disabled) return none;
        if (found->empty()) found = &one->forbidden;
    }
    return *found;
}

void Control::alert(int code)
{
    if (std::ranges::find(alerts, code) == alerts.end()) alerts.push_back(code);
}

void Control::onKey(int code, Handler handler)
{
    std::erase_if(keys, [&](const auto& bound) { return bound.first == code; });
    keys.emplace_back(code, std::move(handler));
    alert(code);
}

bool Control::binds(int code) const
{
    return std::ranges::any_of(keys, [&](const auto& bound) { return bound.first == code; });
}

void Control::use()
{
    if (takesFocus() && !owner.acceptTyped()) owner.select(*this);
}

byte Control::takeOwn(Event event)
{
    switch (event) {
    case Event::Accepted: return accepted(owner);
    case Event::NewSelection: return changed(owner);
    case Event::Selected: return selected(owner);
    default: return goOn;
    }
}

// --- Texts, images, buttons

Label::Label(Window& window, text caption, const Setup& setup) : Control(window, Look::Text, caption, setup) {}
Label::Label(Window& window, text caption, Field field, const Setup& setup) : Label(window, caption, setup) { bindVariable(*this, field); }

void Label::refresh()
{
    if (variable) shown = format(variable.value(), picture);
}

Image::Image(Window& window, const Setup& setup) : Control(window, Look::Image, "", setup) {}
Progress::Progress(Window& window, const Setup& setup) : Control(window, Look::Progress, "", setup) { high = 100; }
Panel::Panel(Window& window, text caption, const Setup& setup) : Control(window, Look::Group, caption, setup) {}

Button::Button(Window& window, text caption, Handler handler, const Setup& setup) : Control(window, Look::Button, caption, setup)
{
    if (handler) accepted = std::move(handler);
}

Button::Button(Window& window, const CommonCommand& common, Handler handler, const Setup& setup)
    : Button(window, common.caption, std::move(handler), setup)
{
    icon = common.icon;
    if (!key) key = common.key;
    if (tip.empty()) tip = common.tip;
    skipped = skipped || caption.empty();
    abandons = text(common.icon) == command::cancel.icon;  // Zamknij keeps what is being typed
}

void Button::refresh()
{
    if (key) keyHint = keyName(key);
    followName(*this);
    yieldLetter(*this);
}

bool Button::takeKey(const screen::Input& input)
{
    if (input.key != Key::Enter && input.key != Key::Space) return false;
    use();
    return true;
}

// The focus stays where the person works: a click on a button does not take it.
void Button::takeGesture(const screen::Input&)
{
    if (abandons || (!window().acceptTyped() && enabled())) use();  // the value left may have closed the command
}

void Button::use() { window().raise(Event::Accepted, this); }

// --- Fields

Entry::Entry(Window& window, Look kind, text caption, Field field, const Setup& setup) : Control(window, kind, caption, setup)
{
    bindVariable(*this, field);
}

bool Entry::empty() const
{
    if (typed) return CLIP(shown).empty();
    Kind kind = variable.type().kind;
    if (kind == Kind::Date || kind == Kind::Ref) return variable.asNumber() == 0;
    return CLIP(variable.asText()).empty();
}

// What code gives the variable wins over what was typed.
void Entry::refresh()
{
    if (Value now = variable.value(); now != mirrored) {
        mirrored = std::move(now);
        typed = unaccepted = false;
    }
    if (!typed) shown = format(mirrored, picture);
}

void Entry::touch()
{
    refresh();
    if (!unaccepted) before = mirrored;
    unaccepted = true;
}

void Entry::type(text typedText)
{
    touch();
    typed = true;
    shown = typedText;
    caret = int(lengthOf(shown + '|')) - 1;
}

void Entry::takeTyped(const screen::Input& input)
{
    if (readOnly) return;
    type(input.shown);
    caret = -1;
}

void Entry::update()
{
    refresh();
    if (!typed || !typingFault().empty()) return;
    variable.set(parse(shown, picture, variable.type()));
    mirrored = variable.value();
    typed = false;
    caret = -1;
}

void Entry::revert()
{
    variable.set(before);
    mirrored = variable.value();
    typed = unaccepted = false;
}

std::string Entry::typingFault() const
{
    if (!typed) return {};
    std::string fault = faultOf(shown, picture, variable.type());
    if (!fault.empty() || look != Look::Spin || low >= high || empty()) return fault;
    double wished = numberOf(parse(shown, picture, variable.type()));
    return wished < low || wished > high ? fmt::format("Nieprawidłowa liczba: {}\nDozwolone są liczby od {} do {}.", shown, low, high) : "";
}

static thread_local std::pair<const Entry*, std::string> refusalTold;

bool isRefusalTold(const Entry& field) { return field.touched() && refusalTold == std::pair(&field, field.shown); }

byte Entry::finishTyping()
{
    refresh();
    if (!unaccepted) return goOn;
    refusalTold = {};
    if (std::string fault = typingFault(); !fault.empty()) {
        refusalTold = {this, shown};
        sayWarning(fault);
        return notifyLevel;
    }
    update();
    Value entered = mirrored;
    unaccepted = false;
    const int told = warningsTold();
    byte result = window().raise(Event::Accepted, this);
    // A refused value that stays must pass the check again. One that gave way to another after a warning was refused too, whatever the
    // handler answers: nothing goes on with what nobody has typed. A text may have been looked up: then it is gone, or what was found stands there.
    const bool lookedUp = variable.type().kind == Kind::Text && (empty() || variable.value() != before);
    if (variable.value() != entered) return warningsTold() != told && !lookedUp ? notifyLevel : result;
    if (result) unaccepted = true;
    return result;
}

bool Entry::takeKey(const screen::Input& input)
{
    if (input.key != Key::Enter) return false;
    if (look == Look::Memo) {
        window().pass(Key::Enter, "\n");
        return true;
    }
    touch();
    window().acceptTyped();
    return true;
}

void Entry::takeGesture(const screen::Input& input)
{
    if (input.gesture != screen::Gesture::Change || readOnly) return;
    if (look == Look::Spin && !(input.edited && input.focus == number)) type(format(std::int64_t(input.value), picture));
    if (!typed || !typingFault().empty()) return;
    variable.set(parse(shown, picture, variable.type()));
    mirrored = variable.value();
    window().raise(Event::NewSelection, this);
}

Memo::Memo(Window& window, text caption, Field field, const Setup& setup) : Entry(window, Look::Memo, caption, field, setup)
{
    if (!setup.lines) lines = 3;
}

Spin::Spin(Window& window, text caption, Field field, const Setup& setup) : Entry(window, Look::Spin, caption, field, setup) {}

void Spin::refresh()
{
    if (low < high && !touched()) {
        double now = variable.asNumber();
        if (now < low || now > high) variable.set(std::clamp<double>(now, low, high));
    }
    Entry::refresh();
    value = int(variable.asNumber());
}

// --- Choices

Check::Check(Window& window, text caption, Field field, Literal yes, Literal no, const Setup& setup)
    : Control(window, Look::Check, caption, setup), yes(yes), no(no)
{
    variable = field;
}

void Check::refresh()
{
    on = sameValue(variable.value(), yes);
    if (key) keyHint = keyName(key);
}

bool Check::takeKey(const screen::Input& input)
{
    if (input.key == Key::Space) use();
    return input.key == Key::Space;
}

void Check::use()
{
    if (readOnly || !takeFocus(*this)) return;
    variable.set(sameValue(variable.value(), yes) ? no : yes);
    refresh();
    window().raise(Event::Accepted, this);
}

Radio::Radio(Window& window, text caption, Field field, Literal value, const Setup& setup)
    : Control(window, Look::Radio, caption, setup), own(value)
{
    variable = field;
}

void Radio::refresh() { on = sameValue(variable.value(), own); }

bool Radio::takeKey(const screen::Input& input)
{
    int step = input.key == Key::Down || input.key == Key::Right ? 1 : input.key == Key::Up || input.key == Key::Left ? -1 : 0;
    if (!step && input.key != Key::Space) return false;
    std::vector<Radio*> family;
    for (Control* other : window().controls())
        if (other->look == Look::Radio && other->variable == variable && other->usable()) family.push_back(static_cast<Radio*>(other));
    auto place = std::ranges::find(family, this) - family.begin();
    if (!family.empty()) family[std::size_t(place + step + std::ssize(family)) % family.size()]->use();
    return true;
}

void Radio::use()
{
    if (readOnly || !takeFocus(*this) || sameValue(variable.value(), own)) return;
    variable.set(own);
    window().raise(Event::Accepted, this);
}

DropList::DropList(Window& window, text caption, Field field, text given, const Setup& setup)
    : Control(window, Look::DropList, caption, setup)
{
    variable = field;
    setChoices(given);
}

void DropList::setChoices(text given)
{
    std::vector<Choice> all;
    for (const std::string& part : given.empty() ? std::vector<std::string>() : split(given, '|')) {
        if (part.starts_with('#') && !all.empty()) all.back().value = part.substr(1);
        else if (variable.type().kind == Kind::Text) all.push_back({part, part});
        else all.push_back({part, all.size() + 1});
    }
    setChoices(std::move(all));
}

void DropList::setChoices(std::vector<Choice> all)
{
    choices.clear();
    values.clear();
    for (Choice& one : all) {
        choices.push_back(std::move(one.shown));
        values.push_back(std::move(one.value));
    }
}

int DropList::choice() const
{
    Value now = variable.value();
    if (variable.type().kind == Kind::Ref) now = std::int64_t(numberOf(now));
    for (std::size_t i = 0; i < values.size(); ++i)
        if (sameValue(now, values[i])) return int(i) + 1;
    return 0;
}

void DropList::choose(int place)
{
    if (place >= 1 && place <= std::ssize(values)) variable.set(values[std::size_t(place - 1)]);
}

void DropList::refresh()
{
    value = choice();
    shown = value ? choices[std::size_t(value - 1)] : "";
    if (key) keyHint = keyName(key);
}

void DropList::takeGesture(const screen::Input& input)
{
    if (input.gesture != screen::Gesture::Change || readOnly || !takeFocus(*this)) return;
    choose(input.value);
    if (!window().raise(Event::NewSelection, this)) window().raise(Event::Accepted, this);
}

void DropList::use()
{
    if (window().acceptTyped()) return;
    window().select(*this);
    window().pass(Key::Ctrl + Key::Down);
}

Slider::Slider(Window& window, text caption, Field field, int least, int most, const Setup& setup)
    : Control(window, Look::Slider, caption, setup)
{
    variable = field;
    low = least;
    high = most;
}

void Slider::refresh() { value = std::clamp(int(variable.asNumber()), low, std::max(low, high)); }

void Slider::takeGesture(const screen::Input& input)
{
    if (input.gesture != screen::Gesture::Change || !takeFocus(*this)) return;
    variable.set(std::int64_t(std::clamp(input.value, low, std::max(low, high))));
    if (!window().raise(Event::NewSelection, this)) window().raise(Event::Accepted, this);
}

// --- Tabs and splitters

Tab::Tab(Window& window, text caption, const Setup& setup) : Control(window, Look::Tab, caption, setup) {}

void Tab::use()
{
    if (on || window().acceptTyped()) return;
    for (Control* other : window().controls()) {
        if (other->look != Look::Sheet || !within(*other)) continue;
        auto& sheet = static_cast<Sheet&>(*other);
        sheet.bringForward(*this);
        if (!on) continue;  // a sheet further out
        window().raise(Event::TabChanged, &sheet);
        window().raise(Event::NewSelection, &sheet);
        return;
    }
}

Sheet::Sheet(Window& window, const Setup& setup) : Control(window, Look::Sheet, "", setup) {}

int Sheet::front() const
{
    auto shows = [&](int place) {
        const Control& tab = *tabs[std::size_t(place - 1)];
        return !tab.hidden && !tab.disabled && tab.forbidden.empty();
    };
    if (tabs.empty() || (wanted >= 1 && wanted <= std::ssize(tabs) && shows(wanted))) return wanted;
    for (int place = 1; place <= std::ssize(tabs); ++place)
        if (shows(place)) return place;
    return 1;
}

void Sheet::bringForward(int place)
{
    wanted = place;
    refresh();
}

void Sheet::bringForward(const Tab& page)
{
    if (tabs.empty()) throw std::logic_error("Zakładka wybrana przed podaniem układu okna: " + page.caption);
    if (auto found = std::ranges::find(tabs, &page); found != tabs.end()) bringForward(int(found - tabs.begin()) + 1);
}

void Sheet::refresh()
{
    value = front();
    for (int place = 1; Control * page : tabs) page->on = place++ == value;
}

Splitter::Splitter(Window& window, int share, text parameter) : Control(window, Look::Splitter, ""), parameter(parameter) { value = share; }

void Splitter::takeGesture(const screen::Input& input)
{
    constexpr int leastShare = 40;
    if (input.value >= leastShare && input.value <= 1000 - leastShare) value = input.value;
    window().raise(Event::SplitterMoved, this);
}
