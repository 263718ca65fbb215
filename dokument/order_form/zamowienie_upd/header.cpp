// The side, number, days and contractor of the order, what follows from them, and the birth of its row on the server.
#include "dokument/analyses.hpp"
#include "dokument/order_form/zamowienie_upd/form.hpp"
#include "platform/kadris/keptbuffers.hpp"
#include "platform/procedures/common/calls.hpp"
#include "platform/procedures/common/remarks.hpp"
#include "platform/procedures/orders/calls.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/command.hpp"
#include "platform/services/descriptions.hpp"
#include "platform/services/desktop.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/kontrahent.hpp"

namespace order_form {

void Form::setUpSide()
{
    numbering = Numbering::read(Numbering::Of::order, orderType(), ZAM.ID_MAGAZYNU);
    Goods.fitToSide();
    if (!edit.adding()) return;
    numbering.prepare(ZAM.NUMER);
    if (opening.resumed && !isOpen()) return;
    sideRefused = !may("DZam", 0, orderType());
    bufferForced = !mayWrite(ZAM, ZAM.TRYBREJESTRACJI);
    if (bufferForced) ZAM.TRYBREJESTRACJI = Zamowienie::buffer;
    ZAM.OBLICZANIE_WG_CEN =
        same(one<std::string>("select SUMOWANIE from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_TYPU={}", orderType()), "Brutto") ? "Brutto"
                                                                                                                           : "Netto";
    if (ZAM.AUTO_REZERWACJA != Zamowienie::automatic) ZAM.AUTO_REZERWACJA = Zamowienie::byHand;
    Agreed.proposeAccount();
    ZAM.UWAGI = withoutRemark(CLIP(ZAM.UWAGI), defaultRemark);
    defaultRemark = CLIP(DOMYSLNYOPISDOK(DescriptionOf::order, ref(ZAM.TYP)));
    ZAM.UWAGI = DODAJTEKSTJESLINIEMA(ZAM.UWAGI, defaultRemark);
}

void Form::sideChosen()
{
    setUpSide();
    if (sideRefused) MSG_OSTRZEZENIE(withMissingRight("Brak uprawnień na dodawanie zamówień wybranego typu!", "DZam"));
    Slots.tell("T2");
    edit.ZapiszZmianyNaglowka();
    Reset();
    if (ZAM.ID_KONTRAHENTA > 0) select(Due.Value);
    else if (!sideRefused) select(numbering.automatic() ? Party.Name.Value : Number);
}

byte Form::numberTyped()
{
    if (ZAM.NUMER.blank()) return goOn;
    if (CLIP(ZAM.NUMER) != CLIP(numberAtStart)
        && !runSql(call(WU_SprawdzUnikalnoscNumeru{
            .company = ZAM.ID_FIRMY, .warehouse = ZAM.ID_MAGAZYNU, .number = CLIP(ZAM.NUMER), .family = int32(DocumentFamily::order)})))
        return refuse("Wystąpił błąd podczas sprawdzenia unikalności numeru!|" + FILEERRORMSG(), Number);
    if (orderId() > 0) return goOn;
    DodajNaglowekZamowienia();
    return goOn;
}

void Form::dayEntered()
{
    if (Number.usable() && ZAM.NUMER.blank()) refuse("Proszę wprowadzić numer dokumentu!", Number);
}

bool Form::datesInOrder()
{
    if (ZAM.DATA_REALIZACJI >= ZAM.DATA) return true;
    ZAM.DATA_REALIZACJI = ZAM.DATA;
    return !refuse("Data realizacji zamówienia nie może być wcześniejsza niż data przyjęcia zamówienia!|Daty zostaną wyrównane.");
}

byte Form::dayTyped()
{
    if (ZAM.DATA == 0) ZAM.DATA = TODAY();
    edit.ZapiszZmianyNaglowka();
    const bool inOrder = datesInOrder();
    Money.followOrderDay();
    if (edit.hasPositions) edit.refresh();
    return inOrder ? goOn : notifyLevel;
}

byte Form::dueTyped() { return datesInOrder() ? goOn : notifyLevel; }

void Form::basisChosen()
{
    if (orderId() == 0) return;
    edit.ZapiszZmianyNaglowka();
    runOrWarn("call WU_PrzeliczPozZamAlgorytmem({})", orderId());
    edit.positionsChanged();
}

void Form::bufferToggled()
{
    if (inBuffer() && !mayOrWarned("BuforZamRej", "Brak uprawnień na rejestrację zamówień w buforze!"))
        ZAM.TRYBREJESTRACJI = Zamowienie::mainRegister;
    if (ZAM.ID_KONTRAHENTA == 0 && !sideRefused) Party.choose();
}

void Form::reservingChosen()
{
    if (!reservesAutomatically() || !edit.hasPositions) return;
    if (MESSAGE("Zmiana trybu rezerwacji na automatyczny spowoduje |zwiększenie ilości DO REZERWACJI dla wszystkich pozycji |"
                "oraz próbę zarezerwowania całości towaru z zamówienia.||Czy chcesz zmienić tryb rezerwacji na automatyczny?",
                "TORVAN: Ostrzeżenie", ICON::WARNING, BUTTON::YES + BUTTON::NO, BUTTON::YES)
        != BUTTON::YES) {
        ZAM.AUTO_REZERWACJA = Zamowienie::byHand;
        return;
    }
    reserveEverything();
    edit.positionsChanged();
}

void Form::takePresetContractor()
{
    if (opening.added.contractor == 0) return;
    Reset();
    show();  // behind his warning
    if (!admitsContractor(opening.added.contractor)) return;
    ZAM.ID_KONTRAHENTA = KON.ID_KONTRAHENTA;
    Party.show();
    contractorTaken();
}

void Form::contractorTaken()
{
    const ref former = edit.contractor;
    const auto agreed = Rebate.agreedWithContractor();
    edit.ZapiszZmianyNaglowka();
    if (agreed) ZAM.RABAT_NARZUT = *agreed;
    Money.takeContractors(former);
    if (fromCustomer()) {
        Rebate.takeContractors();
        Party.offerHisPrices();
    }
    if (edit.hasPositions) edit.refresh();
    edit.limitLifted = 0;  // it was lifted for the one before
    edit.creditAllows();
    Party.carryRemarks();
    DodajNaglowekZamowienia();
    Reset();
    select(ZAM.NUMER.blank() ? Number : Due.Value);
    Agreed.checkOwnNumber();
}

void Form::DodajNaglowekZamowienia()
{
    if (orderId() > 0 || ZAM.NUMER.blank() || ZAM.ID_KONTRAHENTA == 0 || sideRefused) return;
    ZAM.ID_ZAMOWIENIA = tryOne<ref>(call(WU_DodajZamowienie{.company = ZAM.ID_FIRMY,
                                                            .contractor = ZAM.ID_KONTRAHENTA,
                                                            .warehouse = ZAM.ID_MAGAZYNU,
                                                            .side = ZAM.TYP,
                                                            .day = ZAM.DATA,
                                                            .user = GLO::ID_UZYTKOWNIKA,
                                                            .registration = ZAM.TRYBREJESTRACJI,
                                                            .basis = ZAM.OBLICZANIE_WG_CEN}))
                            .value_or(ref());
    if (orderId() == 0) return MSG_OSTRZEZENIE("Wystąpił błąd podczas dodawania nagłówka zamówienia!|" + FILEERRORMSG());
    ZAM.FLAGA_STANU = byte(FormMode::create);
    ADDKOO(heldOpen = orderId(), openInForm);
    edit.ZapiszZmianyNaglowka();
    if (fromCustomer()) DodajDomyslnaDostaweDokumentu(orderId(), DocumentFamily::order, ZAM.ID_KONTRAHENTA);
    Slots.run("XGZODDND2");
}

void Form::editFields() { KLASYFIKATORY_OKNO(orderTable, orderKey, orderId(), fields, edit.allowedRequest()); }

void Form::editDelivery()
{
    const KeptBuffers kept{ZAM, KON};  // the address may be another contractor's
    edit.watching(sqlText("select * from DOSTAWA where ID_ZAMOWIENIA={}", orderId()), [this] {
        DOSTAWA_BRW(orderId(), DocumentFamily::order, ZAM.ID_KONTRAHENTA, edit.allowedRequest() == viewRecord ? FormMode::view : edit.mode);
    });
}

}
