#include "dokument/order_list/zamowienie_brw/realizing.hpp"
#include "dokument/commercial.hpp"
#include "dokument/order_list/admission.hpp"
#include "dokument/orders.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/orders/reservations.hpp"
#include "platform/procedures/rights/rights.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"

namespace order_list {
namespace {

// Empty = nothing stands in the way.
std::string objectionTo(const ZamowienieV& order)
{
    if (order.STAN_REALIZ == "Z") return "Zamówienie jest już całkowicie zrealizowane!";
    if (isHeldByAnother(order)) return heldByAnother(order);
    if (order.SEMAFOR) return "Zamówienie jest zablokowane" + heldBy(database(), order.SEMAFOR) + " - nie można wykonać realizacji!";
    switch (order.TRYBREJESTRACJI) {
    case orders::buffer: {
        constexpr text waits =
            "Nie można realizować zamówień będących w buforze!|Proszę przenieść zamówienie z bufora do głównego rejestru.";
        return may("BuforZamPrzen") ? std::string(waits) : withMissingRight(waits, "BuforZamPrzen");
    }
    case orders::cancelled: return "Nie można realizować zamówień anulowanych!";
    case orders::closed: return "Nie można realizować zamówień zamkniętych!";
    default: return "";
    }
}

// The warning of a blocked contractor is shown too: it may say why.
bool tradesWith(ref contractor)
{
    constexpr byte ofContractor = 2;
    const auto found = tryRows<bool, bool>("select ZABLOKOWANY, POKAZUJ_OSTRZEZENIE from KONTRAHENT where ID_KONTRAHENTA={}", contractor);
    if (found.failed) MSG_OSTRZEZENIE(FILEERRORMSG());
    if (found.empty()) return !found.failed;
    const auto [blocked, warns] = found[0];
    if (blocked) MSG_OSTRZEZENIE("Nie można realizować zamówień dla kontrahenta, któremu zablokowano obrót magazynowy!");
    return (!warns || OSTRZEZENIE(ofContractor, contractor)) && !blocked;
}

ref FakturaZaliczkowaZamowienia(ref order)
{
    return one<ref>(
        "select dh.ID_FZAL_ORG from POZYCJA_ZAMOWIENIA pz"
        " cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO pdm on pdm.ID_POZ_ZAM_ZAL=pz.ID_POZYCJI_ZAMOWIENIA"
        " cross join DOKUMENT_HANDLOWY dh on dh.ID_DOKUMENTU_HANDLOWEGO=pdm.ID_DOK_HANDLOWEGO where pz.ID_ZAMOWIENIA={} limit 1",
        order);
}

}

bool canBeRealized(const ZamowienieV& order)
{
    const std::string objection = objectionTo(order);
    if (!objection.empty()) MSG_OSTRZEZENIE(objection);
    return objection.empty() && tradesWith(order.ID_KONTRAHENTA);
}

void realize(ZamowienieV order, Into target, Type type)
{
    if (!canBeRealized(order)) return;
    const ref chain = target == Into::commercialDocument ? FakturaZaliczkowaZamowienia(order.ID_ZAMOWIENIA) : ref();
    if (chain && confirmed("Zamówienie jest powiązane z fakturą zaliczkową. Czy chcesz zobaczyć lub wystawić kolejną fakturę zaliczkową?"))
        return FZAL_BRW(chain);

    const OrderToRealize chosen{.id = order.ID_ZAMOWIENIA,
                                .contractor = order.ID_KONTRAHENTA,
                                .account = order.ID_RACHUNKU,
                                .as = RealizedAs(byte(order.TYPNUM)),
                                .number = CLIP(order.NUMER)};
    const bool usualType = type == Type::usual;
    if (target == Into::warehouseDocument) Wybierz_typ_dokumentu_magazynowego_brw(chosen, usualType);
    else Wybierz_typ_dokumentu_handlowego_brw(chosen, usualType);
}

}
