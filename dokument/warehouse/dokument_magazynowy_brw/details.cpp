#include "dokument/warehouse/dokument_magazynowy_brw/details.hpp"
#include "dokument/warehouse/dokument_magazynowy_brw/documentlist.hpp"
#include "platform/services/vestran/amounts.hpp"
#include "platform/services/vestran/documentrights.hpp"
#include "platform/services/vestran/rights.hpp"
#include "platform/tables/dostawa_v.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"
#include "platform/tables/realizacjazamowiendm_v.hpp"
#include "platform/values/positionvalue.hpp"

namespace warehouse_list {
namespace {

constexpr auto quantityPicture = "@n-14_`4", percentPicture = "@n-7_`2";
constexpr decimal grosz = 0.01;
constexpr int32 pickUpPoint = 1;  // TYP_ADRESU

std::vector<Column> orderColumns()
{
    return {{"Numer", RZDMV.NUMER, "", 16},
            {.header = "S", .field = RZDMV.STAN_ZAM, .width = 2, .tip = "Stan zamówienia"},
            {"Data", RZDMV.DATA_ZAM},
            {"Nr zam. klienta", RZDMV.NR_ZAMOWIENIA_KLIENTA, "", 16},
            {"Termin realizacji", RZDMV.DATA_REALIZACJI},
            {"Priorytet", RZDMV.PRIORYTET},
            {"Wartość netto", RZDMV.WARTOSC_NETTO, amountPicture},
            {"Wartość brutto", RZDMV.WARTOSC_BRUTTO, amountPicture},
            {"Wal.", RZDMV.SYM_WAL},
            {"Uwagi", RZDMV.UWAGI}};
}

std::vector<Column> correctionColumns()
{
    return {{"Numer", KORDM.NUMER, "", 16},
            {"Data", KORDM.DATA},
            {"Wartość netto", KORDM.WARTOSC_NETTO, amountPicture},
            {"Wartość brutto", KORDM.WARTOSC_BRUTTO, amountPicture},
            {"Uwagi/podstawa korekty", KORDM.UWAGI, "", 50}};
}

bool goesBack(const DokumentMagazynowy& document)
{
    return POZDOKMAGV.RODZAJ_POZYCJI == "P" ? ofKind(document, {"WZ", "MW"}) : ofKind(document, {"PZ", "MP"});
}

}

Details::Details(WINDOWMANAGER& window, Browse& documents)
    : DetailTabs(window, documents, "Dokument_magazynowy"),
      Positions(window, POZDOKMAGV, positionColumns(),
                {.range = {{POZDOKMAGV.ID_DOK_MAGAZYNOWEGO, document.ID_DOK_MAGAZYNOWEGO}},
                 .filter = "A.ID_POZ_ORYGINALNEJ>0",
                 .row = [this](Row&) { fillPosition(); }}),
      Orders(window, RZDMV, orderColumns(),
             {.sorts = {{"", {RZDMV.ID_ZAMOWIENIA}, Locator::None}}, .range = {{RZDMV.ID_DOK_MAGAZYNOWEGO, document.ID_DOK_MAGAZYNOWEGO}}}),
      Corrections(window, KORDM, correctionColumns(),
                  {.sorts = {{"", {KORDM.DATA}, Locator::None}},
                   .range = {{KORDM.ID_DOK_ORYGINALNEGO, document.ID_DOK_ORYGINALNEGO}},
                   .filter = "A.DOK_KOREKTY=1",
                   .row = [](Row&) { hideForbiddenValues(KORDM); }}),
      Delivery(window, DOSV, deliveryColumns(),
               {.range = {{DOSV.ID_DOK_MAGAZYNOWEGO, document.ID_DOK_MAGAZYNOWEGO}},
                .row = [this](Row&) { TypAdresu = DOSV.TYP_ADRESU == pickUpPoint ? "adres punktu odbioru" : "adres wysyłki"; }}),
      PositionsPage(window, "Pozycje"), OrdersPage(window, "Zamówienia"), CorrectionsPage(window, "Korekty"),
      DeliveryPage(window, "Adres dostawy")
{
    Positions.emptyText = "Brak pozycji";
    Orders.emptyText = "Dokument nie realizuje żadnego zamówienia";
    Corrections.emptyText = "Brak korekt";
    Delivery.emptyText = "Brak adresu dostawy";
    Orders.key = RZDMV.ID_ZAMOWIENIA;
    Orders.Popup.add(
        "Pokaż", [this] { document_list::viewOrder(Orders.id()); }, "pokaz2");
    follows({&Positions, &Orders, &Corrections, &Delivery});
}

std::vector<Column> Details::positionColumns()
{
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
            {"C.netto z rab.", c_netto_z_rab, amountPicture},
            {"C.brutto z rab.", c_brutto_z_rab, amountPicture},
            {"Nr serii", POZDOKMAGV.NR_SERII, "", 14},
            {"Data ważności", POZDOKMAGV.DATA_WAZNOSCI},
            {"Opis", POZDOKMAGV.OPIS}};
}

std::vector<Column> Details::deliveryColumns()
{
    return {{.header = "O", .field = DOSV.ODEBRANO, .width = 2, .tip = "Odebrano"},
            {"Forma", DOSV.NAZWA_FORMY, "", 16},
            {"Kontrahent", DOSV.NAZWA_KONTRAHENTA, "", 22},
            {"Kraj", DOSV.SYM_KRAJU},
            {"Kod", DOSV.KOD_POCZTOWY, "", 7},
            {"Miejscowość", DOSV.MIEJSCOWOSC, "", 16},
            {"Ulica, lokal", DOSV.ULICA_LOKAL, "", 22},
            {"Firma", DOSV.FIRMA, "", 22},
            {"Osoba", DOSV.ODBIORCA, "", 18},
            {"Tel.", DOSV.TEL, "", 14},
            {"Typ adresu", TypAdresu, "", 20},
            {"Opis", DOSV.OPIS}};
}

Node Details::place()
{
    return tabs(Pages, tab(PositionsPage, Positions), tab(OrdersPage, Orders), tab(CorrectionsPage, Corrections),
                tab(DeliveryPage, Delivery), Tables);
}

void Details::open()
{
    OrdersPage.disabled = !POBIERZUPRAWNIENIE("Zam") || !POBIERZUPRAWNIENIE("OZam");
    CorrectionsPage.disabled = !POBIERZUPRAWNIENIE("KorDokMag");
    DetailTabs::open();
}

void Details::fillPosition()
{
    if (POZDOKMAGV.PRZELICZNIK != 0) POZDOKMAGV.ILOSC = POZDOKMAGV.ILOSC / POZDOKMAGV.PRZELICZNIK;
    if (goesBack(document)) POZDOKMAGV.ILOSC = -POZDOKMAGV.ILOSC;
    if (!maySeePrices(document)) POZDOKMAGV.CENA_NETTO = POZDOKMAGV.CENA_BRUTTO = 0;
    c_netto_z_rab = c_brutto_z_rab = 0;
    if (POZDOKMAGV.CENA_NETTO != 0 && POZDOKMAGV.CENA_BRUTTO != 0) applyDiscounts();
}

// The discounts change the price that the document is summed by; the other follows from it.
void Details::applyDiscounts()
{
    const auto& position = POZDOKMAGV;
    if (document.BRUTTO_NETTO == "Netto") {
        c_netto_z_rab = PositionValue(position, position.CENA_NETTO).price;
        c_brutto_z_rab = OBLICZBRUTTO(c_netto_z_rab, position.KOD_VAT, grosz);
    } else {
        c_brutto_z_rab = PositionValue(position, position.CENA_BRUTTO).price;
        c_netto_z_rab = OBLICZNETTO(c_brutto_z_rab, position.KOD_VAT, grosz, position.CZB_MARZA);
    }
}

}
