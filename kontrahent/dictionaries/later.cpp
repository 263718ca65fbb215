// Declared and not built yet. Who builds one deletes its line.
#include "kontrahent/dictionaries.hpp"
#include "platform/services/vestran/messages.hpp"

void HISTORIAZAMOWIENASORT(byte) { notThereYet("Zamówienia dla asortymentu"); }
