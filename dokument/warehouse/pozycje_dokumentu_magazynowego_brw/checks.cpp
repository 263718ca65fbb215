// What must hold before the document is saved.
#include "dokument/frame/gifts.hpp"
#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/form.hpp"
#include "platform/procedures/common/calls.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/command.hpp"

namespace warehouse_form {
namespace {

bool invalid(text why, Control* at = nullptr)
{
    WALIDACJA(why, at);
    return false;
}

bool deliveryPlaceSuffices()
{
    const bool blocks = settingIs("s", "KontrDostDlaRozch", "Blokuj");
    if (!documentIs("WZ") || (!blocks && !settingIs("s", "KontrDostDlaRozch", "Ostrzegaj"))) return true;
    if (one<bool>("select 1 from DOSTAWA where ID_DOK_MAGAZYNOWEGO={}", documentId())) return true;
    const std::string missing = "Nie znaleziono zdefiniowanego miejsca dostawy!";
    return blocks ? refused(missing) : confirmed(missing + "|Czy kontynuować mimo to?");
}

}

byte Form::numberTyped() { return numberValid() ? goOn : notifyLevel; }

bool Form::valid()
{
    if (!numberValid()) return false;
    if (DOKMAG.DATA == 0) {
        DOKMAG.DATA = TODAY();
        proposeDates();
        return invalid("Data dokumentu nie może być pusta.Proszę wprowadzić datę dokumentu!", &Day.Value);
    }
    if (documentIs("RO") && !packagingSettlementValid()) return false;
    if (KLASYFIKATORY_WALIDUJ(documentTable, additionalFields) == 1) {
        post(&Form::editAdditionalFields);
        return false;
    }
    if (DOKMAG.WARTOSC_BRUTTO < 0 && !documentIs("RO"))
        return invalid("Wartość dokumentu musi być dodatnia, proszę zmodyfikować dokument!");
    return (Positions.limitLifted || creditAllows(Positions.limitLifted)) && rightsSuffice() && peopleNamed() && deliveryPlaceSuffices()
           && giftsAccepted(DocumentFamily::warehouse, documentId()) && mayLend();
}

bool Form::numberValid()
{
    if (numbering.automatic()) return true;
    if (DOKMAG.NUMER.blank()) return invalid("Numer dokumentu nie może być pusty. Proszę wprowadzić numer dokumentu!", &Number);
    if (DOKMAG.NUMER == numberAtSetUp) return true;
    if (runOrWarn(call(WU_SprawdzUnikalnoscNumeru{.company = GLO::ID_FIRMY,
                                                  .warehouse = DOKMAG.ID_MAGAZYNU,
                                                  .number = DOKMAG.NUMER,
                                                  .family = int32(DocumentFamily::warehouse),
                                                  .type = DOKMAG.ID_TYPU})))
        return true;
    select(Number);
    return false;
}

bool Form::packagingSettlementValid()
{
    if (DOKMAG.ID_RO == 0 && !confirmed("Nie wybrano dokumentu magazynowego powiązanego z dokumentem RO!|Czy kontyuować?")) {
        select(Settled.Value);
        return false;
    }
    return !RO_FORMA.blank() || invalid("Proszę wybrać formę płatności dla rozrachunku RO!", &PaymentForm.Value);
}

bool Form::rightsSuffice()
{
    if (!(adding()
              ? mayOrWarned("DDokMag", "Brak uprawnień na dodawanie dokumentów wybranego typu!", DOKMAG.ID_MAGAZYNU, DOKMAG.ID_TYPU)
              : mayOrWarned("EDokMag", "Brak uprawnień na modyfikowanie dokumentów wybranego typu!", DOKMAG.ID_MAGAZYNU, DOKMAG.ID_TYPU)))
        return false;
    if (!sendsReceipt() || may("DDokMag", DOKMAG.ID_MAGAZYNU_DOCELOWEGO, receivingType())) return true;
    const std::string there = " w magazynie " + counterpartName + ".";
    if (!MP_ODLOZONY) return refused(withMissingRight("Brak uprawnień na dodawanie dokumentów MP" + there, "DDokMag"));
    return mayOrWarned("DokMagMMOdlozony", "Brak uprawnień na dodawanie dokumentów MP odłożonych w czasie" + there,
                       DOKMAG.ID_MAGAZYNU_DOCELOWEGO);
}

bool Form::peopleNamed()
{
    if (!isTransfer() && DOKMAG.ID_KONTRAHENTA == 0 && DOKMAG.ID_KONTRAHENTA2 == 0) return refused("Proszę wybrać kontrahenta!");
    if (Employee.named() || !settingIs("s", "WalPracPrzedZatwMag")) return true;
    post({&Employee, &EmployeeField::choose});
    return refused("Proszę wybrać pracownika!");
}

}
