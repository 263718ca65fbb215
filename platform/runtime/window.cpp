#include "platform/runtime/window.hpp"
#include "platform/runtime/working.hpp"
#include <algorithm>
#include <stdexcept>
#include <utility>

using screen::Gesture;
using screen::Look;

namespace {

// The window that has the person's attention, over all threads.
struct {
    int thread = 0, window = 0;
} attended;
thread_local Window* topWindow = nullptr;

bool takesText(const Control* control)
{
    return control && (control->look == Look::Entry || control->look == Look::Memo || control->look == Look::Spin) && !control->readOnly;
}

// Keys that belong to a field that is being typed in, whatever else carries them.
bool editsText(int key)
{
    int plain = key & ~Key::Shift;
    return plain == Key::Back || plain == Key::Space || plain == Key::Delete || plain == Key::Home || plain == Key::End
           || plain == Key::Left || plain == Key::Right || plain == Key::Enter || (plain >= '0' && plain <= Key::Divide)
           || plain == Key::Quote;
}

bool hasAccessLetter(text caption, int letter)
{
    for (std::size_t at = caption.find('&'); at != text::npos && at + 1 < caption.size(); at = caption.find('&', at + 2))
        if (std::toupper(static_cast<unsigned char>(caption[at + 1])) == letter) return true;
    return false;
}

const Handler* handlerOf(const std::vector<std::pair<int, Handler>>& keys, int key)
{
    auto found = std::ranges::find(keys, key, &std::pair<int, Handler>::first);
    return found == keys.end() ? nullptr : &found->second;
}

}

Window::Window(text procedure, text title) : procedure(procedure), title(title) {}

Window::~Window() { disappear(); }

// --- Life

void Window::appear(Control* first)
{
    arrange();
    surface.emplace([this](screen::WindowState& state) { describe(state); });
    below = std::exchange(topWindow, this);
    surface->timer(period);
    surface->post({.event = Event::Opened});
    if (!invisible && !aside) attend();
    if (!focus && first) select(*first);
    for (Message& message : std::exchange(early, {})) surface->post(std::move(message));
}

bool Window::hasAttention() const { return surface && attended.window == id(); }

void Window::disappear()
{
    if (!surface) return;
    bool hadAttention = hasAttention();
    surface.reset();
    topWindow = below;
    if (below && !below->invisible && hadAttention) below->attend();
}

void Window::attend()
{
    if (hasAttention()) return;
    ::post({.event = Event::LostFocus, .window = attended.window}, attended.thread);
    bool fromAnotherThread = attended.thread != THREAD();
    attended = {THREAD(), id()};
    surface->post({.event = Event::GainedFocus, .value = fromAnotherThread});
}

void Window::toFront()
{
    minimised = false;
    ++frontTurn;
    if (surface) attend();
}

void Window::guarded(const std::function<void()>& work)
{
    std::string what;
    try {
        return work();
    } catch (const std::exception& e) {
        what = e.what();
    }
    failed(what);
}

void Window::failed(text what) { sayFailure(procedure + ": " + std::string(what)); }

// For work that nobody asked for: while it keeps failing in the same way, one box is enough.
bool Window::toldOnce(std::string& told, const std::function<void()>& work)
{
    std::string what;
    try {
        work();
        return true;
    } catch (const std::exception& e) {
        what = e.what();
    }
    if (std::exchange(told, what) != what) failed(what);
    return false;
}

void Window::takeEvents()
{
    constexpr int mostAttempts = 3;  // a list that has failed stays empty, so the next attempt gets past it
    std::string ofState, ofTick;
    while (!closed) {
        for (int attempt = 0; attempt < mostAttempts && !surface->hasPosted(); ++attempt)
            if (toldOnce(ofState, [this] { prepare(); })) {
                ofState.clear();
                break;
            }
        Message message = surface->next();
        if (message.event == Event::none) continue;
        if (message.event != Event::Timer) guarded([&] { take(std::move(message)); });
        else if (toldOnce(ofTick, [&] { take(std::move(message)); })) ofTick.clear();
        if (!closed) toldOnce(ofState, [this] { eventTaken(); });
    }
}

bool Window::takeWaitingEvents()
{
    auto isLetterOfButton = [this](int key) {
        return (key & ~255) == Key::Alt
               && std::ranges::any_of(members, [&](Control* c) { return c->usable() && hasAccessLetter(c->caption, key & 255); });
    };
    alert(Key::Working);
    while (auto input = surface->poll()) {
        bool stops = input->gesture == Gesture::CloseBox || input->gesture == Gesture::Press || input->key == Key::Esc
                     || isLetterOfButton(input->key);
        if (stops && !TakeCloseEvent()) closed = true;
    }
    return !closed;
}

// Twice over the controls, as one list's new row may be another one's range.
void Window::prepare()
{
    eventTaken();
    for (int pass = 0; pass < 2; ++pass)
        for (Control* control : members) control->prepare();
    for (Component* component : components) component->prepare();
    eventTaken();
    for (Control* control : members)
        if (control->look == Look::Sheet) control->refresh();
    if (focus && focus->inSight() && focus->enabled()) return;
    auto front =
        std::ranges::find_if(members, [&](Control* c) { return c->look == Look::Tab && c->on && focus && focus->within(*c->parent); });
    if (front != members.end() && !focus->within(**front)) focus = *front;
    if (Control* next = nextStop(1)) select(*next);
    else focus = nullptr;
}

void Window::take(Message message)
{
    if (message.event == Event::Close) return takeCloseRequest(message);
    if (message.event != Event::GainedFocus && message.event != Event::LostFocus && !closing)
        for (Control* control : members) control->beforeEvent();
    if (message.event != Event::Input) return void(raise(message, numbered(message.control)));
    current = message;
    takeInput(message.input);
}

// A handler that fails has refused.
void Window::takeCloseRequest(const Message& message)
{
    guarded([&] { raise(message, numbered(message.control)); });
    if (closed) return;
    closing = false;
    closeRefused();
}

// --- To the display

std::vector<int> Window::alertedKeys() const
{
    std::vector<int> all;
    for (const auto& bound : keys) all.push_back(bound.first);
    for (const Control* control : members)
        if (control->key && control->usable()) all.push_back(control->key);
    if (takesText(focus)) std::erase_if(all, editsText);
    return all;
}

// A window below another one keeps what it showed: the one above may be using its buffers.
void Window::describe(screen::WindowState& state)
{
    if (surface->onTop())
        for (Control* control : members) control->refresh();
    for (Control* control : members) {
        std::string reason = control->reason();
        const bool told = !reason.empty();
        if (told) std::swap(control->tip, reason);
        bool own = std::exchange(control->disabled, !control->enabled());
        const screen::ControlState& now = *control;
        if (!control->sent || *control->sent != now) control->sent = std::make_shared<screen::ControlState>(now);
        control->disabled = own;
        if (told) std::swap(control->tip, reason);
        state.controls.push_back(control->sent);
    }
    state.procedure = procedure;
    state.title = title;
    state.icon = icon;
    state.layout = places;
    state.focus = focus ? focus->number : 0;
    state.focusTurn = focusTurn;
    state.frontTurn = frontTurn;
    state.alerts = alertedKeys();
    state.passed = passed;
    state.passedTurn = passedTurn;
    state.width = leastWidth;
    state.height = leastHeight;
    state.position = position;
    state.maximised = maximised;
    state.minimised = minimised;
    state.invisible = invisible;
    state.aside = aside;
}

void Window::show()
{
    if (surface) surface->show();
}

void Window::pass(int key, text typed)
{
    passed = {{key, std::string(typed)}};
    ++passedTurn;
}

// --- Events

void Window::post(Message message)
{
    if (message.event == Event::Close) closing = true;
    if (surface) surface->post(std::move(message));
    else early.push_back(std::move(message));
}

void Window::post(Event event) { post(Message{.event = event}); }

void Window::post(Event event, Control& control)
{
    arrange();
    post(Message{.event = event, .control = control.number});
}

void Window::post(Handler handler)
{
    post(Message{.handOver = [this, handler] { guarded([&] { handler(*this); }); }});
}

void Window::press(int key) { post(Message{.event = Event::Input, .input = {.gesture = Gesture::KeyPress, .key = key}}); }

void Window::timer(int hundredths, Handler handler)
{
    if (handler) tick = std::move(handler);
    period = hundredths;
    if (surface) surface->timer(period);
}

byte Window::raise(Event event, Control* control) { return raise({.event = event, .key = current.key, .input = current.input}, control); }

byte Window::raise(Message message, Control* control)
{
    struct Outer {
        Window& window;
        Message message;
        Control* target;
        ~Outer()
        {
            window.current = std::move(message);
            window.target = target;
        }
    } outer{*this, std::exchange(current, std::move(message)), std::exchange(target, control)};
    return TakeEvent();
}

byte Window::TakeEvent()
{
    if (byte result = target ? TakeFieldEvent() : TakeWindowEvent()) return result;
    return event() == Event::Alert ? takeKey() : goOn;
}

byte Window::TakeWindowEvent()
{
    if (event() == Event::Timer) return tick(*this);
    if (event() != Event::Close) return goOn;
    byte result = TakeCloseEvent();
    closed = !result;
    return result;
}

byte Window::TakeFieldEvent()
{
    switch (event()) {
    case Event::Selected: return TakeSelected();
    case Event::NewSelection: return TakeNewSelection();
    case Event::Accepted: return TakeAccepted();
    default: return goOn;
    }
}

byte Window::TakeSelected() { return target->takeOwn(Event::Selected); }
byte Window::TakeNewSelection() { return target->takeOwn(Event::NewSelection); }
byte Window::TakeAccepted() { return target->takeOwn(Event::Accepted); }

// --- What the person did

Control* Window::numbered(int number) const
{
    return number >= 1 && number <= std::ssize(members) ? members[std::size_t(number - 1)] : nullptr;
}

void Window::takeInput(const screen::Input& input)
{
    if (input.gesture == Gesture::Blocked) return void(raise(Event::BlockedClick));
    if (Control* typedIn = numbered(input.focus); typedIn && input.edited) typedIn->takeTyped(input);
    if (!input.position.empty()) position = input.position;
    switch (input.gesture) {
    case Gesture::KeyPress:
        if (!stopsAtTyping(input.key)) raise({.event = Event::Alert, .key = input.key, .input = input}, focus);
        return;
    case Gesture::CloseBox: return post(Event::Close);
    case Gesture::Activated:
        if (!minimised) attend();  // else the news is late: it has made way for another one
        return;
    case Gesture::Resized: return void(raise(Event::Resized));
    case Gesture::Maximise:
        if (raise(Event::MaximiseRequest)) return;
        maximised = true;
        minimised = false;
        return void(raise(Event::Maximised));
    case Gesture::Minimise:
        if (!raise(Event::MinimiseRequest)) minimised = true;
        return;
    case Gesture::Restore:
        if (!std::exchange(minimised, false)) maximised = false;
        return void(raise(Event::Restored));
    default:
        if (Control* control = numbered(input.control); control && control->usable()) takeGesture(input, *control);
    }
}

void Window::takeGesture(const screen::Input& input, Control& control)
{
    bool intoList = input.gesture == Gesture::SelectRow || input.gesture == Gesture::DoubleClick || input.gesture == Gesture::Toggle
                    || (input.gesture == Gesture::ContextMenu && control.look == Look::List);
    if ((input.gesture == Gesture::Focus || intoList) && focus != &control) {
        Control* left = focus;
        if (acceptTyped() || focus != left) return;
        select(control);
    }
    if (input.gesture == Gesture::ContextMenu && !intoList) {
        if (const Handler* handler = handlerOf(control.keys, Key::RightClick)) (*handler)(*this);
    } else if (input.gesture != Gesture::Focus) control.takeGesture(input);
}

// --- Keys

void handlerOfAnotherClass(const std::type_info& handlers, const Window& window)
{
    throw std::logic_error("Okno " + window.procedure + " ma obsługę zdarzenia z innej klasy: " + handlers.name());
}

void Window::onKey(int key, Handler handler)
{
    std::erase_if(keys, [&](const auto& bound) { return bound.first == key; });
    keys.emplace_back(key, std::move(handler));
}

void Window::alert(int key)
{
    if (!handlerOf(keys, key)) keys.emplace_back(key, Handler());
}

bool Window::binds(int key) const
{
    if (!key || (takesText(focus) && editsText(key))) return false;
    const Handler* handler = handlerOf(keys, key);
    return (handler && *handler) || std::ranges::any_of(members, [&](Control* c) { return c->key == key && c->inSight() && c->enabled(); });
}

// No command runs on a variable that differs from its field because the field holds nonsense. Giving up and picking do.
bool Window::stopsAtTyping(int key)
{
    if (!focus || focus->typingFault().empty()) return false;
    auto abandons = [&](Control* c) { return c->key == key && c->look == Look::Button && static_cast<Button*>(c)->abandons; };
    if (key == Key::Esc || key == Key::Ctrl + Key::Down || std::ranges::any_of(members, abandons)) return false;
    return acceptTyped();
}

byte Window::takeKey()
{
    int key = keyCode();
    auto run = [&](const Handler* handler) {
        if (handler && *handler) Handler{*handler}(*this);
        return handler && *handler;
    };
    if (focus && (run(handlerOf(focus->keys, key)) || focus->takeKey(current.input))) return goOn;
    if (!key) return goOn;  // a character without a key code, which only the control could take
    bool ofField = takesText(focus) && editsText(key);
    if (!ofField && (run(handlerOf(keys, key)) || takeHotKey(key) || takeAccessLetter(key))) return goOn;
    switch (key) {
    case Key::Tab:
    case Key::Enter: tabAway(1); return goOn;
    case Key::Shift + Key::Tab: tabAway(-1); return goOn;
    case Key::Ctrl + Key::PageDown: turnSheet(1); return goOn;
    case Key::Ctrl + Key::PageUp: turnSheet(-1); return goOn;
    case Key::Esc: post(Event::Close); return goOn;
    default: return TakeUnknownKey();
    }
}

// A field on a tab behind is brought forward; a button there is out of reach.
bool Window::takeHotKey(int key)
{
    for (bool behind : {false, true})
        for (Control* control : members)
            if (control->key == key && control->usable() && (control->inSight() || (behind && control->look != Look::Button))) {
                control->use();
                return true;
            }
    return false;
}

bool Window::takeAccessLetter(int key)
{
    if ((key & ~255) != Key::Alt || key == Key::Alt) return false;
    for (Control* control : members)
        if (control->inSight() && control->enabled() && hasAccessLetter(control->caption, key & 255)) {
            if (control->look == Look::Button) control->takeGesture({});
            else control->use();
            return true;
        }
    return false;
}

// The sheet around the focus, else the first one in sight.
bool Window::turnSheet(int direction)
{
    Sheet* sheet = nullptr;
    for (Control* control : members)
        if (control->look == Look::Sheet && control->inSight() && (!sheet || (focus && focus->within(*control))))
            sheet = static_cast<Sheet*>(control);
    if (!sheet) return false;
    int count = int(sheet->tabs.size());
    for (int step = 1; step < count; ++step)
        if (Control* page = sheet->tabs[std::size_t((sheet->front() - 1 + direction * step + count) % count)]; page->usable()) {
            page->use();
            return true;
        }
    return false;
}

// --- Focus

void Window::select(Control& control)
{
    arrange();
    for (Control* outer = control.parent; outer; outer = outer->parent)
        if (outer->look == Look::Tab && !outer->on) {
            static_cast<Sheet*>(outer->parent)->bringForward(static_cast<Tab&>(*outer));
            post(Event::NewSelection, *outer->parent);
        }
    ++focusTurn;
    if (focus == &control) return;
    lastFocused = std::exchange(focus, &control);
    post(Message{.event = Event::Selected, .control = control.number, .key = current.key});
}

Control* Window::nextStop(int direction) const
{
    auto isStop = [&](Control& c) {
        if (!c.takesFocus() || c.skipped || !c.inSight() || !c.enabled() || (c.readOnly && c.look == Look::Entry)) return false;
        if (c.look != Look::Radio || c.on) return true;
        return std::ranges::none_of(
            members, [&](Control* o) { return o->look == Look::Radio && o->variable == c.variable && o->on && o->usable(); });
    };
    int count = int(members.size());
    int from = focus ? focus->number - 1 : direction > 0 ? -1 : 0;
    for (int step = 1; step <= count; ++step)
        if (Control* next = members[std::size_t((from + direction * step + count) % count)]; isStop(*next)) return next;
    return nullptr;
}

void Window::selectNext(int direction)
{
    if (Control* next = nextStop(direction)) select(*next);
}

byte Window::acceptTyped()
{
    Control* left = focus;
    byte result = left ? left->finishTyping() : goOn;
    if (result && focus == left) select(*left);
    return result;
}

void Window::tabAway(int direction)
{
    Control* left = focus;
    if (acceptTyped() || focus != left) return;
    if (direction > 0 && takesText(left) && left->required && static_cast<Entry*>(left)->empty()) return display().beep(48, 16);
    try {
        eventTaken();                  // the value may have opened or closed the next field
    } catch (const std::exception&) {  // it runs again after this event, and is told then
    }
    selectNext(direction);
}
