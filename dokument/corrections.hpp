// Corrections of warehouse and commercial documents.
#pragma once
#include "platform/values/fields.hpp"

// Both entries answer whether the user has marked the document with its corrections, for the list to show them.
// Corrections of DOKMAG, which stays as it was: 0 lists them, 2 changes this one, 6 views it.
bool KOREKTADOKMAG_PRE(byte request = 0);
// Asks for the returned quantity, in the document's unit. Answers the quantity after the correction, -1 = cancelled.
decimal PrzeliczIloscZwrotu(decimal before, decimal after, text picture, text unit, decimal issued);
// To which deliveries a corrected issue returns its goods: 1 accepted, 2 the caller is to clear the returns, 0 closed.
byte ZWROTDODOSTAW(ref position);

// Corrections of the commercial document in DOKH: 2 changes this one, 6 views it, any other request lists them.
// Without a document the list only offers to correct one from outside the program.
bool KOREKTA_PRE(byte request);
// The warehouse documents of the commercial document in DOKH; request 6 only shows them.
void LISTADOKMAGDOKHANDL(byte request);
// Has the user number those warehouse documents of the commercial one, or of `documents`, that are still "<auto>". Opens nothing
// when there are none, and leaves GLOBALRESPONSE as it was.
void NUMERACJADOKMAGDOKHANDL(ref invoice, const std::vector<ref>& documents = {});
