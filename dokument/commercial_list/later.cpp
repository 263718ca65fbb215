// Declared and not built yet. Who builds one deletes its line.
#include "dokument/commercial.hpp"
#include "platform/services/vestran/messages.hpp"

void FZAL_BRW(ref) { notThereYet("Faktury zaliczkowe"); }
void KONTROLAVATZPZ(ref) { notThereYet("Weryfikacja kwot z faktury", "Czy przyjąć kwoty VAT wyliczone przez program?"); }
