// Files attached to a record.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"

void EDOKVIEW(int32 kind, ref id);  // 1 warehouse document, 4 commercial, 102 article, 120 contractor, 202 order
// Attaches a file without a window. Answers the id of the attachment; 0 = failed, and the user was told.
int32 EDOKWSTAWZPLIKURUN(int32 kind, ref id, text file, byte, text type);
