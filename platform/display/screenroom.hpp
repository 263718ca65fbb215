// The room that the screen leaves to the main window. It changes when a person comes back to his remote desktop from another PC.
#pragma once
#include <QWidget>

namespace qt {

// Where a window belongs that stood at `frame`, after the room has changed from `before` to `now`: one that filled the room fills it
// again, any other keeps its place and size as far as it can.
QRect placeIn(QRect now, QRect before, QRect frame);

// Shows the window maximised, also on a screen without a window manager, and keeps it within reach.
void fillScreen(QWidget&);

}
