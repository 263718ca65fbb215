// Declared and not built yet. Who builds one deletes its line.
#include "kontrahent/articles.hpp"
#include "platform/services/vestran/messages.hpp"

void ARTYKUL_UPD() { notThereYet("Kartoteka artykułu"); }
