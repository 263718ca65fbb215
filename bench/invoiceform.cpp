// One more position on an invoice that has 499, with a discount on all of them: 16 ms at most.
#include "bench/largedesk.hpp"
#include "dokument/commercial.hpp"
#include "dokument/warehouse.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/settings.hpp"
#include "platform/tables/dokument_handlowy.hpp"

namespace {

void fiveHundredthPosition(benchmark::State& state)
{
    Desk& desk = deskFor(state);
    sample::InvoiceClerk clerk(desk.company.db);
    const ref invoice = clerk.open({.discount = -5});
    for (int line = 0; line < 499; ++line) clerk.add(invoice, {sample::screws, 1});
    desk.open([=] {
        DOKH.read(invoice);
        DOKUMENT_HANDLOWY_UPD(FormMode::resume);
    });
    const auto enter = [&] {
        desk.scan(sample::cementBarcode);
        if (desk.windows() > 1) desk.key(Key::F10);
    };
    measure(state, enter, [&] {
        if (desk.selected("Lp") != "500") throw std::logic_error("No position was added: " + desk.title() + desk.question());
        desk.key(Key::Shift + Key::Minus);
        desk.answer("Czy usunąć podświetloną pozycję", "Tak");
    });
    desk.key(Key::Esc);
    desk.answer("Czy chcesz zapisać", "Nie");
}
ON_BOTH(fiveHundredthPosition);

}
