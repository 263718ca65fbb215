// Declared and not built yet. Who builds one deletes its line.
#include "dokument/filters.hpp"
#include "platform/vestran/messages.hpp"

std::string FiltrDokMag(byte) { notThereYet("Filtr dokumentów magazynowych"); return {}; }
std::string FiltrDokHandl(byte) { notThereYet("Filtr dokumentów handlowych"); return {}; }
