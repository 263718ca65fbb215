// Declared and not built yet. Who builds one deletes its line.
#include "dokument/corrections.hpp"
#include "dokument/corrections/windows.hpp"
#include "platform/services/vestran/messages.hpp"

void KOREKTA_BRW() { notThereYet("Korekty dokumentu handlowego"); }
void KOREKTA_UPD(byte) { notThereYet("Korekta dokumentu handlowego"); }
void LISTADOKMAGDOKHANDL(byte) { notThereYet("Dokumenty magazynowe dokumentu handlowego"); }
