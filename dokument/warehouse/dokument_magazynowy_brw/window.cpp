// Opening in each context, and what follows the highlight.
#include "dokument/warehouse/dokument_magazynowy_brw/window.hpp"
#include "dokument/warehouse.hpp"
#include "platform/services/vestran/desktop.hpp"
#include "platform/services/vestran/rights.hpp"
#include "platform/services/vestran/settings.hpp"
#include <utility>

namespace warehouse_list {
namespace {

constexpr int restBeforeDetails = 10;  // hundredths of a second: a held arrow key reads no details

// 0, which lists nothing, for a word.
ref warehouseIn(const std::string& digits) { return std::atoll(digits.c_str()); }

}

Context Context::of(text argument)
{
    constexpr text advanceIn = "FZAL";
    const std::string word = CLIP(argument);
    const ref current = GLO::ID_MAGAZYNU;
    if (word.empty()) return {.warehouse = current, .browsing = true};
    if (word == "id_fzal_sel") return {.warehouse = current, .browsing = true, .picksForAdvance = true};
    if (word == "id_fzal_org") return {.warehouse = current, .browsing = true, .startsOnMarked = true};
    if (word == "id_fzal_del") return {.warehouse = current, .startsOnMarked = true};
    if (word.starts_with(advanceIn))
        return {.warehouse = warehouseIn(word.substr(advanceIn.size())), .browsing = true, .startsOnMarked = true};
    return {.warehouse = warehouseIn(word)};
}

Documents::Documents(Context given) : WINDOWMANAGER("Dokument_Magazynowy_Brw", "Dokumenty magazynowe"), context(std::move(given))
{
    if (Request == selectRecord) title += "- wybór";
    help("mag_dok_lis.htm");
    registeredAs("DokMag");
    takesScans(&Documents::takeScan);
    FirstField = &Rows;
    Rows.before = &Documents::beforeRequest;
    Rows.after = &Documents::afterRequest;
    Rows.changed = &Documents::highlightMoved;
    Rows.updated = &Documents::showStatus;
    Rows.clicked = &Documents::cellClicked;
    Marked.narrowed = &Documents::widenForMarked;
    Operations.finished = &Documents::showDetails;
    Buttons.View.accepted = &Documents::view;
    Buttons.View.hidden = false;
    Buttons.needRows({&Sum, &Corrections, &Printouts, &Attachments});
    bindKeys();
    layout(column(row(Sort, stretch(), KONTR, WYBORKONTR, FILTR, LISTAFILTROWBUTTON, FILTRKK, Dates, FILTRKASUJ, FILTRDROP, DueToday,
                      Overdue, FILTRBLOKADY, ODSWIEZB),
                  beside(VSPLIT, column(group(WarehouseGroup, row(WarehouseName, stretch(), BUTTONM)), Kinds), above(HSPLIT, Rows, Lower)),
                  row(Marked, stretch(), Sum, Corrections, Printouts, Attachments, Operations, Lower.Tables.Edit), Buttons));
}

byte Documents::Init()
{
    if (!POBIERZUPRAWNIENIE("DokMag")) return refuse("Brak uprawnień na dostęp do dokumentów magazynowych!");
    remember("nr_poz_drzewka", kindPlace);
    applyMode();
    offerOperations();
    showWarehouse(context.warehouse);
    return WINDOWMANAGER::Init();
}

void Documents::applyMode()
{
    Marked.keptAtOpening = context.startsOnMarked;
    WarehouseGroup.hidden = !context.browsing;
    Buttons.readOnly = Corrections.disabled = Operations.Choose.disabled = context.browsing;
    Buttons.Insert.hidden = Buttons.Change.hidden = Buttons.Delete.hidden = Request == viewRecord;
    if (!context.browsing) return;
    Dates.FILTRCZASU.key = Key::Shift + Key::F9;  // F9 chooses the warehouse here
    Dates.FILTRCZASU.tip = "Shift+F9 Filtr zakresu dat.";
}

void Documents::Open()
{
    WINDOWMANAGER::Open();
    buildMenu();
    restoreFilters();
    if (context.startsOnMarked) showMarked();
    if (settingIs("u", "NaOstatZapis")) Rows.showNewest();
    showDetails();
    GLO::BRWOPENING = 0;
}

void Documents::Reset()
{
    followKind();
    showFilters();
}

byte Documents::TakeWindowEvent()
{
    if (event() == Event::Reload) refresh();
    // All lists of the user share one set of marks.
    if (event() == Event::GainedFocus && ILEZAZNACZONYCH(markKind) != Marked.count()) Marked.refresh();
    return WINDOWMANAGER::TakeWindowEvent();
}

// Whatever a button has done, the work goes on in the list.
byte Documents::TakeAccepted()
{
    if (field() && field()->look == screen::Look::Button) select(Rows);
    return WINDOWMANAGER::TakeAccepted();
}

void Documents::refresh()
{
    Kinds.load();
    Dates.follow();
    filterByDue(due);  // the day may have changed
    Marked.refresh();
    showDetails();
}

void Documents::highlightMoved()
{
    if (labelAskedOf != Rows.id()) labelAskedOf = 0;
    showStatus();
    timer(restBeforeDetails, &Documents::showDetails);
}

void Documents::showDetails()
{
    timer(0);
    Rows.UpdateViewRecord();
    Lower.show(Rows.empty() ? DokumentMagazynowy() : DOKMAG);
}

void Documents::showStatus()
{
    if (labelAskedOf) return POKAZSTATUSDOK("1" + DOKMAG.ET_NAZWA);
    POKAZSTATUSDOK("Dokument", DOKMAG.SEMAFOR, DOKMAG.FLAGA_STANU, DOKMAG.DOK_ZAKSIEGOWANY, DOKMAG.DOK_ZABLOKOWANY, DOKMAG.DO_KSIEGOWANIA);
}

void Documents::cellClicked(const Column& column)
{
    labelAskedOf = column.field == Field(DOKMAG.NUMER) && !DOKMAG.ET_NAZWA.blank() ? Rows.id() : ref();
    showStatus();
}

}

void DOKUMENT_MAGAZYNOWY_BRW(text argument)
{
    auto context = warehouse_list::Context::of(argument);
    context.contractor = CLIP(std::exchange(GLO::KONTEKST, ""));
    warehouse_list::Documents{std::move(context)}.Run();
}
