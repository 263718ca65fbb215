// Declared and not built yet. Who builds one deletes its line.
#include "zelkorin/contractors.hpp"
#include "platform/vestran/messages.hpp"

void KONTRAHENT_UPD() { notThereYet("Kartoteka kontrahenta"); }
void GrupowaZmianaKontr(int32) { notThereYet("Grupowa zmiana danych handlowych"); }
void MIEJSCE_DOSTAWY_BRW(ref, ref) { notThereYet("Miejsca dostawy"); }
void WYROZNIK_KONTRAHENTA_BRW() { notThereYet("Wyróżniki kontrahentów"); }
void KONTROLANIPUE_VIES(text, text, ref) { notThereYet("Kontrola numeru VAT w VIES"); }
void COFACETEASER(ref) { notThereYet("Ocena wiarygodności kontrahenta"); }
void PRGLOJAL_BRW(ref) { notThereYet("Program lojalnościowy"); }
void PRGLOJAL_UPD(ref) { notThereYet("Zapis programu lojalnościowego"); }

void KONTAKT_BRW(ref, byte, byte, text) { notThereYet("Lista kontaktów kontrahenta"); }
void KONTRAHENTKONTAKT_BRW() { notThereYet("Kontrahenci i kontakty"); }
void KONTAKT_KONTRAHENTA_UPD() { notThereYet("Kontakt kontrahenta"); }
void STANOWISKO_BRW() { notThereYet("Stanowiska"); }
void SMS_WYSYLKA_BRW(text, int32, int32) { notThereYet("Wysyłki SMS"); }
void SMS_WYSYLKA_UPD(text, ref&, int32, byte, int32) { notThereYet("Wysyłka SMS"); }
