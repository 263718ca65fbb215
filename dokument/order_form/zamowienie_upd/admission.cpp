// What happens before the form: rights, the lock, present prices, and the deletion, which needs no window.
#include "dokument/order_form/zamowienie_upd/form.hpp"
#include "dokument/orders.hpp"
#include "dokument/payments.hpp"
#include "platform/services/command.hpp"
#include "platform/services/desktop.hpp"
#include "platform/services/extensions/slots.hpp"
#include <utility>

namespace order_form {
namespace {

bool takePresentPrices()
{
    if (!setListPrices(TypedPrices::follow)) return false;
    const auto slot = CLIP(SLOTY_PODAJKODGNIAZDAOPERACJIDODATKOWEJ("XGZL", "ZAM_BRW", "1111_000_CENAKTZAM", "Po"));
    if (slot.empty()) return true;
    SLOTY_RUN(slot, orderId(), MarkKind::orders);
    SLOTY_KASUJZMIENNEGNIAZDA(slot);
    return true;
}

// Whether the order is resumed is told by its row, which may be newer than the caller's knowledge.
std::optional<Opening> lockForChange(OrderChange change)
{
    const bool resumed = isEditing(FormMode(ZAM.FLAGA_STANU));
    const bool mayChange = may("EZam");
    Opening opening{.mode = resumed ? FormMode(ZAM.FLAGA_STANU) : FormMode::change, .asked = FormMode::change, .resumed = resumed};
    const bool repricing = change.atPresentPrices && fromCustomer() && !resumed && mayChange;
    if (repricing && !surely("Czy zmienić ceny na pozycjach zamówienia nr " + CLIP(ZAM.NUMER) + " na aktualne z cennika?")) return {};
    if (!runOrWarn("call WU_UstawBlokadeNaZamowieniu({},{},{},{})", orderId(), GLO::ID_UZYTKOWNIKA, FormMode::change, change.whileRealized))
        return {};
    if (!resumed && ZAM.AUTO_REZERWACJA == Zamowienie::automatic) reserveEverything();
    opening.repriced = repricing && takePresentPrices();
    ZAM.read(orderId());
    return opening;
}

bool carryOut(byte request, OrderChange change)
{
    const auto shown = [](const Opening& opening) { return Form{opening}.Run() == completed; };
    if (request == insertRecord) {
        if (may("DZam", 0, orderType(Zamowienie::fromCustomer)) || may("DZam", 0, orderType(Zamowienie::toSupplier)))
            return shown({.mode = FormMode::create, .asked = FormMode::create, .added = change.added});
        return refused(withMissingRight("Brak uprawnień na dodawanie zamówień!", "DZam"));
    }
    if (ZAM.read(orderId())) return refused("Nie znaleziono zamówienia. Mogło zostać usunięte przez innego użytkownika!");
    if (request != changeRecord && request != deleteRecord) return shown({FormMode::view, FormMode::view});
    if (ISKOO(orderId(), openInForm)) return refused("Zamówienie jest modyfikowane w innym oknie programu!");
    if (request == deleteRecord)
        return surely("Czy na pewno chcesz usunąć zamówienie nr " + CLIP(ZAM.NUMER) + " ?"
                      + advancesThatStay(sqlText("A.ID_ZAMOWIENIA={}", orderId())))
               && deleteOrder();
    auto opening = lockForChange(change);
    if (opening) opening->duplicated = change.duplicate;
    return opening && shown(*opening);
}

}

bool deleteOrder()
{
    return runOrWarn("call WU_KasujZamowienie({},{},{},{},{},{},{})", orderId(), ZAM.ID_FIRMY, ZAM.ID_MAGAZYNU, ZAM.DATA, ZAM.TYP,
                     ZAM.AUTONUMER, GLO::ID_UZYTKOWNIKA);
}

}

void ZAMOWIENIE_UPD(OrderChange change)
{
    GLOBALRESPONSE = order_form::carryOut(std::exchange(GLOBALREQUEST, 0), change) ? completed : cancelled;
}

void ZAMOWIENIE_UPD_TRYB(byte mode) { ZAMOWIENIE_UPD({.whileRealized = mode == 1}); }
