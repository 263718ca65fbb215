// What narrows only this list: the kinds of documents and the warehouses.
#include "dokument/warehouse/dokument_magazynowy_brw/window.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/magazyn.hpp"

namespace warehouse_list {
namespace {

constexpr int32 fewMarks = 5000;  // so many are sorted faster than they are found along a key

std::string freeForAdvance()
{
    return sqlText("A.ID_DOKUMENTU_HANDLOWEGO is null and A.ID_FZAL_ORG is null and A.ID_TYPU in"
                   " (select ID_TYPU from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_FIRMY={} and SYGNATURA in ('WZ','WZk','SU','SUk'))",
                   GLO::ID_FIRMY);
}

}

void Documents::restoreFilters()
{
    if (context.picksForAdvance) Rows.setFilter(freeForAdvance(), "advance");
    Kinds.open();
    followKind();
}

// Marked documents may be of the registers that the root leaves out.
void Documents::followKind()
{
    Rows.setFilter(Marked.showsOnly() && Kinds.atRoot() ? "" : Kinds.condition(), "kind");
    Rows.readByIds(Kinds.namesIds() || (Marked.showsOnly() && Marked.count() <= fewMarks));
}

void Documents::widenForMarked()
{
    Filters.clearAll();
    Kinds.selectPlace(1);
    followKind();
}

// --- Warehouses

void Documents::showWarehouse(ref warehouse)
{
    warehouseName = one<std::string>("select NAZWA from MAGAZYN where ID_MAGAZYNU={}", warehouse);
    Rows.showWarehouses({warehouse});
}

void Documents::chooseWarehouse()
{
    MAG.read(Rows.empty() ? context.warehouse : DOKMAG.ID_MAGAZYNU);
    const MarkSet chosen(MarkKind::warehouses);
    GLO::KONTEKST = "MAGIK";
    if (!pickWorkingWarehouse("Operacja zabroniona.")) return;
    const std::vector<ref> marked = markedIds(MarkKind::warehouses);
    if (marked.empty()) return showWarehouse(MAG.ID_MAGAZYNU);
    warehouseName = "Zaznaczone magazyny";
    Rows.showWarehouses(marked);
}

}
