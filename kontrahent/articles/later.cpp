// Declared and not built yet. Who builds one deletes its line.
#include "kontrahent/articles.hpp"
#include "platform/vestran/messages.hpp"

void ARTYKUL_UPD() { notThereYet("Kartoteka artykułu"); }
void INNEJEDNOSTKIARTYKULU_BRW() { notThereYet("Inne jednostki artykułu"); }
void KODY_KRESKOWE_BRW() { notThereYet("Kody kreskowe artykułu"); }
void DEFINICJAZAMIENNIKOW() { notThereYet("Zamienniki artykułu"); }
byte DefinicjaProduktu(ref) { notThereYet("Składniki produktu"); return 0; }
