#include "platform/peldor/operations.hpp"
#include "platform/peldor/slots.hpp"
#include "platform/peldor/tables.hpp"
#include "platform/vestran/additionalfields.hpp"
#include "platform/vestran/amounts.hpp"
#include "platform/vestran/dates.hpp"
#include "platform/vestran/descriptions.hpp"
#include "platform/vestran/filters.hpp"
#include "platform/vestran/messages.hpp"
#include "platform/vestran/operations.hpp"
#include "platform/vestran/pictures.hpp"
#include "platform/vestran/rights.hpp"
#include "platform/vestran/sql.hpp"
#include "platform/vestran/windows/editors.hpp"

bool EXECSQLWIN(text, text, text, text, text) { return notThereYet("Okno postępu"), false; }
bool EXECSQLWINASK(text, text, text, text, text) { return notThereYet("Okno postępu"), false; }
bool HASLOFUNKCJI(text) { return notThereYet("Hasło funkcji"), false; }
void PRZELICZNIKRABATU(decimal&, decimal&, text, text) { notThereYet("Przelicznik rabatu"); }
void LIMITKUPIECKI(byte, ref, ref, decimal, decimal) { notThereYet("Limit kupiecki"); }
byte PYTAJOZAKRESDAT(byte) { return notThereYet("Zakres dat"), 0; }
bool PYTAJOZAKRES3DAT() { return notThereYet("Zakres dat"), false; }
void OPIS_DOK_POZ_BRW(ref, int32) { notThereYet("Standardowe opisy"); }
void LISTAFILTROWAPLIKACJI_BRW(text, const Record&) { notThereYet("Zapisane filtry"); }
void FILTRAPLIKACJI_UPD(text, const Record&) { notThereYet("Zapisane filtry"); }
void LISTY_OBIEKTOW(text, text, text, ref) { notThereYet("Listy obiektów"); }
void LISTY_OBIEKTOW_UPD(int32) { notThereYet("Listy obiektów"); }
void PROFILE_USTAWIEN_BRW(text) { notThereYet("Profile ustawień"); }
bool KLASYFIKATORY_OKNO(text, text, ref, Texts10&, int32, Texts10*) { return notThereYet("Pola dodatkowe"), false; }
void WYKONAJOPERACJE(text, text, int32, ref) { notThereYet("Operacje grupowe"); }
void STANYMINMAXREZGRUPOWAZMIANA(int32) { notThereYet("Zmiana stanów minimalnych i maksymalnych"); }
void IMPORTCSV_BRW(text) { notThereYet("Import CSV"); }
void LOG_WYKONANIA(text) { notThereYet("Dziennik wykonania"); }
void POPUPADDEDOKUMENTY(POPUPCLASS&) { notThereYet("Menu e-dokumentów"); }
void ZDJECIA_VIEWER(text, ref, int32) { notThereYet("Podgląd zdjęć"); }
void POPUPADDZDJECIA(POPUPCLASS&, text) { notThereYet("Menu zdjęć"); }
void ZDJECIAOPERACJEGRUPOWE(text, text, int32) { notThereYet("Operacje na zdjęciach"); }
void editSettings() { notThereYet("Ustawienia"); }
void editUsers() { notThereYet("Użytkownicy"); }
void editAdditionalFields() { notThereYet("Pola dodatkowe"); }
void editFunctionPasswords() { notThereYet("Hasła funkcji"); }
void editSlots() { notThereYet("Gniazda"); }
void editAdditionalOperations() { notThereYet("Operacje dodatkowe"); }
void editAdditionalTables() { notThereYet("Tabele dodatkowe"); }
void EDYTUJSLOTY(text, text) { notThereYet("Gniazda"); }
std::string OPERACJE_DODATKOWE(text) { return notThereYet("Operacje dodatkowe"), ""; }
void POPUPADDOPERACJEDODATKOWE(text, POPUPCLASS&) { notThereYet("Menu operacji dodatkowych"); }
void POPUPADDETYKIETY(text, POPUPCLASS&) { notThereYet("Menu etykiet"); }
void LOGDOK_BRW(ref, int32) { notThereYet("Historia zmian"); }
void POPUPADDTABELEDODATKOWE(text, POPUPCLASS&) { notThereYet("Menu tabel dodatkowych"); }
void TABELE_DODATKOWE(text, ref, byte, text, text) { notThereYet("Tabele dodatkowe"); }
byte TESTUJKLAWISZTABEL(text, ref, int32) { return notThereYet("Tabele dodatkowe"), 0; }
std::string TABELA_DODATKOWA_UPD(ref&, text) { return notThereYet("Tabele dodatkowe"), ""; }
