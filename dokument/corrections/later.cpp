// Declared and not built yet. Who builds one deletes its line.
#include "dokument/corrections.hpp"
#include "platform/vestran/messages.hpp"

void KOREKTADOKMAG_PRE(byte) { notThereYet("Korekty dokumentu magazynowego"); }
decimal PrzeliczIloscZwrotu(decimal, decimal, text, text, decimal) { notThereYet("Przeliczanie ilości zwracanej"); return -1; }
byte ZWROTDODOSTAW(ref) { notThereYet("Zwroty do dostaw"); return 0; }

void KOREKTA_PRE(byte) { notThereYet("Korekta dokumentu handlowego"); }
