// Which positions of an order go onto the document, and how much of each; afterwards, what was left behind.
// The choice is in the database: the user's marks, and DO_REALIZACJI in storage units. The list shows the positions' own units.
#include "dokument/frame/figures.hpp"
#include "dokument/frame/lists/detailtabs.hpp"
#include "dokument/frame/positionparts.hpp"
#include "dokument/frame/readerparts.hpp"
#include "dokument/order_list/realization/steps.hpp"
#include "kontrahent/buffer.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/procedures/common/amounts.hpp"
#include "platform/procedures/orders/reservations.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/orderrights.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/scanner.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/pozycja_zamowienia_v.hpp"
#include "platform/tables/zamowienie.hpp"
#include "platform/values/pictures.hpp"
#include "platform/values/wholeunits.hpp"
#include <fmt/format.h>

namespace realization {
namespace {

constexpr auto wholePicture = "@n-14_";
constexpr int32 marks = MarkKind::positionsToRealize;

std::string ofChosenOrders()
{
    return ZAM.ID_ZAMOWIENIA > 0 ? sqlText("A.ID_ZAMOWIENIA={}", ZAM.ID_ZAMOWIENIA)
                                 : "A.ID_ZAMOWIENIA in (" + markedSelect(MarkKind::orders) + ")";
}

std::string listedPositions(bool leftBehind, DocumentToFill document)
{
    std::string condition = ofChosenOrders() + " and A.TRYBREJESTRACJI=Zamowienie::mainRegister and A.ZAMOWIONO>A.ZREALIZOWANO";
    if (document.kind == WarehouseOrCommercial::warehouse)
        condition += one<bool>("select t.RODZAJ like '%usług%' from DOKUMENT_MAGAZYNOWY d join TYP_DOKUMENTU_MAGAZYNOWEGO t"
                               " on t.ID_TYPU=d.ID_TYPU where d.ID_DOK_MAGAZYNOWEGO={}",
                               document.id)
                         ? " and A.RODZAJ_ARTYKULU='U'"
                         : " and A.RODZAJ_ARTYKULU<>'U'";
    if (leftBehind) return condition + " and (A.ZABLOKOWANY=1 or A.RODZAJ_ARTYKULU<>'U' and A.DO_REALIZACJI<A.ZAMOWIONO-A.ZREALIZOWANO)";
    return condition + " and A.ID_POZYCJI_ZAMOWIENIA not in " + positionsOnDocument(document, "ID_POZ_ZAM");
}

bool maySeeValues()
{
    const ref type = typeOfOrders(ZAM.TYP);
    return may("OWartZamRealiz", 0, type)
           && !(mayOnlyOwn("OWartZamRealiz", 0, type)
                && one<bool>("select 1 from ZAMOWIENIE A where A.ID_UZYTKOWNIKA is not {} and " + ofChosenOrders(), GLO::ID_UZYTKOWNIKA));
}

// --- Of the position in POZZV
bool isService() { return POZZV.RODZAJ_ARTYKULU == "U"; }
bool isReserved() { return POZZV.TYP == orders::fromCustomer && !isService(); }
decimal openQuantity() { return quantityOf(POZZV.ZAMOWIONO - POZZV.ZREALIZOWANO); }
decimal limit() { return isReserved() ? decimal(POZZV.ZAREZERWOWANO) : openQuantity(); }

std::string comment()
{
    const std::string own = replaced(replaced(CLIP(POZZV.OPIS), "\r", " "), "\n", " ");
    if (POZZV.ZABLOKOWANY) return "Obrót artykułem został zablokowany!";
    if (POZZV.DO_REALIZACJI == 0 && POZZV.ILOSC_DOSTEPNA + POZZV.ZAREZERWOWANO <= 0 && isReserved())
        return "Brak towaru na magazynie do realizacji pozycji. Sprawdź ilość dostępną towaru!";
    if (POZZV.DO_REALIZACJI == 0) return "Pozycja nie zostanie zrealizowana!";
    return POZZV.DO_REALIZACJI < openQuantity() ? "Pozycja nie będzie w pełni zrealizowana! " + own : own;
}

// The list shows a third of a carton as 0,3333: whoever leaves that, or types it, means the whole limit.
bool isAllOf(decimal quantity, decimal whole) { return toPlaces(quantity, 4) == toPlaces(whole, 4); }

decimal inStorageUnits(decimal quantity) { return prices::storageUnits(quantity, POZZV.PRZELICZNIK); }

// An indivisible unit is typed in whole numbers, unless the position already has a part of one.
text editorPicture()
{
    const bool indivisible = one<bool>("select PODZIELNA=0 from JEDNOSTKA where ID_FIRMY={} and SKROT={} and (ID_ARTYKULU={} or"
                                       " ID_ARTYKULU is null) order by ID_ARTYKULU desc limit 1",
                                       GLO::ID_FIRMY, POZZV.JEDNOSTKA, POZZV.ID_ARTYKULU);
    return indivisible && isWhole(toPlaces(limit(), 4)) && isWhole(toPlaces(POZZV.DO_REALIZACJI, 4)) ? wholePicture : quantityPicture;
}

std::string objectionTo(decimal quantity)
{
    if (isAllOf(quantity, limit())) return "";
    if (quantity > limit())
        return fmt::format("Ilość do realizacji nie może przekraczać ilości {} która wynosi {}.",
                           isReserved() ? "zarezerwowanej," : "pozostałej niezrealizowanej,", format(toValue(limit()), editorPicture()));
    const decimal stored = inStorageUnits(quantity);
    const std::string indivisible = one<std::string>("select j.SKROT from ARTYKUL a join JEDNOSTKA j on j.ID_JEDNOSTKI=a.ID_JEDNOSTKI"
                                                     " where a.ID_ARTYKULU={} and j.PODZIELNA=0",
                                                     POZZV.ID_ARTYKULU);
    if (CLIP(indivisible).empty() || isWhole(stored)) return "";
    return "Nie można realizować ułamkowej ilości pozycji zamówienia,|ponieważ podstawowa jednostka magazynowania " + CLIP(indivisible)
           + " jest niepodzielna!";
}

class OrderedList final : public Browse {
public:
    using Browse::Browse;
    // Into the open editor.
    void propose(decimal quantity)
    {
        screen::Input typed;
        typed.shown = format(toValue(quantity), columnOf(POZZV.DO_REALIZACJI).picture);
        takeTyped(typed);
    }
};

// The quantities of the list's positions, changed by hand.
class Quantities {
public:
    explicit Quantities(OrderedList& list) : list(list) {}

    // Of the highlighted row. False = refused, and told.
    bool store(decimal quantity)
    {
        if (const std::string objection = objectionTo(quantity); !objection.empty()) {
            MSG_OSTRZEZENIE(objection);
            return false;
        }
        const decimal stored = isAllOf(quantity, limit()) ? everything : inStorageUnits(quantity);
        return storeWhere(sqlText("{}", stored), sqlText("ID_POZYCJI_ZAMOWIENIA={}", POZZV.ID_POZYCJI_ZAMOWIENIA));
    }
    void edit()
    {
        if (list.empty()) return;
        list.UpdateViewRecord();
        list.columnOf(POZZV.DO_REALIZACJI).picture = editorPicture();
        list.edit(POZZV.DO_REALIZACJI, [this] { return entered(); });
    }
    void askForMarked()
    {
        decimal quantity = 0;
        IloscDoRealizacji("@n_12", quantity);
        if (GLOBALRESPONSE == completed) storeForMarked(quantity);
    }
    // Each in its own unit, as the list shows it; of what cannot be divided, the whole pieces.
    void storeForMarked(decimal quantity)
    {
        const std::string exact = sqlText("round({}*p.PRZELICZNIK,4)", quantity);
        const std::string indivisible = "(select j.PODZIELNA=0 from ARTYKUL x join JEDNOSTKA j on j.ID_JEDNOSTKI=x.ID_JEDNOSTKI"
                                        " where x.ID_ARTYKULU=p.ID_ARTYKULU)";
        storeWhere("iif(" + indivisible + ", floor(" + exact + "), " + exact + ")",
                   sqlText("ID_ZAMOWIENIA={} and ID_POZYCJI_ZAMOWIENIA in (", POZZV.ID_ZAMOWIENIA) + markedSelect(marks) + ")");
    }
private:
    static constexpr decimal everything = 1e12;
    byte entered()
    {
        if (store(POZZV.DO_REALIZACJI)) return goOn;
        edit();
        list.propose(limit());
        return notifyLevel;
    }
    // Both are SQL over the position p. No position gets more than its limit, and a blocked article nothing.
    bool storeWhere(const std::string& storageUnits, const std::string& condition)
    {
        const bool stored =
            runOrWarn("update POZYCJA_ZAMOWIENIA as p set DO_REALIZACJI=min(" + storageUnits + ", case when " + orders::reservesGoods
                      + " then ZAREZERWOWANO else round(ZAMOWIONO-ZREALIZOWANO,6) end) where "
                        "not (select ZABLOKOWANY from ARTYKUL x where x.ID_ARTYKULU=p.ID_ARTYKULU) and "
                      + condition);
        forgetCodes(condition);
        list.reload();
        return stored;
    }
    // The instance codes that were chosen for another quantity.
    static void forgetCodes(const std::string& condition)
    {
        const std::string chosen =
            sqlText(" from ZAZNACZONE where UZYCIE={} and ID_SESJI={} and ID2", MarkKind::orderCodes, GLO::ID_UZYTKOWNIKA);
        runOrWarn("delete" + chosen + " in (select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA p where DO_REALIZACJI<>(select count(*)"
                  + chosen + "=p.ID_POZYCJI_ZAMOWIENIA) and " + condition + ")");
    }
    OrderedList& list;
};

// A barcode finds its row and, by the reader's mode, changes the quantity.
class Scans : public Component {
public:
    Scans(WINDOWMANAGER& window, Browse& list, Quantities& quantities) : Component(window), list(list), quantities(quantities)
    {
        Reader.Modes.mode = int(ReaderMode::searches);
        Reader.Modes.Switch.skipped = true;
        window.takesScans([this](text scanned) {
            std::string code = CLIP(scanned);
            if (!take(code) && OKNOKODUKRESKOWEGO(code, 0) == 1) takeTyped(code);
        });
    }
    Node place() override { return row(Ask, Reader); }
    void stepOverNewPositions()
    {
        if (Reader.mode() == ReaderMode::addsNew) Reader.Modes.mode = int(ReaderMode::adds);
    }
    bool onlySearches = false;
private:
    void ask()
    {
        if (std::string code; OKNOKODUKRESKOWEGO(code, 1) == 1) takeTyped(code);
    }
    void takeTyped(const std::string& code)
    {
        if (!take(code)) MSG_OSTRZEZENIE("Artykuł o wprowadzonym kodzie kreskowym " + code + " nie został znaleziony!");
    }
    // False = no article has the code.
    bool take(const std::string& code)
    {
        const ScannedCode scan = ODBIERZKODKRESKOWY(ScanContext::order, code);
        if (scan.result != ScanResult::position && scan.result != ScanResult::article) return scan.result == ScanResult::ignored;
        list.endEditing();
        if (!list.locate(scan.position) && !list.locateWhere(sqlText("A.ID_ARTYKULU={}", ART.ID_ARTYKULU)))
            MSG_OSTRZEZENIE("Na liście pozycji zamówienia do realizacji nie ma artykułu o wprowadzonym kodzie kreskowym " + code + " !");
        else if (!onlySearches && Reader.mode() != ReaderMode::searches && (scan.storageUnits > 0 || scan.chosen.measured)) {
            list.UpdateViewRecord();
            if (scan.chosen.measured) quantities.edit();
            else apply(scan.storageUnits);
        }
        return true;
    }
    void apply(decimal storageUnits)
    {
        const auto scanned = [storageUnits] { return storageUnits / POZZV.PRZELICZNIK; };
        const auto sum = [&] { return quantityOf(POZZV.DO_REALIZACJI + scanned()); };
        if (Reader.mode() == ReaderMode::adds) {
            while (sum() > limit() && movesToSameArticle()) {}
            quantities.store(sum());
        } else quantities.store(Reader.mode() == ReaderMode::subtracts ? std::max(0.0, POZZV.DO_REALIZACJI - scanned()) : scanned());
    }
    bool movesToSameArticle()
    {
        const ref article = POZZV.ID_ARTYKULU;
        if (!list.move(1)) return false;
        list.UpdateViewRecord();
        if (POZZV.ID_ARTYKULU == article) return true;
        list.move(-1);
        list.UpdateViewRecord();
        return false;
    }

    Browse& list;
    Quantities& quantities;
    Button Ask{
        owner, "", [this] { ask(); }, {.icon = "kod_kreskowy", .key = Key::F11, .skipped = true, .tip = "Wprowadź kod kreskowy <F11>"}};
    ReaderSwitch Reader{owner};
};

class PositionChoice final : public WINDOWMANAGER {
public:
    PositionChoice(bool leftBehind, DocumentToFill document)
        : WINDOWMANAGER("wybor_poz_zam_do_realizacji", leftBehind              ? "Pozycje niezrealizowane"
                                                       : ZAM.ID_ZAMOWIENIA > 0 ? "Realizacja pozycji zamówienia"
                                                                               : "Realizacja pozycji zaznaczonych zamówień"),
          listed(listedPositions(leftBehind, document)), leftBehind(leftBehind)
    {
        help("mag_zam.htm");
        Party.caption = ZAM.TYP == orders::fromCustomer ? "Odbiorca" : "Dostawca";
        Number.hidden = Issued.hidden = Due.hidden = order <= 0;
        Rows.columnOf(POZZV.NUMER).forbidden = order > 0;
        Rows.columnOf(POZZV.ZAREZERWOWANO).forbidden = ZAM.TYP != orders::fromCustomer;
        Totals.hidden = Rows.columnOf(POZZV.WARTOSC_NETTO_REALIZACJA).forbidden = Rows.columnOf(POZZV.WARTOSC_BRUTTO_REALIZACJA).forbidden =
            !maySeeValues();
        Rows.setFilter(listed);
        Sort.kept = false;
        Chosen.ofCaller = !leftBehind;  // for the realization that reads them
        Chosen.changed = [this, remember = Chosen.changed] {
            remember(*this);
            sum();
        };
        Chosen.addItems(Rows.Popup);
        Codes.onlySearches = Realize.hidden = leftBehind;
        Rows.onKey(Key::Esc, [this] { cancels(); });  // past the editor, which would drop what was typed
        Collector.hidden = leftBehind || order <= 0;
        if (leftBehind) Cancel.caption = command::close.caption;
        layout(column(row(Party, stretch(), Number, Issued, Due), row(Sort, Chosen, stretch(), Described, Codes), Rows, Comment,
                      group(Totals, row(stretch(), Net, Gross)), row(Change, ChangeMarked, ZeroMarked, InstanceCodes),
                      row(Collector, stretch(), Realize, Cancel)));
    }

    byte Init() override
    {
        if (!one<bool>("select 1 from POZYCJA_ZAMOWIENIA_V A where " + listed))
            return leftBehind ? notifyLevel : refuse("Brak pozycji zamówienia spełniających kryteria do realizacji!");
        if (!leftBehind && order > 0)
            runOrWarn("call WU_AutoRezerwacja({},{},3,{})", order, POBIERZPARAMKONF("s", "FIFO_LIFO"), GLO::ID_UZYTKOWNIKA);
        return WINDOWMANAGER::Init();
    }
    void Open() override
    {
        ODZNACZALLSQL(marks);
        WINDOWMANAGER::Open();
        if (!leftBehind) Chosen.markAll();
    }
    void Reset() override
    {
        Codes.stepOverNewPositions();
        Comment.hidden = described != "Tak";
        Change.disabled = ChangeMarked.disabled = ZeroMarked.disabled = InstanceCodes.disabled = leftBehind || Rows.editing();
        Collector.disabled = Request == viewRecord || Rows.editing();
    }
    // While a quantity is being typed, closing only accepts it.
    byte TakeCloseEvent() override
    {
        if (!Rows.editing()) return WINDOWMANAGER::TakeCloseEvent();
        acceptTyped();
        return notifyLevel;
    }
    byte Kill() override
    {
        if (Response != completed) {
            ODZNACZALLSQL(marks);
            runOrWarn("delete from ZAZNACZONE where UZYCIE={} and ID_SESJI={} and ID2 in (" + offered + ")", MarkKind::orderCodes,
                      GLO::ID_UZYTKOWNIKA);
        }
        return WINDOWMANAGER::Kill();
    }
    int32 toRealize = 0;
private:
    void fillRow(Row& row)
    {
        name = CLIP(CLIP(POZZV.NAZWA) + " " + CLIP(POZZV.NAZWA2));
        row[POZZV.DO_REALIZACJI].shown = format(toValue(POZZV.DO_REALIZACJI), quantityPicture);  // the column's picture is the editor's
        const bool nothing = POZZV.ZABLOKOWANY || (POZZV.DO_REALIZACJI == 0 && !isService());
        if (nothing || (!isService() && POZZV.DO_REALIZACJI < openQuantity()))
            row.colour = row.selectedBackground = nothing ? rgb(255, 0, 0) : rgb(255, 128, 0);
        if (!leftBehind || POZZV.DO_REALIZACJI != 0) return;
        POZZV.WARTOSC_NETTO_REALIZACJA = POZZV.WARTOSC_NETTO;
        POZZV.WARTOSC_BRUTTO_REALIZACJA = POZZV.WARTOSC_BRUTTO;
    }
    void sum()
    {
        for (auto sums : rows<decimal, decimal>("call WU_SumujPozycjeZaznaczoneDoRealizacji({},{})", GLO::ID_UZYTKOWNIKA, marks))
            std::tie(net, gross) = sums;
    }
    void rowsRead()
    {
        sum();
        explanation = comment();
    }
    void chooseInstanceCodes()
    {
        if (POZZV.DO_REALIZACJI > 0)
            KODY_EGZEMPLARZOWE_BRW(POZZV.ID_POZYCJI_ZAMOWIENIA, CodesOf::orderPosition, selectRecord,
                                   int32(inStorageUnits(POZZV.DO_REALIZACJI)));
    }
    void verifyByCollector()
    {
        constexpr byte verifying = 1;
        OKNOBUFORA(GoodsFor::order, order, ZAM.ID_PRACOWNIKA, verifying);
        Chosen.refresh();
        Rows.reload();
    }
    void confirm()
    {
        if (acceptTyped()) return;
        if (Chosen.count() == 0) return MSG_OSTRZEZENIE("Nie zaznaczono pozycji zamówienia do realizacji!");
        toRealize = one<int32>("select count(*) from POZYCJA_ZAMOWIENIA A where DO_REALIZACJI>0 and " + Chosen.condition());
        if (toRealize < Chosen.count())
            MSG_OSTRZEZENIE("Nie wszystkie pozycje zamówienia zostaną zrealizowane!|Pozycje o zerowej ilości do realizacji lub których "
                            "brakuje na magazynie zostaną pominięte.");
        finish(completed);
    }

    const std::string listed;  // a condition
    const std::string offered = "select A.ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA A where " + ofChosenOrders();
    const bool leftBehind;
    const ref order = ZAM.ID_ZAMOWIENIA;
    std::string party = CLIP(ZAM.KONTRAHENT), number = CLIP(ZAM.NUMER), name, explanation;
    date issued = ZAM.DATA, due = ZAM.DATA_REALIZACJI;
    decimal net = 0, gross = 0;
    Text<3> described = POBIERZPARAMKONF("u", "PodglOpisPozZam");

    Label Party{*this, "", party, {.bold = true}};
    Label Number{*this, "Zamówienie numer", number, {.bold = true}};
    Label Issued{*this, "z dnia", issued}, Due{*this, "Termin realizacji", due};
    OrderedList Rows{*this,
                     POZZV,
                     {{"", POZZV.ID_POZYCJI_ZAMOWIENIA, Column::iconOnly},
                      {"LP", Rows.rowNumber, "@n_4"},
                      {"Nazwa", name, "@s81", 28},
                      {"Indeks\nkatalogowy", POZZV.INDEKS_KATALOGOWY, "", 12},
                      {"Indeks\nhandlowy", POZZV.INDEKS_HANDLOWY, "", 12},
                      {"Lokalizacja", POZZV.LOKALIZACJA, "", 9},
                      {"Zamówiono", POZZV.ZAMOWIONO, quantityPicture, 10},
                      {"Zrealizowano", POZZV.ZREALIZOWANO, quantityPicture, 10},
                      {"Zarezerwowano", POZZV.ZAREZERWOWANO, quantityPicture, 10},
                      {"Do realizacji", POZZV.DO_REALIZACJI, quantityPicture, 10},
                      {"J.miary", POZZV.JEDNOSTKA, "", 6},
                      {"Wart.\nnetto", POZZV.WARTOSC_NETTO_REALIZACJA, amountPicture, 11},
                      {"Wart.\nbrutto", POZZV.WARTOSC_BRUTTO_REALIZACJA, amountPicture, 11},
                      {"Numer zamówienia", POZZV.NUMER, "", 16}},
                     {.sorts = {{"wg porządku dodawania", {POZZV.ID_POZYCJI_ZAMOWIENIA}, Locator::None},
                                {"wg nazwy", {POZZV.NAZWA}},
                                {"wg indeksu katalogowego", {POZZV.INDEKS_KATALOGOWY}},
                                {"wg indeksu handlowego", {POZZV.INDEKS_HANDLOWY}},
                                {"wg lokalizacji", {POZZV.LOKALIZACJA}}},
                      .row = [this](Row& row) { fillRow(row); },
                      .changed = [this] { explanation = comment(); },
                      .chosen = [this] { Change.press(); },
                      .updated = [this] { rowsRead(); },
                      .whole = true}};
    SortBox Sort{*this, Rows};
    PositionMarks Chosen{*this, Rows, marks, "pozycji", [this] { return offered; }};
    Quantities quantities{Rows};
    Scans Codes{*this, Rows, quantities};
    Check Described{
        *this,     "Opis pozycji",
        described, "Tak",
        "Nie",     {.accepted = [this] { USTAWPARAMKONF("u", "PodglOpisPozZam", described); }, .key = Key::F3, .skipped = true}};
    Memo Comment{*this, "", explanation, {.lines = 2, .readOnly = true, .skipped = true}};
    Panel Totals{*this};
    Label Net{*this, "Zaznaczone pozycje RAZEM netto", net, {.bold = true, .picture = amountPicture}};
    Label Gross{*this, "brutto", gross, {.bold = true, .picture = amountPicture}};
    Button Collector{
        *this, "Kolektor", [this] { verifyByCollector(); }, {.icon = "kolektor", .key = Key::Ctrl + Key::F11, .skipped = true}};
    Button Change{*this, "Zmień ilość do realizacji", [this] { quantities.edit(); }, {.icon = "popraw2", .key = Key::F2}};
    Button ChangeMarked{*this, "Zmień ilość do realizacji dla zaz.", [this] { quantities.askForMarked(); }, {.key = Key::Shift + 'Z'}};
    Button ZeroMarked{
        *this, "Zeruj ilość do realizacji dla zaz.", [this] { quantities.storeForMarked(0); }, {.key = Key::Ctrl + Key::Shift + 'Z'}};
    Button InstanceCodes{*this, "Wybierz kody egz.", [this] { chooseInstanceCodes(); }, {.key = Key::Ctrl + 'E'}};
    Button Realize{*this, "&Realizuj zaznaczone", [this] { confirm(); }, {.icon = "zapisz", .key = Key::F10}};
    Button Cancel{*this, command::cancel, [this] { cancels(); }};
};

class QuantityQuestion final : public WINDOWMANAGER {
public:
    QuantityQuestion(text picture, decimal given) : WINDOWMANAGER("IloscDoRealizacji", "Realizacja zamówień"), quantity(given)
    {
        ILOSCR.picture = picture;
        Buttons.Cancel.caption = "&Rezygnuj";
        layout(column(form(ILOSCR), Buttons));
    }
    decimal quantity;
private:
    Entry ILOSCR{*this, "Ilość do realizacji", quantity};
    FormButtons Buttons{*this, {}, "&Zatwierdź"};
};

}
}

void IloscDoRealizacji(text picture, decimal& quantity)
{
    GLOBALREQUEST = changeRecord;
    realization::QuantityQuestion window(picture, quantity);
    if (window.Run() == completed) quantity = window.quantity;
}

int32 WYBOR_POZ_ZAM_DO_REALIZACJI(ChoiceOfPositions shown, DocumentToFill document)
{
    realization::PositionChoice window(shown == ChoiceOfPositions::leftUnrealized, document);
    return window.Run() == completed ? window.toRealize : 0;
}
