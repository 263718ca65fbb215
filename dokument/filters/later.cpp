// Declared and not built yet. Who builds one deletes its line.
#include "dokument/filters.hpp"
#include "platform/vestran/messages.hpp"

// Without the window no criteria can have been kept, so there is nothing to build a condition from or to clear.
std::string FiltrDokMag(byte silent) { if (!silent) notThereYet("Filtr dokumentów magazynowych"); return {}; }
void clearWarehouseCriteria() {}
bool chooseSavedWarehouseCriteria() { notThereYet("Zapisane filtry dokumentów magazynowych"); return false; }
std::string FiltrDokHandl(byte) { notThereYet("Filtr dokumentów handlowych"); return {}; }
