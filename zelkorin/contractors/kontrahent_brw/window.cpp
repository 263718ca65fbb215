// Opening, and what follows the order and the highlight.
#include "zelkorin/contractors/kontrahent_brw/window.hpp"
#include "platform/services/vestran/desktop.hpp"
#include "platform/services/vestran/rights.hpp"
#include "platform/services/vestran/settings.hpp"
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
    takesScans(&Contractors::takeScanned);
    registeredAs("Kontr");
    FirstField = &Rows;
    Rows.before = &Contractors::beforeRequest;
    Rows.after = &Contractors::afterRequest;
    Rows.changed = &Contractors::highlightMoved;
    Marked.narrowed = &Contractors::widenForMarked;
    Marked.widened = Labels.filtered = [this] { Rows.first(); };
    Marked.noneMarked = "Brak zaznaczonych kontrahentów!";
    Buttons.Select.accepted = &Contractors::choose;
    Buttons.View.accepted = &Contractors::view;
    Buttons.View.hidden = false;
    Buttons.needRows({&BUTTONEDOK});
    layout(column(row(Sort, FILTR, LISTAFILTROWBUTTON, FILTRKASUJ, FILTRDROP, Refresh, stretch(), Heading),
                  beside(VSPLIT, Groups, above(HSPLIT, Rows, Lower)),
                  row(Marked, stretch(), DRUKUJ, BUTTONEDOK, Operations, Lower.Tables.Edit), Buttons));
}

byte Contractors::Init()
{
    if (!POBIERZUPRAWNIENIE("Kontr")) return refuse("Brak uprawnień na dostęp do kontrahentów!");
    offerOperations();
    return WINDOWMANAGER::Init();
}

void Contractors::Open()
{
    WINDOWMANAGER::Open();
    Groups.start(purpose == "Sprzedaż" ? "Odbiorcy" : purpose == "Zakup" ? "Dostawcy" : "");
    Rows.setFilter(BUDUJFILTRKONTRAHENTA(), byCriteria);
    bindKeys();
    buildMenu();
    if (sought) Rows.SetSort(Rows.insideSearchKey);
    if (sought && !sought->empty()) Rows.search(*sought);
    else if (!Rows.locate(startOn)) Rows.first();
    followHighlight();
    GLO::BRWOPENING = 0;
}

void Contractors::Reset()
{
    FILTR.on = !Rows.filter(byCriteria).empty();
    FILTR.icon = FILTR.on ? "filtryes" : "filtrno";
}

void Contractors::sortChanged()
{
    std::string mask = Rows.sortedBy(Rows.byDistinguisher) ? CLIP(POBIERZPARAMKONF("s", "MaskaWyrKontr")) : "";
    Sort.Search.picture = mask.empty() ? "" : "@k" + mask + "kb";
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

// The marks are the user's, not the window's: every other contractor list clears them when it opens.
bool Contractors::anyMarked()
{
    if (Marked.count() > 0) Marked.refresh();
    return Marked.count() > 0;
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
