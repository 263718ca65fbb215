#include "platform/display/gate.hpp"
#include "platform/display/keys.hpp"
#include "platform/values/checkdigit.hpp"
#include <QApplication>
#include <QComboBox>

namespace qt {
namespace {

// Threads that keep each other busy never rest; after this long the window in front gets its keys, so that it can stop them.
// A scan that waits for the database, which takes up to 5 s, must not be overtaken by the quantity that was typed after it.
constexpr std::chrono::seconds restlessness{7}, patience{3};
constexpr std::chrono::milliseconds noticeable{400};

// A scanner's pace, in milliseconds from key to key. A busy computer delays some keys and a setting of the scanner all of them,
// but nobody types eight keys and Enter as fast as these averages.
constexpr int shortestCode = 4, longCode = 8, longestCode = 100;
constexpr std::uint64_t swift = 30, slowestInShortCode = 50, averageInLongCode = 40, averageOfDigits = 65;
constexpr std::uint64_t slowestAtFirst = 65, slowestWhenSwift = 250;
constexpr std::size_t mostStrayed = 3;  // keys of a code that were typed before the rest came
constexpr std::uint64_t look = 30;      // not one long wait, which a slow repaint could use up while keys lie unread

bool isArticleCode(const std::string& code)
{
    constexpr std::size_t lengths[] = {8, 12, 13, 14};
    return std::ranges::count(lengths, code.size()) && code.find_first_not_of("0123456789") == code.npos && hasCheckDigit(code);
}

void sendToPopup(const screen::Stroke& stroke, QWidget* popup)
{
    auto receiver = [popup] { return popup->focusWidget() ? popup->focusWidget() : popup; };
    // A drop list takes its Enter in the first of the two events.
    send(stroke, receiver(), QEvent::ShortcutOverride);
    if (popup->isVisible()) send(stroke, receiver());
}

// An open drop list gives its choice to such a key, which then does its work in the window.
bool goesOnFromDropList(int key) { return key == Key::F10 || key == Key::Tab; }

}

Gate::Gate(Beyond& beyond) : beyond(beyond)
{
    // A thread that waits for another one reads no input, and must not lock the person out of that other one.
    connect(&stalled, &QTimer::timeout, this, [this] { unanswered.clear(); });
    connect(&slow, &QTimer::timeout, this, [this] { showWork(shut()); });
    for (QTimer* timer : {&restless, &pause, &stalled, &slow}) {
        timer->setSingleShot(true);
        connect(timer, &QTimer::timeout, this, &Gate::replay);
    }
    qApp->installEventFilter(this);
}

std::int64_t Gate::sent(int thread, int window)
{
    restless.start(restlessness);
    slow.start(noticeable);
    stalled.stop();
    ++lastSent;
    if (thread) unanswered.push_back({thread, window, lastSent});
    return lastSent;
}

void Gate::handled(int thread, std::int64_t sequence)
{
    std::erase_if(unanswered, [&](const Unanswered& input) { return input.thread == thread && input.sequence <= sequence; });
    replayLater();
}

void Gate::rested(std::int64_t sequence)
{
    if (sequence < lastSent) return;
    restless.stop();
    if (!unanswered.empty()) stalled.start(patience);
    replayLater();
}

void Gate::closed(int window)
{
    std::erase_if(unanswered, [&](const Unanswered& input) { return input.window == window; });
    replayLater();
}

void Gate::asked(bool dropHeld)
{
    if (dropHeld) dropTyped();
    replayLater();
}

// The box tells the codes among it, and that of which the end is still to come.
void Gate::dropTyped()
{
    dropped.clear();
    for (const Held& key : std::exchange(held, {})) {
        if (key.burst != int(dropped.size())) dropped.clear();
        if (key.endsCode && !dropped.empty()) beyond.deliverCode(dropped);
        if (key.stroke.typed.empty()) dropped.clear();
        else dropped += key.stroke.typed;
    }
}

bool Gate::shut() const
{
    return restless.isActive() || pause.isActive() || std::ranges::count(unanswered, beyond.listeningThread(), &Unanswered::thread);
}

// Behind the states that are already on their way.
void Gate::replayLater()
{
    if (!held.empty() || showsWork)
        QMetaObject::invokeMethod(
            this, [this] { replay(); }, Qt::QueuedConnection);
}

void Gate::replay()
{
    if (replaying) return;
    replaying = true;
    while (!held.empty() && !shut() && !QApplication::activeModalWidget()) {
        QWidget* popup = QApplication::activePopupWidget();
        if (beyond.takesWholeCodes() && tookCode()) continue;
        if (popup && goesOnFromDropList(held.front().stroke.key) && qobject_cast<QComboBox*>(popup->parentWidget())) {
            held.front().list = popup->parentWidget();
            sendToPopup({Key::Tab}, popup);
            pause.start(0);
            continue;
        }
        Held next = std::move(held.front());
        held.pop_front();
        // The window has gone on to a field by itself, as from a document's type: a second step would pass that over.
        if (next.list && next.stroke.key == Key::Tab && next.list->window()->focusWidget() != next.list) continue;
        if (next.mouse) {
            if (next.window) QApplication::sendEvent(next.window, next.mouse.get());
        } else if (popup) {
            sendToPopup(next.stroke, popup);
            // A closed popup reports its answer in an event of its own, which must come before the next key.
            if (!popup->isVisible()) pause.start(0);
        } else type(next);
    }
    replaying = false;
    if (!shut()) showWork(false);
}

// True also while it is too early to tell. What is left of a code that began before a box came up is dropped.
bool Gate::tookCode()
{
    const int lost = held.front().burst;
    std::string code;
    int count = 0;
    auto next = held.begin();
    for (; next != held.end() && !next->stroke.typed.empty() && next->burst == lost + count; ++next, ++count) code += next->stroke.typed;
    if (lost + count > longestCode) return false;
    if (next == held.end()) {
        if (looksLeft-- > 0) pause.start(int(look));
        return pause.isActive();
    }
    if (!next->endsCode || next->burst != lost + count) return false;
    if (QWidget* popup = QApplication::activePopupWidget()) {  // an open list or menu gives way, and its window takes the code
        popup->close();
        pause.start(0);
        return true;
    }
    if (!lost) code = withStrayed(code, held.front().pressedAt);
    held.erase(held.begin(), next + 1);
    const std::string beginning = std::exchange(dropped, {});  // it completes no later code
    if (lost && lost != int(beginning.size())) QApplication::beep();
    else beyond.deliverCode(lost ? beginning + code : code);
    return true;
}

void Gate::type(const Held& key)
{
    if (key.stroke.typed.empty() || (!typedLately.empty() && key.pressedAt - typedLately.back().pressedAt > slowestWhenSwift))
        typedLately.clear();
    if (typedLately.size() == mostStrayed) typedLately.pop_front();
    auto* field = qobject_cast<QLineEdit*>(QApplication::focusWidget());
    typedLately.push_back({key.stroke.typed, key.pressedAt, field, field ? field->text() : QString()});
    beyond.deliver(key.stroke);
}

// The check digit tells which of the keys before it belong to the code. They are taken back from their field.
std::string Gate::withStrayed(const std::string& code, std::uint64_t pressedAt)
{
    if (typedLately.empty() || pressedAt - typedLately.back().pressedAt > slowestWhenSwift || isArticleCode(code)) return code;
    std::string whole = code;
    for (auto key = typedLately.rbegin(); key != typedLately.rend(); ++key) {
        whole.insert(0, key->character);
        if (!isArticleCode(whole)) continue;
        if (key->field && key->field->hasFocus()) {
            key->field->selectAll();
            key->field->insert(key->before);
        }
        return whole;
    }
    return code;
}

std::uint64_t Gate::Run::patience() const
{
    return length > 1 && last - began <= swift * std::uint64_t(length - 1) ? slowestWhenSwift : slowestAtFirst;
}

bool Gate::Run::isCode(std::uint64_t enteredAt) const
{
    if (keyHeld || length < shortestCode) return false;
    if (std::max(slowest, enteredAt - last) <= slowestInShortCode) return true;
    return length >= longCode && enteredAt - began <= std::uint64_t(length) * (onlyDigits ? averageOfDigits : averageInLongCode);
}

// Only a key that is held down repeats after a pause. Within a run, two equal keys of a scanner look like a repeat too.
Gate::Held Gate::timed(const screen::Stroke& stroke, std::uint64_t pressedAt, bool repeated)
{
    const std::uint64_t gap = pressedAt - run.last;
    if (run.length == 0 || gap > run.patience()) run = {.began = pressedAt, .keyHeld = repeated};
    else run.slowest = std::max(run.slowest, gap);
    Held key{.stroke = stroke, .burst = run.length, .endsCode = stroke.key == Key::Enter && run.isCode(pressedAt), .pressedAt = pressedAt};
    const bool byHand = stroke.key >= Key::Multiply && stroke.key <= Key::Divide;  // beside the digits of the keypad
    run.last = pressedAt;
    run.onlyDigits = run.onlyDigits && stroke.typed.size() == 1 && stroke.typed[0] >= '0' && stroke.typed[0] <= '9';
    run.length = stroke.typed.empty() || byHand ? 0 : run.length + 1;
    looksLeft = run.length ? int(run.patience() / look) + 1 : 0;
    return key;
}

void Gate::showWork(bool now)
{
    if (std::exchange(showsWork, now) == now) return;
    if (now) QApplication::setOverrideCursor(Qt::BusyCursor);
    else QApplication::restoreOverrideCursor();
}

void Gate::hold(Held key)
{
    held.push_back(std::move(key));
    if (pause.interval() > 0) pause.stop();
    replay();
}

// What was typed ahead counted on the work being done.
void Gate::interrupt(const screen::Stroke& stroke)
{
    held.clear();
    beyond.deliver(stroke);
}

bool Gate::eventFilter(QObject* receiver, QEvent* event)
{
    switch (event->type()) {
    case QEvent::ShortcutOverride:
    case QEvent::KeyPress:
    case QEvent::KeyRelease: return receiver->isWindowType() && !QApplication::activeModalWidget() && filterKey(*event);
    case QEvent::InputMethod:
        // Letters composed of several keys come this way, straight to the widget with the focus.
        if (QApplication::activeModalWidget()) return false;
        for (QChar letter : static_cast<QInputMethodEvent*>(event)->commitString())
            hold({.stroke = {otherCharacter, QString(letter).toStdString()}});
        return true;
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonRelease:
    case QEvent::MouseButtonDblClick:
        altAlone = false;
        if (receiver->isWindowType()) return filterMouse(*static_cast<QWindow*>(receiver), *event);
        if (receiver->isWidgetType() && event->type() == QEvent::MouseButtonPress && !QApplication::activePopupWidget()) {
            auto* widget = static_cast<QWidget*>(receiver);
            // A press that nobody takes climbs through the parents, and counts once.
            if (!widget->childAt(static_cast<QMouseEvent*>(event)->pos())) beyond.beforeClick(widget);
        }
        return false;
    case QEvent::WindowDeactivate: altAlone = false; return false;
    default: return false;
    }
}

bool Gate::filterKey(QEvent& event)
{
    auto& key = static_cast<QKeyEvent&>(event);
    // Accepted, so that none of Qt's own shortcuts and access letters fires.
    event.accept();
    if (event.type() == QEvent::KeyPress) {
        altAlone = key.key() == Qt::Key_Alt && !(key.modifiers() & ~Qt::AltModifier);
        screen::Stroke stroke = strokeOf(key);
        // A list must stop when the arrow is let go, however far the window has fallen behind. Only those keys:
        // a scanner's two Enters in one millisecond look like a repeat too.
        bool surplus = key.isAutoRepeat() && stroke.key >= Key::PageUp && stroke.key <= Key::Down && !held.empty();
        if (!QApplication::activePopupWidget() && beyond.workHears(stroke.key)) interrupt(stroke);
        else if (stroke.key && !surplus) hold(timed(stroke, key.timestamp(), key.isAutoRepeat()));
    } else if (event.type() == QEvent::KeyRelease && key.key() == Qt::Key_Alt && std::exchange(altAlone, false))
        hold({.stroke = {Key::Alt}});
    return true;
}

bool Gate::filterMouse(QWindow& window, QEvent& event)
{
    if (replaying || QApplication::activeModalWidget() || QApplication::activePopupWidget()) return false;
    if (event.type() == QEvent::MouseButtonPress && beyond.workHears(Key::Esc)) return held.clear(), false;
    // A release follows its press: at once when that went through.
    bool pressHeld = std::ranges::any_of(held, [](const Held& one) { return one.mouse != nullptr; });
    if (event.type() == QEvent::MouseButtonRelease ? !pressHeld : held.empty() && !shut()) return false;
    held.push_back({.mouse = std::unique_ptr<QEvent>(event.clone()), .window = &window});
    return true;
}

}
