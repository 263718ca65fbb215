// Declared and not built yet. Who builds one deletes its line.
#include "dokument/orders.hpp"
#include "platform/services/vestran/messages.hpp"

void GENZAM() { notThereYet("Generator zamówień"); }
