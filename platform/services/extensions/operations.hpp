// Operations that the company added to a list, and items of labels. List keys: DOKMAG_BRW, POZ_DOKMAG, DOKHAN_BRW,
// POZ_DOKHAN, ZAM_BRW, POZ_ZAM, ART_BRW, KONTR_BRW, PROGRAM_LOJAL.
#pragma once
#include "platform/services/marks.hpp"

class POPUPCLASS;

// An operation that the list carries out itself. Offered at the list's opening, it stands among the company's own from then on.
struct BuiltInOperation {
    text code, caption;
};
void offerOperations(text listKey, const std::vector<BuiltInOperation>&);

bool SPRAWDZOPERACJEDODATKOWA(text listKey, text code = "");     // any, or this one, is defined
std::string TESTUJKLAWISZOPERACJI(text listKey, int32 keyCode);  // its code, or empty
// On the marked rows, else on `id`. Does nothing for a code that is not defined. Each row stands or falls by itself, and other programs write
// in between. `goesOn` is asked before each: false ends the work. False = it ended before the last of several rows; those that are done
// have then lost their marks, so that it can be run again for the rest.
bool WYKONAJOPERACJEZEWNETRZNA(text listKey, text code, ref id, int32 kind, ref id2 = 0, const MarkingStep& goesOn = {});
byte KASOWACZAZNACZENIEPOOPERACJIDODATKOWEJ(text listKey, text code);  // 1 = clear the marks afterwards
byte ODSWIEZYCLISTEPOOPERACJIDODATKOWEJ(text listKey, text code);      // 1 = read the list again

// --- Windows
std::string OPERACJE_DODATKOWE(text listKey);                     // the code chosen, or empty
void POPUPADDOPERACJEDODATKOWE(text listKey, POPUPCLASS& popup);  // items named by their codes
// Items PrzypiszE, SkasujE, PrzypiszZE, SkasujZE, SzukajE, FiltrujE, SzukajEKasuj under EtykietyE; the list does the work.
void POPUPADDETYKIETY(text listKey, POPUPCLASS& popup);
// Changes of a record: `kind` 1 warehouse document, 2 order, 4 commercial document, 102 article, 120 contractor.
void LOGDOK_BRW(ref id, int32 kind);
