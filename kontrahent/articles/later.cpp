// Declared and not built yet. Who builds one deletes its line.
#include "kontrahent/articles.hpp"
#include "platform/vestran/messages.hpp"

void SUROWCE_BRW(ref) { notThereYet("Wybór artykułu"); }

std::string FILTRARTYKULU() { notThereYet("Filtr artykułów"); return {}; }
std::string BUDUJFILTRARTYKULU() { return {}; }      // without the window no criterion can be set
std::string POBIERZFA() { notThereYet("Filtr artykułów"); return {}; }
void USTAWFA(text xml) { if (!xml.empty()) notThereYet("Filtr artykułów"); }
byte WYBIERZFILTRF8ZLISTY(std::string&) { notThereYet("Zapisane filtry artykułów"); return 2; }

void ARTYKUL_UPD() { notThereYet("Kartoteka artykułu"); }
void INNEJEDNOSTKIARTYKULU_BRW() { notThereYet("Inne jednostki artykułu"); }
void KODY_KRESKOWE_BRW() { notThereYet("Kody kreskowe artykułu"); }
void DEFINICJAZAMIENNIKOW() { notThereYet("Zamienniki artykułu"); }
byte DefinicjaProduktu(ref) { notThereYet("Składniki produktu"); return 0; }
