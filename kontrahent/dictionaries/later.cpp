// Declared and not built yet. Who builds one deletes its line.
#include "kontrahent/dictionaries.hpp"
#include "platform/vestran/messages.hpp"


void KATEGORIA_ARTYKULOW_TREE_BRW(ref) { notThereYet("Kategorie wielopoziomowe"); }
void JEDNOSTKI_BRW(text) { notThereYet("Jednostki miary"); }
void LOKALIZACJA_BRW(ref) { notThereYet("Lokalizacje"); }
std::string INTRA_K_CN_BRW(text) { notThereYet("Kody CN"); return {}; }
std::string INTRA_K_DOSTAWY_BRW(text) { notThereYet("Kody dostawy"); return {}; }
std::string INTRA_K_TRANSAKCJI_BRW(text) { notThereYet("Kody transakcji"); return {}; }
std::string INTRA_K_TRANSPORTU_BRW(text) { notThereYet("Kody transportu"); return {}; }
ref FUNDUSZ_PROMOCJI_ROLNEJ(ref) { notThereYet("Fundusze promocji rolnej"); return 0; }

void DOSTAWYARTYKULU(date) { notThereYet("Dostawy artykułu"); }
void HISTORIA_ARTYKULU_BRW(ref) { notThereYet("Historia obrotów magazynowych"); }
void HISTORIAZAMOWIENASORT(byte) { notThereYet("Zamówienia dla asortymentu"); }
ref STANYWMAGAZYNACH() { notThereYet("Stany w magazynach"); return 0; }
void DRANVIKO_SKL_CEL() { notThereYet("Stan w składzie celnym"); }
byte DEFINICJAWARIANTOWPRODUKTU(byte, ref) { notThereYet("Warianty produktu"); return 0; }
void Artykul_wiazany_upd(int32) { notThereYet("Artykuł wiązany"); }

void GrupowaZmianaArt(int32) { notThereYet("Grupowa zmiana danych handlowych"); }

void POWIAZANEPOZYCJE(text, ref) { notThereYet("Powiązane pozycje"); }
