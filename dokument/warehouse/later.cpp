// Declared and not built yet. Who builds one deletes its line.
#include "dokument/warehouse.hpp"
#include "platform/vestran/messages.hpp"

void DOKUMENT_MAGAZYNOWY_BRW(text) { notThereYet("Lista dokumentów magazynowych"); }
void DOKUMENT_MAGAZYNOWY_UPD_PRE() { notThereYet("Dokument magazynowy"); }
void ZERUJSTAN() { notThereYet("Zerowanie stanów"); }
