#include "dokument/warehouse/dokument_magazynowy_brw/details.hpp"
#include "dokument/warehouse/dokument_magazynowy_brw/documentlist.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/rights.hpp"
#include "platform/tables/dostawa_v.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"
#include "platform/tables/realizacjazamowiendm_v.hpp"
#include "platform/values/positionvalue.hpp"

namespace warehouse_list {
namespace {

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
      Positions(window, POZDOKMAGV, document_list::positionColumns(c_netto_z_rab, c_brutto_z_rab),
                {.range = {{POZDOKMAGV.ID_DOK_MAGAZYNOWEGO, document.ID_DOK_MAGAZYNOWEGO}},
                 .filter = "A.ID_POZ_ORYGINALNEJ>0",
                 .row = [this](Row& row) { fillPosition(row); }}),
      Orders(window, RZDMV, document_list::orderColumns(RZDMV.record()),
             {.sorts = {{"", {RZDMV.ID_ZAMOWIENIA}, Locator::None}}, .range = {{RZDMV.ID_DOK_MAGAZYNOWEGO, document.ID_DOK_MAGAZYNOWEGO}}}),
      Corrections(window, KORDM, correctionColumns(),
                  {.sorts = {{"", {KORDM.DATA}, Locator::None}},
                   .range = {{KORDM.ID_DOK_ORYGINALNEGO, document.ID_DOK_ORYGINALNEGO}},
                   .filter = "A.DOK_KOREKTY=1"}),
      Delivery(
          window, DOSV, delivery.columns(),
          {.range = {{DOSV.ID_DOK_MAGAZYNOWEGO, document.ID_DOK_MAGAZYNOWEGO}}, .row = {&delivery, &document_list::DeliveryRows::fill}}),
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

Node Details::place()
{
    return tabs(Pages, tab(PositionsPage, Positions), tab(OrdersPage, Orders), tab(CorrectionsPage, Corrections),
                tab(DeliveryPage, Delivery), Tables);
}

void Details::open()
{
    OrdersPage.forbidden = may("Zam") ? lacking("OZam") : lacking("Zam");
    CorrectionsPage.forbidden = lacking("KorDokMag");
    DetailTabs::open();
}

void Details::fillPosition(Row&)
{
    if (POZDOKMAGV.PRZELICZNIK != 0) POZDOKMAGV.ILOSC = POZDOKMAGV.ILOSC / POZDOKMAGV.PRZELICZNIK;
    if (goesBack(document)) POZDOKMAGV.ILOSC = -POZDOKMAGV.ILOSC;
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
