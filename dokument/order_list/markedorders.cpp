#include "dokument/order_list/markedorders.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"

// An order that is refused need not keep the others from being done.
bool forMarkedOrders(text title, const std::function<std::string(ref)>& callFor, text sequence)
{
    const auto orders = rows<ref, std::string>("select ID_ZAMOWIENIA, NUMER from ZAMOWIENIE where ID_ZAMOWIENIA in ("
                                               + markedSelect(MarkKind::orders) + ") order by " + std::string(sequence));
    if (orders.failed) MSG_OSTRZEZENIE(FILEERRORMSG());
    bool all = !orders.failed;
    PleaseWait wait(title, "Proszę czekać ...", true);
    for (std::int64_t done = 0; const auto& [order, number] : orders) {
        const std::string named = "Zamówienie nr " + CLIP(number);
        if (!wait.step(done++, std::ssize(orders), named)) return false;
        if (runSql(callFor(order))) {
            ODZNACZSQL(MarkKind::orders, order);
            continue;
        }
        all = false;
        const std::string failure = named + ":|" + FILEERRORMSG();
        if (done == std::ssize(orders)) MSG_OSTRZEZENIE(failure);
        else if (!confirmed(failure + "|Czy kontynuować z pozostałymi zamówieniami?")) break;
    }
    return all;
}
