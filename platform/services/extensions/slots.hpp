// Slots: SQL texts of the company that run at fixed moments of a window. A text reads the published variables as $Name.
// A first column 0 in its result refuses the action; columns named like variables that may be read back give them new
// values; a column KOMUNIKAT is shown to the user. A slot that nobody defined allows everything.
// Every code begins with "XG"; any other throws, so that swapped arguments cannot pass. An empty code is no slot.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"

bool SLOTY_SPRAWDZCZYISTNIEJEGNIAZDO(text slot);
// Variables live until they are cleared. Those published under five letters are seen by every code that begins so.
void SLOTY_USTAWZMIENNA(text slot, text name, text sqlType, text value, byte readBack = 0);
std::string SLOTY_POBIERZZMIENNA(text slot, text name);  // as the slot left it, else as published
void SLOTY_KASUJZMIENNEGNIAZDA(text slot);
// false = refused, or failed with a warning. The text also sees $IdObiektu, $IdObiektu2, $Kontekst, $IdFirmy, $IdMagazynu
// and $IdUzytkownika.
bool SLOTY_RUN(text slot, ref id, int32 context, ref id2 = 0);
// The slot around an operation of a list, `phase` "Przed" or "Po"; empty = none is defined.
std::string SLOTY_PODAJKODGNIAZDAOPERACJIDODATKOWEJ(text prefix, text listKey, text operation, text phase);

bool runScript(text script, ref id, int32 context, ref id2 = 0);  // a text of the same kind that stands in no slot

void EDYTUJSLOTY(text listKey, text prefix);  // window; asks for its own right
