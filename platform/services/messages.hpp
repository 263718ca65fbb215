// Boxes that stand until they are answered. "|" in a text starts a new line.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"
#include <optional>

namespace BUTTON {  // added up to choose buttons; the answer is one of them
constexpr int32 OK = 1, YES = 2, NO = 4, ABORT = 8, RETRY = 16, IGNORE = 32, CANCEL = 64;
}
namespace ICON {
constexpr text INFO = "info", WARNING = "warning", QUESTION = "question", STOP = "stop";
}

void MSG_INFORMACJA(text message);
void MSG_OSTRZEZENIE(text message);
bool refused(text why);                            // the same warning, for `return allowed || refused("…");`
int32 MSG_PYTANIE(text message, text title = "");  // BUTTON::YES or BUTTON::NO
bool confirmed(text question, text title = "");
bool confirmedAgainstDefault(text question);  // Enter answers "Nie"

// `standard` is the button that Enter presses, 0 = the first. Closing the box answers CANCEL, else NO, else the last button.
int32 MESSAGE(text message, text title = "", text icon = ICON::INFO, int32 buttons = BUTTON::OK, int32 standard = 0);
// Buttons of one's own, "&Tak|&Nie|&Popraw": the answer and `standard` count from 1; 0 = the box was closed.
int32 MESSAGE(text message, text title, text icon, text captions, int32 standard = 1);

// Shows a failure and offers to end the program: its windows are then asked to close. Returns in either case.
void STOP(text failure);

enum class FileChoice : byte { Open, Save, Folder };
// The path, empty when cancelled. `filter`: "Pliki CSV (*.csv *.txt)".
std::string chooseFile(text title, FileChoice = FileChoice::Open, text proposed = "", text filter = "");
std::optional<int32> chooseColour(text title, int32 present);  // 00BBGGRR
