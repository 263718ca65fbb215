#include "dokument/retail/desk/terms.hpp"
#include "dokument/frame.hpp"
#include "dokument/frame/discounts.hpp"
#include "dokument/frame/headerparts.hpp"
#include "dokument/payments/paymentforms.hpp"
#include "dokument/retail/desk/receipt.hpp"
#include "dokument/warehouse.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/forma_platnosci.hpp"
#include "platform/tables/kontrahent.hpp"

namespace retail_desk {
namespace {

bool mayChooseTerms() { return mayWrite(DOKH, DOKH.TERMIN_PLAT); }

}

bool Terms::isCash() const { return days == 0 && settlesAtOnce(DOKH.FORMA_PLATNOSCI); }

void Terms::forgetLimit()
{
    limitLifted = 0;
    limitChecked = 1;
    forcedToCash = false;
}

// Of the contractor in KON, or of the agent who pays for the form.
int32 Terms::usualDays(ref agent)
{
    return agent ? one<int32>("select TERMIN_NALEZNOSCI from KONTRAHENT where ID_KONTRAHENTA={}", agent) : KON.TERMIN_NALEZNOSCI;
}

// Whoever may not choose terms has only the buyer's, or pays at once.
bool Terms::cameWithBuyer() const
{
    return forcedToCash || (!mayChooseTerms() && !isCash())
           || (DOKH.FORMA_PLATNOSCI == Receipt::usualForm()
               && days == usualDays(Receipt::anonymous() ? payerOfPaymentForm(DOKH.FORMA_PLATNOSCI) : ref()));
}

void Terms::takeDiscount()
{
    if (contractorsHaveDiscounts()) DOKH.NARZUT_RABAT = KON.DOMYSLNY_RABAT;
}

void Terms::followHeader() { days = std::max(0, DOKH.TERMIN_PLAT - DOKH.DATA_SPRZEDAZY); }

// Each choice starts from the contractor, so that the agent of a form that was given up does not stay the payer.
void Terms::followContractor(bool keepTerms)
{
    if (forcedToCash || KON.read(DOKH.ID_KONTRAHENTA)) return;
    const ref agent = Receipt::anonymous() ? payerOfPaymentForm(DOKH.FORMA_PLATNOSCI) : ref();
    DOKH.ID_PLATNIKA = agent ? agent : KON.ID_PLATNIKA ? KON.ID_PLATNIKA : KON.ID_KONTRAHENTA;
    if (keepTerms) return;
    DOKH.TERMIN_PLAT = DOKH.DATA_WYSTAWIENIA + usualDays(agent);
    followHeader();
    if (agent) return;
    if (!KON.FORMA_PLATNOSCI.blank()) DOKH.FORMA_PLATNOSCI = KON.FORMA_PLATNOSCI;
}

bool Terms::withinLimit()
{
    if (limitLifted) return true;
    if (DOKH.WEWNETRZNY || (!options.issueOnly() && (!limitChecked || !needsCredit()))) {
        PozostalyLimitKupiecki[DocumentFamily::retail] = unlimitedCredit;
        limitLifted = !limitChecked;
        return true;
    }
    if (KontrolaLimituDokHandl(DocumentFamily::retail, DOKH.WARTOSC_BRUTTO, false, limitLifted)) return true;
    if (!options.issueOnly() && !settingIs("s", "LimitGotowka0Dni") && confirmed("Czy zmienić formę płatności na \"gotówka  0 dni\"?")) {
        DOKH.FORMA_PLATNOSCI = cashForm;
        DOKH.TERMIN_PLAT = DOKH.DATA_SPRZEDAZY;
        days = 0;
        PozostalyLimitKupiecki[DocumentFamily::retail] = unlimitedCredit;
        limitLifted = 1;
        forcedToCash = true;
    }
    return false;
}

// The limit that cash has lifted holds again for other terms.
bool Terms::changed()
{
    if (forcedToCash && !isCash()) forgetLimit();
    const bool allowed = withinLimit();
    return Receipt::storeHeader() && allowed;
}

void Terms::takeForm(text form, int32 itsDays, date from)
{
    if (!CLIP(form).empty()) DOKH.FORMA_PLATNOSCI = form;
    days = itsDays;
    DOKH.TERMIN_PLAT = from + days;
    followContractor(true);
    changed();
    chosen(owner);
}

void Terms::chooseForm()
{
    if (owner.acceptTyped()) return;
    if (!mayChooseTerms() && !isCash()) {
        if (confirmed("Uwaga! Brak uprawnień do zmiany warunków płatności na inne niż gotówka 0 dni lub domyślne dla kontrahenta!"
                      " Czy zmienić warunki płatności na gotówkę (0 dni)?"))
            takeForm(cashForm, 0, DOKH.DATA_SPRZEDAZY);
        return;
    }
    if (pickPaymentFormOfInvoice()) takeForm(CLIP(FORP.NAZWA), FORP.DNI_NALEZNOSCI, DOKH.DATA_WYSTAWIENIA);
    slots.tell("ZFP2");
}

void Terms::takeUsual()
{
    if (!KON.read(DOKH.ID_KONTRAHENTA)) takeForm(CLIP(KON.FORMA_PLATNOSCI), KON.TERMIN_NALEZNOSCI, DOKH.DATA_SPRZEDAZY);
}

void Terms::daysTyped()
{
    DOKH.TERMIN_PLAT = DOKH.DATA_SPRZEDAZY + days;
    changed();
}

void Terms::dueTyped()
{
    followHeader();
    daysTyped();
}

void Terms::publish(SlotVariables& slot)
{
    slot.share("$FormaPlatnosci", "varchar(255)", DOKH.FORMA_PLATNOSCI);
    slot.share("$WyborFormaPlatnosciKontrahenta", "varchar(255)", KON.FORMA_PLATNOSCI);
    slot.share("$TerminPlatnosci", "int", days);
    slot.share("$KontrolujLimitKupiecki", "tinyint", limitChecked);
}

void Terms::takeBack()
{
    DOKH.TERMIN_PLAT = DOKH.DATA_SPRZEDAZY + days;
    if (!limitChecked) KontekstPozycjiDokumentu.limitLifted = limitLifted = 1;
}

}
