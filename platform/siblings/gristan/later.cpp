// Declared and not built yet. Who builds one deletes its line.
#include "platform/services/vestran/messages.hpp"
#include "platform/siblings/gristan/fiscal.hpp"

void FPRNFROMDOCH(int32) { notThereYet("Seryjne drukowanie paragonów"); }
