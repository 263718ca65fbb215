#include "dokument/order_list/markedorders.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"

// An order that is refused need not keep the others from being done.
bool forMarkedOrders(text title, const std::function<std::string(ref)>& callFor, text sequence)
{
    const auto orders = tryRows<ref, std::string>("select ID_ZAMOWIENIA, NUMER from ZAMOWIENIE where ID_ZAMOWIENIA in ("
                                                  + markedSelect(MarkKind::orders) + ") order by " + std::string(sequence));
    if (orders.failed) MSG_OSTRZEZENIE(FILEERRORMSG());
    std::vector<ref> done;
    PleaseWait wait(title, "Proszę czekać ...", true);
    for (std::int64_t begun = 0; const auto& [order, number] : orders) {
        const std::string named = "Zamówienie nr " + CLIP(number);
        if (!wait.step(begun++, std::ssize(orders), named)) break;
        if (runSql(callFor(order))) {
            done.push_back(order);
            continue;
        }
        const std::string failure = named + ":|" + FILEERRORMSG();
        if (begun == std::ssize(orders)) MSG_OSTRZEZENIE(failure);
        else if (!confirmed(failure + "|Czy kontynuować z pozostałymi zamówieniami?")) break;
    }
    if (!orders.failed && done.size() == orders.size()) return true;
    for (ref order : done) ODZNACZSQL(MarkKind::orders, order);
    return false;
}
