#include "dokument/commercial_form/parties.hpp"
#include "dokument/commercial_form/rows.hpp"
#include "dokument/frame/rating.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/procedures/contractors/contractors.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/osoba_powiazana.hpp"
#include "platform/values/pictures.hpp"
#include "zelkorin/contractors.hpp"

namespace commercial_form {
namespace {

std::string nameOf(ref contractor) { return CLIP(one<std::string>("select NAZWA from KONTRAHENT where ID_KONTRAHENTA={}", contractor)); }
bool pickParty(text locator = "") { return pickContractorFor(isSale() ? "Sprzedaż" : "Zakup", locator); }

bool mayBeRetail() { return typeIs("PR", "PM", "DRS"); }

bool paymentsAllowChange()
{
    return DOKH.ZALICZKA <= 0
           || refused(
               "Nie można zmienić kontrahenta dla dokumentu, z którym skojarzone są zaliczki!|Odłącz zaliczki od dokumentu i zmień kontrahenta.");
}

void readTerms()
{
    for (auto terms : rows<decimal, std::string, int32, int32>(
             "select DOMYSLNY_RABAT, FORMA_PLATNOSCI, TERMIN_NALEZNOSCI, TERMIN_ZOBOWIAZAN from dbo.HX_Func_PobierzRabatKontrahenta({})",
             KON.ID_KONTRAHENTA))
        std::tie(KON.DOMYSLNY_RABAT, KON.FORMA_PLATNOSCI, KON.TERMIN_NALEZNOSCI, KON.TERMIN_ZOBOWIAZAN) = terms;
}

void offerListPrices(PositionList& list)
{
    if (list.any()
        && settingOrAnswer("PrzelDokPoZmKontr", "Na dokumencie z wprowadzonymi pozycjami zmieniono kontrahenta.|"
                                                "Czy dla tego kontrahenta zaproponować ceny zgodnie z jego cennikiem?")
        && runOrWarn("call WU_UstawCenyAktualneDM_DH({},{},2,0,{})", documentId(), GLO::ID_UZYTKOWNIKA, DOKH.ID_KONTRAHENTA))
        list.wereRepriced();
}

}

Parties::Parties(Window& window, Edit& edit, FormSlots& slots, Followers followers)
    : Component(window), edit(edit), slots(slots), follow(followers)
{
    Payer.typing = false;
    Contractor.Value.onKey(Key::Enter, {this, &Parties::entered});
    Rating.accepted = [this] {
        COFACETEASER(DOKH.ID_KONTRAHENTA);
        showRating(Rating, DOKH.ID_KONTRAHENTA);
    };
    window.onKey(Key::Ctrl + Key::Alt + 'K', {this, &Parties::showContacts});
    window.onKey(Key::Ctrl + Key::Shift + 'R', {this, &Parties::showSettlements});
}

void Parties::open()
{
    knownReceiver = CLIP(DOKH.ODEBRAL);
    KON.read(DOKH.ID_KONTRAHENTA);
    remarks.recognizeIn(DOKH.UWAGI);
    showNames();
    showRating(Rating, DOKH.ID_KONTRAHENTA);
}

bool Parties::mayChange() const
{
    return !edit.viewing() && !isCorrected() && !edit.overDocument() && !continuesChain() && DOKH.ID_FZAL_ORG == DOKH.ID_FZAL_OST
           && follow.heading.typeAllowed();
}

void Parties::prepare()
{
    if (payerShown != DOKH.ID_PLATNIKA) showNames();  // a payment by card may bring its own payer
    Contractor.Value.disabled = Payer.Value.disabled = !mayChange();
    Receiver.Value.disabled = edit.viewing() || DOKH.ID_KONTRAHENTA == 0;
    follow.list.Rows.Popup.enable("KontaktyKontrahenta", DOKH.ID_KONTRAHENTA > 0);
}

void Parties::showNames()
{
    payerShown = DOKH.ID_PLATNIKA;
    KONTR = contractorName = nameOf(DOKH.ID_KONTRAHENTA);
    PLATNIK = DOKH.ID_PLATNIKA > 0 ? nameOf(DOKH.ID_PLATNIKA) : "<nieokreślony>";
}

// --- The contractor

// No save goes on with the former one when another was typed and nobody chosen.
byte Parties::typed()
{
    const std::string locator = CLIP(KONTR);
    KONTR = contractorName;
    return locator.empty() || locator == contractorName || WybierzKontrahentaDokumentu(locator) ? goOn : notifyLevel;
}

void Parties::entered()
{
    if (Contractor.Value.touched()) owner.acceptTyped();
    else if (DOKH.ID_KONTRAHENTA == 0) WybierzKontrahentaDokumentu();
    else owner.selectNext();
}

bool Parties::pick(text locator)
{
    while (pickParty(locator)) {
        if (KON.NAZWA == retailContractor ? mayBeRetail() : !isReceipt()) return true;
        MSG_OSTRZEZENIE("Nieprawidłowy kontrahent dla wybranego typu dokumentu.|Proszę zmienić kontrahenta!");
    }
    return false;
}

bool Parties::WybierzKontrahentaDokumentu(text locator)
{
    if (!paymentsAllowChange() || !slots.allow("WK1")) return false;
    const bool found = pick(locator);
    if (found) readTerms();
    const ref asPicked = KON.ID_KONTRAHENTA;
    const bool allowed = slots.allow("WK2", slotFlag("$CzyWybranoKontr", found));
    const bool exists = KON.ID_KONTRAHENTA == asPicked || !KON.read(KON.ID_KONTRAHENTA);  // a slot may name another
    const bool taken = found && allowed && exists && takeChosen();
    if (taken) chosen(owner);
    else KON.read(DOKH.ID_KONTRAHENTA);
    return taken;
}

void Parties::take(ref contractor)
{
    if (KON.read(contractor)) return;
    readTerms();
    takeChosen();
}

bool Parties::followDocument()
{
    if (!edit.overDocument()) return true;
    if (DOKH.ID_KONTRAHENTA != DOKMAG.ID_KONTRAHENTA) take(DOKMAG.ID_KONTRAHENTA);
    return DOKH.ID_KONTRAHENTA == DOKMAG.ID_KONTRAHENTA;
}

void Parties::takeRetailContractor()
{
    if (GLO::ID_KONTR_SPRZEDAZY == 0)
        GLO::ID_KONTR_SPRZEDAZY =
            one<ref>("select ID_KONTRAHENTA from KONTRAHENT where ID_FIRMY={} and NAZWA={}", GLO::ID_FIRMY, retailContractor);
    if (GLO::ID_KONTR_SPRZEDAZY > 0) take(GLO::ID_KONTR_SPRZEDAZY);
    else MSG_OSTRZEZENIE("Brak kontrahenta SPRZEDAŻ DETALICZNA!|Proszę dodać do kartoteki kontrahenta o nazwie SPRZEDAŻ DETALICZNA");
}

bool Parties::sameDayAccepted() const
{
    return !settingIs("s", "OstrzegODokumZDnia") || isReceipt()
           || !one<bool>(
               "select 1 from DOKUMENT_HANDLOWY where ID_KONTRAHENTA={} and DATA_WYSTAWIENIA={} and +ID_TYPU={} and ID_DOKUMENTU_HANDLOWEGO is not {}",
               KON.ID_KONTRAHENTA, DOKH.DATA_WYSTAWIENIA, DOKH.ID_TYPU, documentId())
           || confirmed("Dla wybranego kontrahenta w dniu " + format(DOKH.DATA_WYSTAWIENIA, "@d17")
                        + " wystawiono już dokument handlowy.|Czy kontynuować?");
}

// A supplier's number is unique only among his own.
bool Parties::numberSuits(ref contractor)
{
    const ref before = std::exchange(DOKH.ID_KONTRAHENTA, contractor);
    if (edit.adding() || (!isSale() && before != contractor)) follow.heading.contractorChanged();
    if (DOKH.NUMER.blank() || follow.heading.numberValid(false)) return true;
    DOKH.ID_KONTRAHENTA = before;
    return false;
}

// The one in KON. False = the document stays as it was.
bool Parties::takeChosen()
{
    const ref before = DOKH.ID_KONTRAHENTA, contractor = KON.ID_KONTRAHENTA;
    if (edit.stored() && before != contractor
        && !(edit.mayChangePositions() && mayLeaveContractor(DocumentFamily::commercial, documentId())))
        return false;
    if (!sameDayAccepted() || !numberSuits(contractor)) return false;
    const bool hadPositions = follow.list.any();
    if (!follow.heading.calculationFixed() && follow.heading.followCalculation()) PrzeliczPozycjeAlgorytmem(follow.list);
    follow.currency.offerContractors();
    const bool discounted = follow.discount.offerContractors();
    takePayer(continuesChain()      ? DOKH.ID_PLATNIKA
              : KON.ID_PLATNIKA > 0 ? KON.ID_PLATNIKA
                                    : contractor,
              "Dla wybranego płatnika nie wprowadzono NIP-u!");
    proposeReceiver();
    follow.payment.offerContractors();
    follow.marks.followContractor();
    remarks.carryInto(DOKH.UWAGI);
    follow.payment.termsChanged();
    named(owner);
    if (hadPositions && before != contractor) follow.list.wereRepriced();
    if (discounted && (hadPositions || edit.overDocument())) follow.discount.RabatDokumentuNaPozycje();
    const bool pricesGiven = edit.frozen() || edit.overDocument() || inState(Registration::nonTurnover);
    if (hadPositions && before != contractor && !pricesGiven) offerListPrices(follow.list);
    WypelnijOstatnieCeny(follow.list);
    return true;
}

// --- The payer

void Parties::takePayer(ref payer, text withoutTaxNumber)
{
    const bool another = std::exchange(DOKH.ID_PLATNIKA, payer) != payer;
    if (another && (!isSale() || follow.account.ofSlot > 0)) follow.account.proposeAnew();
    if (another) follow.list.limitLifted = 0;  // the password was given for the one before
    showNames();
    showRating(Rating, DOKH.ID_KONTRAHENTA);
    for (auto [lacksNumber, blocked] : rows<bool, bool>(
             "select trim(NIP)='' and PLATNIK_VAT=1, BLOKOWANIE=Kontrahent::blocked from KONTRAHENT where ID_KONTRAHENTA={}", payer)) {
        if (lacksNumber && !typeIs("PR", "PM", "RZ", "FR") && !inCurrency()) MSG_OSTRZEZENIE(withoutTaxNumber);
        if (blocked && isSale() && settingIs("s", "BlokFuncHaslo", "Nie"))
            MSG_OSTRZEZENIE("Dla wybranego płatnika sprzedaż jest zablokowana!");
    }
}

void Parties::choosePayer()
{
    if (!paymentsAllowChange() || !slots.allow("WP1")) return;
    bool found = pickParty();
    for (; found && KON.NAZWA == retailContractor && !mayBeRetail(); found = pickParty())
        MSG_OSTRZEZENIE("Nieprawidłowy płatnik dla wybranego typu dokumentu!|Proszę zmienić płatnika.");
    slots.tell("WP2", slotFlag("$CzyWybranoPlatnika", found));
    if (found && !KON.read(KON.ID_KONTRAHENTA)) {
        if (DOKH.ID_KONTRAHENTA == 0) DOKH.ID_KONTRAHENTA = KON.ID_KONTRAHENTA;
        takePayer(KON.ID_KONTRAHENTA, "Dla wybranego kontrahenta nie wprowadzono NIP-u");
        follow.payment.takeContractors();
        proposeReceiver();
        follow.payment.termsChanged();
        named(owner);
        owner.selectNext();
    }
    KON.read(DOKH.ID_KONTRAHENTA);
}

void Parties::showSettlements()
{
    if (DOKH.ID_PLATNIKA == 0) MSG_OSTRZEZENIE("Proszę wybrać płatnika!");
    else openSettlementsOf(DOKH.ID_PLATNIKA);
}

void Parties::showContacts()
{
    if (DOKH.ID_KONTRAHENTA > 0) KONTAKT_BRW(DOKH.ID_KONTRAHENTA, ContactRole::own, ContactAccess::readOnly, contractorName);
}

bool Parties::valid()
{
    if (documentId() == 0 && (!edit.overDocument() || DOKH.ID_KONTRAHENTA == 0)) {
        if (Contractor.Value.enabled()) owner.post([this] { WybierzKontrahentaDokumentu(); });
        return invalid("Proszę uzupełnić dane nagłówkowe!", &Contractor.Value);
    }
    if (!followDocument()) return false;
    if (mayBeRetail()) return true;
    if (KONTR == retailContractor)
        return refused("Nieprawidłowy kontrahent dla wybranego typu dokumentu!|Proszę zmienić kontrahenta.", &Contractor.Value);
    return PLATNIK != retailContractor
           || refused("Nieprawidłowy płatnik dla wybranego typu dokumentu!|Proszę zmienić płatnika.", &Payer.Pick);
}

// --- The receiver

void Parties::proposeReceiver()
{
    if (!edit.adding()) return;
    const std::string usual = contractors::usualReceiver(database(), DOKH.ID_KONTRAHENTA);
    if (!usual.empty() || DOKH.ODEBRAL == knownReceiver) DOKH.ODEBRAL = knownReceiver = usual;
}

void Parties::chooseReceiver()
{
    if (isSale() ? !picked([] { OSOBA_POWIAZANA_BRW(DOKH.ID_KONTRAHENTA); }) : !picked(PRACOWNIK_BRW)) return;
    DOKH.ODEBRAL = knownReceiver = isSale() ? CLIP(OSOP.NAZWA) : pickedEmployeeName();
    owner.selectNext();
}

void Parties::rememberReceiver() const
{
    if (DOKH.ODEBRAL.blank() || DOKH.ODEBRAL == knownReceiver) return;
    if (edit.changing())
        runOrWarn(
            "update OSOBA_POWIAZANA set NAZWA={} where ID_KONTRAHENTA={} and FUNKCJA='Odbiorca' and DOKUMENT=MarkKind::commercialDocuments"
            " and NAZWA={}",
            CLIP(DOKH.ODEBRAL), DOKH.ID_KONTRAHENTA, knownReceiver);
    else
        runOrWarn("insert into OSOBA_POWIAZANA (ID_KONTRAHENTA, FUNKCJA, DOKUMENT, NAZWA)"
                  " select {}, 'Odbiorca', MarkKind::commercialDocuments, {} where not exists (select 1 from OSOBA_POWIAZANA"
                  " where ID_KONTRAHENTA={} and FUNKCJA='Odbiorca' and DOKUMENT=MarkKind::commercialDocuments and NAZWA={})",
                  DOKH.ID_KONTRAHENTA, CLIP(DOKH.ODEBRAL), DOKH.ID_KONTRAHENTA, CLIP(DOKH.ODEBRAL));
}

}
