// The list of positions: its rows, totals, filters and marks, and the way to the form of a position.
#include "dokument/analyses.hpp"
#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/form.hpp"
#include "platform/kadris/columns.hpp"
#include "platform/services/vestran/amounts.hpp"
#include "platform/services/vestran/documentrights.hpp"
#include "platform/services/vestran/texts.hpp"
#include "platform/values/pictures.hpp"
#include "platform/values/positionvalue.hpp"
#include <utility>

namespace warehouse_form {
namespace {

constexpr auto quantityPicture = "@n-15_`4", percentPicture = "@n-7`2";

bool comparesPrices() { return settingIs("u", "PorOstatCenaDlaKontr") && !isTransfer() && maySeePrices(DOKMAG); }

decimal inOwnUnit(decimal stored) { return POZDOKMAGV.PRZELICZNIK == 0 ? stored : stored / POZDOKMAGV.PRZELICZNIK; }

struct Sums {
    decimal net, gross;
};

std::optional<Sums> sumOf(int kinds)
{
    const auto found = rows<decimal, decimal>("call QZ_SumujDokumentMagazynowy({},{},{},{})", documentId(), DOKMAG.RODZAJ_DOKUMENTU, kinds,
                                              DOKMAG.BRUTTO_NETTO);
    if (found.failed) MSG_OSTRZEZENIE(FILEERRORMSG());
    if (found.empty()) return {};
    return Sums{std::get<0>(found[0]), std::get<1>(found[0])};
}

}

std::vector<Column> Form::positionColumns()
{
    auto& p = POZDOKMAGV;
    std::vector<Column> columns{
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
    for (std::size_t i = 1; i <= additionalFields.size(); ++i) {
        const auto number = std::to_string(i);
        columns.push_back({.header = "POLE " + number, .field = p.record().field("POLE" + number), .width = 12});
    }
    columns.push_back({"Lokalizacja", p.LOKALIZACJA, "", 14});
    return columns;
}

std::vector<SortOrder> Form::positionOrders()
{
    auto& p = POZDOKMAGV;
    return {{"wg porządku dodawania", {p.ID_POZ_DOK_MAG}, Locator::None},
            {"wg nazwy", {p.NAZWA}},
            {"wg indeksu katalogowego", {p.INDEKS_KATALOGOWY}},
            {"wg indeksu handlowego", {p.INDEKS_HANDLOWY}},
            {"wg lokalizacji", {p.LOKALIZACJA}},
            {"wg kodu kreskowego", {p.KOD_KRESKOWY}}};
}

// Packaging settlements keep their columns, order and quick issue apart from the other documents.
void Form::fitColumnsToKind()
{
    parameters = documentIs("RO") ? "Pozycje_Dokumentu_Magazynowego_Opak_Brw" : procedure;
    if (std::exchange(Positions.layoutKey, parameters) != parameters && isOpen()) {
        Positions.setColumns(positionColumns());
        loadColumns(Positions);
    }
    Positions.columnOf(POZDOKMAGV.OST_CENA_NETTO).forbidden = !comparesPrices();
    Positions.columnOf(ILOSC_OPAK_W).forbidden = Positions.columnOf(ILOSC_OPAK_P).forbidden = !documentIs("RO");
    Positions.reload();
}

void Form::fill(Row& row)
{
    if (!maySeePrices(DOKMAG)) POZDOKMAGV.CENA_NETTO = POZDOKMAGV.CENA_BRUTTO = POZDOKMAGV.CZB_MARZA = 0;
    computeQuantities();
    computeValues();
    row[POZDOKMAGV.ID_POZ_DOK_MAG].shown = std::to_string(Positions.rowNumber);
    row[POZDOKMAGV.NAZWA].shown = CLIP(CLIP(POZDOKMAGV.NAZWA) + " " + POZDOKMAGV.NAZWA2);
    description = WYTNIJZNAKIZOPISU(POZDOKMAGV.OPIS);
    NRZAM.clear();
    if (POZDOKMAGV.ID_POZ_ZAM > 0)
        NRZAM = FUNCSQL("select z.NUMER from POZYCJA_ZAMOWIENIA p join ZAMOWIENIE z on z.ID_ZAMOWIENIA = p.ID_ZAMOWIENIA"
                        " where p.ID_POZYCJI_ZAMOWIENIA={}",
                        POZDOKMAGV.ID_POZ_ZAM);
    if (comparesPrices()) compareWithLastPrice(row[POZDOKMAGV.OST_CENA_NETTO]);
}

void Form::computeQuantities()
{
    const auto& p = POZDOKMAGV;
    const bool received = p.RODZAJ_POZYCJI == "P";
    const bool againstDocument = received ? documentIs("WZ") || documentIs("MW") : documentIs("PZ") || documentIs("MP");
    ILOSC_OPAK_W = inOwnUnit(p.OPAKOWANIA_WYDANO);
    ILOSC_OPAK_P = inOwnUnit(p.OPAKOWANIA_PRZYJETO);
    ILOSC = documentIs("RO") ? ILOSC_OPAK_W - ILOSC_OPAK_P : inOwnUnit(againstDocument ? -p.ILOSC : +p.ILOSC);
    POZOSTALO = received && p.ID_POZ_DOK_MAG == p.ID_OST_KOREKTY ? inOwnUnit(p.ILOSC - p.WYDANO - p.ZAREZERWOWANO) : 0;
}

void Form::computeValues()
{
    const auto& p = POZDOKMAGV;
    if (DOKMAG.BRUTTO_NETTO == "Netto") {
        WAR_NETTO = PositionValue(p, p.CENA_NETTO).value;
        WAR_BRUTTO = OBLICZBRUTTO(WAR_NETTO, p.KOD_VAT, grosz);
        return;
    }
    WAR_BRUTTO = PositionValue(p, p.CENA_BRUTTO).value;
    WAR_NETTO = OBLICZNETTO(WAR_BRUTTO, p.KOD_VAT, grosz, ROUND(ILOSC * p.CZB_MARZA, grosz));
}

// The colour of the arrow says whether the difference is good for the company.
void Form::compareWithLastPrice(Cell& cell)
{
    const auto& p = POZDOKMAGV;
    const decimal present = p.PRZELICZNIK == 0 ? 0 : ROUND(PositionValue(p, p.CENA_NETTO).price / p.PRZELICZNIK, grosz),
                  last = ROUND(p.OST_CENA_NETTO, grosz);
    if (present == last) cell.icon = "c_z_poz";
    else if (DOKMAG.WYCENA == "S") cell.icon = present < last ? "c_c_down" : "c_z_up";
    else cell.icon = present < last ? "c_z_down" : "c_c_up";
    auto perUnit = [&](decimal price) { return format(ROUND(price * p.PRZELICZNIK, grosz), money); };
    cell.tip = "Ostatnia cena netto: " + perUnit(p.OST_CENA_NETTO) + " , brutto: " + perUnit(p.OST_CENA_BRUTTO);
}

void Form::refreshPositions()
{
    if (documentId() == 0) return;
    Positions.reload();
    hasPositions =
        one<bool>("select 1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO={} and ILOSC <> 0 limit 1", documentId());
    std::optional<Sums> shown = Sums{DOKMAG.WARTOSC_NETTO, DOKMAG.WARTOSC_BRUTTO};
    if (DOKMAG.ID_SADU == 0) {  // a customs document has set the totals of its own
        sumHeader();
        shown = kinds == allKinds ? Sums{DOKMAG.WARTOSC_NETTO, DOKMAG.WARTOSC_BRUTTO} : sumOf(kinds);
    }
    if (!shown) return;
    WAR_DOK_NETTO = shown->net;
    WAR_DOK_BRUTTO = shown->gross;
    WAR_DOK_VAT = WAR_DOK_BRUTTO - WAR_DOK_NETTO;
}

void Form::positionsWereChanged()
{
    documentChanged = positionsChanged = true;
    refreshPositions();
}

void Form::sumHeader()
{
    const auto sums = sumOf(allKinds);
    if (!sums) return;
    DOKMAG.WARTOSC_NETTO = sums->net;
    DOKMAG.WARTOSC_BRUTTO = sums->gross;
}

void Form::refreshLastPrices()
{
    if (!hasPositions || !comparesPrices()) return;
    runOrWarn("call HX_WypelnijCenyArtKontrZOstDok({},0,{},{},{},{})", DOKMAG.ID_KONTRAHENTA, warehouseFamily, documentId(),
              documentIs("WZ") ? "R" : "P", DOKMAG.DATA);
    Positions.reload();
}

void Form::kindsChosen()
{
    const text condition = kinds == goodsAndServices ? "A.RODZAJ_ARTYKULU <> 'O'" : kinds == packagingOnly ? "A.RODZAJ_ARTYKULU = 'O'" : "";
    Positions.setFilter(condition, "2RodzFiltr");
    refreshPositions();
}

void Form::editFilter()
{
    const auto condition = FILTRPOZDOK(warehouseFamily);
    if (GLOBALRESPONSE == completed) setPositionFilter(condition);
}

void Form::clearFilter()
{
    GLOFP = {};
    setPositionFilter("");
}

void Form::setPositionFilter(text condition)
{
    Positions.setFilter(condition, "F8");
    Filter.icon = condition.empty() ? "filtrno" : "filtryes";
}

void Form::marksChanged()
{
    marks.clear();
    const auto sql = "select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO={} and ID_POZ_DOK_MAG in ("
                     + markedSelect(positionMarks) + ") order by 1";
    for (const auto& [position] : rows<ref>(sql, documentId())) marks.push_back(position);
}

void Form::rereadMarks()
{
    marksChanged();
    Marked.refresh();
}

// Another form of the same user may have had the table meanwhile, and an operation on the marked must not reach its positions.
void Form::restoreMarks()
{
    auto stored = markedIds(positionMarks);
    std::ranges::sort(stored);
    if (stored == marks) return;
    ODZNACZALLSQL(positionMarks);
    for (ref position : marks) ZAZNACZSQL(positionMarks, position);
    Marked.refresh();
}

// True: one position was stored or deleted.
bool Form::dispatch(byte request, int16 asMode, byte source, decimal quantity, decimal grossPrice)
{
    GLOBALREQUEST = request;
    GLOBALRESPONSE = 0;
    KontekstPozycjiDokumentu = {warehouseFamily, limitLifted};
    POZYCJA_DOKUMENTU_MAGAZYNOWEGO_UPD_PRE(asMode, source, quantity, grossPrice);
    const bool done = GLOBALRESPONSE == completed;
    const ref stored = POZDOKMAGV.ID_POZ_DOK_MAG;
    limitLifted = KontekstPozycjiDokumentu.limitLifted;
    positionsWereChanged();
    if (request == insertRecord) refreshLastPrices();  // or a new position would be compared with 0
    if (done && request != deleteRecord) Positions.locate(stored);
    return done;
}

void Form::addPositions()
{
    if (acceptTyped()) return;
    select(Positions);
    bool again = true;
    while (again) {
        again = dispatch(insertRecord, mode) && settingIs("s", "AutomatArtykMag");
        Reset();
        toFront();
        show();
    }
}

void Form::changePosition()
{
    if (Change.enabled()) dispatchHighlighted(changeRecord);
}

void Form::deletePositions()
{
    if (marks.empty()) return dispatchHighlighted(deleteRecord);
    if (!confirmed("Czy usunąć zaznaczone pozycje dokumentu?")) return;
    for (ref position : std::vector(marks))
        if (!POZDOKMAGV.read(position)) dispatch(deleteRecord, mode, ArticleSource::buffer);
    Marked.clear();
    select(Positions);
}

void Form::dispatchHighlighted(byte request)
{
    if (acceptTyped() || Positions.id() == 0) return;
    Positions.UpdateViewRecord();
    dispatch(request, mode);
    select(Positions);
}

}
