#include "platform/halveto/settings.hpp"
#include "platform/jurmel/exchange.hpp"
#include "platform/lorvisk/attachments.hpp"
#include "platform/mirsalo/pickers.hpp"
#include "platform/nostrel/tasks.hpp"
#include "platform/ruskel/stocktaking.hpp"
#include "platform/savorn/partner.hpp"
#include "platform/vestran/messages.hpp"

void MAGAZYN_BRW(ref) { notThereYet("Magazyny"); }
void TYP_DOKUMENTU_MAGAZYNOWEGO_BRW(text) { notThereYet("Typy dokumentów magazynowych"); }
void TYP_DOKUMENTU_HANDLOWEGO_BRW(text) { notThereYet("Typy dokumentów handlowych"); }
void OSOBA_POWIAZANA_BRW(ref, text, int32) { notThereYet("Osoby odbierające"); }
void FORMA_DOSTAWY_BRW(ref) { notThereYet("Formy dostawy"); }
void FORMA_PLATNOSCI_BRW(byte) { notThereYet("Formy płatności"); }
void PRACOWNIK_BRW() { notThereYet("Pracownicy"); }
void ETYKIETA_DOKUMENTU_BRW(text) { notThereYet("Etykiety"); }
void KRAJ_BRW() { notThereYet("Kraje"); }
void WOJEWODZTWO_BRW() { notThereYet("Województwa"); }
int32 WALUTY_BRW() { return notThereYet("Waluty"), 0; }
void RACHUNKI_KONTRAHENTA_BRW(byte) { notThereYet("Rachunki bankowe"); }
void HASLO_INTER_0001_002_BRW(ref) { notThereYet("Hasło do sklepu"); }
decimal WYBIERZJEDNOSTKEARTYKULU(ref, ref, decimal, decimal quantity, decimal, text) { return notThereYet("Jednostki artykułu"), quantity; }
void editPrintoutSettings(int32) { notThereYet("Ustawienia wydruku"); }
void EDOKVIEW(int32, ref) { notThereYet("Dokumenty elektroniczne"); }
void NOSTREL_DODAJ_SRC(date, int32, ref) { notThereYet("Zadania"); }
void ARTYKUL_REMANENTU_BRW(ref, byte) { notThereYet("Spis z natury"); }
void IMPORT_EKSPORT_POZYCJE(int32, ref, int32) { notThereYet("Import i eksport XML"); }
void IMPORTFCNAPZ() { notThereYet("Import faktury"); }
