#include "dokument/order_form/pozycja_zamowienia_upd/form.hpp"
#include "kontrahent/buffer.hpp"
#include "platform/common/production.hpp"
#include "platform/procedures/orders/calls.hpp"
#include "platform/services/additionalfields.hpp"

namespace order_form {

constexpr ref anyDelivery = -1;  // in the call

void PositionForm::save()
{
    if (!acceptTyped() && valid() && ZapiszPozycjeZamowienia()) finish(completed);
}

bool PositionForm::valid()
{
    if (Quantity.check() || Price.check() || (fromCustomer() && !PrognozaMarzyPozycjiFunc(forecast()))) return false;
    if (KLASYFIKATORY_WALIDUJ(positionTable, draft.fields)) {
        editFields();
        if (!way.atOnce || KLASYFIKATORY_WALIDUJ(positionTable, draft.fields)) return false;
    }
    const ref id = POZZ.ID_POZYCJI_ZAMOWIENIA;
    const decimal more = POZZ.ZAMOWIONO - draft.opened.ZAMOWIONO;
    if (id && more != 0 && one<bool>("select top 1 1 from KOD_EGZEMPLARZA where ID_POZYCJI_ZAMOWIENIA={}", id))
        KODY_EGZEMPLARZOWE_BRW(id, CodesOf::orderPosition, request(), int32(std::lround(more)));
    if (!POZZ.ID_WARIANTU || ART.RODZAJ != "Produkt"
        || one<bool>("select top 1 1 from DEFINICJA_PRODUKTU where ID_WARIANTU={}", POZZ.ID_WARIANTU))
        return true;
    MSG_OSTRZEZENIE("Definicja wybranego wariantu produktu nie zawiera składników! Proszę zmienić wariant produktu.");
    if (!way.atOnce) chooseVariant();
    return false;
}

// What fails after the position itself is stored is told, and undoes nothing.
bool PositionForm::ZapiszPozycjeZamowienia()
{
    const auto gross = [&] { return draft.inBase(draft.WART_BRUTTO); };
    if (fromCustomer() && !inBuffer() && !limitLifted
        && !KontrolaLimituKupieckiegoKwoty(DocumentFamily::order, limitLifted, gross(), draft.grossAtOpening))
        return false;
    if (!slots.allow("Z1") || orderedProduction()) return false;
    const bool stored = send();
    const ref id = POZZ.ID_POZYCJI_ZAMOWIENIA;
    if (stored && draft.fields != draft.fieldsAtOpening) KLASYFIKATORY_ZAPISZ(positionTable, positionKey, id, draft.fields);
    slots.tell("Z2", stored);
    if (!stored) return false;
    if (draft.chosen.delivery && !draft.chosen.instanceCode.empty())
        runOrWarn("call HX_PowiazKodEgzRozch({},{},{})", DocumentFamily::order, id, draft.chosen.instanceCode);
    if (fromCustomer()) PozostalyLimitKupiecki[DocumentFamily::order] -= gross() - draft.grossAtOpening;
    return true;
}

// What is missing is ordered once: the user sees what is available now, and saves again.
bool PositionForm::orderedProduction()
{
    if (way.scanned || !fromCustomer() || !startsWith(ART.RODZAJ, "P") || !settingIs("s", "AutoZlecZam")) return false;
    const Decimal<6> missing = POZZ.DO_REZERWACJI - POZZ.ZAREZERWOWANO - STAN
                               - madeAlready(orderId(), POZZ.ID_ARTYKULU, POZZ.ID_WARIANTU, POZZ.ID_POZYCJI_ZAMOWIENIA);
    if (missing <= 0) return false;
    REALIZUJZLECENIEWTLE(POZZ.ID_ARTYKULU, missing, POZZ.ID_WARIANTU, ZAM.ID_KONTRAHENTA, orderId());
    ART.read(POZZ.ID_ARTYKULU);
    STAN = position_calls::availableQuantity();
    select(Quantity.ToReserve.usable() ? Quantity.ToReserve : Quantity.Ordered);
    return !way.atOnce;
}

bool PositionForm::send()
{
    if (!draft.adding()) {
        auto changing = storing<WU_PoprawPozycjeZamowienia>(POZZ);
        changing.delivery = POZZ.ID_POZ_DOSTAWY ? POZZ.ID_POZ_DOSTAWY : anyDelivery;
        return runOrWarn(call(changing));
    }
    auto adding = storing<WU_DodajPozycjeZamowienia>(POZZ);
    adding.registration = ZAM.TRYBREJESTRACJI;
    adding.delivery = POZZ.ID_POZ_DOSTAWY;
    POZZ.ID_POZYCJI_ZAMOWIENIA = tryOne<ref>(call(adding)).value_or(ref());
    return POZZ.ID_POZYCJI_ZAMOWIENIA > 0 || !refuse(FILEERRORMSG());
}

}
