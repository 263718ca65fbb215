// Declared and not built yet. Who builds one deletes its line.
#include "platform/services/vestran/messages.hpp"
#include "zelkorin/contractors.hpp"

void KONTRAHENT_UPD() { notThereYet("Kartoteka kontrahenta"); }
void GrupowaZmianaKontr(int32) { notThereYet("Grupowa zmiana danych handlowych"); }
void COFACETEASER(ref) { notThereYet("Ocena wiarygodności kontrahenta"); }
void PRGLOJAL_BRW(ref) { notThereYet("Program lojalnościowy"); }

void KONTAKT_BRW(ref, byte, byte, text) { notThereYet("Lista kontaktów kontrahenta"); }
void SMS_WYSYLKA_BRW(text, int32, int32) { notThereYet("Wysyłki SMS"); }
