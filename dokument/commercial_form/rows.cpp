#include "dokument/commercial_form/rows.hpp"
#include "platform/kadris/columns.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"
#include "platform/values/pictures.hpp"
#include "platform/values/positionvalue.hpp"
#include <utility>

namespace commercial_form {
namespace {

constexpr auto quantityPicture = "@n-15_`4", percentPicture = "@n-7`2";

decimal priceStep() { return !isSale() && inCurrency() ? 0.0001 : grosz; }
bool comparesPrices() { return settingIs("u", "PorOstatCenaDlaKontr") && maySeePrices(DOKH); }

void compareWithLastPrice(Cell& cell)
{
    const auto& p = POZDOKMAGV;
    const bool foreign = inCurrency() && p.OST_SYM_WAL == DOKH.SYM_WAL;
    const decimal present = inUnitOfPosition(PositionValue(p, foreign ? p.CENA_NETTO_WAL : p.CENA_NETTO).price),
                  last = foreign ? +p.OST_CENA_NETTO_WAL : +p.OST_CENA_NETTO;
    cell.icon = priceTrendIcon(ROUND(present, priceStep()), ROUND(last, priceStep()), isSale());
    cell.tip = foreign ? "Ostatnia cena netto " + CLIP(p.OST_SYM_WAL) + ": " + format(last, quantityPicture)
                             + " , brutto: " + format(p.OST_CENA_BRUTTO_WAL, quantityPicture)
                       : "Ostatnia cena netto: " + format(last, money) + " , brutto: " + format(p.OST_CENA_BRUTTO, money);
}

}

std::vector<Column> PositionRows::columns()
{
    auto& p = POZDOKMAGV;
    std::vector<Column> all{
        {.field = p.OST_CENA_NETTO, .picture = Column::iconOnly, .tip = "Porównanie z ostatnią ceną"},
        {"Lp", p.ID_POZ_DOK_MAG, "@n4", 6},
        {"Nazwa artykułu", p.NAZWA, "", 28},
        {"R", p.RODZAJ_ARTYKULU, "", 2},
        {"Ilość", ilosc, quantityPicture, 10},
        {"j.m.", p.JEDNOSTKA, "", 4},
        {"Cena netto", c_netto, money, 10},
        {"Cena brutto", c_brutto, money, 10},
        {"R/N 1", p.RABAT, percentPicture, 6},
        {"R/N 2", p.RABAT2, percentPicture, 6},
        {"C.netto z rab.", c_netto_z_rab, money, 11},
        {"C.brutto z rab.", c_brutto_z_rab, money, 12},
        {"Wartość netto", w_netto, money, 12},
        {"VAT", p.KOD_VAT, "", 4},
        {"Kwota VAT", kwota_vat, money, 10},
        {"Wartość brutto", w_brutto, money, 12},
        {"Indeks katalogowy", p.INDEKS_KATALOGOWY, "", 16},
        {"Indeks handlowy", p.INDEKS_HANDLOWY, "", 15},
        {"Nr zamówienia", NrZam, "", 16},
        {"Opis", description, "", 30},
        {"Nr serii", p.NR_SERII, "", 14},
        {"Data ważności", p.DATA_WAZNOSCI},
        {"Domyślny kod kres.", p.KOD_KRESKOWY, "", 17},
    };
    for (Column& field : columnsOfAdditionalFields()) all.push_back(std::move(field));
    all.push_back({"Lokalizacja", p.LOKALIZACJA, "", 14});
    all.push_back({"Data VAT", p.DATA_VAT});
    all.push_back({.header = "Opis klasy", .field = p.OPIS_KLASY, .width = 14, .hidden = true});
    return all;
}

// Farmers' invoices keep their columns, order and quick issue apart from the other documents.
void PositionRows::fitColumnsToType(WINDOWMANAGER& window, Browse& list)
{
    window.parameters = typeIs("FR") ? "Dokument_Handlowy_UpdFRR" : "Dokument_Handlowy_Upd";
    if (std::exchange(list.layoutKey, window.parameters) != window.parameters && window.isOpen()) {
        list.setColumns(columns());
        loadColumns(list);
    }
    list.columnOf(POZDOKMAGV.OST_CENA_NETTO).forbidden = !comparesPrices();
}

void PositionRows::fill(Row& row)
{
    auto& p = POZDOKMAGV;
    const bool againstDocument = (p.RODZAJ_POZYCJI == "P") == isSale();
    ilosc = inUnitOfPosition(againstDocument ? -p.ILOSC : +p.ILOSC);
    computeValues();
    if (typeIs("FR")) p.OPIS_KLASY = p.NR_PACZKI;  // where a farmer's invoice keeps it
    description = WYTNIJZNAKIZOPISU(p.OPIS);
    NrZam = orderNumberOf(p.ID_POZ_ZAM_ZAL > 0 ? p.ID_POZ_ZAM_ZAL : p.ID_POZ_ZAM);
    if (p.ID_POZ_ORYGINALNEJ > 0 && p.ID_POZ_ORYGINALNEJ != p.ID_POZ_DOK_MAG) row.colour = rgb(128, 128, 128);
    if (comparesPrices()) compareWithLastPrice(row[p.OST_CENA_NETTO]);
}

void PositionRows::computeValues()
{
    const auto& p = POZDOKMAGV;
    c_netto = inCurrency() ? p.CENA_NETTO_WAL : p.CENA_NETTO;
    c_brutto = inCurrency() ? p.CENA_BRUTTO_WAL : p.CENA_BRUTTO;
    if (DOKH.OBLICZANIE_WG_CEN == "Netto") {
        const PositionValue net(p, c_netto);
        c_netto_z_rab = net.price;
        c_brutto_z_rab = OBLICZBRUTTO(net.price, p.KOD_VAT, priceStep());
        w_netto = std::copysign(net.value, ilosc);
        w_brutto = OBLICZBRUTTO(w_netto, p.KOD_VAT, grosz);
    } else {
        const PositionValue gross(p, c_brutto);
        c_brutto_z_rab = gross.price;
        c_netto_z_rab = OBLICZNETTO(gross.price, p.KOD_VAT, priceStep(), p.CZB_MARZA);
        w_brutto = std::copysign(gross.value, ilosc);
        w_netto = OBLICZNETTO(w_brutto, p.KOD_VAT, grosz, ROUND(ilosc * p.CZB_MARZA, grosz));
    }
    kwota_vat = w_brutto - w_netto;
}

void WypelnijOstatnieCeny(PositionList& positions)
{
    if (!positions.any() || !comparesPrices()) return;
    runOrWarn("call HX_WypelnijCenyArtKontrZOstDok({},0,{},{},{},{})", DOKH.ID_KONTRAHENTA, DocumentFamily::commercial, documentId(),
              isSale() ? "R" : "P", DOKH.DATA_WYSTAWIENIA);
    positions.Rows.reload();
}

void PrzeliczPozycjeAlgorytmem(PositionList& positions, text rates)
{
    if (documentId() == 0) return;
    runOrWarn("call HX_PrzeliczPozDokAlgorytmem({},2,{},{})", documentId(), DOKH.OBLICZANIE_WG_CEN, rates);
    positions.wereRepriced();
}

}
