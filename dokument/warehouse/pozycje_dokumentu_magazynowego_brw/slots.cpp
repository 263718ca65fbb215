// The extension slots: "XGMO", then D while adding or P while changing, then the event. The slot with A follows either.
#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/form.hpp"
#include "platform/tables/kontrahent.hpp"
#include <fmt/format.h>

namespace warehouse_form {

Hooks::Variables flag(text name, bool value)
{
    return [name, value](SlotVariables& slot) { slot.give(name, "tinyint", value); };
}

void Form::publish(SlotVariables& slot)
{
    slot.give("$RodzajDokMag", "varchar(10)", TYPDMAG.SYGNATURA);
    slot.give("$Brutto_Netto", "varchar(10)", DOKMAG.BRUTTO_NETTO);
    slot.give("$RodzajZdarzenia", "tinyint", mode);
    slot.give("$TrybRejestracji", "int", MP_ODLOZONY ? Registration::deferred : Registration::ordinary);
    slot.share("$DataDokMag", "int", DOKMAG.DATA);
    slot.give("$WartoscNettoPLN", "decimal(14,4)", DOKMAG.WARTOSC_NETTO);
    slot.give("$WartoscBruttoPLN", "decimal(14,4)", DOKMAG.WARTOSC_BRUTTO);
    slot.give("$IdKontrahenta", "numeric", DOKMAG.ID_KONTRAHENTA);
    slot.give("$WyborIdKontrahenta", "numeric", KON.ID_KONTRAHENTA);
    slot.give("$IdMagDocelowego", "numeric", DOKMAG.ID_MAGAZYNU_DOCELOWEGO);
    slot.give("$IdMagazynu", "numeric", DOKMAG.ID_MAGAZYNU);
    slot.give("$IdPracownika", "numeric", DOKMAG.ID_PRACOWNIKA);
    for (std::size_t i = 0; i < additionalFields.size(); ++i)
        slot.share(fmt::format("$DokMagPole{:02}", i + 1), "varchar(100)", additionalFields[i]);
    slot.share("$OdswiezListePozycji", "tinyint", refreshAsked);
    slot.share("$TrybPracyCzytnika", "tinyint", Reader.mode);
    slot.share("$BlokujZmianeTrybuCzytnika", "tinyint", readerLocked);
}

std::vector<std::string> Form::slotCodes(text event) const
{
    if (viewing()) return {};
    return {(adding() ? "XGMOD" : "XGMOP") + std::string(event), "XGMOA" + std::string(event)};
}

bool Form::runSlot(Hooks& hooks, text code, ref id, ref id2, const Hooks::Variables& more)
{
    const int readerBefore = Reader.mode;
    refreshAsked = 0;
    const bool allowed = hooks.runSlot(code, id, id2, more);
    if (Reader.mode < 0 || Reader.mode >= readerModes) Reader.mode = readerBefore;
    if (refreshAsked == 1) refreshPositions();
    return allowed;
}

// The first refusal ends the run.
bool Form::slotsAllow(text event, const Hooks::Variables& more)
{
    return std::ranges::all_of(slotCodes(event), [&](text code) { return runSlot(Slots, code, documentId(), documentId(), more); });
}

// For events that nobody can refuse any more.
void Form::tellSlots(text event, ref id2, const Hooks::Variables& more)
{
    for (const auto& code : slotCodes(event)) runSlot(Slots, code, documentId(), id2, more);
}

void Form::runTypeSlots()
{
    byte forced = deferralForced;
    auto variables = [&](SlotVariables& slot) { slot.share("$WymuszajDokOdlozony", "tinyint", forced); };
    runSlot(Slots, "XGMODT2", documentId(), documentId(), variables);
    if (forced == 1 && (documentIs("PZ") || documentIs("MW"))) MP_ODLOZONY = deferralForced = 1;
    runSlot(Slots, "XGMOAT2", documentId(), documentId());
}

void Form::runOutcomeSlots(text event, bool succeeded)
{
    const auto codes = slotCodes(event);
    runSlot(Slots, codes.front(), documentId(), documentId(), flag(adding() ? "$CzyDodano" : "$CzyPoprawiono", succeeded));
    auto both = [&](SlotVariables& slot) {
        slot.give("$CzyDodano", "tinyint", succeeded && adding());
        slot.give("$CzyPoprawiono", "tinyint", succeeded && !adding());
    };
    runSlot(Slots, codes.back(), documentId(), documentId(), both);
}

}
