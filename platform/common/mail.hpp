// Messages that the user finishes in the desktop's mail program.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"

// `to` and `copy` are addresses parted by semicolons or commas; `attachment` is a file's path.
void TORVANMAIL(byte, text to, text subject, text message, text copy, text attachment, text = "", int32 = 0);
