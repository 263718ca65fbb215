// Opening, and what follows the order and the highlight.
#include "zelkorin/contractors/kontrahent_brw/window.hpp"
#include "platform/services/desktop.hpp"
#include "platform/services/rights.hpp"
#include "zelkorin/contractors.hpp"

namespace contractor_list {
namespace {

constexpr int restBeforeDetails = 10;  // hundredths of a second

}

Contractors::Contractors(std::optional<std::string> sought) : WINDOWMANAGER(windowName, "Kontrahenci"), sought(std::move(sought))
{
    title += Request == selectRecord ? " - wybór" : " - przeglądanie";
    GLO::KONTRAHENT_RESPONSE = "";
    help("kar_kon.htm");
    registeredAs("Kontr");
    FirstField = &Rows;
    Rows.before = &Contractors::beforeRequest;
    Rows.after = &Contractors::afterRequest;
    Rows.changed = &Contractors::highlightMoved;
    Marked.narrowed = &Contractors::widenForMarked;
    Marked.widened = Labels.filtered = [this] { Rows.first(); };
    Criteria.clearing = [this] { Labels.clearFilter(); };
    Operations.Choose.hidden = fromSlot;
    Operations.finished = &Contractors::reread;
    Buttons.Select.accepted = &Contractors::choose;
    if (Request == selectRecord) Rows.chosen = &Contractors::choose;
    Buttons.View.accepted = [this] { view(Rows); };
    Buttons.View.hidden = false;
    Buttons.needRows({&BUTTONEDOK});
    layout(column(row(Sort, Criteria, Refresh, stretch(), Heading), beside(VSPLIT, Groups, above(HSPLIT, Rows, Lower)),
                  row(Marked, stretch(), DRUKUJ, BUTTONEDOK, Operations, Lower.Tables.Edit), Buttons));
}

byte Contractors::Init()
{
    if (!mayOrWarned("Kontr", "Brak uprawnień na dostęp do kontrahentów!")) return notifyLevel;
    offerOperations(Operations, Rows, Marked);
    return WINDOWMANAGER::Init();
}

void Contractors::Open()
{
    WINDOWMANAGER::Open();
    Groups.start(purpose == "Sprzedaż" ? "Odbiorcy" : purpose == "Zakup" ? "Dostawcy" : "");
    bindKeys();
    buildMenu();
    if (sought) Rows.SetSort(Rows.insideSearchKey);
    if (sought && !sought->empty()) {
        Rows.search(*sought);
        if (Rows.empty()) Criteria.giveWay();
    } else if (!Rows.locate(startOn)) Rows.first();
    followHighlight();
    GLO::BRWOPENING = 0;
}

byte Contractors::Kill()
{
    Sort.kept = !sought || Rows.sortNumber() != Rows.insideSearchKey;  // the caller's order is not the user's
    if (Opened) POKAZSTATUSDOK("Kontrahent");                          // the status line must not go on telling of a row that nobody sees
    return WINDOWMANAGER::Kill();
}

void Contractors::refresh()
{
    Groups.refresh();
    reread();
    select(Rows);
}

void Contractors::reread()
{
    Rows.reload();
    followHighlight();
}

void Contractors::widenForMarked()
{
    Groups.widen();
    Criteria.clearAll();
}

void Contractors::highlightMoved()
{
    if (!labelShown || std::exchange(labelShown, 0) != Rows.id()) POKAZSTATUSDOK("Kontrahent", KON.SEMAFOR, KON.FLAGA_STANU);
    timer(restBeforeDetails, &Contractors::followHighlight);
}

void Contractors::followHighlight()
{
    timer(0);
    Rows.UpdateViewRecord();
    Lower.show(Rows.empty() ? Kontrahent() : KON);
}

}

void KONTRAHENT_BRW(text sort, text locator)
{
    bool searches = numberOf(std::string(sort)) == +contractor_list::ContractorList::insideSearchKey;
    contractor_list::Contractors{searches ? std::optional(CLIP(locator)) : std::nullopt}.Run();
}

void KONTRAHENT_BRW_SLOTY() { KONTRAHENT_BRW(); }
