#include "dokument/order_list/admission.hpp"
#include "dokument/frame/unapproved.hpp"
#include "dokument/orders.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/orders/reservations.hpp"
#include "platform/runtime/list.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/orderrights.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/zamowienie_v.hpp"
#include <algorithm>

namespace {

void runForm(byte request, OrderChange change = {})
{
    GLOBALREQUEST = request;
    ZAMOWIENIE_UPD(change);
}

}

bool isHeldByAnother(const ZamowienieV& order)
{
    return order.SEMAFOR && order.SEMAFOR != GLO::ID_UZYTKOWNIKA && GLO::ID_UZYTKOWNIKA != builtInAdministrator;
}

std::string heldByAnother(const ZamowienieV& order)
{
    return "Zamówienie jest w tej chwili zmieniane przez innego użytownika" + heldBy(database(), order.SEMAFOR)
           + ".|Proszę spróbować później.";
}

void fillPickersRow(Row& row, const ZamowienieV& order)
{
    const bool held = order.FLAGA_STANU > orders::abandoned ? order.SEMAFOR != GLO::ID_UZYTKOWNIKA : order.FLAGA_STANU != orders::atRest;
    if (held) std::tie(row.colour, row.selectedColour) = std::pair(rgb(0, 0, 255), rgb(0, 128, 255));
}

void openOrderForm(const ZamowienieV& order, byte request, OrderChange change)
{
    GLOBALRESPONSE = cancelled;
    if (isHeldByAnother(order)) return MSG_OSTRZEZENIE(heldByAnother(order));
    const ref id = order.ID_ZAMOWIENIA;
    if (ZAM.read(id) != 0) return;
    const bool resumed = ZAM.SEMAFOR == GLO::ID_UZYTKOWNIKA;
    runForm(request, change);
    if (!resumed || one<ref>("select SEMAFOR from ZAMOWIENIE where ID_ZAMOWIENIA={}", id)) return;
    forgetUnapproved(Unapproved::invoiceOrOrder, id);
}

void openDuplicate(ref order)
{
    GLOBALRESPONSE = cancelled;
    if (ZAM.read(order) != 0) return;
    runForm(changeRecord, {.duplicate = true});
}

void openOrder(ref id, bool toChange)
{
    if (ZAMV.read(id) != 0 || ZAM.read(id) != 0)
        return MSG_OSTRZEZENIE("Dokument nie istnieje. Mógł zostać usunięty przez innego użytkownika.");
    if (!toChange) {
        if (mayOrWarned(Action::view, DocumentFamily::order, id)) runForm(viewRecord);
    } else if (mayChangeOrder(ZAMV)) openOrderForm(ZAMV, changeRecord);
}
