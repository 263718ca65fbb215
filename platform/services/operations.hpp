// Operations on the marked rows of a list. All of them show windows.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"

class POPUPCLASS;

// On the marked rows, or on `id` when none is marked. Codes: "1111_000_" + BLOKDOK, ODBLOKDOK (lock, unlock), DO_KSIEGOW,
// OD_KSIEGOW (to be posted or not), BLOKART, ODBLOKART (trade in an article).
void WYKONAJOPERACJE(text listKey, text code, int32 kind, ref id);
void STANYMINMAXREZGRUPOWAZMIANA(int32 kind);  // minimum and maximum stock of the marked articles
void IMPORTCSV_BRW();                          // new articles from a CSV file
void LOG_WYKONANIA(text context);              // what a group operation did

void POPUPADDEDOKUMENTY(POPUPCLASS& popup);  // item "eDokumenty"
