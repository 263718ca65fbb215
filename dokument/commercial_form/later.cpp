// Declared and not built yet. Who builds one deletes its line.
#include "dokument/commercial.hpp"
#include "platform/vestran/messages.hpp"

void DOKUMENT_HANDLOWY_UPD(int16, int16, text) { notThereYet("Edycja dokumentu handlowego"); }
