#include "dokument/order_form/zamowienie_upd/positions.hpp"
#include "kontrahent/buffer.hpp"
#include "platform/kadris/columns.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/subjects.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/pozycja_zamowienia_v.hpp"
#include <utility>

namespace order_form {
namespace {
using By = PositionRequest::By;

std::string ownPositions() { return sqlText("select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA={}", orderId()); }

}

Positions::Positions(WINDOWMANAGER& window, Edit& edit, FormSlots& slots, Handler beforeAdding)
    : Component(window), window(window), edit(edit), slots(slots), beforeAdding(std::move(beforeAdding)),
      Rows(window, POZZV, columns(),
           {.sorts = {{"wg porządku dodawania", {POZZV.ID_POZYCJI_ZAMOWIENIA}, Locator::None},
                      {"wg nazwy", {POZZV.NAZWA}},
                      {"wg indeksu katalogowego", {POZZV.INDEKS_KATALOGOWY}},
                      {"wg indeksu handlowego", {POZZV.INDEKS_HANDLOWY}},
                      {"wg lokalizacji", {POZZV.LOKALIZACJA}}},
            .range = {{POZZV.ID_ZAMOWIENIA, ZAM.ID_ZAMOWIENIA}},
            .row = {this, &Positions::fill},
            .chosen = {this, &Positions::change},
            .updated = {this, &Positions::wereRead}}),
      Marked(window, Rows, MarkKind::orderPositions, "pozycji zamówienia", ownPositions)
{
    Marked.box = POZZV.ID_POZYCJI_ZAMOWIENIA;
    Marked.noneMarked = "Brak zaznaczonych pozycji zamówień!";
    edit.reloads = [this] {
        numbers.clear();
        Rows.reload();
    };
    window.takesScans({this, &Positions::takeScanned});
    window.onKey(Key::F5, {&edit, &Edit::refresh});
    Rows.onKey(Key::Shift + Key::Plus, [this] { step(1); });
    Rows.onKey(Key::Shift + Key::Minus, [this] { step(-1); });
}

// A view follows what others change.
void Positions::wereRead()
{
    numbers.clear();
    if (edit.viewing()) edit.PrzeliczSumyZamowienia();
}

std::vector<Column> Positions::columns()
{
    constexpr auto quantity = "@n-15_`4";
    auto& p = POZZV;
    std::vector<Column> all{
        {"LP", p.ID_POZYCJI_ZAMOWIENIA, "@n4", 6},
        {"Nazwa artykułu", p.NAZWA, "", 28},
        {"Indeks\nkatalogowy", p.INDEKS_KATALOGOWY, "", 15},
        {"Zamówiono", p.ZAMOWIONO, quantity, 11},
        {"Zrealizowano", p.ZREALIZOWANO, quantity, 11},
        {"Do\nrezerwacji", p.DO_REZERWACJI, quantity, 11},
        {"Zarezerwowano", p.ZAREZERWOWANO, quantity, 13},
        {"j.m.", p.JEDNOSTKA, "", 4},
        {"Cena\nnetto", p.CENA_NETTO, money, 10},
        {"Cena\nbrutto", p.CENA_BRUTTO, money, 10},
        {"Rabat\n[%]", p.NARZUT, "@n-7`2", 8},
        {"Cena\nz rabatem", discounted, money, 12},
        {"Wartość\nnetto", p.WARTOSC_NETTO, money, 12},
        {"VAT", p.VAT, "", 4},
        {"Wartość\nbrutto", p.WARTOSC_BRUTTO, money, 12},
        {"Indeks\nhandlowy", p.INDEKS_HANDLOWY, "", 15},
        {"Opis pozycji", description, "", 30},
        {"Ilość dost.\nw magazynie", p.ILOSC_DOSTEPNA, quantity, 12},
        {"Stan\nw magazynie", p.STAN, quantity, 12},
    };
    for (std::size_t i = 1; i <= Texts10().size(); ++i)
        all.push_back({"POLE " + std::to_string(i), p.record().field("POLE" + std::to_string(i)), "", 12});
    all.insert(all.end(), {{"Domyślny kod kres.", p.KOD_KRESKOWY, "", 17}, {"Lokalizacja", p.LOKALIZACJA, "", 14}});
    return all;
}

Node Positions::page(Tab& page, Component& tools)
{
    return tab(page, row(Sort, Shown, Filter, stretch(), Marked), row(Reader, Barcode, Collector, Quick), Rows,
               row(Add, Change, Delete, tools, stretch(), group(Totals, row(Title, Net, Vat, Gross, Currency))));
}

void Positions::fitToSide()
{
    window.parameters = fromCustomer() ? "Zamowienie_Upd" : "Zamowienie_Upd2";
    if (std::exchange(Rows.layoutKey, window.parameters) != window.parameters && window.isOpen()) {
        Rows.setColumns(columns());
        loadColumns(Rows);
        Sort.open();
    }
    const bool seesStock = may("ArtykOgladStanow", ZAM.ID_MAGAZYNU ? ref(ZAM.ID_MAGAZYNU) : ref(GLO::ID_MAGAZYNU));
    Rows.columnOf(POZZV.ILOSC_DOSTEPNA).forbidden = Rows.columnOf(POZZV.STAN).forbidden = !seesStock;
    Rows.columnOf(POZZV.DO_REZERWACJI).forbidden = Rows.columnOf(POZZV.ZAREZERWOWANO).forbidden = !fromCustomer();
    Rows.reload();
}

void Positions::open()
{
    if (!edit.viewing()) return;
    Reader.Modes.mode = int(ReaderMode::searches);
    Reader.Modes.Switch.disabled = true;
}

void Positions::prepare()
{
    Rows.disabled = orderId() == 0;
    Rows.emptyText = orderId() == 0      ? "Wybierz kontrahenta, aby dodawać pozycje"
                     : edit.hasPositions ? "Żadna pozycja nie spełnia warunków filtra"
                                         : "Zamówienie nie ma jeszcze pozycji";
    Add.disabled = Barcode.disabled = Collector.disabled = Quick.Whole.disabled = !edit.mayAddPositions();
    Change.disabled = Delete.disabled = !edit.mayChangePositions() || Rows.empty() || !Rows.finds();
    Totals.hidden = !maySeePrices();
    Currency.caption = inCurrency() ? ZAM.SYM_WAL : GLO::WAL_BAZOWA;
}

// The list reads only a page, so the places come from the ids alone, once for each reading.
int Positions::numberOf(ref position)
{
    const std::string listed =
        "select A.ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA_V A where " + Rows.condition() + " order by " + Rows.orderSql();
    if (std::exchange(numbered, listed) != listed || !numbers.contains(position)) {
        numbers.clear();
        for (const auto& [id] : rows<ref>(listed)) numbers.emplace(id, int(numbers.size()) + 1);
    }
    return numbers[position];
}

void Positions::fill(Row& row)
{
    auto& p = POZZV;
    row[p.ID_POZYCJI_ZAMOWIENIA].shown = std::to_string(numberOf(p.ID_POZYCJI_ZAMOWIENIA));
    row[p.NAZWA].shown = CLIP(CLIP(p.NAZWA) + " " + p.NAZWA2);
    description = WYTNIJZNAKIZOPISU(p.OPIS);
    discounted = inCurrency() ? +p.CENA_NETTO_R_WAL : +p.CENA_NETTO_R;
    if (inCurrency())
        std::tie(p.CENA_NETTO, p.CENA_BRUTTO, p.WARTOSC_NETTO, p.WARTOSC_BRUTTO) =
            std::tie(p.CENA_NETTO_WAL, p.CENA_BRUTTO_WAL, p.WARTOSC_NETTO_WAL, p.WARTOSC_BRUTTO_WAL);
}

void Positions::filterChosen()
{
    constexpr text conditions[] = {"",
                                   "A.ZAMOWIONO > A.ZREALIZOWANO",
                                   "A.ZAMOWIONO = A.ZREALIZOWANO",
                                   "A.ZAMOWIONO > A.ZREALIZOWANO and A.ZREALIZOWANO > 0",
                                   "A.DO_REZERWACJI > A.ZAREZERWOWANO and A.ZAMOWIONO > A.ZREALIZOWANO",
                                   "A.ZAREZERWOWANO > 0"};
    Rows.setFilter(conditions[shown - 1], "2FiltrF7");
}

void Positions::publish(SlotVariables& slot, text code)
{
    if (code.starts_with("XGZOP")) return;
    slot.give("$UzytoCzytnikaKodow", "tinyint", scanning);
    slot.give("$TrybCzytnikaKodow", "tinyint", int(Reader.mode()) + 1);
}

ref Positions::highlightedArticle()
{
    Rows.UpdateViewRecord();
    return Rows.id() > 0 ? POZZV.ID_ARTYKULU : ref();
}

void Positions::showPointedArticle()
{
    if (const ref article = std::exchange(GLO::ID_ARTYKULU_WSKAZANEGO, 0)) Rows.locateWhere(sqlText("A.ID_ARTYKULU={}", article));
}

// --- Adding, changing, deleting

bool Positions::rightCovers(const std::string& positions)
{
    return !one<bool>("select top 1 1 from POZYCJA_ZAMOWIENIA where ID_POZYCJI_ZAMOWIENIA in (" + positions
                      + ") and ZAMOWIONO = ZREALIZOWANO")
           || mayChangeRealized();
}

bool Positions::allows(byte request, ref position)
{
    if (!edit.mayChangePositions() || (request == insertRecord ? !mayAdd() : !rightCovers(std::to_string(position)))) return false;
    if (!slots.allowPosition(request, position, [&](SlotVariables& slot) { slot.give("$RodzajZdarzeniaPozycji", "tinyint", request); }))
        return false;
    edit.ZapiszZmianyNaglowka();
    return true;
}

PositionOutcome Positions::run(const PositionRequest& asked)
{
    const bool ofRow = asked.request != insertRecord || asked.by == By::scanner;
    if (!allows(asked.request, ofRow ? Rows.id() : ref())) return {};
    // Over the credit limit a position may still be found, lessened or deleted.
    const bool mayRaise =
        asked.request == insertRecord && asked.step >= 0 && (asked.reader == ReaderMode::adds || asked.reader == ReaderMode::addsNew);
    PositionOutcome outcome;
    if (edit.creditAllows(!mayRaise)) outcome = pozycja_zamowienia_upd(asked, slots.codes("YC2"), edit.limitLifted);
    if (outcome.done) edit.positionsChanged();
    if (outcome.position && asked.request != deleteRecord) Rows.locate(outcome.position);
    slots.tellPosition(asked.request, outcome.position, outcome.done);
    if (outcome.done && Marked.any()) Marked.refresh();
    return outcome;
}

void Positions::add()
{
    if (owner.acceptTyped()) return;
    owner.select(Rows);
    bool again = true;
    while (again) {
        again = run({insertRecord, By::articleList}).single && settingIs("s", "AutomatArtykZam");
        window.Reset();
        owner.show();
    }
}

void Positions::change()
{
    if (owner.acceptTyped() || Rows.id() == 0) return;
    run({changeRecord, By::row, Rows.id()});
    owner.select(Rows);
}

void Positions::remove()
{
    if (owner.acceptTyped() || Rows.id() == 0) return;
    if (Marked.any()) removeMarked();
    else run({deleteRecord, By::row, Rows.id()});
    owner.select(Rows);
}

void Positions::removeMarked()
{
    const ref highlighted = Rows.id();
    if (!rightCovers(Marked.ownList()) || !allows(deleteRecord, Marked.own().front())) return;
    const bool asked = confirmedFor("Czy usunąć zaznaczone pozycje zamówienia?",
                                    subjectsOf("POZYCJA_ZAMOWIENIA_V", "ID_POZYCJI_ZAMOWIENIA in (" + Marked.ownList() + ")"));
    if (asked) {
        EXECSQLWIN("call WU_UsunPozycjeZamowienia(#1#)", "Usuwanie zaznaczonych pozycji zamówienia ...", "Artykuł #2#",
                   "select p.ID_POZYCJI_ZAMOWIENIA, rtrim(a.NAZWA) || ' (' || rtrim(a.INDEKS_KATALOGOWY) || ') ' from POZYCJA_ZAMOWIENIA p"
                   " join ARTYKUL a on a.ID_ARTYKULU = p.ID_ARTYKULU where p.ID_POZYCJI_ZAMOWIENIA in ("
                       + Marked.ownList() + ")",
                   "usuwanie zaznaczonych pozycji zamówienia");
        Marked.clear();
        edit.positionsChanged();
    }
    slots.tellPosition(deleteRecord, highlighted, asked);
}

void Positions::takeScanned(text code)
{
    if (edit.mayAddPositions()) scan(code);
    else MSG_OSTRZEZENIE("Proszę utworzyć nagłówek dokumentu!");
}

void Positions::scan(text code)
{
    if (owner.acceptTyped()) return;
    scanning = true;
    run({.request = insertRecord, .by = By::scanner, .code = std::string(code), .reader = Reader.mode()});
    scanning = false;
    owner.select(Rows);
}

void Positions::step(int units)
{
    if (Rows.id() > 0) run({.request = insertRecord, .by = By::step, .position = Rows.id(), .step = units});
}

void Positions::openCollector()
{
    if (owner.acceptTyped() || !mayAdd()) return;
    edit.ZapiszZmianyNaglowka();
    // The buffer answers nothing after a transmission that went whole.
    const auto counted = [] { return one<int32>("select count(*) from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA={}", orderId()); };
    const int32 before = counted();
    OKNOBUFORA(GoodsFor::order, orderId(), ZAM.ID_PRACOWNIKA);
    if (counted() != before) edit.modified = true;
    edit.refresh();
    owner.select(Rows);
}

}
