// Every way out passes here; all but Zapisz take the edit back on the server.
#include "dokument/orders.hpp"
#include "dokument/retail.hpp"
#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/form.hpp"

namespace warehouse_form {

void Form::leave()
{
    RELZAM = {};
    cancels();
}

byte Form::TakeCloseEvent()
{
    if (Response == completed) {
        if (positionsChanged && (documentIs("WZ") || documentIs("MW")) && settingIs("s", "OpakowaniaPowiazane"))
            SprzedazWiazana(warehouseFamily, DOKMAG.DATA, 1, 0, documentId(), DOKMAG.ID_KONTRAHENTA);
        return goOn;
    }
    if (viewing()) return goOn;
    if (unsaved()) {
        const int32 proposed = Save.usable() ? BUTTON::YES : BUTTON::NO;
        const int32 answer = MESSAGE("Wartości dokumentu magazynowego uległy zmianie.|Czy chcesz zapisać wprowadzone zmiany?",
                                     "TORVAN: Pytanie", ICON::QUESTION, BUTTON::YES + BUTTON::NO + BUTTON::CANCEL, proposed);
        if (answer == BUTTON::YES) press(Key::F10);
        if (answer != BUTTON::NO) return notifyLevel;
    }
    if (!slotsAllow("A1")) return notifyLevel;
    runOutcomeSlots("A2", rollBack());
    return goOn;
}

bool Form::unsaved() const
{
    const auto* field = dynamic_cast<const Entry*>(focused());
    if (field && field->touched() && field != &Sort.Search && field != &QuickCode) return true;
    if (documentChanged || additionalFields != additionalFieldsAtStart) return true;
    return !headerAtStart.empty() && DOKMAG.record().values() != headerAtStart;
}

bool Form::rollBack()
{
    const auto& d = DOKMAG;
    if (documentId() == 0) return true;
    if (adding())
        return runOrWarn("call QZ_AnulujDokumentMagazynowy({},{},{},{},{},{},{},'Upd',0,{},1)", documentId(), d.ID_DOKUMENTU_HANDLOWEGO,
                         GLO::ID_FIRMY, d.ID_MAGAZYNU, d.ID_TYPU, d.DATA, d.AUTONUMER, GLO::ID_UZYTKOWNIKA);
    // The header comes back from its copy too, with the calculation mode it had.
    return runOrWarn("call QZ_AnulujZmianyDokumentuMagazynowego({},{},{},{})", documentId(), d.ID_DOKUMENTU_HANDLOWEGO,
                     POBIERZPARAMKONF("s", "FIFO_LIFO"), d.ID_DOKUMENTU_HANDLOWEGO > 0);
}

}
