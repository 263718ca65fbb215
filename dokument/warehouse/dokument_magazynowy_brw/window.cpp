// Opening in each context.
#include "dokument/warehouse/dokument_magazynowy_brw/window.hpp"
#include "dokument/warehouse.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"

namespace warehouse_list {
namespace {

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
    help("mag_dok_lis.htm");
    registeredAs("DokMag");
    Rows.onKey(Key::Ctrl + Key::F2, &Documents::changeAtPresentPrices);
    Rows.onKey(Key::Shift + Key::Insert, &Documents::duplicateByKey);
    Register.refreshing = &Documents::refresh;
    Filters.Barcode.among = [this] { return Rows.warehouseCondition(); };
    Marked.narrowed = &Documents::widenForMarked;
    Operations.finished = {&Lower, &Details::show};
    Buttons.View.accepted = &Documents::view;
    Buttons.View.hidden = false;
    Buttons.needRows({&Sum, &Corrections, &Printouts, &Register.Attachments});
    layout(column(row(Sort, stretch(), Filters, Register.ODSWIEZB),
                  beside(VSPLIT, column(group(WarehouseGroup, row(WarehouseName, stretch(), BUTTONM)), Kinds), above(HSPLIT, Rows, Lower)),
                  row(Marked, stretch(), Sum, Corrections, Printouts, Register.Attachments, Operations, Lower.Tables.Edit), Buttons));
}

byte Documents::Init()
{
    if (!mayOrWarned("DokMag", "Brak uprawnień na dostęp do dokumentów magazynowych!")) return notifyLevel;
    applyMode();
    offerOperations();
    showWarehouse(context.warehouse);
    return WINDOWMANAGER::Init();
}

void Documents::applyMode()
{
    Marked.ofCaller = context.startsOnMarked;
    WarehouseGroup.hidden = !context.browsing;
    Buttons.readOnly = Corrections.disabled = Operations.Choose.disabled = context.browsing;
    Buttons.Insert.hidden = Buttons.Change.hidden = Buttons.Delete.hidden = Request == viewRecord;
    if (!context.browsing) return;
    Filters.Dates.FILTRCZASU.key = Key::Shift + Key::F9;  // F9 chooses the warehouse here
    Filters.Dates.FILTRCZASU.tip = "Shift+F9 Filtr zakresu dat.";
}

void Documents::Open()
{
    WINDOWMANAGER::Open();
    buildMenu();
    restoreFilters();
    if (context.startsOnMarked) Register.showMarked();
    if (settingIs("u", "NaOstatZapis")) document_list::showNewest(Rows);
    Lower.show();
    GLO::BRWOPENING = 0;
}

void Documents::Reset() { followKind(); }

byte Documents::TakeEvent()
{
    Register.takeEvent();
    return WINDOWMANAGER::TakeEvent();
}

void Documents::refresh()
{
    Kinds.load();
    Filters.refresh();
}

}

void DOKUMENT_MAGAZYNOWY_BRW(text argument) { warehouse_list::Documents{warehouse_list::Context::of(argument)}.Run(); }
