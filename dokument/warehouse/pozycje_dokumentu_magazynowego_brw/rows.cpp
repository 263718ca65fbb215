#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/rows.hpp"
#include "platform/kadris/columns.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"
#include "platform/values/pictures.hpp"
#include "platform/values/positionvalue.hpp"
#include <utility>

namespace warehouse_form {
namespace {

constexpr auto quantityPicture = "@n-15_`4", percentPicture = "@n-7`2";

bool comparesPrices() { return settingIs("u", "PorOstatCenaDlaKontr") && !isTransfer() && maySeePrices(DOKMAG); }

void compareWithLastPrice(Cell& cell)
{
    const auto& p = POZDOKMAGV;
    const decimal present = p.PRZELICZNIK == 0 ? 0 : ROUND(PositionValue(p, p.CENA_NETTO).price / p.PRZELICZNIK, grosz),
                  last = ROUND(p.OST_CENA_NETTO, grosz);
    cell.icon = priceTrendIcon(present, last, DOKMAG.WYCENA == "S");
    auto perUnit = [&](decimal price) { return format(ROUND(price * p.PRZELICZNIK, grosz), money); };
    cell.tip = "Ostatnia cena netto: " + perUnit(p.OST_CENA_NETTO) + " , brutto: " + perUnit(p.OST_CENA_BRUTTO);
}

struct Sums {
    decimal net, gross;
};

std::optional<Sums> sumOf(int kinds)
{
    const auto found = tryRows<decimal, decimal>("call QZ_SumujDokumentMagazynowy({},{},{},{})", documentId(), DOKMAG.RODZAJ_DOKUMENTU,
                                                 kinds, DOKMAG.BRUTTO_NETTO);
    if (found.failed) MSG_OSTRZEZENIE(FILEERRORMSG());
    if (found.empty()) return {};
    return Sums{std::get<0>(found[0]), std::get<1>(found[0])};
}

bool maySeeTotals()
{
    auto mayHere = [](text right) { return ::may(right, DOKMAG.ID_MAGAZYNU); };
    const bool issue = DOKMAG.ROZCHOD == 1, atPurchasePrices = DOKMAG.WYCENA == "Z";
    if ((documentIs("PZ") || documentIs("MP") || (documentIs("MW") && atPurchasePrices)) && !mayHere("ArtykCenOZ")) return false;
    if ((DOKMAG.PRZYCHOD == 1 || (issue && atPurchasePrices)) && !mayHere("CenyDokMagOglCenZak")) return false;
    return !issue || DOKMAG.WYCENA != "S" || mayHere("CenyDokMagOglCenSpr");
}

}

std::vector<Column> PositionRows::columns()
{
    auto& p = POZDOKMAGV;
    std::vector<Column> all{
        {.field = p.OST_CENA_NETTO, .picture = Column::iconOnly, .tip = "Porównanie z ostatnią ceną"},
        {"Lp", p.ID_POZ_DOK_MAG, "@n4", 6},
        {"Nazwa artykułu", p.NAZWA, "", 34},
        {"R", p.RODZAJ_ARTYKULU, "", 2},
        {"Indeks katalog.", p.INDEKS_KATALOGOWY, "", 14},
        {"Ilość", ILOSC, quantityPicture, 11},
        {"Wydano", ILOSC_OPAK_W, quantityPicture, 10},
        {"Przyjęto", ILOSC_OPAK_P, quantityPicture, 10},
        {"Jedn.", p.JEDNOSTKA, "", 5},
        {"Cena netto", p.CENA_NETTO, money, 11},
        {"VAT", p.KOD_VAT, "", 4},
        {"R/N 1", p.RABAT, percentPicture, 7},
        {"R/N 2", p.RABAT2, percentPicture, 7},
        {"Wartość netto", WAR_NETTO, money, 13},
        {"Wartość brutto", WAR_BRUTTO, money, 13},
        {"Indeks handlowy", p.INDEKS_HANDLOWY, "", 15},
        {"Nr zamówienia", NRZAM, "", 16},
        {"Nr paczki", p.NR_PACZKI, "", 10},
        {"Opis", description, "", 30},
        {"Nr serii", p.NR_SERII, "", 14},
        {"Data ważności", p.DATA_WAZNOSCI},
        {"Domyślny kod kres.", p.KOD_KRESKOWY, "", 17},
        {"Pozostało", POZOSTALO, quantityPicture, 11},
    };
    for (Column& field : columnsOfAdditionalFields()) all.push_back(std::move(field));
    all.push_back({"Lokalizacja", p.LOKALIZACJA, "", 14});
    return all;
}

// Packaging settlements keep their columns, order and quick issue apart from the other documents.
void PositionRows::fitColumnsToKind(WINDOWMANAGER& window, Browse& list)
{
    window.parameters = documentIs("RO") ? "Pozycje_Dokumentu_Magazynowego_Opak_Brw" : window.procedure;
    if (std::exchange(list.layoutKey, window.parameters) != window.parameters && window.isOpen()) {
        list.setColumns(columns());
        loadColumns(list);
    }
    list.columnOf(POZDOKMAGV.OST_CENA_NETTO).forbidden = !comparesPrices();
    list.columnOf(ILOSC_OPAK_W).forbidden = list.columnOf(ILOSC_OPAK_P).forbidden = !documentIs("RO");
    list.reload();
}

void PositionRows::fill(Row& row)
{
    computeQuantities();
    computeValues();
    description = WYTNIJZNAKIZOPISU(POZDOKMAGV.OPIS);
    NRZAM = orderNumberOf(POZDOKMAGV.ID_POZ_ZAM);
    if (comparesPrices()) compareWithLastPrice(row[POZDOKMAGV.OST_CENA_NETTO]);
}

void PositionRows::computeQuantities()
{
    const auto& p = POZDOKMAGV;
    const bool received = p.RODZAJ_POZYCJI == "P";
    const bool againstDocument = received ? documentIs("WZ") || documentIs("MW") : documentIs("PZ") || documentIs("MP");
    ILOSC_OPAK_W = inUnitOfPosition(p.OPAKOWANIA_WYDANO);
    ILOSC_OPAK_P = inUnitOfPosition(p.OPAKOWANIA_PRZYJETO);
    ILOSC = documentIs("RO") ? ILOSC_OPAK_W - ILOSC_OPAK_P : inUnitOfPosition(againstDocument ? -p.ILOSC : +p.ILOSC);
    POZOSTALO = received && p.ID_POZ_DOK_MAG == p.ID_OST_KOREKTY ? inUnitOfPosition(p.ILOSC - p.WYDANO - p.ZAREZERWOWANO) : 0;
}

void PositionRows::computeValues()
{
    const auto& p = POZDOKMAGV;
    if (DOKMAG.BRUTTO_NETTO == "Netto") {
        WAR_NETTO = std::copysign(PositionValue(p, p.CENA_NETTO).value, ILOSC);
        WAR_BRUTTO = OBLICZBRUTTO(WAR_NETTO, p.KOD_VAT, grosz);
        return;
    }
    WAR_BRUTTO = std::copysign(PositionValue(p, p.CENA_BRUTTO).value, ILOSC);
    WAR_NETTO = OBLICZNETTO(WAR_BRUTTO, p.KOD_VAT, grosz, ROUND(ILOSC * p.CZB_MARZA, grosz));
}

void refreshLastPrices(PositionList& positions)
{
    if (!positions.any() || !comparesPrices()) return;
    runOrWarn("call HX_WypelnijCenyArtKontrZOstDok({},0,{},{},{},{})", DOKMAG.ID_KONTRAHENTA, DocumentFamily::warehouse, documentId(),
              documentIs("WZ") ? "R" : "P", DOKMAG.DATA);
    positions.Rows.reload();
}

void sumHeader()
{
    const auto sums = sumOf(PositionList::allKinds);
    if (!sums) return;
    DOKMAG.WARTOSC_NETTO = sums->net;
    DOKMAG.WARTOSC_BRUTTO = sums->gross;
}

void Totals::prepare() { Whole.hidden = !maySeeTotals(); }

void Totals::sum(PositionList::Kinds kinds)
{
    const bool summed = DOKMAG.ID_SADU == 0;  // a customs document has set the totals of its own
    if (summed) sumHeader();
    const auto shown = summed && kinds != PositionList::allKinds ? sumOf(kinds) : Sums{DOKMAG.WARTOSC_NETTO, DOKMAG.WARTOSC_BRUTTO};
    if (!shown) return;
    WAR_DOK_NETTO = shown->net;
    WAR_DOK_BRUTTO = shown->gross;
    WAR_DOK_VAT = WAR_DOK_BRUTTO - WAR_DOK_NETTO;
}

}
