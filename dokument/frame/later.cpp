// Declared and not built yet. Who builds one deletes its line.
#include "dokument/frame.hpp"
#include "platform/vestran/messages.hpp"

bool chooseArticle(const CallingDocument&) { notThereYet("Wybór artykułu na dokument"); return false; }
void releaseArticleList() { notThereYet("Wybór artykułu na dokument"); }
byte ARTYKUL_BRW_THREADSAFECLOSE(int32) { notThereYet("Zamykanie listy artykułów"); return 0; }

bool KontrolaDodawaniaDokMag(ref) { notThereYet("Kontrola uprawnień"); return false; }
byte KontrolaEdycjiDokMag() { notThereYet("Kontrola uprawnień"); return 2; }
bool KontrolaUsuwaniaDokMag() { notThereYet("Kontrola uprawnień"); return false; }
byte KontrolaEdycjiDokHandl(byte) { notThereYet("Kontrola uprawnień"); return 0; }
byte KontrolaUsuwaniaDokHandl(byte) { notThereYet("Kontrola uprawnień"); return 2; }
bool KONTROLAZMIANYPOZDOKHAN() { notThereYet("Kontrola uprawnień"); return true; }

byte KontrolaLimituKupieckiego(ref, byte, date, byte, ref, decimal, byte, byte&) { notThereYet("Limit kupiecki"); return 0; }
byte KontrolaLimituKupieckiegoKwoty(byte, byte&, decimal, decimal) { notThereYet("Limit kupiecki"); return 0; }

ref PodajDMFaktury(ref, ref, text) { notThereYet("Dokumenty magazynowe faktury"); return 0; }
void DodajDMFaktury(ref, ref, ref, byte, text) { notThereYet("Dokumenty magazynowe faktury"); }
void CZYSCDMFAKTURY(ref) { notThereYet("Dokumenty magazynowe faktury"); }
void LADUJDMFAKTURY(ref) { notThereYet("Dokumenty magazynowe faktury"); }

void SPRZEDAZZAKUP(text) { notThereYet("Sprzedaż i zakup"); }

void OPIS_POZYCJI_UPD(int32) { notThereYet("Opis pozycji"); }
void NRSERYJNE(ref, text, date) { notThereYet("Nr seryjny i data ważności"); }
bool POLA_DODATKOWE_POZ_MAG(ref, byte, text, text) { notThereYet("Pola dodatkowe pozycji"); return false; }
byte ODBIERZKODEGZSERII(ref, byte, text, text) { notThereYet("Wyszukiwanie dostawy wg kodu"); return 0; }
byte USTALPRZELICZANIECEN() { notThereYet("Przeliczanie cen"); return 0; }
void WYBIERZVAT() { notThereYet("Wybór stawki VAT"); }
void WYBIERZCENEARTYKULU(byte, ref, ref, ChosenPrice&, text, decimal, decimal) { notThereYet("Wybór ceny"); }

void DodajZaznaczoneArtykulyNaDokument(byte, date, ref, ref, text) { notThereYet("Wprowadzanie zaznaczonych artykułów"); }
void UTWORZLISTEARTYKULOWZPOZDOK(byte, ref, int32) { notThereYet("Lista artykułów z pozycji"); }
void ZaznaczDokumentyOryginalu(int32, byte, ref) { notThereYet("Zaznaczanie dokumentu z korektami"); }

byte POTWIERDZUSUWANIEDOKMAG() { notThereYet("Usuwanie dokumentów magazynowych"); return 0; }
byte ZATWIERDZWYDRUKDOKMAG(byte&, byte&, byte&) { notThereYet("Wydruk dokumentu"); return 0; }
void DrukujDokumentHandlowy(int32, byte&) { notThereYet("Wydruk dokumentu handlowego"); }
void DrukujDokumentyMagazynoweDokHandl(ref, text) { notThereYet("Wydruk dokumentów magazynowych"); }
void Suma_DokHandl(byte) { notThereYet("Podsumowanie dokumentów handlowych"); }
void Suma_DokMag(byte, byte) { notThereYet("Podsumowanie dokumentów magazynowych"); }

void INITTYPOWZAMOWIEN() { notThereYet("Typy zamówień"); }
void ZAMOWIENIE_UPD_TRYB(byte) { notThereYet("Zamówienie"); }
void KontynuujRealizacjeZamowienia(byte, ref) { notThereYet("Realizacja zamówień"); }
void PokazHistorieZamowienArtykulu(ref, byte) { notThereYet("Historia zamówień artykułu"); }
