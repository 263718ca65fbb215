// What narrows the list: each filter is a named condition of its own.
#include "dokument/filters.hpp"
#include "dokument/warehouse/dokument_magazynowy_brw/window.hpp"
#include "platform/services/vestran/messages.hpp"
#include "platform/services/vestran/rights.hpp"
#include "platform/services/vestran/sql.hpp"
#include "platform/siblings/mirsalo/pickers.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/magazyn.hpp"
#include "zelkorin/contractors.hpp"

namespace warehouse_list {
namespace {

constexpr text byKind = "kind", byCounterpart = "counterpart", byCriteria = "criteria", byBlocking = "blocking", byDue = "due";
constexpr text allContractors = "Wszyscy kontrahenci", markedContractors = "Zaznaczeni kontrahenci";
constexpr byte withWindow = 0, silently = 1;  // FiltrDokMag
constexpr int32 fewMarks = 5000;              // so many are sorted faster than they are found along a key

void showState(Button& filter, bool on, text iconOn, text iconOff)
{
    filter.on = on;
    filter.icon = on ? iconOn : iconOff;
}

std::string permittedContractors()
{
    std::string listed = FILTRUPRAWTYLKOWGLISTZAZN("OKontr", true);
    return listed.empty() ? "" : "(" + listed + ") or A.ID_KONTRAHENTA is null";
}

std::string freeForAdvance()
{
    return sqlText("A.ID_DOKUMENTU_HANDLOWEGO is null and A.ID_FZAL_ORG is null and A.ID_TYPU in"
                   " (select ID_TYPU from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_FIRMY={} and SYGNATURA in ('WZ','WZk','SU','SUk'))",
                   GLO::ID_FIRMY);
}

}

void Documents::restoreFilters()
{
    // No command of the list takes these three away.
    Rows.setFilter(FILTRYDOSTEPU.DOKUMENTY_MAGAZYNOWE, "access");
    Rows.setFilter(permittedContractors(), "permitted contractors");
    if (context.picksForAdvance) Rows.setFilter(freeForAdvance(), "advance");

    Kinds.load();
    Kinds.selectPlace(kindPlace);
    followKind();
    if (context.contractor.empty()) clearContractor();
    else filterByCounterpart(FUNCSQL("select NAZWA from KONTRAHENT A where " + context.contractor), context.contractor);
    Rows.setFilter(FiltrDokMag(silently), byCriteria);
    filterByDue(lastDue);
}

void Documents::showFilters()
{
    showState(WYBORKONTR, !Rows.filter(byCounterpart).empty(), "filtr_kontrah_on", "filtr_kontrah");
    showState(FILTR, !Rows.filter(byCriteria).empty(), "filtryes", "filtrno");
    showState(FILTRBLOKADY, !Rows.filter(byBlocking).empty(), "kf_blokady_on", "kf_blokady");
    showState(DueToday, due == Due::today, "filtrrealizacjanadzis_on", "filtrrealizacjanadzis_off");
    showState(Overdue, due == Due::overdue, "filtrrealizacjaprzeterm_on", "filtrrealizacjaprzeterm_off");
    const bool narrowed = WYBORKONTR.on || FILTR.on || FILTRBLOKADY.on || due != Due::any || Dates.FILTRCZASU.on || Labels.narrows();
    Rows.emptyText = narrowed ? "Brak dokumentów spełniających warunki filtrów (Ctrl+F10 kasuje filtry)" : "Brak dokumentów";
}

// Marked documents may be of the registers that the root leaves out.
void Documents::followKind()
{
    kindPlace = Kinds.place();
    Rows.setFilter(Marked.showsOnly() && Kinds.atRoot() ? "" : Kinds.condition(), byKind);
    Rows.readByIds(Kinds.namesIds() || (Marked.showsOnly() && Marked.count() <= fewMarks));
}

// --- Warehouses

void Documents::showWarehouse(ref warehouse)
{
    warehouseName = FUNCSQL("select NAZWA from MAGAZYN where ID_MAGAZYNU={}", warehouse);
    Rows.showWarehouses({warehouse});
}

void Documents::chooseWarehouse()
{
    MAG.read(Rows.empty() ? context.warehouse : DOKMAG.ID_MAGAZYNU);
    GLO::KONTEKST = "MAGIK";
    GLOBALREQUEST = selectRecord;
    MAGAZYN_BRW(GLO::ID_FIRMY);
    if (GLOBALRESPONSE != completed) return;
    if (MAG.STAN_MAGAZYNU != "Praca") return MSG_OSTRZEZENIE("Magazyn jest w stanie " + CLIP(MAG.STAN_MAGAZYNU) + "!|Operacja zabroniona.");
    const std::vector<ref> marked = markedIds(MarkKind::warehouses);
    if (marked.empty()) return showWarehouse(MAG.ID_MAGAZYNU);
    warehouseName = "Zaznaczone magazyny";
    Rows.showWarehouses(marked);
}

// --- The contractor, or the other warehouse of transfers

void Documents::filterByCounterpart(text name, text condition, ref contractor)
{
    counterpartName = CLIP(name);
    filteredContractor = contractor;
    Rows.setFilter(condition, byCounterpart);
}

void Documents::filterByContractor(ref contractor, text name)
{
    if (contractor) filterByCounterpart(name, sqlText("A.ID_KONTRAHENTA={}", contractor), contractor);
    else clearContractor();
}

void Documents::chooseContractor()
{
    KON.clear();
    KON.ID_KONTRAHENTA = DOKMAG.ID_KONTRAHENTA;
    KON.NAZWA = DOKMAG.KONTRAHENT;
    GLOBALREQUEST = selectRecord;
    KONTRAHENT_BRW();
    if (GLOBALRESPONSE != completed) {
        if (counterpartName == markedContractors) clearContractor();  // the picker has dropped those marks
    } else if (GLO::KONTRAHENT_RESPONSE.blank()) filterByContractor(KON.ID_KONTRAHENTA, KON.NAZWA);
    else filterByCounterpart(markedContractors, "A.ID_KONTRAHENTA " + GLO::KONTRAHENT_RESPONSE);
}

void Documents::filterByHighlighted()
{
    if (Rows.empty()) return;
    if (!DOKMAG.ID_MAGAZYNU_DOCELOWEGO) return filterByContractor(DOKMAG.ID_KONTRAHENTA, DOKMAG.KONTRAHENT);
    filterByCounterpart(DOKMAG.KONTRAHENT, sqlText("A.ID_MAGAZYNU_DOCELOWEGO={}", DOKMAG.ID_MAGAZYNU_DOCELOWEGO));
}

// --- The document filter

void Documents::editCriteria()
{
    std::string condition = FiltrDokMag(withWindow);
    if (GLOBALRESPONSE == completed) Rows.setFilter(condition, byCriteria);
}

void Documents::chooseSavedCriteria()
{
    if (chooseSavedWarehouseCriteria()) Rows.setFilter(FiltrDokMag(silently), byCriteria);
}

// --- Documents that wait for their invoice, and blocked ones. A bare column in their conditions is the term of a partial key.

void Documents::filterByDue(Due wanted)
{
    due = lastDue = wanted;
    std::string waiting = "A.ID_DOKUMENTU_HANDLOWEGO is null and A.NUMERDH is null and A.DATA_DH_WYMAGANA and A.DATA_DH_WYMAGANA";
    Rows.setFilter(due == Due::any ? "" : waiting + sqlText(due == Due::today ? "={}" : "<{}", TODAY()), byDue);
}

void Documents::toggleDueToday() { filterByDue(due == Due::today ? Due::any : Due::today); }
void Documents::toggleOverdue() { filterByDue(due == Due::overdue ? Due::any : Due::overdue); }

void Documents::chooseBlocked()
{
    POPUPCLASS menu(*this);
    auto offer = [&](text shown, text condition) {
        menu.add(shown, [this, condition] { Rows.setFilter(condition, byBlocking); }).checked = Rows.filter(byBlocking) == condition;
    };
    offer("Pokaż wszystkie", "");
    menu.separator();
    offer("Pokaż zablokowane", "A.DOK_ZABLOKOWANY and A.DOK_ZABLOKOWANY=1");
    offer("Pokaż niezablokowane", "A.DOK_ZABLOKOWANY=0");
    menu.ASK(&FILTRBLOKADY);
}

// --- Only the marked

void Documents::showMarked()
{
    Marked.refresh();
    if (Marked.count() > 0) Marked.showOnly(true);
}

void Documents::widenForMarked()
{
    clearAll();
    Kinds.selectPlace(1);
    followKind();
}

// --- Clearing

void Documents::clearContractor() { filterByCounterpart(allContractors, ""); }
void Documents::clearDates() { Dates.clear(); }

void Documents::clearCriteria()
{
    clearWarehouseCriteria();
    Rows.setFilter("", byCriteria);
}

void Documents::clearAll()
{
    clearContractor();
    clearCriteria();
    clearDates();
    filterByDue(Due::any);
    Labels.clearFilter();
    Rows.setFilter("", byBlocking);
}

}
