// How much was sold and bought: the filter of commercial documents, then the totals of those that pass it.
#include "dokument/filters.hpp"
#include "dokument/frame.hpp"
#include "host/core/windows/windows.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/conditions.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/rights.hpp"
#include "platform/tables/states.hpp"

void showCommercialTotals()
{
    if (!mayOrWarned("SumDokHandl")) return;
    const std::string criteria = filterOfCommercialTotals();
    if (GLOBALRESPONSE != completed) return;

    // Ordinary, advance and deferred documents count; templates and those still being added do not.
    Conditions counted;
    counted.equals("A.ID_FIRMY", GLO::ID_FIRMY)
        .add("A." + std::string(Registration::isRegistered))
        .add("A.FLAGA_STANU<>{}", EditState::added)
        .add(FILTRUPRAWTYLKOWGLISTZAZN("OKontr", 1))
        .add(invoiceAccess())
        .add(criteria);
    PARAMETRYRPORTUG = {};
    PARAMETRYRPORTUG.FILTR = "+" + counted.sql();
    Suma_DokHandl(0);
}
