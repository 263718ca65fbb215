#include "platform/jurmel/exchange.hpp"
#include "platform/savorn/partner.hpp"
#include "platform/vestran/messages.hpp"

void IMPORT_EKSPORT_POZYCJE(int32, ref, int32) { notThereYet("Import i eksport XML"); }
void IMPORTFCNAPZ() { notThereYet("Import faktury"); }
