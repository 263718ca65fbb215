// The user's clipboard of positions: filled without a window, and moved from it onto an open document.
#include "dokument/frame/figures.hpp"
#include "dokument/orders.hpp"
#include "kontrahent/buffer.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/kadris/keptbuffers.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/scanner.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/subjects.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/torvan_schowek_pozycji_dokumentu_v.hpp"

namespace {

constexpr int mostNumberedRows = 999;

int32 marksKind() { return one<int32>("select dbo.WU_Func_SCHOWEK_PodajUzycie()"); }

// What a program that has ended left is of no use. One that runs beside this one goes on with its own.
void dropLeftovers()
{
    runOrWarn("delete from TORVAN_SCHOWEK_POZYCJI_DOKUMENTU where ID_UZYTKOWNIKA={} and PROGRAM<>this_program()"
              " and not runs_elsewhere(PROGRAM)",
              GLO::ID_UZYTKOWNIKA);
}

bool maySeeValuesFrom(text kind, text valuation, ref warehouse)
{
    const bool purchase = same(valuation, "Z");
    if (purchase && !may("ArtykCenOZ", warehouse)) return false;
    if (same(kind, "ZAM")) return purchase || may("ArtykCenSprz", warehouse);
    if (same(kind, "DH")) return may("PodglCen");
    return may(purchase ? "CenyDokMagOglCenZak" : "CenyDokMagOglCenSpr", warehouse);
}

class Clipboard final : public WINDOWMANAGER {
public:
    Clipboard(ref document, text kind) : WINDOWMANAGER("SchowekPozycji", "Schowek pozycji dokumentu"), document(document), kind(CLIP(kind))
    {
        help("schowek_poz_zam.htm");
        takesScans(&Clipboard::scanned);
        Rows.emptyText = "Brak pozycji w schowku";
        Marked.noneMarked = "Brak zaznaczonych pozycji";
        Marked.changed = &Clipboard::sum;
        Marked.addItems(Rows.Popup);
        Quantity.setChoices({{"ilość", 0}, {"niezarezerwowano", 1}});
        Moving.hidden = Move.hidden = !(document > 0);
        FirstField = &Rows;
        layout(column(row(Sort, stretch(), Unrealized, Describe, Barcode), Rows, Description,
                      row(MarkOne, UnmarkOne, MarkAll, UnmarkAll, stretch(), Marked),
                      row(group(Moving, row(Quantity, Merge, Keep)), stretch(), group(Totals, row(Net, Gross))),
                      row(Delete, stretch(), Move, Cancel)));
    }
private:
    void Open() override
    {
        WINDOWMANAGER::Open();
        Rows.columnOf(Rows.rowNumber).forbidden = !numbered;
        Marked.markAll();
    }

    void Reset() override
    {
        Description.hidden = !described;
        Delete.disabled = Move.disabled = MarkOne.disabled = UnmarkOne.disabled = MarkAll.disabled = Rows.empty();
        UnmarkAll.disabled = Marked.count() == 0;
    }

    byte Kill() override
    {
        if (Response != completed) ODZNACZALLSQL(Marked.kind);
        return WINDOWMANAGER::Kill();
    }

    // --- Rows

    std::string ownRows() const
    {
        return sqlText("A.ID_UZYTKOWNIKA={} and ", GLO::ID_UZYTKOWNIKA)
               + (kind == "DH" ? sqlText("A.ID_FIRMY={}", GLO::ID_FIRMY) : sqlText("A.ID_MAGAZYNU={}", GLO::ID_MAGAZYNU));
    }

    std::vector<Column> columns()
    {
        return {{.field = SPD.ID_POZYCJI_SCHOWKA, .picture = Column::iconOnly, .fixed = true},
                {"LP", Rows.rowNumber, "", 3},
                {"Nazwa", SPD.NAZWA, "", 28},
                {"Indeks katalogowy", SPD.INDEKS_KATALOGOWY, "", 12},
                {"Indeks handlowy", SPD.INDEKS_HANDLOWY, "", 12},
                {"Lokalizacja", SPD.LOKALIZACJA, "", 10},
                {"J.miary", SPD.JEDNOSTKA, "", 5},
                {"Ilość", SPD.ILOSC, quantityPicture, 10},
                {"Niezarezerwowano", SPD.NIEZREALIZOWANO, quantityPicture, 10},
                {"Wartość netto", SPD.WARTOSC_NETTO, amountPicture},
                {"Wartość brutto", SPD.WARTOSC_BRUTTO, amountPicture},
                {"Numer dokumentu źródłowego", SPD.NUMER_DOKUMENTU, "", 16}};
    }

    void fillRow(Row& row)
    {
        row[SPD.NAZWA].shown = CLIP(CLIP(SPD.NAZWA) + " " + CLIP(SPD.NAZWA2));
        SPD.ILOSC = SPD.ILOSC / SPD.PRZELICZNIK;
        SPD.NIEZREALIZOWANO = SPD.NIEZREALIZOWANO / SPD.PRZELICZNIK;
        if (!valuesVisible || !same(SPD.WYCENA, valuation) || !maySeeValuesFrom(SPD.RODZAJ_DOKUMENTU, SPD.WYCENA, SPD.ID_MAGAZYNU))
            SPD.WARTOSC_NETTO = SPD.WARTOSC_BRUTTO = 0;
    }

    // A total would tell the value of a row that the user may not see.
    void sum()
    {
        Totals.hidden = !valuesVisible;
        for (auto [source, pricing, warehouse] : rows<std::string, std::string, ref>(
                 "select distinct RODZAJ_DOKUMENTU, WYCENA, ID_MAGAZYNU from TORVAN_SCHOWEK_POZYCJI_DOKUMENTU where ID_POZYCJI_SCHOWKA in ("
                 + markedSelect(Marked.kind) + ")"))
            if (!maySeeValuesFrom(source, pricing, warehouse)) Totals.hidden = true;
        if (Totals.hidden) return;
        for (auto [n, g] : rows<decimal, decimal>("call WU_SCHOWEK_SumujPozycjeZaznaczone({}, {})", GLO::ID_UZYTKOWNIKA, Marked.kind)) {
            net = n;
            gross = g;
        }
    }

    void switchUnrealized()
    {
        if (onlyUnrealized && Rows.empty()) {
            onlyUnrealized = 0;
            MSG_INFORMACJA("Brak pozycji w schowku!");
        }
        Rows.setFilter(onlyUnrealized ? "A.NIEZREALIZOWANO>0" : "", "unrealized");
        select(Rows);
    }

    void switchDescription()
    {
        USTAWPARAMKONF("u", "PodglOpisPozSchow", described ? "Tak" : "Nie");
        select(Rows);
    }

    // --- Commands

    void erase()
    {
        if (Marked.count() == 0) return MSG_OSTRZEZENIE("Proszę zaznaczyć pozycje do usunięcia!");
        if (confirmedFor("Czy usunąć zaznaczone pozycje?",
                         subjectsOf("TORVAN_SCHOWEK_POZYCJI_DOKUMENTU_V", "ID_POZYCJI_SCHOWKA in (" + markedSelect(Marked.kind) + ")"))
            && EXECSQLWIN(sqlText("call WU_SCHOWEK_UsunZaznaczonePozycje({})", GLO::ID_UZYTKOWNIKA)))
            Marked.refresh();
        select(Rows);
    }

    void move()
    {
        if (Marked.count() == 0) return MSG_OSTRZEZENIE("Nie zaznaczono pozycji do przeniesienia !");
        const std::string call = sqlText("call WU_SCHOWEK_PrzeniesPozycjeNaDokument({}, {}, {}, 0, {}, {}, {})", kind, document,
                                         GLO::ID_UZYTKOWNIKA, keep, quantityColumn, merge);
        while (!EXECSQLWIN(call) && ILEZAZNACZONYCH(Marked.kind) > 0 && confirmed("Czy kontynuować przenoszenie pozostałych pozycji?")) {}
        finish(completed);
    }

    // --- Barcodes

    void askForCode()
    {
        if (std::string code; OKNOKODUKRESKOWEGO(code, 1) == 1) find(code, false);
    }

    void scanned(text code) { find(std::string(code), true); }

    void find(std::string code, bool fromScanner)
    {
        const KeptBuffers kept{ART};
        const ScanResult result = ODBIERZKODKRESKOWY(ScanContext::clipboard, code, 0, kind).result;
        select(Rows);
        if (result == ScanResult::ignored) return;
        const bool known = result == ScanResult::position || result == ScanResult::article;
        if (known && Rows.locateWhere(sqlText("A.ID_ARTYKULU={}", ART.ID_ARTYKULU))) return;
        if (!known && fromScanner && OKNOKODUKRESKOWEGO(code, 0) != 1) return;
        display().beep(0, 0);
        MSG_OSTRZEZENIE(known ? "Na liście pozycji nie ma artykułu o wprowadzonym kodzie kreskowym " + code + " !"
                              : "Artykuł o wprowadzonym kodzie kreskowym " + code + " nie został znaleziony!");
    }

    const ref document;
    const std::string kind;
    const std::string valuation = one<std::string>("select dbo.WU_Func_SCHOWEK_PodajWycene({}, {})", kind, document);
    const bool valuesVisible = one<bool>("select dbo.WU_Func_SCHOWEK_PodgladWartOK({}, {}, {})", GLO::ID_UZYTKOWNIKA, kind, document);
    const bool numbered = one<int>("select count(*) from TORVAN_SCHOWEK_POZYCJI_DOKUMENTU A where " + ownRows()) <= mostNumberedRows;
    byte merge = 1, keep = 0, quantityColumn = 0, onlyUnrealized = 0, described = settingIs("u", "PodglOpisPozSchow");
    Decimal<2> net, gross;

    Browse Rows{*this,
                SPD,
                columns(),
                {.sorts = {{"wg porządku dodawania", {SPD.ID_POZYCJI_SCHOWKA}, Locator::None},
                           {"wg nazwy", {SPD.NAZWA}},
                           {"wg indeksu katalogowego", {SPD.INDEKS_KATALOGOWY}},
                           {"wg indeksu handlowego", {SPD.INDEKS_HANDLOWY}},
                           {"wg lokalizacji", {SPD.LOKALIZACJA}, Locator::Step}},
                 .filter = ownRows(),
                 .row = &Clipboard::fillRow,
                 .whole = numbered}};
    SortBox Sort{*this, Rows};
    Marks Marked{*this, Rows, marksKind(), "pozycji"};
    Check Unrealized{*this,
                     "&Niezrealizowane",
                     onlyUnrealized,
                     {.accepted = &Clipboard::switchUnrealized, .skipped = true, .tip = "Pokaż pozycje gdzie Niezrealizowano > 0"}};
    Check Describe{*this,
                   "Opis pozycji",
                   described,
                   {.accepted = &Clipboard::switchDescription, .key = Key::F3, .skipped = true, .tip = "Włącza / wyłącza opis pozycji"}};
    Button Barcode{
        *this, "", &Clipboard::askForCode, {.icon = "kod_kreskowy", .key = Key::F11, .skipped = true, .tip = "Szukaj wg kodu kreskowego"}};
    Memo Description{*this, "Opis", SPD.OPIS, {.lines = 2, .readOnly = true, .skipped = true}};
    Button MarkOne{*this, "Zaznacz", [this] { Marked.mark(Rows.id()); }, {.icon = "boxon", .skipped = true}};
    Button UnmarkOne{*this, "Odznacz", [this] { Marked.unmark(Rows.id()); }, {.icon = "boxoff", .skipped = true}};
    Button MarkAll{*this, "Zaznacz wszystkie", [this] { Marked.markAll(); }, {.icon = "_zaznall", .skipped = true}};
    Button UnmarkAll{*this, "Odznacz wszystkie", [this] { Marked.clear(); }, {.icon = "_odznall", .skipped = true}};
    Panel Moving{*this, "Przenoszenie"};
    DropList Quantity{*this,
                      "Pobierz ilość z &kolumny",
                      quantityColumn,
                      "",
                      {.tip = "Określa z jakiej kolumny będzie pobierana ilość dla przenoszonych pozycji."}};
    Check Merge{
        *this, "&grupuj identyczne pozycje", merge, {.tip = "Grupuj pozycje tego samego artykułu o identycznych cenach i jednostkach."}};
    Check Keep{*this, "pozostaw w &schowku", keep, {.tip = "Pozostaw pozycje  w schowku po przeniesieniu"}};
    Panel Totals{*this, "Zaznaczone pozycje RAZEM"};
    Label Net{*this, "Netto", net, {.bold = true, .picture = amountPicture, .width = 12}};
    Label Gross{*this, "Brutto", gross, {.bold = true, .picture = amountPicture, .width = 12}};
    Button Delete{*this, command::remove, &Clipboard::erase};
    Button Move{*this, "Przenieś zaznaczone", &Clipboard::move, {.icon = "zapisz", .key = Key::F10}};
    Button Cancel{*this, command::cancel, &Clipboard::cancels};
};

}

void SCHOWEKPOZYCJI(text mode, ref document, text kind, bool whole)
{
    GLOBALREQUEST = GLOBALRESPONSE = 0;
    dropLeftovers();
    const bool cut = mode.starts_with('X');
    if ((cut || mode.starts_with('C')) && document != 0)
        EXECSQLWIN(sqlText("call WU_SCHOWEK_DodajZaznaczonePozycje({}, {}, {}, {}, {})", kind, document, GLO::ID_UZYTKOWNIKA, cut,
                           document > 0 && !whole));
    else Clipboard(document, kind).Run();
}
