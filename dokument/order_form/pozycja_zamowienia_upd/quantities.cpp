#include "dokument/order_form/pozycja_zamowienia_upd/fields.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/tables/jednostka.hpp"
#include "platform/values/wholeunits.hpp"

namespace order_form {
using position_calls::pictureOfUnits;

Quantities::Quantities(WINDOWMANAGER& window, Draft& draft, Handler entered)
    : Component(window), window(window), draft(draft), entered(std::move(entered))
{}

void Quantities::open()
{
    const bool mayReserve = may("RezTowZam");
    ToReserve.hidden = !draft.reserves();
    ToReserve.disabled = reservesAutomatically() || !mayReserve;
    if (draft.reserves() && !mayReserve) Ordered.tip = "Brak uprawnień na rezerwację towaru!";
    InStorageUnits.skipped = !settingIs("u", "OmijajIloscJedMag", "Nie");
    InStorageUnits.picture = pictureOfUnits(draft.storageDivisible);
}

void Quantities::prepare() { Ordered.picture = ToReserve.picture = pictureOfUnits(draft.divisible || !isWhole(draft.ordered)); }

byte Quantities::takeOrdered()
{
    draft.compute();
    return entered(owner) ? notifyLevel : check();
}

byte Quantities::takeInStorageUnits()
{
    draft.takeStorageQuantity();
    return check();
}

void Quantities::chooseUnit()
{
    if (owner.acceptTyped()) return;
    WYBIERZJEDNOSTKEARTYKULU(ART.ID_ARTYKULU, ART.ID_JEDNOSTKI, draft.goods().ordered, draft.ordered, POZZ.PRZELICZNIK, POZZ.JEDNOSTKA);
    if (GLOBALRESPONSE == completed) draft.takeUnit(JED.SKROT, JED.PRZELICZNIK, JED.PODZIELNA);
    owner.select(Ordered);
}

byte Quantities::check()
{
    if (!draft.storageDivisible && !isWhole(POZZ.ZAMOWIONO))
        return window.refuse("Na pozycję nie można wprowadzić ułamkowej ilości asortymentu, ponieważ podstawowa jednostka magazynowania "
                                 + CLIP(draft.storageUnit) + " jest niepodzielna!",
                             Ordered);
    if (draft.ordered <= 0) return window.refuse("Ilość zamówiono musi być większa niż 0.|Wprowadź poprawną wartość!", Ordered);
    if (POZZ.ZAMOWIONO < POZZ.ZREALIZOWANO) {
        draft.orderInstead(POZZ.ZREALIZOWANO);
        return window.refuse("Ilość zamówiono nie może być mniejsza niż już zrealizowana!", Ordered);
    }
    if (POZZ.ZAMOWIONO >= Decimal<6>(POZZ.DO_REZERWACJI + POZZ.ZREALIZOWANO)) return goOn;
    draft.orderInstead(POZZ.ZAMOWIONO);
    return window.refuse("Ilość zamówiono nie może być mniejsza niż ilość do rezerwacji|powiększona o wartość zrealizowaną!|"
                         "Ilość do rezerwacji zostanie zmniejszona do wartości maksymalnie możliwej.",
                         ToReserve.usable() ? ToReserve : Ordered);
}

}
