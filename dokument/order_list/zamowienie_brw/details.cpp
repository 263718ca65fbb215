#include "dokument/order_list/zamowienie_brw/details.hpp"
#include "dokument/commercial.hpp"
#include "dokument/commercial_list/admission.hpp"
#include "dokument/warehouse/admission.hpp"
#include "platform/kadris/withheld.hpp"
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/orderrights.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/dostawa_v.hpp"
#include "platform/tables/pozycja_zamowienia_v.hpp"

namespace order_list {
namespace {

std::vector<Column> positionColumns()
{
    constexpr auto quantity = "@n-14_`4";
    return {{"Nazwa", PZAMV2.NAZWA, "", 28},
            {"Indeks katalogowy", PZAMV2.INDEKS_KATALOGOWY, "", 16},
            {"Zamówiono", PZAMV2.ZAMOWIONO, quantity, 11},
            {"Zrealizowano", PZAMV2.ZREALIZOWANO, quantity, 11},
            {"Do rezerwacji", PZAMV2.DO_REZERWACJI, quantity, 11},
            {"Zarezerwowano", PZAMV2.ZAREZERWOWANO, quantity, 13},
            {"j.m.", PZAMV2.JEDNOSTKA, "", 5},
            {"Cena netto", PZAMV2.CENA_NETTO, amountPicture, 11},
            {"Cena brutto", PZAMV2.CENA_BRUTTO, amountPicture, 11},
            {"Rabat [%]", PZAMV2.NARZUT, "@n-7_`2", 9},
            {"Cena z rabatem", PZAMV2.CENA_NETTO_R, amountPicture},
            {"Wartość netto", PZAMV2.WARTOSC_NETTO, amountPicture},
            {"VAT", PZAMV2.VAT, "", 4},
            {"Wartość brutto", PZAMV2.WARTOSC_BRUTTO, amountPicture},
            {"Indeks handlowy", PZAMV2.INDEKS_HANDLOWY, "", 16},
            {"Kod kreskowy", PZAMV2.KOD_KRESKOWY, "", 16},
            {"Opis pozycji", PZAMV2.OPIS, "", 30},
            {"Ilość dost. w magazynie", PZAMV2.ILOSC_DOSTEPNA, quantity},
            {"Stan w magazynie", PZAMV2.STAN, quantity}};
}

// The documents that took its goods, and those that name them on an advance invoice.
std::string realizationsOf(ref order)
{
    const date since = GLO::ZAKRESPOS > 1 && GLO::DATA_OD > 0 ? date(GLO::DATA_OD) : date(settingNumber("u", "DataOdPelnyZakres"));
    return sqlText(
        "A.ID_DOK_MAGAZYNOWEGO in (select pdm.ID_DOK_MAGAZYNOWEGO from TABELA_POWIAZAN_ZAMOWIEN t"
        " cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO pdm on pdm.ID_POZ_DOK_MAG=t.ID_POZ_DOK_MAG"
        " where t.ID_ZAMOWIENIA={} and t.REZ_REALIZ=TabelaPowiazanZamowien::realization and t.ZREALIZOWANO>0"
        " union select pdm.ID_DOK_MAGAZYNOWEGO from POZYCJA_ZAMOWIENIA pz"
        " cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO pdm on pdm.ID_POZ_ZAM_ZAL=pz.ID_POZYCJI_ZAMOWIENIA where pz.ID_ZAMOWIENIA={})"
        " and A.ID_MAGAZYNU+0={} and A.DATA+0>={}",
        order, order, GLO::ID_MAGAZYNU, since);
}

std::string kindInShort(const DokumentHandlowyV& document)
{
    const bool invoice = document.SYGNATURA == "FV";
    if (document.ID_FZAL_ORG || (invoice && document.TRYBREJESTRACJI == invoices::advance)) return "FZAL";
    if (document.SYGNATURA == "FVk") return "Fk";
    if (!invoice) return cut(document.SYGNATURA, 3);
    if (document.DOK_WAL) return "FWA";
    return document.TRYBREJESTRACJI == invoices::pattern ? "SZ" : document.TRYBREJESTRACJI == invoices::unregistered ? "FNR" : "F";
}

ref invoiceOf(const DokumentMagazynowy& goods) { return goods.ID_DOKUMENTU_HANDLOWEGO ? goods.ID_DOKUMENTU_HANDLOWEGO : goods.ID_FZAL_ORG; }

}

Details::Details(WINDOWMANAGER& window, Browse& orders)
    : DetailTabs(window, orders, "Zamowienie"), Positions(window, PZAMV2, positionColumns(),
                                                          {.sorts = {{"", {PZAMV2.INDEKS_KATALOGOWY}, Locator::Step}},
                                                           .range = {{PZAMV2.ID_ZAMOWIENIA, order.ID_ZAMOWIENIA}},
                                                           .row = [this](Row& row) { fillPosition(row); }}),
      Realizations(window, DOKMAG1, realizationColumns(),
                   {.sorts = {{"", {DOKMAG1.DATA}, Locator::None}}, .row = [this](Row& row) { fillRealization(row); }}),
      Deliveries(window, DOSV, delivery.columns(),
                 {.range = {{DOSV.ID_ZAMOWIENIA, order.ID_ZAMOWIENIA}}, .row = {&delivery, &document_list::DeliveryRows::fill}}),
      PositionsPage(window, "Pozycje"), RealizationsPage(window, "Realizacje"), DeliveriesPage(window, "Adres dostawy")
{
    Realizations.setFilter("1=0");
    Positions.emptyText = "Brak pozycji";
    Realizations.emptyText = "Brak dokumentów realizujących zamówienie";
    Deliveries.emptyText = "Brak adresu dostawy";
    Realizations.Popup.add("Pokaż dokument magazynowy", {this, &Details::viewGoods}, "pokaz2");
    Realizations.Popup.add("Pokaż dokument handlowy", {this, &Details::viewInvoice}, "pokaz2");
    follows({&Positions, &Realizations, &Deliveries});
}

std::vector<Column> Details::realizationColumns()
{
    return {{"Nr dok. mag.", DOKMAG1.NUMER, "", 16},
            {"Data dok. mag.", DOKMAG1.DATA},
            {"Wartość netto", DOKMAG1.WARTOSC_NETTO, amountPicture},
            {"Wartość brutto", DOKMAG1.WARTOSC_BRUTTO, amountPicture},
            {"Nr dok. handl.", DOKMAG1.NUMERDH, "", 16},
            {.header = "RD", .field = RD, .width = 5, .tip = "Rodzaj dokumentu"},
            {"Data dok. handl.", DOKMAG1.DATADH},
            {"Wart. netto dok.handl.", invoice.WARTOSC_NETTO, "@n-14_`2b"},
            {"Wart. brutto dok.handl.", invoice.WARTOSC_BRUTTO, "@n-14_`2b"},
            {"Wal.", invoice.SYM_WAL},
            {"Wart. netto wal.", invoice.WARTOSC_NETTO_WAL, "@n-14_`2b"},
            {"Wart. brutto wal.", invoice.WARTOSC_BRUTTO_WAL, "@n-14_`2b"},
            {"Uwagi", DOKMAG1.UWAGI, "@s255", 30}};
}

void Details::open()
{
    const bool seesStock = may("ArtykOgladStanow", GLO::ID_MAGAZYNU);
    for (const Field& stock : {Field(PZAMV2.ILOSC_DOSTEPNA), Field(PZAMV2.STAN)}) Positions.columnOf(stock).forbidden = !seesStock;
    DetailTabs::open();
}

Node Details::place()
{
    return tabs(Pages, tab(PositionsPage, Positions), tab(RealizationsPage, Realizations), tab(DeliveriesPage, Deliveries), Tables);
}

void Details::follow()
{
    order = ZAMV;
    Realizations.setFilter(order.ID_ZAMOWIENIA ? realizationsOf(order.ID_ZAMOWIENIA) : "1=0");
}

void Details::fillPosition(Row&)
{
    auto& p = PZAMV2;
    p.OPIS = WYTNIJZNAKIZOPISU(p.OPIS);
    if (!order.SYM_WAL.blank()) {
        p.CENA_NETTO = p.CENA_NETTO_WAL;
        p.CENA_BRUTTO = p.CENA_BRUTTO_WAL;
        p.CENA_NETTO_R = decimal(p.CENA_NETTO_R_WAL);
        p.WARTOSC_NETTO = p.WARTOSC_NETTO_WAL;
        p.WARTOSC_BRUTTO = p.WARTOSC_BRUTTO_WAL;
    }
}

void Details::fillRealization(Row& row)
{
    const auto found = records<DokumentHandlowyV>("select * from DOKUMENT_HANDLOWY_V where ID_DOKUMENTU_HANDLOWEGO={}", invoiceOf(DOKMAG1));
    invoice = found.empty() ? DokumentHandlowyV() : found[0];
    RD = kindInShort(invoice);
    if (!maySeePrices(order) || !maySeePrices(invoice))
        withhold(row, {invoice.WARTOSC_NETTO, invoice.WARTOSC_BRUTTO, invoice.WARTOSC_NETTO_WAL, invoice.WARTOSC_BRUTTO_WAL});
    if (DOKMAG1.TRYBREJESTRACJI != invoices::advance && may("ODokMag", DOKMAG1.ID_MAGAZYNU, DOKMAG1.ID_TYPU)) return;
    DOKMAG1.NUMER.clear();
    DOKMAG1.DATA = 0;
    withhold(row, {DOKMAG1.WARTOSC_NETTO, DOKMAG1.WARTOSC_BRUTTO});
}

void Details::viewGoods()
{
    if (!Realizations.empty() && DOKMAG.read(Realizations.id()) == 0 && DOKMAG.TRYBREJESTRACJI != invoices::advance)
        viewWarehouseDocument();
}

void Details::viewInvoice()
{
    constexpr text refusal = "Brak uprawnień na oglądanie dokumentów handlowych!";
    if (Realizations.empty() || !invoiceOf(DOKMAG1) || DOKH.read(invoiceOf(DOKMAG1)) != 0) return;
    if (DOKH.ID_FZAL_ORG && maySee(DOKH)) FZAL_BRW(DOKH.ID_FZAL_ORG);
    else viewCommercialDocument(refusal);
}

}
