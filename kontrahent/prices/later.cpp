// Declared and not built yet. Who builds one deletes its line.
#include "kontrahent/prices.hpp"
#include "platform/vestran/messages.hpp"

void KATEGORIA_ARTYKULOW_BRW(ref, text) { notThereYet("Kategorie artykułów"); }
void GRUPA_KONTRAHENTA_BRW(ref) { notThereYet("Grupy cenowe kontrahentów"); }

void CENAWAL_ARTYKULU_UPD() { notThereYet("Cena sprzedaży"); }
void CENA_ARTYKULU_UPD() { notThereYet("Cena sprzedaży"); }
void CENA_GRUPY_UPD() { notThereYet("Cena dla grupy"); }
void CENNIK_KONTRAHENTA_UPD() { notThereYet("Indywidualna cena dla kontrahenta"); }
void INDEKSY_ARTYKULU_UPD() { notThereYet("Indywidualna cena dla grupy kontrahentów"); }

void INDEKSY_ARTYKULU_BRW() { notThereYet("Indywidualne ceny dla grup kontrahentów"); }
void CENNIK_KONTRAHENTA_BRW() { notThereYet("Indywidualne ceny artykułu dla kontrahentów"); }
void CENNIK_ARTYKULU_BRW() { notThereYet("Indywidualne ceny kontrahenta na artykuły"); }
byte SZUKAJCENNIKINDYWIDUALNY(std::string&, std::string&) { notThereYet("Szukanie w cenniku indywidualnym"); return 0; }

void GRUPOWAZMIANACENY(int32, ref, text, text, decimal) { notThereYet("Grupowa zmiana ceny"); }
void IMPORTEKSPORTCENEXCEL(byte) { notThereYet("Import i eksport cen"); }
void AKTUALIZUJ_CENY_CROSS(ref) { notThereYet("Aktualizacja cen"); }
