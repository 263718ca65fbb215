#include "dokument/commercial_form/approval.hpp"
#include "dokument/frame/gifts.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/command.hpp"
#include "platform/tables/dokument_magazynowy.hpp"

namespace commercial_form {
namespace {

bool hasPositions(const Parts& form)
{
    const bool any = form.edit.overDocument()
                         ? one<bool>("select 1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO={} and ILOSC <> 0",
                                     DOKMAG.ID_DOK_MAGAZYNOWEGO)
                         : form.list.any();
    return any || mayOnThisType("DokHandlBezPozycji")
           || refused(withMissingRight("Brak uprawnień na zatwierdzanie dokumentów bez pozycji! Proszę wprowadzić pozycje na dokument.",
                                       "DokHandlBezPozycji"));
}

bool hasEmployee(EmployeeField& employee)
{
    if (employee.named() || !invoicesNeedEmployee()) return true;
    employee.Has.window().post({&employee, &EmployeeField::choose});
    return invalid("Proszę wybrać pracownika!");
}

bool hasRequiredFields(const Parts& form)
{
    if (KLASYFIKATORY_WALIDUJ(documentTable, form.edit.additionalFields) != 1) return true;
    form.additionalFields.window().post(Event::Accepted, form.additionalFields);
    return false;
}

bool foreignVatAccepted()
{
    return !inCurrency() || typeIs("FUE", "FZUE") || DOKH.DOK_WAL_KRAJOWY
           || !one<bool>("select 1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p join STAWKA_VAT v on v.KOD_VAT = p.KOD_VAT"
                         " where p.ID_DOK_HANDLOWEGO={} and p.ILOSC > 0 and v.STAWKA > 0",
                         documentId())
           || confirmed(
               "Na dokumencie walutowym znajdują się pozycje posiadające niezerową stawkę VAT!|Czy zatwierdzić dokument mimo to ?");
}

bool valueAccepted(Printing& printing)
{
    if (DOKH.WARTOSC_BRUTTO != 0 || DOKH.WARTOSC_BRUTTO_WAL != 0) return true;
    if (!confirmed("Wartość dokumentu jest zerowa, czy zapisać dokument mimo to?")) return false;
    printing.skipWorthless();
    return true;
}

// Where purchases are numbered by themselves, only this tells that the supplier's invoice is here already.
bool suppliersNumberAccepted()
{
    return isSale() || DOKH.NUMER_PARAGONU.blank()
           || !one<bool>("select 1 from DOKUMENT_HANDLOWY where ID_KONTRAHENTA={} and NUMER_PARAGONU={} and TYP_DOKUMENTU='z'"
                         " and ID_DOKUMENTU_HANDLOWEGO<>{} limit 1",
                         DOKH.ID_KONTRAHENTA, DOKH.NUMER_PARAGONU, documentId())
           || confirmed("Dokument tego dostawcy o numerze " + CLIP(DOKH.NUMER_PARAGONU) + " jest już wprowadzony.|Czy zapisać mimo to?");
}

bool earlierDayAccepted(const Parts& form)
{
    if (!form.edit.adding()
        || !one<bool>("select 1 from DOKUMENT_HANDLOWY where DATA_WYSTAWIENIA > {} and +ID_FIRMY={} and DOK_HANDLOWY=1 limit 1",
                      DOKH.DATA_WYSTAWIENIA, GLO::ID_FIRMY)
        || confirmed(
            "Data wystawienia dokumentu jest wcześniejsza niż data już zarejestrowanych dokumentów!|Czy zapisać dokument mimo to?"))
        return true;
    form.dates.IssueDay.Value.window().select(form.dates.IssueDay.Value);
    return false;
}

}

bool WalidujDokumentHandlowy(const Parts& form)
{
    return form.heading.numberValid(true) && hasPositions(form)
           && (documentId() == 0 || (KontrolaDodawaniaDokMag(documentId()) && giftsAccepted(DocumentFamily::commercial, documentId())))
           && hasEmployee(form.employee) && form.parties.valid() && form.currency.named() && form.heading.placeValid() && form.dates.valid()
           && (ownGross() >= 0 || invalid("Wartość dokumentu musi być dodatnia!|Proszę zmodyfikować dokument."))
           && !form.marks.SprawdzOdwrotneObciazenie() && form.payment.valid() && form.account.suits() && hasRequiredFields(form)
           && foreignVatAccepted() && form.payment.suitsKind() && valueAccepted(form.printing) && form.payment.SprawdzLimitKupiecki()
           && form.payment.linkedFit() && suppliersNumberAccepted() && earlierDayAccepted(form);
}

}
