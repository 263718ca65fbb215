#include "host/core/menu.hpp"
#include "dokument/commercial.hpp"
#include "dokument/frame.hpp"
#include "dokument/orders.hpp"
#include "dokument/retail.hpp"
#include "dokument/warehouse.hpp"
#include "host/core/windows/windows.hpp"
#include "kontrahent/articles.hpp"
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/prices.hpp"
#include "platform/common/devices/simulation.hpp"
#include "platform/common/dialogs/editors.hpp"
#include "platform/common/dictionaries/firm.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/common/dictionaries/sms.hpp"
#include "platform/common/production.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/tables/kontrahent.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/contractors/contractor.hpp"

namespace {

void forAll(void (*window)())
{
    GLO::KONTEKST.clear();
    window();
}

// The procedure itself asks nothing.
void zeroStock()
{
    if (!mayOrWarned("Konfig")) return;
    text question = "Stany wszystkich artykułów we wszystkich magazynach zostaną wyzerowane.|"
                    "Może to potrwać, a do końca operacji inni użytkownicy nie będą mogli niczego zapisać.|Czy na pewno wyzerować stany?";
    if (MESSAGE(question, "TORVAN: Pytanie", ICON::WARNING, BUTTON::YES + BUTTON::NO, BUTTON::NO) == BUTTON::YES) ZERUJSTAN();
}

// The windows of mailings ask nothing, as they are opened from the contractors' list.
void forMailings(void (*window)())
{
    if (mayOrWarned("Kontr", "Brak uprawnień na dostęp do kontrahentów!")) window();
}

void showOrders(void (*list)())
{
    if (mayOrWarned("Zam", "Brak uprawnień na dostęp do zamówień!")) list();
}

void showLoyaltyOfChosen()
{
    if (mayOpenLoyalty() && picked(KONTRAHENT1_BRW, ref())) PRGLOJAL_BRW(KON1.ID_KONTRAHENTA);
}

constexpr MenuEntry entries[] = {
    {"&Dokumenty"},
    {"Dokumenty &magazynowe", [] { DOKUMENT_MAGAZYNOWY_BRW(std::to_string(GLO::ID_MAGAZYNU)); }, "dokumenty", "DokMag", "Ctrl+Alt+1", true},
    {"&Przeglądanie dokumentów magazynów", [] { DOKUMENT_MAGAZYNOWY_BRW(); }, "pokaz2", "DokMagPrzegl"},
    {"-"},
    {"Dokumenty &handlowe", DOKUMENT_HANDLOWY_BRW, "druk_handl", "DokHandl", "Ctrl+Alt+2", true},
    {"Pods&umowanie dokumentów handlowych", showCommercialTotals, "suma", "SumaDokHandl"},
    {"&Sprzedaż", [] { SPRZEDAZZAKUP("s"); }, "", "Sprzedaz"},
    {"Sprzedaż d&etaliczna", SPRZEDAZDETALICZNA, "fiskal", "DETAL", "Ctrl+Alt+3", true},
    {"&Zakup", [] { SPRZEDAZZAKUP("z"); }, "", "Zakup"},
    {"Z&amówienia", [] { showOrders(ZAMOWIENIE_BRW); }, "druk_zam", "Zam", "Ctrl+Alt+4", true},
    {"Zamówienia &internetowe", [] { showOrders(INT_ZAMOWIENIE_BRW); }, "", "ZamInt"},
    {"-"},
    {"&Rozrachunki", [] { forAll(showSettlements); }, "rozlicz2", "Rozr"},
    {"Za&dania", [] { forAll(showTasks); }, "zegarek", "NOSTREL"},
    {"Z&lecenia produkcyjne", showProductionOrders, "", "Zlecenia"},

    {"&Kartoteki"},
    {"&Artykuły", ARTYKUL_BRW, "artykuly", "ARTYK", "Ctrl+Alt+5", true},
    {"&Kontrahenci", [] { KONTRAHENT_BRW(); }, "kontrahenci", "Kontr", "Ctrl+Alt+6", true},
    {"K&ontakty", KONTRAHENTKONTAKT_BRW, "uzytkownik", "Kontakty"},
    {"Wysyłki &SMS", [] { forMailings([] { SMS_WYSYLKA_BRW("KONTR_BRW"); }); }, "sms", "WysylkiSMS"},
    {"Program &lojalnościowy", showLoyaltyOfChosen, "", "PROGRAM_LOJAL"},

    {"&Słowniki"},
    {"&Magazyny", [] { MAGAZYN_BRW(GLO::ID_FIRMY); }, "magazyn", "Magazyny"},
    {"Typy &dokumentów magazynowych", [] { TYP_DOKUMENTU_MAGAZYNOWEGO_BRW(); }, "", "TypyDokMag"},
    {"Typy dokumentów &handlowych", [] { TYP_DOKUMENTU_HANDLOWEGO_BRW(); }, "", "TypyDokHandl"},
    {"Typy &zamówień", TYP_ZAMOWIENIA_BRW, "", "TypZam"},
    {"&Pracownicy", PRACOWNIK_BRW, "", "Pracownicy"},
    {"-"},
    {"Kategorie &artykułów", KATEGORIA_ARTYKULOW_SRC_BRW, "", "KatAsort"},
    {"Kategorie w&ielopoziomowe", [] { KATEGORIA_ARTYKULOW_TREE_BRW(GLO::ID_MAGAZYNU); }, "", "KatAsortTree"},
    {"J&ednostki miary", [] { JEDNOSTKI_BRW("0"); }, "", "JedMiar"},
    {"&Lokalizacje", [] { LOKALIZACJA_BRW(GLO::ID_MAGAZYNU); }, "", "Lokalizacje"},
    {"&Rodzaje cen sprzedaży", editPriceColumns, "", "RodzajeCen"},
    {"Progi rabatowe", editDiscountThresholds, "", "ProgiRabatowe"},
    {"Intrastat: kody &CN", [] { INTRA_K_CN_BRW(""); }, "", "KodyCN"},
    {"Intrastat: kody dostawy", [] { INTRA_K_DOSTAWY_BRW(""); }, "", "KodyDostawy"},
    {"Intrastat: kody transakcji", [] { INTRA_K_TRANSAKCJI_BRW(""); }, "", "KodyTransakcji"},
    {"Intrastat: kody transportu", [] { INTRA_K_TRANSPORTU_BRW(""); }, "", "KodyTransportu"},
    {"&Grupy cenowe kontrahentów", [] { GRUPA_KONTRAHENTA_BRW(GLO::ID_FIRMY); }, "", "GrupCen"},
    {"&Formy płatności", [] { FORMA_PLATNOSCI_BRW(); }, "", "FormyPlatnosci"},
    {"Formy d&ostawy", [] { FORMA_DOSTAWY_BRW(GLO::ID_FIRMY); }, "", "FormyDostawy"},
    {"&Waluty", [] { WALUTY_BRW(); }, "", "Waluty"},
    {"&Kraje", KRAJ_BRW, "", "Kraje"},
    {"Wo&jewództwa", WOJEWODZTWO_BRW, "", "Wojewodztwa"},
    {"-"},
    {"Klas&yfikacje kontrahentów", [] { TYP_KONTRAHENTA_BRW(GLO::ID_FIRMY); }, "", "Klasyfikacje"},
    {"Wyróż&niki kontrahentów", WYROZNIK_KONTRAHENTA_BRW, "", "Wyrozniki"},
    {"&Stanowiska", STANOWISKO_BRW, "", "Stanowiska"},
    {"&Tabele odsetek", TABELA_ODSETEK_BRW, "", "TabeleOdsetek"},
    {"Sza&blony SMS", [] { forMailings([] { SMS_SZABLON_BRW(""); }); }, "", "SzablonySMS"},
    {"Śledzone adresy &URL", [] { forMailings(SMS_URL_BRW); }, "", "AdresyURL"},

    {"&Administracja"},
    {"&Konfiguracja", editSettings, "ustawienia", "Konfiguracja"},
    {"Dane &firmy", editFirm, "", "DaneFirmy"},
    {"&Rachunki bankowe firmy", RACHUNKI_FIRMY_BRW, "rachbank", "RachunkiFirmy"},
    {"&Numeracja dokumentów", editNumbering, "", "Numeracja"},
    {"Stawki &VAT", editVatRates, "", "StawkiVat"},
    {"-"},
    {"&Użytkownicy i uprawnienia", editUsers, "uzytkownik", "Uzytkownicy"},
    {"&Hasła funkcji", editFunctionPasswords, "", "HaslaFunkcji"},
    {"Urządzenia (&symulacja)", editSimulatedDevices, "fiskal", "Urzadzenia"},
    {"-"},
    {"&Pola dodatkowe", editAdditionalFields, "pola_dodat", "PolaDodatkowe"},
    {"&Tabele dodatkowe", editAdditionalTables, "", "TabeleDodatkowe"},
    {"&Operacje dodatkowe", editAdditionalOperations, "", "OperacjeDodatkowe"},
    {"&Gniazda rozszerzeń", editSlots, "", "Gniazda"},
    {"-"},
    {"Porzu&cona praca", showLeftovers, "", "PorzuconaPraca"},
    {"&Zerowanie stanów", zeroStock, "", "ZerujStan"},
};

}

std::span<const MenuEntry> windowMenus() { return entries; }
