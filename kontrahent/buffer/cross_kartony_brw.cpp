// The cartons of a warehouse on the left, what one holds on the right, and their way onto the caller's document.
#include "kontrahent/buffer.hpp"
#include "kontrahent/buffer/cartons.hpp"
#include "kontrahent/buffer/goodsparts.hpp"
#include "platform/common/dialogs/daterange.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/jednostka_podstawowa.hpp"
#include "platform/tables/torvan_karton.hpp"
#include "platform/tables/torvan_karton_towar.hpp"
#include "platform/tables/uzytkownik.hpp"
#include <cmath>
#include <fmt/format.h>

namespace goods_buffer {
namespace {

enum Status { ready = 0, goodsShort = 1, unknownArticle = 2 };
const char* iconOf(int status) { return status == ready ? "s_zielone" : status == goodsShort ? "s_czerwone" : "zakaz"; }

// The database counts days from 1900 and the time as their fraction.
struct Moment {
    static constexpr int32 dayOf1900 = 36163;
    void set(double stamp)
    {
        constexpr double hundredthsADay = 8'640'000;
        day = stamp ? int32(stamp) + dayOf1900 : 0;
        time = stamp ? int32(std::lround((stamp - std::floor(stamp)) * hundredthsADay)) + 1 : 0;
    }
    date day;
    timeOfDay time;
};

// The left side.
class Cartons : public Component {
public:
    Cartons(WINDOWMANAGER& window, const Target& target) : Component(window), window(window), target(target)
    {
        Rows.emptyText = "Brak kartonów";
        Marked.noneMarked = "Brak zaznaczonych pozycji!";
        Dates.cutsOffOld = false;
        Rows.onKey(Key::Ctrl + Key::F9, [this] { Dates.clear(); });
        Rows.onKey(Key::Ctrl + Key::F10, {this, &Cartons::clearFilters});
    }
    Node place() override { return column(row(Refresh, Marked, stretch(), Filter, Dates), Rows); }
    void open() override
    {
        Rows.setFilter(sqlText("+A.ID_MAGAZYNU={}", target.warehouse), "warehouse");
        take(FiltrKartonow(true, target.side));
    }

    void addFiltersToPopup(Control& clearsAll)
    {
        Marked.addItems(Rows.Popup);
        Rows.Popup.separator();
        Rows.Popup.add(Filter, "Filtr kartonów");
        Rows.Popup.add(Dates.FILTRCZASU, "Filtr zakresu dat <F9>");
        Rows.Popup.ADDITEM("Kasuj filtr", "kasuj", 1);
        Rows.Popup.add(clearsAll, "Kasuj wszystkie filtry <Ctrl+F10>", 2);
        Rows.Popup.add(
            "Kasuj filtr zakresu dat <Ctrl+F9>", [this] { Dates.clear(); }, "czysc", 2);
    }
    void clearFilters()
    {
        clearCartonCriteria();
        take("");
        Dates.clear();
    }

    // A carton that the target can take is marked.
    bool find(const std::string& code)
    {
        const ref carton = one<ref>("select ID_KARTONU from TORVAN_KARTON where ID_FIRMY={} and KOD_KRESKOWY={} and +ID_MAGAZYNU={}",
                                    GLO::ID_FIRMY, code, target.warehouse);
        if (!carton) return false;
        const int status = target.side == Target::Side::none ? +ready : statusOf(carton);
        if (status == goodsShort) MSG_OSTRZEZENIE("Brak na magazynie towaru do przeniesienia na dokument w ilości jaką zawiera karton.");
        else if (status == unknownArticle)
            MSG_OSTRZEZENIE("Karton zawiera towar, którego nie ma w kartotece lub nie został zidentyfikowany!");
        else Marked.mark(carton);
        Rows.reload();
        Rows.locate(carton);
        return true;
    }
private:
    // Goods that come in need no stock.
    int statusOf(ref carton) const
    {
        const int status = one<int>("select dbo.WU_Karton_Func_PobierzStatus({})", carton);
        return status == goodsShort && target.side == Target::Side::in ? +ready : status;
    }
    void fill(Row& row)
    {
        row[state].icon = iconOf(statusOf(MKRT.ID_KARTONU));
        imported.set(MKRT.DATA_IMPORTU);
        exported.set(MKRT.DATA_EKSPORTU);
        if (MKRT.DATA_EKSPORTU) row.colour = rgb(128, 128, 128);
    }
    void editFilter()
    {
        const std::string condition = FiltrKartonow(false, target.side);
        if (GLOBALRESPONSE == completed) take(condition);
    }
    void take(const std::string& condition)
    {
        Rows.setFilter(condition, "criteria");
        Filter.on = !condition.empty();
        Filter.icon = Filter.on ? "filtryes" : "filtrno";
    }

    WINDOWMANAGER& window;
    const Target& target;
    std::string state;
    Moment imported, exported;
public:
    Browse Rows{window,
                MKRT,
                {{"", MKRT.ID_KARTONU, Column::iconOnly},
                 {"Stan", state, "", 4},
                 {"Kod kreskowy", MKRT.KOD_KRESKOWY, "", 16},
                 {"Data importu", imported.day},
                 {"Czas importu", imported.time},
                 {"Użytkownik importujący", UZY1.NAZWA, "", 18},
                 {"Data eksportu", exported.day},
                 {"Czas eksportu", exported.time},
                 {"Użytkownik eksportujący", UZY.NAZWA, "", 18}},
                {.sorts = {{.name = "", .fields = {MKRT.KOD_KRESKOWY}, .marksWhileTyping = true}},
                 .range = {{MKRT.ID_FIRMY, GLO::ID_FIRMY}},
                 .joins = {{UZY1, "B.ID_UZYTKOWNIKA=A.ID_UZYTKOWNIKA_I"}, {UZY, "C.ID_UZYTKOWNIKA=A.ID_UZYTKOWNIKA_E"}},
                 .row = {this, &Cartons::fill}}};
    Marks Marked{window, Rows, MarkKind::cartons, "kartonów"};
private:
    DateRangeFilter Dates{window, Rows, fmt::format("floor(A.DATA_IMPORTU)+{}", Moment::dayOf1900)};
    Button Filter{window, "", {this, &Cartons::editFilter}, {.icon = "filtrno", .skipped = true, .tip = "Filtr kartonów."}};
    Button Refresh{
        window, "", [this] { Rows.reload(); }, {.icon = "refresh2", .key = Key::F5, .skipped = true, .tip = "Odswieżenie kartoteki."}};
};

// The right side. `carton` is the highlighted one's id.
class Contents : public Component {
public:
    Contents(WINDOWMANAGER& window, ref& carton) : Component(window), window(window), carton(carton)
    {
        Rows.emptyText = "Brak towarów";
        Marked.Only.hidden = true;
        Marked.Only.key = 0;
        Marked.addItems(Rows.Popup).hidden = true;
        Rows.Popup.separator();
        Filters.addTo(Rows.Popup);
    }
    Node place() override { return column(row(Sort, stretch(), Filters), Rows); }
    void open() override { Rows.columnOf(available).forbidden = !may("ArtykOgladStanow", GLO::ID_MAGAZYNU); }
private:
    void fill(Row& row)
    {
        available = freeStock();
        row[state].icon = iconOf(!MKTOW.ID_ARTYKULU ? unknownArticle : MKTOW.ILOSC > available ? goodsShort : ready);
    }

    WINDOWMANAGER& window;
    ref& carton;
    std::string state;
    Decimal<4> available;
public:
    Browse Rows{window,
                MKTOW,
                {{"", MKTOW.ID_ZAPISU, Column::iconOnly},
                 {"Stan", state, "", 4},
                 {"Indeks katalogowy", MKTOW.INDEKS_KATALOGOWY, "", 15},
                 {"Nazwa artykułu", MKTOW.NAZWA_ARTYKULU, "", 26},
                 {"Ilość w kartonie", MKTOW.ILOSC, "@n-12_`4"},
                 {"Ilość dostępna", available, "@n-12_`4"},
                 {"j.m.", JEDPOD.SKROT, "", 5}},
                {.sorts = {{"nazwa", {MKTOW.NAZWA_ARTYKULU}},
                           {"nazwa (intuicja)", {MKTOW.NAZWA_ARTYKULU}, Locator::Contains},
                           {"nr katalogowy", {MKTOW.INDEKS_KATALOGOWY}},
                           {"kod kreskowy", {MKTOW.KOD_KRESKOWY}}},
                 .range = {{MKTOW.ID_KARTONU, carton}},
                 .joins = articleJoins(),
                 .row = {this, &Contents::fill}}};
    GoodsFilters Filters{
        window,
        Rows,
        {"Dostępne", "F7 Ilość dostępna większa niż ilość w kartonie.", "B.STAN-B.ILOSC_EDYTOWANA-B.ZAREZERWOWANO-A.ILOSC>=0"}};
private:
    Marks Marked{window, Rows, MarkKind::cartonGoods, "towarów"};
    SortBox Sort{window, Rows};
};

class Kartony final : public WINDOWMANAGER {
public:
    Kartony(GoodsFor kind, ref warehouse, ref document)
        : WINDOWMANAGER("Cross_Kartony_Brw", "Kartony w magazynie"), target(Target::read(kind, document, warehouse))
    {
        remember("usuwanie_po_realizacji", options.deleteSettled);
        const auto find = [this](const std::string& code) { return Left.find(code); };
        takesScans([find](text code) { findScannedCode(find, code); });
        onKey(Key::F11, [find] { findTypedCode(find, "Karton o wprowadzonym kodzie kreskowym {} nie został znaleziony!"); });
        Left.Rows.changed = [this] { carton = Left.Rows.id(); };
        Left.Rows.Popup.add(Send, "Na dokument");
        Left.addFiltersToPopup(Right.Filters.Clear);
        Right.Filters.clearedByButton = [this] { Left.clearFilters(); };
        Send.disabled = !document;
        FirstField = &Left.Rows;
        layout(column(beside(Split, Left, Right), row(Import, Export, Sum, Delete, stretch(), Send, Close)));
    }
    ref result;
private:
    void Open() override
    {
        WINDOWMANAGER::Open();
        if (ref newest =
                one<ref>("select top 1 ID_KARTONU from TORVAN_KARTON where ID_MAGAZYNU={} order by DATA_IMPORTU desc", target.warehouse))
            Left.Rows.locate(newest);
    }
    void Reset() override { carton = Left.Rows.id(); }
    byte Kill() override
    {
        GLO::KONTEKST.clear();
        return WINDOWMANAGER::Kill();
    }

    ref chosen() const { return Left.Marked.count() > 0 ? ref() : carton; }  // none stands for the marked ones
    static bool holdsUnknown(ref carton)
    {
        return one<bool>("select top 1 1 from TORVAN_KARTON_TOWAR where ID_ARTYKULU is null and ID_KARTONU in ("
                         + (carton ? sqlText("{}", carton) : markedSelect(MarkKind::cartons)) + ")");
    }

    void importFile()
    {
        const std::string path = chooseFile("Wybierz plik XML do importu", FileChoice::Open, lastFile, "XML (*.xml *.XML)");
        if (path.empty() || !importCartons(lastFile = path, target.warehouse)) return;
        Left.Marked.refresh();
        Left.Rows.reload();
        Right.Rows.reload();
        MSG_INFORMACJA("Import wykonany poprawnie! Zaimportowane kartony zostały zaznaczone.");
        if (holdsUnknown(0))
            MSG_OSTRZEZENIE("UWAGA! W definicji kartonów został wpisany kod kreskowy artykułu, którego nie ma w kartotece asortymentowej!");
    }

    void exportFile()
    {
        if (!carton) return MSG_OSTRZEZENIE("Brak kartonu do eksportu!");
        exportCarton(carton, CLIP(MKRT.KOD_KRESKOWY));
        Left.Rows.reload();
    }

    void sum()
    {
        for (auto [cartons, quantity] : rows<int, decimal>("call WU_Karton_SumaTowarow({},{})", chosen(), GLO::ID_UZYTKOWNIKA))
            MSG_INFORMACJA(
                fmt::format("Ilość kartonów: {}|Suma ilości towarów w kartonach: {}", cartons, replaced(textOf(quantity), ".", ",")));
    }

    void remove()
    {
        deleteRows(Left.Rows, Left.Marked, "TORVAN_KARTON", "ID_KARTONU", "KOD_KRESKOWY", "Czy usunąć bieżący karton?",
                   "Czy usunąć zaznaczone kartony?");
    }

    void send()
    {
        const ref one = chosen();
        if (!carton || (!one && !confirmed("Czy przenieść na dokument zaznaczone kartony?"))) return;
        if (!holdsUnknown(one)
            || confirmed(
                fmt::format("W definicji karton{0} został wpisany kod kreskowy artykułu, którego nie ma w kartotece asortymentowej!.|"
                            "Taki artykuł nie zostanie przesłany na dokument.|Czy mimo to chcesz przenieść pozostałe artykuły z karton{0}?",
                            one ? "u" : "ów")))
            move(one);
        result = carton;
        finish(completed);
    }

    // Through a transmission that lives only for this.
    void move(ref one)
    {
        const auto buffer = tryOne<ref>("call WU_Karton_ZaladujBufor({},{},{},{},{},{})", one, GLO::ID_FIRMY, GLO::ID_UZYTKOWNIKA, TODAY(),
                                        CLOCK(), byte(target.kind));
        if (!buffer) return MSG_OSTRZEZENIE(FILEERRORMSG());
        if (!*buffer) return;
        const Outcome outcome =
            transfer(target, *buffer, options, {"Dodawanie pozycji zamówienia z kartonu ...", "dodawanie pozycji zamówienia z kartonu."});
        runOrWarn("delete from BUFOR where ID_BUFORA={}", *buffer);
        ODZNACZALLSQL(MarkKind::bufferLines);
        if (!outcome.failure.empty())
            MSG_OSTRZEZENIE(
                replaced(outcome.failure, "Transmisja zrealizowana częściowo", "Transmisja niezrealizowana lub zrealizowana częściowo"));
    }

    const Target target;
    TransferOptions options{.deleteSettled = 1};
    ref carton;
    std::string lastFile = CLIP(GLO::CUDOCUMENTS);

    Cartons Left{*this, target};
    Contents Right{*this, carton};
    Splitter Split{*this, 420, "split"};
    Button Import{*this, "&Import kartonu", &Kartony::importFile, {.icon = "import", .key = Key::Ctrl + 'I'}};
    Button Export{*this, "&Eksport kartonu", &Kartony::exportFile, {.icon = "eksport", .key = Key::Ctrl + 'E'}};
    Button Sum{*this, command::sum, &Kartony::sum};
    Button Delete{*this, "&Usuń karton", &Kartony::remove, {.icon = "usun2", .key = Key::Shift + Key::Delete}};
    Button Send{*this, "Prześlij na &dokument", &Kartony::send, {.icon = "zapisz", .key = Key::F10}};
    Button Close{*this, command::close, &Kartony::closes};
};

}
}

ref CROSS_KARTONY_BRW(GoodsFor kind, ref warehouse, ref document)
{
    GLOBALREQUEST = 0;
    goods_buffer::Kartony window(kind, warehouse, document);
    window.Run();
    return window.result;
}
