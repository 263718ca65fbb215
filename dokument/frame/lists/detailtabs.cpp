#include "dokument/frame/lists/detailtabs.hpp"
#include "dokument/orders.hpp"
#include "platform/services/vestran/settings.hpp"
#include "platform/tables/zamowienie.hpp"

namespace document_list {
namespace {

constexpr auto frontTabParameter = "nr_tab_szczegolow";
constexpr int restBeforeShowing = 10;  // hundredths of a second: a held arrow key reads no details

}

DetailTabs::DetailTabs(WINDOWMANAGER& window, Browse& documents, text table)
    : Component(window), Tables(window, documents, table), Pages(window), manager(window), documents(documents)
{
    Tables.followed = &shown;
    if (window.Request == viewRecord) Tables.request = viewRecord;
}

void DetailTabs::open()
{
    manager.remember("jest_hsplit", wanted);
    Pages.hidden = !wanted;
    Pages.bringForward(windowNumber(manager.parameters, frontTabParameter, 1));
}

void DetailTabs::close() { ZAPISZPARAMETROKNA(manager.parameters, frontTabParameter, Pages.front()); }
void DetailTabs::addTo(POPUPCLASS& menu) { menu.add("Lista szczegółów", {this, &DetailTabs::toggle}, "szczegoly"); }

void DetailTabs::toggle()
{
    wanted = !wanted;
    Pages.hidden = !wanted;
}

void DetailTabs::showSoon() { owner.timer(restBeforeShowing, {this, &DetailTabs::show}); }

void DetailTabs::show()
{
    owner.timer(0);
    documents.UpdateViewRecord();
    shown = documents.id();
    follow();
    for (Browse* list : followers) list->reload();
    Tables.Rows.reload();
}

void viewOrder(ref order)
{
    if (!order || ZAM.read(order) != 0) return;
    GLOBALREQUEST = viewRecord;
    ZAMOWIENIE_UPD();
}

}
