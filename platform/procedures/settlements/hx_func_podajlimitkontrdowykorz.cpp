// What is left of a contractor's credit limit once a document of the given amount is issued; 0 or less = nothing.
#include "platform/procedures/common/amounts.hpp"
#include "platform/procedures/settlements/credit.hpp"
#include "platform/tables/kontrahent.hpp"

namespace {

constexpr decimal unlimited = 999999999, leastThatAllows = 0.01;
using enum Kontrahent::Blocking;

// A commercial document names its payer; a warehouse document only whom the goods go to.
decimal limitLeft(Server& db, ref contractor, ref document, int32 object, decimal amount, date day, bool issuesCount)
{
    if (credit::termsOf(db, contractor).BLOKOWANIE == blocked) return 0;
    const ref payer = object == credit::warehouseDocument ? credit::payerOf(db, contractor) : contractor;
    const credit::Terms terms = credit::termsOf(db, payer);
    if (terms.BLOKOWANIE == unblocked) return unlimited;
    if (terms.BLOKOWANIE == blocked) return 0;

    const credit::Document checked{object, document};
    const credit::Used used = credit::usedBy(db, payer, day - terms.DNI_PO_TERMINIE, checked);
    if (terms.BLOKOWANIE == whenOverdue) return used.overdue > 0 ? 0 : unlimited;
    if (terms.BLOKOWANIE == allAboveLimitOrOverdue && used.overdue > 0) return 0;
    const decimal issues = issuesCount ? credit::issuesToInvoice(db, payer, checked) : 0, paid = credit::paidBefore(db, payer, checked),
                  paidOfDocument = std::max(0.0, std::min(amount, credit::paidFor(db, payer, checked))),
                  paidOfIssues = std::max(0.0, std::min(issues, paid - paidOfDocument)),
                  onCredit = money(amount + issues - paidOfDocument - paidOfIssues),
                  left = money(terms.LIMIT_KUPIECKI - (terms.BLOKOWANIE == overdueAboveLimit ? used.overdue : used.owed) - onCredit);
    return object && paid > 0 && onCredit <= 0 ? std::max(left, leastThatAllows) : left;  // goods that are paid for need no credit
}
const ScalarFunction registered{"HX_Func_PodajLimitKontrDoWykorz", limitLeft};

}
