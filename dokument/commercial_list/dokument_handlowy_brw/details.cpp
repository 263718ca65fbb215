#include "dokument/commercial_list/dokument_handlowy_brw/details.hpp"
#include "dokument/warehouse/admission.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"
#include "platform/tables/realizacjazamowiendh_v.hpp"
#include "platform/tables/rozliczenie.hpp"
#include "platform/values/positionvalue.hpp"

namespace commercial_list {
namespace {

std::vector<Column> goodsColumns()
{
    return {{"Numer", DOKMAG1.NUMER, "", 18},
            {"Data", DOKMAG1.DATA},
            {"Data VAT", DOKMAG1.DATA_VAT},
            {"Wartość netto", DOKMAG1.WARTOSC_NETTO, amountPicture},
            {"Wartość brutto", DOKMAG1.WARTOSC_BRUTTO, amountPicture},
            {"Magazyn", DOKMAG1.MAGAZYN, "", 20},
            {"Uwagi", DOKMAG1.UWAGI, "@s255", 30}};
}

std::vector<Column> orderColumns()
{
    std::vector<Column> columns = document_list::orderColumns(RZDHV.record());
    columns.insert(columns.end() - 1,
                   {{"Forma płatności", RZDHV.FORMA_PLATNOSCI, "", 16}, {"Termin płat.i [dni]", RZDHV.DNI_PLATNOSCI, "@n4"}});
    return columns;
}

std::vector<Column> paymentColumns()
{
    return {{"Nr zapłaty", ROZV.NR_DOK, "", 18},
            {"Data zapłaty", ROZV.DATA_DOK},
            {"Kwota", ROZV.KWOTA, amountPicture},
            {"Wal.", ROZV.SYM_WALUTY},
            {"Kwota wal.", ROZV.KWOTA_W, amountPicture},
            {"Kurs wal.", ROZV.PRZELICZNIK_WAL, "@n12_`6"},
            {"Opis", ROZV.OPIS, "", 26},
            {"Uwagi", ROZV.UWAGI, "@s255", 30}};
}

}

Details::Details(WINDOWMANAGER& window, Browse& documents)
    : DetailTabs(window, documents, "Dokument_handlowy"),
      Goods(window, DOKMAG1, goodsColumns(),
            {.sorts = {{"", {DOKMAG1.DATA}, Locator::None}}, .filter = documentAccess("ODokMag", "A.ID_TYPU")}),
      Positions(window, POZDOKMAGV, positionColumns(),
                {.range = {{POZDOKMAGV.ID_DOK_HANDLOWEGO, document.ID_DOKUMENTU_HANDLOWEGO}},
                 .filter = "A.ID_POW_KOREKTY is not null",
                 .row = [this](Row& row) { fillPosition(row); }}),
      Orders(
          window, RZDHV, orderColumns(),
          {.sorts = {{"", {RZDHV.ID_ZAMOWIENIA}, Locator::None}}, .range = {{RZDHV.ID_DOK_HANDLOWEGO, document.ID_DOKUMENTU_HANDLOWEGO}}}),
      Corrections(window, KOR, correctionColumns(),
                  {.sorts = {{"", {KOR.DATA_WYSTAWIENIA}, Locator::None}},
                   .range = {{KOR.ID_DOK_ORYGINALNEGO, document.ID_DOK_ORYGINALNEGO}},
                   .filter = "A.DOK_KOREKTY=1",
                   .row = [this](Row&) { korekta_zbiorcza_flaga = KOR.ID_KOREKTY_ZBIORCZEJ ? "KZ" : ""; }}),
      Payments(window, ROZV, paymentColumns(),
               {.sorts = {{"", {ROZV.ID_ROZLICZENIA}, Locator::None}}, .range = {{ROZV.ID_ROZRACHUNKU, settlement}}}),
      GoodsPage(window, "Dokumenty magazynowe"), PositionsPage(window, "Pozycje"), OrdersPage(window, "Zamówienia"),
      CorrectionsPage(window, "Korekty"), PaymentsPage(window, "Zapłaty")
{
    Goods.emptyText = "Brak dokumentów magazynowych";
    Positions.emptyText = "Brak pozycji";
    Orders.emptyText = "Dokument nie realizuje żadnego zamówienia";
    Corrections.emptyText = "Brak korekt";
    Payments.emptyText = "Brak zapłat";
    Orders.key = RZDHV.ID_ZAMOWIENIA;
    Payments.key = ROZV.ID_ROZLICZENIA;
    Goods.Popup.add("Pokaż", {this, &Details::viewGoods}, "pokaz2");
    Orders.Popup.add(
        "Pokaż", [this] { document_list::viewOrder(Orders.id()); }, "pokaz2");
    follows({&Goods, &Positions, &Orders, &Corrections, &Payments});
}

std::vector<Column> Details::positionColumns()
{
    std::vector<Column> columns = document_list::positionColumns(C_NETTO_Z_RAB, C_BRUTTO_Z_RAB);
    columns.insert(std::ranges::find(columns, "Nr serii", &Column::header),
                   {{"Wartość netto", W_NETTO, amountPicture}, {"Wartość brutto", W_BRUTTO, amountPicture}});
    return columns;
}

std::vector<Column> Details::correctionColumns()
{
    return {{.field = korekta_zbiorcza_flaga, .width = 3, .fixed = true, .tip = "Korekta zbiorcza"},
            {.header = "Numer", .field = KOR.NUMER, .width = 16, .fixed = true},
            {.header = "Data", .field = KOR.DATA_WYSTAWIENIA, .fixed = true},
            {.header = "Wartość netto", .field = KOR.WARTOSC_NETTO, .picture = amountPicture, .fixed = true},
            {"Wartość brutto", KOR.WARTOSC_BRUTTO, amountPicture},
            {"Data sprzedaży", KOR.DATA_SPRZEDAZY},
            {"Uwagi/podstawa korekty", KOR.UWAGI, "@s255", 40}};
}

Node Details::place()
{
    return tabs(Pages, tab(GoodsPage, Goods), tab(PositionsPage, Positions), tab(OrdersPage, Orders), tab(CorrectionsPage, Corrections),
                tab(PaymentsPage, Payments), Tables);
}

void Details::open()
{
    GoodsPage.forbidden = !may("DokMag") ? missingRight("DokMag") : maySomewhere("ODokMag") ? "" : missingRight("ODokMag");
    OrdersPage.forbidden = may("Zam") ? lacking("OZam") : lacking("Zam");
    CorrectionsPage.forbidden = lacking("KorDokHandl");
    PaymentsPage.forbidden = may("Rozr") ? lacking("ORozr") : lacking("Rozr");
    DetailTabs::open();
}

// The goods of a chain of advances leave under its first invoice.
void Details::follow()
{
    document = DOKH;
    const ref id = document.ID_DOKUMENTU_HANDLOWEGO;
    Goods.setFilter(document.ID_FZAL_ORG
                        ? sqlText("A.ID_FZAL_ORG={} and A.TRYBREJESTRACJI={}", document.ID_FZAL_ORG, Registration::ordinary)
                        : sqlText("A.ID_DOKUMENTU_HANDLOWEGO={}", id),
                    "document");
    settlement = settlementOf(id);
}

void Details::fillPosition(Row&)
{
    auto& position = POZDOKMAGV;
    const bool sale = document.TYP_DOKUMENTU == "s";
    if (position.PRZELICZNIK != 0) position.ILOSC = position.ILOSC / position.PRZELICZNIK;
    if (position.RODZAJ_POZYCJI == (sale ? "P" : "R")) position.ILOSC = -position.ILOSC;
    if (document.DOK_WAL) {
        position.CENA_NETTO = position.CENA_NETTO_WAL;
        position.CENA_BRUTTO = position.CENA_BRUTTO_WAL;
    }
    valuePosition();
}

// The discounts change the price that the document is summed by; the other follows from it.
void Details::valuePosition()
{
    const auto& position = POZDOKMAGV;
    const bool byNet = document.OBLICZANIE_WG_CEN == "Netto", currencyPurchase = document.DOK_WAL && document.TYP_DOKUMENTU == "z";
    const decimal step = currencyPurchase ? 0.0001 : grosz;
    const PositionValue worth({.price = byNet ? position.CENA_NETTO : position.CENA_BRUTTO,
                               .discount = position.RABAT,
                               .documentDiscount = position.RABAT2,
                               .places = PositionValue::placesFor(currencyPurchase),
                               .quantity = position.ILOSC});
    C_NETTO_Z_RAB = byNet ? worth.price : OBLICZNETTO(worth.price, position.KOD_VAT, step, position.CZB_MARZA);
    C_BRUTTO_Z_RAB = byNet ? OBLICZBRUTTO(worth.price, position.KOD_VAT, step) : worth.price;
    W_NETTO = byNet ? worth.value : OBLICZNETTO(worth.value, position.KOD_VAT, grosz, ROUND(worth.quantity * position.CZB_MARZA, grosz));
    W_BRUTTO = byNet ? OBLICZBRUTTO(worth.value, position.KOD_VAT, grosz) : worth.value;
}

void Details::viewGoods()
{
    if (!Goods.empty() && DOKMAG.read(Goods.id()) == 0) viewWarehouseDocument();
}

ref settlementOf(ref document)
{
    return one<ref>("select ID_ROZRACHUNKU from ROZRACHUNEK where TYP_DOK='h' and ID_DOKUMENTU={} and ID_POZYCJI=0", document);
}

}
