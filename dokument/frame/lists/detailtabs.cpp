#include "dokument/frame/lists/detailtabs.hpp"
#include "dokument/frame/figures.hpp"
#include "dokument/orders.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/settings.hpp"
#include "platform/tables/dostawa_v.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"
#include "platform/tables/zamowienie.hpp"

namespace document_list {
namespace {

constexpr auto frontTabParameter = "nr_tab_szczegolow";
constexpr int restBeforeShowing = 10;  // hundredths of a second: a held arrow key reads no details

}

DetailTabs::DetailTabs(WINDOWMANAGER& window, Browse& documents, text table)
    : Component(window), Tables(window, documents, table), Pages(window), manager(window), documents(documents)
{
    Tables.followed = &shown;
    if (window.Request == viewRecord) Tables.request = viewRecord;
}

void DetailTabs::open()
{
    manager.remember("jest_hsplit", wanted);
    Pages.hidden = !wanted;
    Pages.bringForward(windowNumber(manager.parameters, frontTabParameter, 1));
}

void DetailTabs::close() { ZAPISZPARAMETROKNA(manager.parameters, frontTabParameter, Pages.front()); }
void DetailTabs::addTo(POPUPCLASS& menu) { menu.add("Lista szczegółów", {this, &DetailTabs::toggle}, "szczegoly"); }

void DetailTabs::toggle()
{
    wanted = !wanted;
    Pages.hidden = !wanted;
}

void DetailTabs::showSoon() { owner.timer(restBeforeShowing, {this, &DetailTabs::show}); }

void DetailTabs::show()
{
    owner.timer(0);
    documents.UpdateViewRecord();
    shown = documents.id();
    follow();
    for (Browse* list : followers) list->reload();
    Tables.Rows.reload();
}

std::vector<Column> DeliveryRows::columns()
{
    return {{.header = "O", .field = DOSV.ODEBRANO, .picture = Column::iconOnly, .tip = "Odebrano"},
            {"Forma", DOSV.NAZWA_FORMY, "", 16},
            {"Kontrahent", DOSV.NAZWA_KONTRAHENTA, "", 22},
            {"Kraj", DOSV.SYM_KRAJU},
            {"Kod", DOSV.KOD_POCZTOWY, "", 7},
            {"Miejscowość", DOSV.MIEJSCOWOSC, "", 16},
            {"Ulica, lokal", DOSV.ULICA_LOKAL, "", 22},
            {"Firma", DOSV.FIRMA, "", 22},
            {"Osoba", DOSV.ODBIORCA, "", 18},
            {"Tel.", DOSV.TEL, "", 12},
            {"Typ adresu", TypAdresu, "", 20},
            {"Opis", DOSV.OPIS, "", 30}};
}

void DeliveryRows::fill(Row& row)
{
    constexpr int32 pickUpPoint = 1;
    TypAdresu = DOSV.TYP_ADRESU == pickUpPoint ? "adres punktu odbioru" : "adres wysyłki";
    row[DOSV.ODEBRANO].icon = DOSV.ODEBRANO ? "boxon" : "boxoff";
}

std::vector<Column> positionColumns(Field netAfterDiscounts, Field grossAfterDiscounts)
{
    constexpr auto percentPicture = "@n-7_`2";
    return {{"Nazwa artykułu", POZDOKMAGV.NAZWA, "", 28},
            {.header = "R", .field = POZDOKMAGV.RODZAJ_ARTYKULU, .width = 2, .tip = "Rodzaj artykułu"},
            {"Indeks katalogowy", POZDOKMAGV.INDEKS_KATALOGOWY, "", 16},
            {"Ilość", POZDOKMAGV.ILOSC, quantityPicture, 11},
            {"j.m.", POZDOKMAGV.JEDNOSTKA, "", 5},
            {"Cena netto", POZDOKMAGV.CENA_NETTO, amountPicture, 11},
            {"VAT", POZDOKMAGV.KOD_VAT, "", 4},
            {"Cena brutto", POZDOKMAGV.CENA_BRUTTO, amountPicture, 11},
            {"R/N 1", POZDOKMAGV.RABAT, percentPicture},
            {"R/N 2", POZDOKMAGV.RABAT2, percentPicture},
            {"C.netto z rab.", netAfterDiscounts, amountPicture},
            {"C.brutto z rab.", grossAfterDiscounts, amountPicture},
            {"Nr serii", POZDOKMAGV.NR_SERII, "", 14},
            {"Data ważności", POZDOKMAGV.DATA_WAZNOSCI},
            {"Opis", POZDOKMAGV.OPIS}};
}

std::vector<Column> orderColumns(const Record& order)
{
    return {{"Numer", order.field("NUMER"), "", 16},
            {.header = "S", .field = order.field("STAN_ZAM"), .width = 2, .tip = "Stan zamówienia"},
            {"Data", order.field("DATA_ZAM")},
            {"Nr zam. klienta", order.field("NR_ZAMOWIENIA_KLIENTA"), "", 16},
            {"Termin realizacji", order.field("DATA_REALIZACJI")},
            {"Priorytet", order.field("PRIORYTET")},
            {"Wartość netto", order.field("WARTOSC_NETTO"), amountPicture},
            {"Wartość brutto", order.field("WARTOSC_BRUTTO"), amountPicture},
            {"Wal.", order.field("SYM_WAL")},
            {"Uwagi", order.field("UWAGI")}};
}

void viewOrder(ref order)
{
    if (!order || !mayOrWarned(Action::view, DocumentFamily::order, order) || ZAM.read(order) != 0) return;
    GLOBALREQUEST = viewRecord;
    ZAMOWIENIE_UPD();
}

}
