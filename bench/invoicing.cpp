// The database side of an invoice, on the sample company and on the large one.
#include "bench/largedesk.hpp"
#include "platform/sample/invoices.hpp"

namespace {
ref entered(benchmark::State& state, sample::InvoiceClerk& clerk, int positions)
{
    const bool isBig = isLarge(state);
    const ref id = clerk.open({.contractor = isBig ? large::bigCustomer : sample::customer, .paymentForm = "gotówka"});
    for (int n = 0; n < positions; ++n) clerk.add(id, {isBig ? large::stockedArticle(n) : sample::screws});
    return id;
}

void approveHundredWithPayment(benchmark::State& state)
{
    sample::InvoiceClerk clerk(deskFor(state).company.db);
    ref id = entered(state, clerk, 100);
    measure(
        state, [&] { clerk.approve(id); }, [&] { clerk.remove(id), id = entered(state, clerk, 100); });
    clerk.cancel(id);
}
ON_BOTH(approveHundredWithPayment);

void sumFiveHundred(benchmark::State& state)
{
    Server& db = deskFor(state).company.db;
    sample::InvoiceClerk clerk(db);
    const ref id = entered(state, clerk, 500);
    measure(
        state, [&] { db.call("QZ_SumujDokumentHandlowy", id, "s", "Netto", 1); }, [] {});
    clerk.cancel(id);
}
ON_BOTH(sumFiveHundred);
}
