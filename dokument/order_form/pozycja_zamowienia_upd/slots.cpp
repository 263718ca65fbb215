#include "dokument/order_form/pozycja_zamowienia_upd/slots.hpp"
#include <algorithm>
#include <fmt/format.h>

namespace order_form {
namespace {
constexpr text amount = "decimal(14,4)", word = "varchar(10)", flag = "tinyint";
}

void publishOrderOfPosition(SlotVariables& slot, byte request)
{
    slot.give("$RodzajZam", word, ZAM.TYP);
    slot.give("$Brutto_Netto", word, ZAM.OBLICZANIE_WG_CEN);
    slot.give("$SymbolWal", word, ZAM.SYM_WAL);
    slot.give("$IdArtykulu", "numeric", ART.ID_ARTYKULU);
    slot.give("$TrybRejestracji", flag, ZAM.TRYBREJESTRACJI);
    slot.give("$DataZamowienia", "int", ZAM.DATA);
    slot.give("$RodzajZdarzenia", flag, request);
}

PositionSlots::PositionSlots(Window& window, Draft& draft, bool scanned)
    : draft(draft), mode(scanned          ? FormMode::view
                         : draft.adding() ? FormMode::create
                                          : FormMode::change),
      slots(window, {.prefix = "XGZP",
                     .positionContext = MarkKind::orderPositions,
                     .document = ZAM.ID_ZAMOWIENIA,
                     .mode = mode,
                     .publish = {this, &PositionSlots::publish},
                     .takeBack = {this, &PositionSlots::takeBack}})
{}

bool PositionSlots::allow(text event)
{
    onlyTold = false;
    return std::ranges::all_of(slots.codes(event),
                               [&](text code) { return slots.runForPosition(code, POZZ.ID_POZYCJI_ZAMOWIENIA, orderId()); });
}

void PositionSlots::tell(text event, bool stored)
{
    onlyTold = true;
    for (const auto& code : slots.codes(event))
        slots.runForPosition(code, POZZ.ID_POZYCJI_ZAMOWIENIA, orderId(), [&](SlotVariables& slot) {
            if (!code.starts_with("XGZPP")) slot.give("$CzyDodano", flag, stored && draft.adding());
            if (!code.starts_with("XGZPD")) slot.give("$CzyPoprawiono", flag, stored && !draft.adding());
        });
}

void PositionSlots::lend(SlotVariables& slot, text name, text sqlType, Field field)
{
    slot.share(name, sqlType, onlyTold ? Field(discarded.emplace_back(textOf(field.value()))) : field);
}

std::array<decimal, 4> PositionSlots::storedPrices()
{
    return {POZZ.CENA_NETTO, POZZ.CENA_BRUTTO, POZZ.CENA_NETTO_WAL, POZZ.CENA_BRUTTO_WAL};
}

void PositionSlots::publish(SlotVariables& slot)
{
    pricesBefore = storedPrices();
    discarded.clear();
    publishOrderOfPosition(slot, byte(mode));
    slot.give("$PrzelicznikJednostki", amount, POZZ.PRZELICZNIK);
    slot.give("$PrzelicznikWaluty", amount, draft.terms.rate);
    slot.give("$IleJednMag", amount, POZZ.ZAMOWIONO);
    slot.give("$WartoscNettoPLN", amount, draft.WART_NETTO);
    slot.give("$WartoscBruttoPLN", amount, draft.WART_BRUTTO);
    slot.give("$IdDostawyRezerwacji", "numeric", draft.chosen.delivery);
    slot.give("$TerminRealizacji", "int", ZAM.DATA_REALIZACJI);
    lend(slot, "$KodVat", word, POZZ.KOD_VAT);
    lend(slot, "$Rabat1", amount, POZZ.NARZUT);
    lend(slot, "$Zamowiono", amount, draft.ordered);
    lend(slot, "$DoRezerwacji", amount, draft.toReserve);
    lend(slot, "$CenaNettoPLN", amount, POZZ.CENA_NETTO);
    lend(slot, "$CenaBruttoPLN", amount, POZZ.CENA_BRUTTO);
    lend(slot, "$CenaNettoWal", amount, POZZ.CENA_NETTO_WAL);
    lend(slot, "$CenaBruttoWal", amount, POZZ.CENA_BRUTTO_WAL);
    lend(slot, "$Jednostka", word, POZZ.JEDNOSTKA);
    lend(slot, "$BlokujZmianeRabatuNaForm", flag, draft.discountLocked);
    int number = 0;
    for (std::string& value : draft.fields) {
        const auto name = fmt::format("$ZamPole{:02}", ++number);
        if (slots.running().ends_with("O1")) slot.give(name, "varchar(100)", value);
        else lend(slot, name, "varchar(100)", value);
    }
}

void PositionSlots::takeBack()
{
    if (onlyTold) return;
    if (storedPrices() != pricesBefore) {
        draft.takeStoredPrice();
        draft.notePriceByHand();
    }
    draft.compute();
}

}
