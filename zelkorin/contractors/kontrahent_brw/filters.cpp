// Setting and clearing the user's filters.
#include "platform/services/vestran/filters.hpp"
#include "platform/services/vestran/messages.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/contractors/kontrahent_brw/window.hpp"

namespace contractor_list {
namespace {

constexpr byte loadFilter = 14;  // request

}

void Contractors::applyCriteria(text condition)
{
    Rows.setFilter(condition, byCriteria);
    Rows.first();
}

void Contractors::editCriteria()
{
    select(Rows);
    std::string condition = FILTRKONTRAHENTA();
    if (GLOBALRESPONSE == completed) applyCriteria(condition);
}

void Contractors::loadCriteria()
{
    select(Rows);
    GLOBALREQUEST = loadFilter;
    LISTAFILTROWAPLIKACJI_BRW(contractorListKey, FK);
    if (GLOBALRESPONSE == completed) applyCriteria(BUDUJFILTRKONTRAHENTA());
}

void Contractors::clearCriteria()
{
    FK = {};
    applyCriteria("");
    select(Rows);
}

// The tree and "only the marked" stay.
void Contractors::clearAll()
{
    Labels.clearFilter();
    Rows.search("");
    if (Sort.Search.hasFocus()) Sort.Search.revert();
    clearCriteria();
}

void Contractors::clearMenu()
{
    POPUPCLASS menu(*this);
    menu.add("Kasuj wszystkie filtry <Ctrl+F10>", &Contractors::clearAll);
    menu.separator();
    menu.add("Kasuj filtr kontrahenta <Ctrl+F8>", &Contractors::clearCriteria);
    menu.ASK(&FILTRDROP);
}

void Contractors::switchMarkedOnly()
{
    if (anyMarked()) Marked.showOnly(!Marked.showsOnly());
    else MSG_INFORMACJA("Brak zaznaczonych kontrahentów.");
}

void Contractors::widenForMarked()
{
    Groups.widen();
    clearAll();
}

}
