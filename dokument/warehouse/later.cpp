// Declared and not built yet. Who builds one deletes its line.
#include "dokument/warehouse.hpp"
#include "platform/vestran/messages.hpp"

void DOKUMENT_MAGAZYNOWY_BRW(text) { notThereYet("Lista dokumentów magazynowych"); }
void DOKUMENT_MAGAZYNOWY_UPD_PRE() { notThereYet("Dokument magazynowy"); }
void ZERUJSTAN() { notThereYet("Zerowanie stanów"); }

byte POZYCJA_DOKUMENTU_MAGAZYNOWEGO_UPD_PRE(int16, byte, decimal, decimal) { notThereYet("Pozycja dokumentu"); return 0; }
void POZYCJA_DOKUMENTU_MAGAZYNOWEGO_UPD(int16, ref, text, byte, text, decimal, text, byte, decimal, decimal)
{
    notThereYet("Edycja pozycji dokumentu");
}
void POZYCJA_DOKUMENTU_MAGAZYNOWEGO_OP(int16, ref, text, decimal, byte, decimal, byte) { notThereYet("Edycja pozycji opakowania"); }
