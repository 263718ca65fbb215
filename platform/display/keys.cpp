#include "platform/display/keys.hpp"
#include "platform/display/theme.hpp"
#include <QCoreApplication>
#include <QKeySequence>

namespace qt {
namespace {

constexpr int menuKey = 93;

struct KeyPair {
    int theirs, ours;
};

constexpr KeyPair mainKeys[] = {
    {Qt::Key_Backspace, Key::Back}, {Qt::Key_Tab, Key::Tab},       {Qt::Key_Backtab, Key::Tab},
    {Qt::Key_Return, Key::Enter},   {Qt::Key_Enter, Key::Enter},   {Qt::Key_Escape, Key::Esc},
    {Qt::Key_Space, Key::Space},    {Qt::Key_PageUp, Key::PageUp}, {Qt::Key_PageDown, Key::PageDown},
    {Qt::Key_End, Key::End},        {Qt::Key_Home, Key::Home},     {Qt::Key_Left, Key::Left},
    {Qt::Key_Up, Key::Up},          {Qt::Key_Right, Key::Right},   {Qt::Key_Down, Key::Down},
    {Qt::Key_Insert, Key::Insert},  {Qt::Key_Delete, Key::Delete}, {Qt::Key_Apostrophe, Key::Quote},
    {Qt::Key_Menu, menuKey},
};
constexpr KeyPair keypadKeys[] = {
    {Qt::Key_Asterisk, Key::Multiply}, {Qt::Key_Plus, Key::Plus},    {Qt::Key_Minus, Key::Minus},
    {Qt::Key_Slash, Key::Divide},      {Qt::Key_Comma, keypadPoint}, {Qt::Key_Period, keypadPoint},
};

bool letterOrDigit(int key) { return (key >= 'A' && key <= 'Z') || (key >= '0' && key <= '9'); }

int ourKey(int key, Qt::KeyboardModifiers modifiers)
{
    if (letterOrDigit(key)) return key;
    if (key >= Qt::Key_F1 && key <= Qt::Key_F12) return Key::F1 + key - Qt::Key_F1;
    if (auto* found = std::ranges::find(mainKeys, key, &KeyPair::theirs); found != std::end(mainKeys)) return found->ours;
    auto* found = std::ranges::find(keypadKeys, key, &KeyPair::theirs);
    return modifiers & Qt::KeypadModifier && found != std::end(keypadKeys) ? found->ours : 0;
}

int theirKey(int key)
{
    if (letterOrDigit(key)) return key;
    if (key >= Key::F1 && key <= Key::F12) return Qt::Key_F1 + key - Key::F1;
    auto* found = std::ranges::find(mainKeys, key, &KeyPair::ours);
    return found == std::end(mainKeys) ? Qt::Key_unknown : found->theirs;
}

int ourModifiers(Qt::KeyboardModifiers held)
{
    return (held & Qt::ShiftModifier ? Key::Shift : 0) + (held & Qt::ControlModifier ? Key::Ctrl : 0)
           + (held & Qt::AltModifier ? Key::Alt : 0);
}

}

screen::Stroke strokeOf(const QKeyEvent& event)
{
    int key = ourKey(event.key(), event.modifiers()), modifiers = ourModifiers(event.modifiers());
    bool printable = !event.text().isEmpty() && event.text()[0].isPrint();
    // Some systems report the right Alt, which makes Polish letters, as Ctrl+Alt.
    if (printable && event.text()[0].unicode() > 127 && modifiers & Key::Ctrl && modifiers & Key::Alt) {
        modifiers &= Key::Shift;
        key = 0;
    }
    if (!key && !printable) return {};
    bool types = printable && !(modifiers & (Key::Ctrl + Key::Alt));
    return {(key ? key : otherCharacter) + modifiers, types ? event.text().toStdString() : ""};
}

void send(const screen::Stroke& stroke, QObject* receiver, QEvent::Type type)
{
    Qt::KeyboardModifiers held;
    held.setFlag(Qt::ShiftModifier, stroke.key & Key::Shift);
    held.setFlag(Qt::ControlModifier, stroke.key & Key::Ctrl);
    held.setFlag(Qt::AltModifier, stroke.key & Key::Alt);
    QKeyEvent event(type, stroke.key == Key::Shift + Key::Tab ? Qt::Key_Backtab : theirKey(bareKey(stroke.key)), held, str(stroke.typed));
    QCoreApplication::sendEvent(receiver, &event);
}

int keyNamed(text name)
{
    QKeySequence keys(str(name), QKeySequence::PortableText);
    int key = keys.isEmpty() ? 0 : ourKey(keys[0].key(), {});
    return key ? key + ourModifiers(keys[0].keyboardModifiers()) : 0;
}

}
