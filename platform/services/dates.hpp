// Ranges of dates and working days.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"

std::string PODAJFILTRODCIECIA(text column);  // condition that leaves old documents out of the full range; empty = none
date PODAJOSTATNIDZIENROBOCZY(date day);      // the last working day before it; 0 for no day
std::string momentOf(double databaseTime);    // what getdate() gave, as 2024-06-14 13:05

// --- Windows
// 1 = chosen. `global` 1 sets GLO::ZAKRESPOS, DATA_OD, DATA_DO, ZAKRES and ZAKRESOPIS for all lists, 0 the …_LOC values.
byte PYTAJOZAKRESDAT(byte global = 0);
bool PYTAJOZAKRES3DAT();  // a menu of the last ranges, for all lists
