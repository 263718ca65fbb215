#include "platform/services/extensions/slots.hpp"
#include "dokument/warehouse/pozycja_dokumentu_magazynowego_upd/form.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/typ_dokumentu_handlowego.hpp"
#include "platform/tables/typ_dokumentu_magazynowego.hpp"
#include <fmt/format.h>

namespace position_form {
namespace {

constexpr text amount = "decimal(14,4)", word = "varchar(10)", flag = "tinyint";

// After saving and after closing a slot is only told.
bool onlyTold(text slot) { return (slot.ends_with("Z2") && !slot.ends_with("ILZ2")) || slot.ends_with("A2"); }

}

// The request's own slot, then that of any request. Each sees what the one before has changed.
bool Form::runSlots(text event)
{
    if (Request != insertRecord && Request != changeRecord) return true;
    const ref document = isCommercial() ? DOKH.ID_DOKUMENTU_HANDLOWEGO : DOKMAG.ID_DOK_MAGAZYNOWEGO;
    for (char action : {Hooks::actionOf(Request), 'A'}) {
        runningSlot = Slots.prefix + action + std::string(event);
        if (!SLOTY_SPRAWDZCZYISTNIEJEGNIAZDO(runningSlot)) continue;
        const bool allowed = Slots.runSlot(runningSlot, POZDMAG.ID_POZ_DOK_MAG, document);
        if (onlyTold(runningSlot)) continue;
        if (!allowed) return false;
        amounts.takeStoredPrice();
        recompute();
    }
    return true;
}

void Form::lend(SlotVariables& slot, text name, text sqlType, Field field) const
{
    if (onlyTold(runningSlot)) slot.give(name, sqlType, field.value());
    else slot.share(name, sqlType, field);
}

void Form::publish(SlotVariables& slot)
{
    publishDocument(slot);
    publishAmounts(slot);
    slot.give("$RodzajPozycjiDokMag", "char(1)", POZDMAG.RODZAJ_POZYCJI);
    slot.give("$RodzajZdarzenia", flag, Request);
    slot.give("$IdPozycjiDostawy", "numeric", call.chosen.delivery);
    slot.give("$IdArtykulu", "numeric", POZDMAG.ID_ARTYKULU ? POZDMAG.ID_ARTYKULU : ART.ID_ARTYKULU);
    slot.give("$RodzajArtykulu", word, POZDMAG.ID_ARTYKULU ? text(POZDMAG.RODZAJ_ARTYKULU) : text(ART.RODZAJ));
    lend(slot, "$IstatKodCN", word, POZDMAG.I_KOD_CN);
    lend(slot, "$NrSerii", "varchar(50)", POZDMAG.NR_SERII);
    lend(slot, "$BlokujZmianeRabatuNaForm", flag, BlokujZmianeRabatuNaForm);
    for (int number = 1; std::string & value : PozycjaPole) lend(slot, fmt::format("$PozycjaPole{:02}", number++), "varchar(100)", value);
    if (!onlyTold(runningSlot)) return;
    const char action = runningSlot[Slots.prefix.size()];
    if (action != 'P') slot.give("$CzyDodano", flag, PozycjaZapisana && adding());
    if (action != 'D') slot.give("$CzyPoprawiono", flag, PozycjaZapisana && !adding());
}

void Form::publishAmounts(SlotVariables& slot)
{
    lend(slot, "$Jednostka", word, POZDMAG.JEDNOSTKA);
    lend(slot, "$PrzelicznikJednostki", amount, POZDMAG.PRZELICZNIK);
    lend(slot, "$KodVat", word, POZDMAG.KOD_VAT);
    lend(slot, "$Rabat1", amount, POZDMAG.RABAT);
    lend(slot, "$Rabat2", amount, POZDMAG.RABAT2);
    lend(slot, "$Ilosc", amount, amounts.ILOSC);
    lend(slot, "$IleJednMag", amount, POZDMAG.ILOSC);
    if (runningSlot.ends_with("PILZ2") || runningSlot.ends_with("AILZ2")) slot.give("$PoprzedniaIlosc", amount, PoprzedniaIlosc);
    lend(slot, "$CenaNettoPLN", amount, POZDMAG.CENA_NETTO);
    lend(slot, "$CenaBruttoPLN", amount, POZDMAG.CENA_BRUTTO);
    lend(slot, "$CenaNettoWal", amount, POZDMAG.CENA_NETTO_WAL);
    lend(slot, "$CenaBruttoWal", amount, POZDMAG.CENA_BRUTTO_WAL);
    slot.give("$WartoscNettoPLN", amount, amounts.WartoscNettoPLN);
    slot.give("$WartoscBruttoPLN", amount, amounts.WartoscBruttoPLN);
    slot.give("$WartoscNettoWal", amount, amounts.WAR_NETTO);
    slot.give("$WartoscBruttoWal", amount, amounts.WAR_BRUTTO);
}

void Form::publishDocument(SlotVariables& slot) const
{
    slot.give("$RodzajDokMag", word, DOKMAG.RODZAJ_DOKUMENTU);
    slot.give("$Brutto_Netto", word, DOKMAG.BRUTTO_NETTO);
    slot.give("$SymbolWal", word, call.SymbolWaluty);
    slot.give("$PrzelicznikWaluty", amount, call.KursWaluty);
    slot.give("$TrybRejestracji", flag, DOKMAG.TRYBREJESTRACJI);
    slot.give("$KorektaDokumentu", flag, call.KorektaDokumentu);
    const std::string signature = CLIP(TYPDMAG.SYGNATURA);
    if (POZDMAG.POZ_KOREKTY != 1) slot.give("$TypDokMagazynowego", word, signature);
    else if (signature == "SU" || signature == "ZU") slot.give("$TypDokMagazynowego", word, signature + "k");
    else if (documentIs("WZ") || documentIs("PZ")) slot.give("$TypDokMagazynowego", word, CLIP(DOKMAG.RODZAJ_DOKUMENTU) + "k");
    if (!isCommercial()) return slot.give("$DataDokMagazynowego", "int", DOKMAG.DATA);
    slot.give("$TypDokHandlowego", word, TYPDH.SYGNATURA);
    slot.give("$DataDokHandlowego", "int", DOKH.DATA_WYSTAWIENIA);
}

void Form::editSlots() { EDYTUJSLOTY(isCommercial() ? "POZ_DOKHAN" : "POZ_DOKMAG", Slots.prefix); }

}
