// What the extension slots of the form see and may change.
#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/form.hpp"
#include "platform/tables/kontrahent.hpp"
#include <fmt/format.h>

namespace warehouse_form {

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
    Reader.Mode.publish(slot);
}

void Form::runTypeSlots()
{
    byte forced = deferralForced;
    auto variables = [&](SlotVariables& slot) { slot.share("$WymuszajDokOdlozony", "tinyint", forced); };
    Slots.run("XGMODT2", variables);
    if (forced == 1 && (documentIs("PZ") || documentIs("MW"))) MP_ODLOZONY = deferralForced = 1;
    Slots.run("XGMOAT2");
}

}
