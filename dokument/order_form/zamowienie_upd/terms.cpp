#include "dokument/order_form/zamowienie_upd/terms.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/tables/forma_platnosci.hpp"
#include "platform/tables/kontakt.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/rachunek_firmy.hpp"
#include "zelkorin/contractors.hpp"
#include <utility>

namespace order_form {

Terms::Terms(Window& window, Edit& edit, FormSlots& slots) : Component(window), edit(edit), slots(slots) { Account.typing = false; }

void Terms::prepare()
{
    OwnNumber.caption = fromCustomer() ? "Nr zam. kli&enta" : "Nr zam. dostawc&y";
    Person.Value.hidden = Account.Value.hidden = !fromCustomer();
    for (Control* control :
         std::initializer_list<Control*>{&OwnNumber, &Person.Value, &PaymentForm.Value, &PaymentDays, &Preferred, &Account.Value})
        control->disabled = !edit.writable;
    Usual.disabled = !edit.writable || ZAM.ID_KONTRAHENTA == 0;
    if (std::exchange(accountShown, ZAM.ID_RACHUNKU) != ZAM.ID_RACHUNKU) account = companyAccountText(ZAM.ID_RACHUNKU);
}

void Terms::checkOwnNumber()
{
    const std::pair now{ZAM.ID_KONTRAHENTA, CLIP(ZAM.NR_ZAMOWIENIA_KLIENTA)};
    if (now.second.empty() || std::exchange(checked, now) == now) return;
    if (!runOrWarn("call WU_KontrolaNumeruZamKlienta({},{},{})", orderId(), now.second, now.first)) owner.select(OwnNumber);
}

void Terms::typedPerson()
{
    if (CLIP(ZAM.OSOBA_ZAMAWIAJACA) != chosenPerson) ZAM.ID_KONTAKTU = 0;
}

void Terms::choosePerson()
{
    if (ZAM.ID_KONTRAHENTA == 0) return MSG_OSTRZEZENIE("Proszę wybrać kontrahenta dla zamówienia przed wyborem osoby zamawiającej!");
    Person.Value.update();
    KON.read(ZAM.ID_KONTRAHENTA);
    if (!picked(KONTAKT_BRW, ZAM.ID_KONTRAHENTA, ContactRole::customer, ContactAccess::editable, CLIP(KON.NAZWA)) || KNTK.ID_KONTAKTU == 0)
        return;
    ZAM.OSOBA_ZAMAWIAJACA = CLIP(KNTK.IMIE) + " " + CLIP(KNTK.NAZWISKO);
    ZAM.ID_KONTAKTU = KNTK.ID_KONTAKTU;
    chosenPerson = CLIP(ZAM.OSOBA_ZAMAWIAJACA);
}

void Terms::setPayment(text paymentForm, int32 days)
{
    ZAM.FORMA_PLATNOSCI = CLIP(paymentForm).empty() ? "gotówka" : paymentForm;
    ZAM.DNI_PLATNOSCI = days;
    slots.tell("ZFP2");
}

void Terms::takePaymentForm() { setPayment(FORP.NAZWA, fromCustomer() ? FORP.DNI_NALEZNOSCI : FORP.DNI_ZOBOWIAZAN); }

void Terms::takeUsual()
{
    if (KON.read(ZAM.ID_KONTRAHENTA)) return;
    setPayment(KON.FORMA_PLATNOSCI, fromCustomer() ? KON.TERMIN_NALEZNOSCI : KON.TERMIN_ZOBOWIAZAN);
    owner.select(PaymentDays);
}

void Terms::proposeAccount()
{
    ZAM.ID_RACHUNKU = !fromCustomer() ? ref() : presetAccount ? presetAccount : usualCompanyAccount(ZAM.SYM_WAL);
}

void Terms::chooseAccount()
{
    RACHFIR.read(ZAM.ID_RACHUNKU);
    if (picked(RACHUNKI_FIRMY_BRW)) ZAM.ID_RACHUNKU = RACHFIR.ID_RACHUNKU;
}

void Terms::publish(SlotVariables& slot, text code)
{
    ofSlot = ZAM.ID_RACHUNKU;
    if (code.ends_with("WK2")) slot.share("$IdRachunku", "numeric", ofSlot);
    else slot.give("$IdRachunku", "numeric", ofSlot);
    slot.give("$ZNumerZamKlienta", "varchar(100)", ZAM.NR_ZAMOWIENIA_KLIENTA);
    slot.share("$OsobaZamawiajaca", "varchar(100)", ZAM.OSOBA_ZAMAWIAJACA);
    slot.share("$FormaPlatnosci", "varchar(255)", ZAM.FORMA_PLATNOSCI);
    slot.share("$WyborFormaPlatnosciKontrahenta", "varchar(255)", KON.FORMA_PLATNOSCI);
    slot.share("$TerminPlatnosci", "int", ZAM.DNI_PLATNOSCI);
}

void Terms::takeBack()
{
    if (ofSlot != ZAM.ID_RACHUNKU) ZAM.ID_RACHUNKU = presetAccount = ofSlot;
}

}
