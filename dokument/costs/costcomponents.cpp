#include "dokument/costs/costcomponents.hpp"
#include "dokument/costs/costform.hpp"
#include "dokument/frame/figures.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/subjects.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/koszt_dok_handl.hpp"

CostComponents::CostComponents(WINDOWMANAGER& window, Form form)
    : Component(window), document(std::move(form)),
      Rows(window, KOSDH,
           {{"Lp", Rows.rowNumber, "@n3", 3},
            {"Nazwa", KOSDH.NAZWA, "", 24},
            {"Ilość", KOSDH.ILOSC, "@n-14_`4", 9},
            {"Cena netto", KOSDH.CENA_NETTO, amountPicture, 10},
            {"VAT", KOSDH.KOD_VAT, "", 4},
            {"Cena brutto", KOSDH.CENA_BRUTTO, amountPicture, 10},
            {"Wartość netto", KOSDH.WARTOSC_NETTO, amountPicture, 12},
            {"Wartość brutto", KOSDH.WARTOSC_BRUTTO, amountPicture, 12},
            {.header = "Numer", .field = KOSDH.NUMER, .width = 14, .group = "Rozrachunek"},
            {.header = "Forma płat.", .field = KOSDH.FORMA_PLAT, .width = 11, .group = "Rozrachunek"},
            {.header = "Termin płat.", .field = KOSDH.TERMIN_PLAT, .group = "Rozrachunek"}},
           {.sorts = {{"nazwa", {KOSDH.NAZWA}, Locator::Step}},
            .range = {{KOSDH.ID_DOKUMENTU_HANDLOWEGO, DOKH.ID_DOKUMENTU_HANDLOWEGO}},
            .filter = document.ofCorrection ? "A.ILOSC>0 or A.ID_KOSZTU_KORYGOWANEGO>0" : "A.ILOSC>0",
            .chosen = [this] { edit(Change.disabled ? viewRecord : changeRecord); },
            .whole = true}),
      Insert(window, "Dodaj", {this, &CostComponents::add}, {.icon = "dodaj2", .key = Key::Insert, .tip = "Dodaj składnik kosztu"}),
      Change(window, "Popraw", [this] { edit(changeRecord); }, {.icon = "popraw2", .key = Key::F2, .tip = "Popraw składnik kosztu"}),
      Delete(window, "Usuń", {this, &CostComponents::remove}, {.icon = "usun2", .key = Key::Delete, .tip = "Usuń składnik kosztu"}),
      View(window, "Pokaż", [this] { edit(viewRecord); }, {.icon = "pokaz2", .key = Key::Shift + Key::F2, .tip = "Pokaż składnik kosztu"}),
      Net(window, "Koszty netto:", KOSZT_N, {.picture = amountPicture}), Vat(window, "VAT:", KOSZT_V, {.picture = amountPicture}),
      Gross(window, "brutto:", KOSZT_B, {.bold = true, .picture = amountPicture}), Currency(window, "", currency)
{
    Rows.emptyText = "Brak składników kosztu";
}

Node CostComponents::place() { return column(Rows, row(Insert, Change, Delete, View, stretch(), Net, Vat, Gross, Currency)); }

void CostComponents::prepare()
{
    if (summedFor != DOKH.ID_DOKUMENTU_HANDLOWEGO) sum();
    currency = DOKH.DOK_WAL && !DOKH.POZ_KOSZTOWE_BAZOWE ? CLIP(DOKH.SYM_WAL) : "";
    Insert.disabled = document.viewOnly() || DOKH.FISKALNY_OK;
    View.disabled = count == 0;
    Change.disabled = Delete.disabled = Insert.disabled || View.disabled;
}

void CostComponents::reload()
{
    Rows.reload();
    sum();
}

void CostComponents::sum()
{
    summedFor = DOKH.ID_DOKUMENTU_HANDLOWEGO;
    for (const auto& found : rows<int32, decimal, decimal>(
             "select count(*), sum(WARTOSC_NETTO), sum(WARTOSC_BRUTTO) from KOSZT_DOK_HANDL where ID_DOKUMENTU_HANDLOWEGO={}"
             " and (ILOSC>0 or ID_KOSZTU_KORYGOWANEGO>0)",
             summedFor))
        std::tie(count, KOSZT_N, KOSZT_B) = found;
    KOSZT_V = KOSZT_B - KOSZT_N;
}

void CostComponents::add()
{
    if (!DOKH.ID_DOKUMENTU_HANDLOWEGO || !document.hasPositions())
        return MSG_OSTRZEZENIE("Składnik kosztu można dodać dopiero po wprowadzeniu pozycji dokumentu.");
    KOSDH.clear();
    if (!completes(insertRecord, Koszt_dok_han_upd, document.ofCorrection)) return;
    const ref added = KOSDH.ID_KOSZTU;
    afterChange();
    Rows.locate(added);
}

void CostComponents::edit(byte request)
{
    if (KOSDH.read(Rows.id())) return;
    if (completes(request, Koszt_dok_han_upd, document.ofCorrection) && request != viewRecord) afterChange();
}

// The row stays until the document is approved, so that a cancelled change can bring it back.
void CostComponents::remove()
{
    const ref cost = Rows.id();
    if (!cost || !confirmedFor("Czy usunąć składnik kosztowy?", subjectOf(KOSDH))) return;
    if (runOrWarn("update KOSZT_DOK_HANDL set ILOSC=0, WARTOSC_NETTO=0, WARTOSC_BRUTTO=0 where ID_KOSZTU={}", cost)) afterChange();
}

void CostComponents::afterChange()
{
    if (DOKH.DOK_WAL)
        runOrWarn("call HX_WyliczCenyBazowe({},0,{},{},{})", DOKH.ID_DOKUMENTU_HANDLOWEGO, DOKH.OBLICZANIE_WG_CEN, DOKH.PRZELICZNIK_WAL_PZ,
                  DOKH.POZ_KOSZTOWE_BAZOWE);
    reload();
    document.changed(owner);
    owner.select(Rows);
}
