// The offer of warehouse documents for an invoice must not grow with the contractor's years.
#include "bench/largedesk.hpp"
#include "dokument/invoicelinks.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/typ_dokumentu_handlowego.hpp"

namespace {
void offerIssues(benchmark::State& state, const char* whose)
{
    Desk& desk = deskFor(state);
    sample::InvoiceClerk clerk(desk.company.db);
    const ref invoice = clerk.open({.contractor = isLarge(state) ? large::bigCustomer : sample::customer});
    const auto open = [&] {
        desk.open([=] {
            DOKH.read(invoice);
            TYPDH.read(DOKH.ID_TYPU);
            DOKUMENTYMAGDOKHANDL(2);
        });
        desk.press(whose);
    };
    measure(state, open, [&] { desk.key(Key::Esc); });
    clerk.cancel(invoice);
}
ON_BOTH(offerIssues, "kontrahenta");
ON_BOTH(offerIssues, "kontrahentów płatnika");
}
