// The loyalty register of one contractor.
#include "platform/common/dialogs/daterange.hpp"
#include "platform/common/dialogs/dialogs.hpp"
#include "platform/common/extensions/listoperations.hpp"
#include "platform/common/printouts/printouts.hpp"
#include "platform/kadris/lists.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/program_lojal_v.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/contractors/contractor.hpp"
#include "zelkorin/contractors/kontrahent_brw/treepane.hpp"
#include "zelkorin/loyalty/totals.hpp"
#include <algorithm>

namespace {
using contractor_list::nodeOf;

constexpr auto settingsName = "ProgramLojal_Brw", listKey = "PROGRAM_LOJAL";

Queue<TreeNode> kindsOfEntries()
{
    return {nodeOf("Wszystko", 0, ""),
            nodeOf("Automatyczne", 1, "A.RODZAJ='A'"),
            nodeOf("Dodatnie", 2, "A.RODZAJ='A' and A.ILOSC_PKT>0"),
            nodeOf("Ujemne", 2, "A.RODZAJ='A' and A.ILOSC_PKT<0"),
            nodeOf("Ręczne", 1, "A.RODZAJ='R'"),
            nodeOf("Dodatnie", 2, "A.RODZAJ='R' and A.ILOSC_PKT>0"),
            nodeOf("Ujemne", 2, "A.RODZAJ='R' and A.ILOSC_PKT<0")};
}

bool mayAdd() { return mayInCompany("DProgLojal", "Brak uprawnień na dodawanie zapisów w programie lojalnościowym!"); }

// For the entry in PRGL.
bool mayTouch(CompanyRight right, text refusal, text onlyOwn)
{
    if (!mayInCompany(right, refusal)) return false;
    if (!mayOnlyOwn(right) || PRGL.ID_UZYTKOWNIKA == GLO::ID_UZYTKOWNIKA) return true;
    MSG_OSTRZEZENIE(onlyOwn);
    return false;
}

bool mayRun(byte request)
{
    if (request == changeRecord)
        return mayTouch("EProgLojal", "Brak uprawnień na edycję zapisów w programie lojalnościowym!",
                        "Twoje uprawnienia pozwalają na edycję jedynie własnych zapisów!");
    if (request == deleteRecord)
        return mayTouch("UProgLojal", "Brak uprawnień na usuwanie zapisów w programie lojalnościowym!",
                        "Twoje uprawnienia pozwalają na usuwanie jedynie własnych zapisów w programie lojalnościowym!");
    return request != insertRecord || mayAdd();
}

std::optional<ref> copyOf(ref entry)
{
    return tryOne<ref>("call HX_PowielZapisProgLojal({}, {}, {}, {})", GLO::ID_FIRMY, TODAY(), entry, GLO::ID_UZYTKOWNIKA);
}

class PrgLojalBrw final : public WINDOWMANAGER {
public:
    explicit PrgLojalBrw(ref contractor) : WINDOWMANAGER("PrgLojal_Brw", "Program lojalnościowy"), contractor(contractor)
    {
        parameters = settingsName;
        registeredAs(listKey);
        help("kontrah_lojal.htm");
        FirstField = &Entries;
        Dates.cutsOffOld = false;
        Buttons.View.hidden = false;
        Buttons.needRows({&Print});
        Marked.noneMarked = "Brak zaznaczonych zapisów";
        Marked.narrowed = &PrgLojalBrw::widen;
        Operations.finished = [this] { Entries.reload(); };
        Entries.emptyText = "Brak zapisów";
        Entries.onKey(Key::Shift + Key::Insert, &PrgLojalBrw::duplicate);
        Entries.onKey(Key::Ctrl + Key::F8, &PrgLojalBrw::clearDocument);
        Entries.onKey(Key::Ctrl + Key::F9, {&Dates, &DateRangeFilter::clear});
        layout(column(row(Sort, FILTR, Dates, Clear, ClearSome, Refresh, stretch(), Heading), beside(VSPLIT, Kinds, Entries),
                      row(Marked, stretch(), Sum, Print, Operations), Buttons));
    }
private:
    void Open() override
    {
        WINDOWMANAGER::Open();
        Heading.caption = replaced(one<std::string>("select NAZWA from KONTRAHENT where ID_KONTRAHENTA={}", contractor), "&", "&&");
        if (GLO::ID_UZYTKOWNIKA == builtInAdministrator) Operations.Choose.hidden = false;
        buildMenu();
        GLO::KONTEKST = "";
        if (settingIs("u", "NaOstatZapis")) Entries.last();
        GLO::BRWOPENING = 0;
    }

    byte TakeWindowEvent() override
    {
        if (event() == Event::Reload) refresh();
        return WINDOWMANAGER::TakeWindowEvent();
    }

    void buildMenu()
    {
        POPUPCLASS& menu = Entries.Popup;
        const auto exportRows = [this] { EXPORTBROWSERTOEXCEL(Entries); };
        const auto configure = [this] { configureColumns(Entries, "KonfKolProd"); };
        if (Request != viewRecord) menu.add("Powiel <Shift+Ins>", &PrgLojalBrw::duplicate, "powiel");
        menu.add(Sum);
        menu.separator();
        menu.add(Print);
        menu.separator();
        Marked.addItems(menu).chosen = [this] {
            if (Marked.count() > 0) Marked.showOnly(!Marked.showsOnly());
            else MSG_INFORMACJA("Brak zaznaczonych zapisów.");
        };
        menu.separator();
        menu.add(FILTR, "Filtr dokumentu <F8>");
        menu.add(Dates.FILTRCZASU, "Filtr zakresu dat <F9>");
        menu.add("Kasuj filtr", {}, "kasuj_filtry");
        addClearingItems(menu, 2);
        Operations.addTo(menu);
        menu.separator();
        menu.add("Eksport do Excela", exportRows, "export");
        menu.add("Konfiguracja kolumn", configure, "_konfkol");
    }

    void addClearingItems(POPUPCLASS& menu, int level)
    {
        menu.add(Clear, "Kasuj wszystkie filtry <Ctrl+F10>", level);
        menu.separator(level);
        menu.add("Kasuj filtr zakresu dat <Ctrl+F9>", {&Dates, &DateRangeFilter::clear}, "", level);
        menu.add("Kasuj filtr dokumentu <Ctrl+F8>", &PrgLojalBrw::clearDocument, "", level);
    }

    void Reset() override
    {
        Entries.setFilter(document.empty() ? "" : sqlText("A.NR_DOK like {}", "%" + likeEscaped(document) + "%"), "document");
        FILTR.on = !document.empty();
        FILTR.icon = FILTR.on ? "filtryes" : "filtrno";
    }

    void askDocument() { askText("PrgLojal_Filtr", "Filtr dokumentu", "Pokaż zapisy, których numer dokumentu zawiera:", document); }
    void clearDocument() { document.clear(); }

    void clearAll()
    {
        clearDocument();
        Dates.clear();
    }

    void askWhatToClear()
    {
        POPUPCLASS menu(*this);
        addClearingItems(menu, 1);
        menu.ASK(&ClearSome);
    }

    void widen()
    {
        Kinds.selectPlace(1);
        Entries.setFilter("", "kind");
        clearAll();
    }

    void refresh()
    {
        Dates.follow();
        Entries.reload();
        select(Entries);
    }

    void edit()
    {
        if (GLOBALREQUEST == insertRecord) PRGL.clear();
        else if (PRGL.read(PRGLV.ID_PROGRAMU)) return;
        if (!mayRun(GLOBALREQUEST)) return;
        PRGLOJAL_UPD(contractor);
        PRGLV.ID_PROGRAMU = PRGL.ID_PROGRAMU;
    }

    void duplicate()
    {
        if (!Entries.id() || Request == viewRecord || !mayAdd()) return;
        if (Marked.count() > 0) return duplicateMarked();
        if (!confirmed("Czy powielić zapis nr " + CLIP(PRGLV.NR_DOK) + "?")) return;
        if (const auto made = copyOf(Entries.id())) showCopy(*made);
        else MSG_OSTRZEZENIE(FILEERRORMSG());
    }

    void duplicateMarked()
    {
        if (!Marked.meant() || !confirmed("Czy powielić zaznaczone zapisy?")) return;
        std::vector<ref> originals = Marked.ids();
        std::ranges::sort(originals);
        int failures = 0;
        ref last;
        for (ref original : originals) {
            if (const auto made = copyOf(original)) {
                last = *made;
                ODZNACZSQL(Marked.kind, original);
            } else ++failures;
        }
        Marked.refresh();
        if (failures) MSG_OSTRZEZENIE("Nie powiodło sie powielenie " + std::to_string(failures) + " zapisó!");
        showCopy(last);
    }

    void showCopy(ref entry)
    {
        if (!Entries.locate(entry)) Entries.reload();
    }

    void print()
    {
        PARAMETRYRPORTUG = {};
        PARAMETRYRPORTUG.WARUNEK = Entries.filterText();
        PARAMETRYRPORTUG.KOLEJNOSC = Entries.orderText();
        WYBIERZ_RAPORT("HX_PrgLojal", "HX_PrgLojal", Entries.id());
    }

    ref contractor;
    std::string document;  // a part of the numbers shown
    Queue<TreeNode> kinds = kindsOfEntries();
    Tree Kinds{*this, kinds, [this] { Entries.setFilter(Kinds.node()->WARUNEK, "kind"); }};
    Splitter VSPLIT{*this, 170, "split"};
    Browse Entries{*this,
                   PRGLV,
                   {{.header = "Z", .field = PRGLV.ID_PROGRAMU, .picture = Column::iconOnly, .tip = "Zaznaczenie"},
                    {"R", PRGLV.RODZAJ, "", 2},
                    {"Nr dok. handl.", PRGLV.NR_DOK, "", 16},
                    {"Data", PRGLV.DATA_DOK},
                    {"Ilość pkt.", PRGLV.ILOSC_PKT, "@n-14", 9},
                    {"Wartość", PRGLV.WARTOSC, "@n-14_`2", 11},
                    {"Kontrahent", PRGLV.KONTRAHENT, "", 16},
                    {"Użytkownik", PRGLV.UZYTKOWNIK, "", 14},
                    {"Opis", PRGLV.OPIS, "", 28}},
                   {.sorts = {{"numer", {PRGLV.NR_DOK}},
                              {"data", {PRGLV.DATA_DOK}},
                              {.name = "punkty", .fields = {PRGLV.ILOSC_PKT}, .marksWhileTyping = true},
                              {.name = "kontrahent", .fields = {PRGLV.KONTRAHENT}, .marksWhileTyping = true},
                              {.name = "użytkownik", .fields = {PRGLV.UZYTKOWNIK}, .marksWhileTyping = true}},
                    .range = {{PRGLV.ID_FIRMY, GLO::ID_FIRMY}, {PRGLV.ID_KONTRAHENTA, contractor}},
                    .form = {askedByWindow, &PrgLojalBrw::edit},
                    .layoutKey = settingsName}};
    ListButtons Buttons{*this, Entries};
    SortBox Sort{*this, Entries};
    DateRangeFilter Dates{*this, Entries, "A.DATA_DOK"};
    Marks Marked{*this, Entries, MarkKind::loyaltyEntries, "zapisów"};
    ListOperations Operations{*this, Entries, Marked, listKey, "XGPL"};
    Button FILTR{*this, "", &PrgLojalBrw::askDocument, {.icon = "filtrno", .key = Key::F8, .skipped = true, .tip = "F8 Filtr dokumentu."}};
    Button Clear{*this,
                 "",
                 &PrgLojalBrw::clearAll,
                 {.icon = "kasuj_filtry", .key = Key::Ctrl + Key::F10, .skipped = true, .tip = "Ctrl+F10 Kasuj wszystkie filtry."}};
    Button ClearSome{*this, "", &PrgLojalBrw::askWhatToClear, {.icon = "rozwin2", .skipped = true, .tip = "Kasuj filtry wariantowo."}};
    Button Refresh{
        *this, "", &PrgLojalBrw::refresh, {.icon = "refresh2", .key = Key::F5, .skipped = true, .tip = "Odswieżenie kartoteki."}};
    Label Heading{*this, "", {.bold = true}};
    Button Sum{*this, command::sum, [this] { Suma_PrgLojal(Entries.condition()); }};
    Button Print{*this, command::printouts, &PrgLojalBrw::print, {.disabled = Request == selectRecord}};
};

}

void PRGLOJAL_BRW(ref contractor) { PrgLojalBrw{contractor}.Run(); }
