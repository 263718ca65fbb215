// Every way out passes here; all but Zapisz take the edit back on the server.
#include "dokument/payments.hpp"
#include "dokument/retail.hpp"
#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/form.hpp"
#include "platform/procedures/warehouse/calls.hpp"

namespace warehouse_form {

byte Form::TakeCloseEvent()
{
    if (Response == completed) {
        if (Positions.goodsChanged && documentIs("WZ") && settingIs("s", "OpakowaniaPowiazane"))
            SprzedazWiazana(DocumentFamily::warehouse, DOKMAG.DATA, Linked::packaging, 0, documentId(), DOKMAG.ID_KONTRAHENTA);
        return goOn;
    }
    if (viewing()) return goOn;
    if (unsaved() && !givesUpChanges(*this, Save, "Wartości dokumentu magazynowego uległy zmianie.|Czy chcesz zapisać wprowadzone zmiany?"))
        return notifyLevel;
    if (!Slots.allow("A1")) return notifyLevel;
    Slots.tellOutcome("A2", rollBack());
    return goOn;
}

bool Form::unsaved() const
{
    const auto* field = dynamic_cast<const Entry*>(focused());
    const bool searching = field == &Positions.Sort.Search || field == &Reader.Quick.Code
                           || (field == &Counterpart.Value && documentId() == 0);  // there is nothing yet that could be saved
    if (field && field->touched() && !searching) return true;
    if (adding() && Positions.any()) return true;
    if (documentChanged || Positions.changed || Employee.changed || additionalFields != additionalFieldsAtStart) return true;
    return !headerAtStart.empty() && DOKMAG.record().values() != headerAtStart;
}

bool Form::rollBack()
{
    const auto& d = DOKMAG;
    if (documentId() == 0) return true;
    if (adding())
        return voidCardCharge(d.ID_DOKUMENTU_HANDLOWEGO ? PaidDocument{d.ID_DOKUMENTU_HANDLOWEGO} : PaidDocument{documentId(), "m"})
               && runOrWarn(call(QZ_AnulujDokumentMagazynowy{.document = documentId(), .action = "Upd", .user = GLO::ID_UZYTKOWNIKA}));
    // The header comes back from its copy too, with the calculation mode it had.
    return runOrWarn("call QZ_AnulujZmianyDokumentuMagazynowego({},{},{},{})", documentId(), d.ID_DOKUMENTU_HANDLOWEGO,
                     POBIERZPARAMKONF("s", "FIFO_LIFO"), d.ID_DOKUMENTU_HANDLOWEGO > 0);
}

}
