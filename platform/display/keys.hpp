// Between Qt's key events and the key codes of windows.
#pragma once
#include "platform/runtime/display.hpp"
#include <QKeyEvent>

namespace qt {

constexpr int modifierKeys = Key::Shift + Key::Ctrl + Key::Alt;
constexpr int keypadPoint = 110, otherCharacter = 231;

screen::Stroke strokeOf(const QKeyEvent&);  // key 0: nothing that a window could want, such as Shift alone
void send(const screen::Stroke&, QObject* receiver, QEvent::Type = QEvent::KeyPress);
int keyNamed(text name);  // "Ctrl+F5"; 0 = none

inline int bareKey(int key) { return key & ~modifierKeys; }

}
