// What mailings of text messages are put together from. The dictionaries are pickers under request 4.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"

void SMS_SZABLON_BRW(text context);   // SMSSZ; the templates of that list, or of all when it is empty
void SMS_URL_BRW();                   // SMST
void SMS_URL_HISTORIA_BRW(ref link);  // the mailings that carry it

// The caret counts the characters before it; both answer its new place.
int32 SMS_POPUPSRC(text context, int32& caret, std::string& message);  // a menu of placeholders
int32 insertAtCaret(std::string& message, int32 caret, text inserted);
