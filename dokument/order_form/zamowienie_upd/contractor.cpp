#include "dokument/order_form/zamowienie_upd/contractor.hpp"
#include "dokument/frame/rating.hpp"
#include "platform/kadris/keptbuffers.hpp"
#include "platform/tables/kontrahent.hpp"
#include "zelkorin/contractors.hpp"
#include <utility>

namespace order_form {
namespace {

bool mayBeChanged()
{
    text refusal;
    if (ZAM.STAN_REALIZ == "Z") refusal = "Nie można zmienić kontrahenta dla zamówienia, które zrealizowano.";
    else if (ZAM.STAN_REALIZ == "C") refusal = "Nie można zmienić kontrahenta dla zamówienia, które częściowo zrealizowano.";
    else if (ZAM.ZALICZKA > 0)
        refusal =
            "Nie można zmienić kontrahenta dla zamówienia, z którym skojarzone są zaliczki.|Odłącz zaliczki od zamówienia i zmień kontrahenta.";
    if (!refusal.empty()) MSG_OSTRZEZENIE(refusal);
    return refusal.empty();
}

}

Contractor::Contractor(Window& window, Edit& edit, FormSlots& slots, Handler taken)
    : Component(window), edit(edit), slots(slots), taken(std::move(taken))
{
    Name.Value.onKey(Key::Enter, {this, &Contractor::entered});
    window.onKey(Key::Ctrl + Key::Alt + 'K', {this, &Contractor::showContacts});
    window.onKey(Key::Ctrl + Key::Shift + 'R', [&edit] {
        if (edit.payer) openSettlementsOf(edit.payer);
    });
}

void Contractor::show()
{
    const bool known = ZAM.ID_KONTRAHENTA > 0 && (KON.ID_KONTRAHENTA == ZAM.ID_KONTRAHENTA || !KON.read(ZAM.ID_KONTRAHENTA));
    NazwaKontrahenta = name = known ? CLIP(KON.NAZWA) : "<nieokreślony>";
    edit.payer = known && KON.ID_PLATNIKA ? KON.ID_PLATNIKA : ZAM.ID_KONTRAHENTA;
    showRating(Rating, ZAM.ID_KONTRAHENTA);
}

byte Contractor::typed()
{
    const std::string sought = CLIP(NazwaKontrahenta);
    NazwaKontrahenta = name;
    return sought.empty() || sought == name || choose(sought) ? goOn : notifyLevel;
}

// Nothing can follow before there is a contractor, so Enter asks for one.
void Contractor::entered()
{
    if (Name.Value.touched() && !Name.Value.empty()) owner.acceptTyped();
    else if (ZAM.ID_KONTRAHENTA == 0) choose();
    else owner.press(Key::Tab);
}

bool Contractor::pick(text locator)
{
    const KeptBuffers kept{ZAM};  // other orders can be opened from the list
    while (pickContractorFor(fromCustomer() ? "Sprzedaż" : "Zakup", locator)) {
        if (KON.NAZWA != "Sprzedaż detaliczna" || !settingIs("s", "RealZamSpDet", "Nie")) return true;
        MSG_OSTRZEZENIE("Nie można wybrać kontrahenta \"Sprzedaż detaliczna\" ponieważ zablokowana została możliwość realizacji zamówień "
                        "na ww. kontrahenta!");
    }
    return false;
}

bool Contractor::choose(text locator)
{
    Name.Value.update();
    NazwaKontrahenta = name;
    if (!slots.allow("WK1") || !mayBeChanged()) return false;
    const bool chosen = pick(locator), allowed = slots.allow("WK2", slotFlag("$CzyWybranoKontr", chosen)) && chosen;
    if (allowed) ZAM.ID_KONTRAHENTA = KON.ID_KONTRAHENTA;
    show();
    if (allowed) taken(owner);
    return allowed;
}

void Contractor::offerHisPrices()
{
    if (edit.hasPositions
        && settingOrAnswer("PrzelDokPoZmKontr", "Na dokumencie z wprowadzonymi pozycjami zmieniono kontrahenta.|"
                                                "Czy dla tego kontrahenta zaproponować ceny zgodnie z jego cennikiem?")
        && edit.ZapiszZmianyNaglowka() && setListPrices(TypedPrices::stay))
        edit.positionsChanged();
}

void Contractor::showContacts()
{
    if (ZAM.ID_KONTRAHENTA > 0) KONTAKT_BRW(ZAM.ID_KONTRAHENTA, ContactRole::own, ContactAccess::readOnly, name);
}

void Contractor::askForRating()
{
    COFACETEASER(ZAM.ID_KONTRAHENTA);
    showRating(Rating, ZAM.ID_KONTRAHENTA);
}

}
