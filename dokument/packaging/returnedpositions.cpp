#include "dokument/packaging/returnedpositions.hpp"
#include "dokument/warehouse.hpp"
#include "dokument/warehouse/positioncalls.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/jednostka.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"

namespace {
decimal takenBack() { return POZO.PRZELICZNIK != 0 ? POZO.OPAKOWANIA_PRZYJETO / POZO.PRZELICZNIK : decimal(POZO.OPAKOWANIA_PRZYJETO); }

bool dispatch(byte request, FormMode mode)
{
    GLO::KONTEKST = "Zwrot";
    KontekstPozycjiDokumentu.family = DocumentFamily::warehouse;
    const bool done = completes(request, [mode] { POZYCJA_DOKUMENTU_MAGAZYNOWEGO_UPD_PRE(mode); });
    GLO::KONTEKST = "";
    return done;
}
}

ReturnedPositions::ReturnedPositions(WINDOWMANAGER& window, const FormMode& formMode)
    : Component(window), Rows(window, POZO,
                              {{"Lp.", Rows.rowNumber, "@n3"},
                               {"Nazwa artykułu", POZO.NAZWA, "", 28},
                               {"Ind. kat.", POZO.INDEKS_KATALOGOWY, "", 12},
                               {"Ind. handl.", POZO.INDEKS_HANDLOWY, "", 12},
                               {"C. brutto", POZO.CENA_BRUTTO, "@n-12_`2"},
                               {"Przyjęto", rowQuantity, "@n-12_`4"},
                               {"j.m.", POZO.JEDNOSTKA, "", 5},
                               {"W. brutto", rowValue, "@n-12_`2"}},
                              {.sorts = {{"Lp", {POZO.ID_POZ_DOK_MAG}, Locator::None},
                                         {"Nazwa", {POZO.NAZWA}, Locator::Step},
                                         {"Indeks katalogowy", {POZO.INDEKS_KATALOGOWY}, Locator::Step},
                                         {"Indeks handlowy", {POZO.INDEKS_HANDLOWY}, Locator::Step}},
                               .range = {{POZO.ID_DOK_MAGAZYNOWEGO, DOKMAG.ID_DOK_MAGAZYNOWEGO}},
                               .filter = "A.ILOSC>0",
                               .row = {this, &ReturnedPositions::fill},
                               .changed = {this, &ReturnedPositions::takeHighlighted},
                               .chosen = [this] { edit(changeRecord); },
                               .updated = {this, &ReturnedPositions::takeHighlighted},
                               .whole = true}),
      Sort(window, Rows), mode(formMode), Insert(window, command::add, {this, &ReturnedPositions::add}),
      Change(window, command::change, [this] { edit(changeRecord); }), Delete(window, command::remove, [this] { edit(deleteRecord); }),
      Quantity(window, "Przyjeto", ILOSC_ZM, {.accepted = {this, &ReturnedPositions::quantityTyped}, .bold = true, .width = 10}),
      Up(window, "", [this] { step(1); },
         {.icon = "up", .key = Key::Plus, .skipped = true, .tip = "Zwiększ o 1 ilość na pozycji <+ numeryczny>."}),
      Down(window, "", [this] { step(-1); },
           {.icon = "dn", .key = Key::Minus, .skipped = true, .tip = "Zmniejsz o 1 ilość na pozycji <- numeryczny>."})
{
    Rows.emptyText = "Brak zwracanych opakowań";
    for (Button* button : {&Insert, &Change, &Delete}) Rows.Popup.add(*button);
}

Node ReturnedPositions::place() { return column(row(Sort, stretch()), Rows, row(Insert, Change, Delete, stretch(), Quantity, Up, Down)); }

void ReturnedPositions::prepare()
{
    Insert.disabled = !DOKMAG.ID_DOK_MAGAZYNOWEGO;
    Change.disabled = Delete.disabled = Quantity.disabled = Up.disabled = Down.disabled = Rows.empty() || !Rows.finds();
}

void ReturnedPositions::fill(Row&)
{
    rowQuantity = takenBack();
    rowValue = rowQuantity * POZO.CENA_BRUTTO;
}

void ReturnedPositions::takeHighlighted()
{
    ILOSC_ZM = takenBack();
    ART.ID_ARTYKULU = POZO.ID_ARTYKULU;
    Quantity.picture = position_calls::pictureOfUnits(POZO.ID_ARTYKULU && position_calls::readUnit(0, POZO.JEDNOSTKA) && JED.PODZIELNA);
}

void ReturnedPositions::sum()
{
    if (!DOKMAG.ID_DOK_MAGAZYNOWEGO) return;
    const auto sums =
        tryRows<decimal, decimal>("call QZ_SumujDokumentMagazynowy({},'RO',1,{})", DOKMAG.ID_DOK_MAGAZYNOWEGO, DOKMAG.BRUTTO_NETTO);
    if (sums.failed) MSG_OSTRZEZENIE(FILEERRORMSG());
    for (const auto& found : sums) std::tie(DOKMAG.WARTOSC_NETTO, DOKMAG.WARTOSC_BRUTTO) = found;
}

void ReturnedPositions::follow()
{
    Rows.reload();
    sum();
    changed = !Rows.empty() || mode == FormMode::change;
    owner.select(Rows);
}

void ReturnedPositions::add()
{
    if (owner.acceptTyped()) return;
    while (dispatch(insertRecord, mode)) {
        const ref added = POZDOKMAGV.ID_POZ_DOK_MAG;
        follow();
        Rows.locate(added);
        if (!settingIs("s", "AutomatArtykMag")) return;
        owner.show();
    }
    follow();
}

bool ReturnedPositions::edit(byte request)
{
    const bool done = !POZDOKMAGV.read(Rows.id()) && dispatch(request, mode);
    follow();
    return done;
}

void ReturnedPositions::step(int by)
{
    if (by < 0 && ILOSC_ZM < 1) return;
    ILOSC_ZM += by;
    storeQuantity();
}

// What was refused, also by the person, gives way to the row's own quantity.
byte ReturnedPositions::quantityTyped()
{
    const auto entered = ILOSC_ZM;
    if (storeQuantity()) return goOn;
    takeHighlighted();
    owner.select(Quantity);
    return ILOSC_ZM == entered ? goOn : notifyLevel;
}

bool ReturnedPositions::storeQuantity()
{
    auto& p = POZDMAG;
    if (p.read(Rows.id())) return false;
    const decimal before = p.ILOSC;
    p.OPAKOWANIA_PRZYJETO = ROUND(ILOSC_ZM * p.PRZELICZNIK, 0.0001);
    p.ILOSC = p.OPAKOWANIA_PRZYJETO - p.OPAKOWANIA_WYDANO;
    if (ILOSC_ZM <= 0) return edit(deleteRecord);
    const bool stored = position_calls::storeChange("Upd", before) || refused(FILEERRORMSG());
    follow();
    return stored;
}
