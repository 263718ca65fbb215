#include "dokument/commercial_form/payment.hpp"
#include "dokument/frame/headerparts.hpp"
#include "dokument/frame/moneyrights.hpp"
#include "dokument/orders.hpp"
#include "dokument/payments.hpp"
#include "dokument/payments/orderadvances.hpp"
#include "dokument/payments/paymentforms.hpp"
#include "platform/common/dialogs/change.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/procedures/commercial/payments.hpp"
#include "platform/procedures/settlements/prepayments.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/forma_platnosci.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/values/pictures.hpp"
#include <fmt/format.h>

namespace commercial_form {
namespace {

constexpr text prepaid = "przedpłata";

int32 contractorsDays() { return isSale() ? KON.TERMIN_NALEZNOSCI : KON.TERMIN_ZOBOWIAZAN; }

void DataZaliczki()
{
    const auto paid = one<date>("select min(data) from dbo.HX_Func_PodajZaliczkiFaktury('f',{},{},{})", DOKH.ID_PLATNIKA, documentId(),
                                DOKH.TYP_DOKUMENTU);
    DOKH.DATA_SPRZEDAZY = paid > 0 ? paid : DOKH.DATA_WYSTAWIENIA;
}

}

Payment::Payment(Window& window, Edit& edit, FormSlots& slots, PositionList& list, Totals& totals, BankAccount& account)
    : Component(window), edit(edit), slots(slots), list(list), totals(totals), account(account)
{
    reachFromAnyTab(Link);
    reachFromAnyTab(Others);
    totals.summed = {this, &Payment::followSum};
}

Node Payment::place()
{
    return group("Płatność",
                 form(row(PaymentForm, Usual), Days, DueDay, account, Due, row(Linked, Link), row(Current, Change, Others), Deferred),
                 stretch());
}

void Payment::open()
{
    if (DOKH.FORMA_PLATNOSCI.blank()) DOKH.FORMA_PLATNOSCI = cashForm;
    if (!edit.fresh()) TERMIN_PLAT = std::max(0, DOKH.TERMIN_PLAT - termBase());
    proposed = edit.resumed && !KON.read(DOKH.ID_KONTRAHENTA) ? contractors() : terms();
    if (edit.resumed)
        DOKH.ZALICZKA = one<decimal>("select total(abs(kwota)) from dbo.HX_Func_PodajZaliczkiFaktury('f',{},{},{})", DOKH.ID_PLATNIKA,
                                     documentId(), DOKH.TYP_DOKUMENTU);
    if (edit.changing()) {
        unpaidBefore = leftToPay(documentId());
        formBefore = one<std::string>("select iif(FORMA_PLATNOSCI='', {}, FORMA_PLATNOSCI) from T_DOKUMENT_HANDLOWY"
                                      " where ID_DOKUMENTU_HANDLOWEGO={}",
                                      cashForm, documentId());
        const ref settlement = isAdvance() ? ref() : settlements::find(database(), settlements::ofInvoice, documentId());
        if (settlement) booked = settlements::paidDirectly(database(), settlement);
    } else if (edit.adding() && isSale()) deposits = std::max(0.0, settlements::paidDeposits(database(), documentId()));
    if (!edit.adding()) WPLATA_BIEZACA = std::max(0.0, (inCurrency() ? DOKH.ZAPLACONO_WAL : DOKH.ZAPLACONO) - DOKH.ZALICZKA);
    else if (edit.resumed) {
        dueInOtherForms = one<Decimal<2>>("select sum(KWOTA) from ZAPLATA_WIELO_WAL where ID_DOKUMENTU_HANDLOWEGO={}", documentId());
        otherForms = *dueInOtherForms > 0;
    }
}

void Payment::prepare()
{
    const bool deferredAdvance = isAdvance() && DOKH.ZALICZKA_ODROCZONA, secret = !maySeePrices(DOKH);
    PaymentForm.Value.disabled = Usual.disabled = edit.viewing();
    PaymentForm.typing = mayType(DOKH.FORMA_PLATNOSCI);  // else the picker offers what may be chosen
    PaymentForm.Value.readOnly = !PaymentForm.typing;
    Days.disabled = DueDay.Value.disabled = edit.viewing() || DOKH.FORMA_PLATNOSCI == prepaid;
    Linked.hidden = Link.hidden = Current.hidden = Change.hidden =
        inState(Registration::unregistered, Registration::nonTurnover, Registration::pattern);
    Due.hidden = secret;
    if (secret) Linked.hidden = Link.hidden = Change.hidden = true;  // they tell what is due
    if (secret && (automatic() || !takesPayment())) Current.hidden = true;
    Link.disabled = !linksPayments() || (deferredAdvance && edit.adding());
    Current.caption = deferredAdvance && edit.adding() ? "Kwota zaliczki" : isSale() ? "Wpłata &bieżąca" : "Wypłata &bieżąca";
    Current.disabled = !takesPayment() || automatic();
    Change.disabled = otherForms || WPLATA_BIEZACA == 0;
    Others.hidden = Current.hidden || secret || inCurrency() || !isSale() || edit.overDocument();
    Others.disabled = !edit.adding() || !edit.stored() || !hasSettlement() || deferredAdvance;
    Others.caption = otherForms ? "Inne ✓" : "Inne";
    Deferred.hidden = !isAdvance() || (edit.adding() && !deferredAdvance && (DOKH.ZALICZKA > 0 || otherForms));
    Deferred.disabled = !edit.adding();
    Due.caption = inCurrency() ? "Do zapłaty " + CLIP(DOKH.SYM_WAL) : "Do zapłaty";
    Summary.hidden = !edit.stored() || !hasSettlement();
    if (!Summary.hidden) summary = inWords();
}

// The terms stand on another tab, but whoever saves must know what becomes of the money.
std::string Payment::inWords() const
{
    std::string words = "Płatność: " + CLIP(DOKH.FORMA_PLATNOSCI);
    if (TERMIN_PLAT > 0) words += fmt::format(", termin {} ({} dni)", isoDate(DOKH.TERMIN_PLAT), TERMIN_PLAT);
    if (deposits > 0) words += ", z wcześniejszych wpłat " + format(toValue(deposits), money);
    if (!edit.adding() || !takesPayment()) return words;
    if (WPLATA_BIEZACA <= 0) return words + ", bez wpłaty przy zapisie";
    const std::string amount = maySeePrices(DOKH) ? " " + format(toValue(WPLATA_BIEZACA), money) + " "
                                                        + CLIP(inCurrency() ? text(DOKH.SYM_WAL) : text(GLO::WAL_BAZOWA))
                                                  : "";
    return words + (isSale() ? ", Zapisz przyjmie wpłatę" : ", Zapisz wypłaci") + amount;
}

void Payment::publish(SlotVariables& slot)
{
    slot.share("$FormaPlatnosci", "varchar(255)", DOKH.FORMA_PLATNOSCI);
    slot.share("$TerminPlatnosci", "int", TERMIN_PLAT);
    slot.share(inCurrency() ? "$WplataBiezacaWal" : "$WplataBiezacaPLN", "decimal(14,4)", WPLATA_BIEZACA);
    slot.give(inCurrency() ? "$WplataBiezacaPLN" : "$WplataBiezacaWal", "decimal(14,4)", inCurrency() ? currentInBase() : 0);
    slot.share("$KontrolujLimitKupiecki", "tinyint", controlsLimit);
    if (edit.adding()) slot.share("$IdKasyDokHan", "numeric", till);
    else slot.give("$IdKasyDokHan", "numeric", till);
    slot.give("$SumaPlatnosci", "decimal(14,4)", DOKH.ZALICZKA);
}

// --- What follows from the terms

Payment::Means Payment::means() const { return settlements::meansOf(database(), GLO::ID_FIRMY, DOKH.FORMA_PLATNOSCI); }

bool Payment::paidOnTheSpot() const { return TERMIN_PLAT == 0 && means() != Means::later; }

bool Payment::takesPayment() const
{
    return edit.unbooked() && hasSettlement() && !otherForms && (isAdvance() || settingIs("s", "RozDokGot", "automatycznie"));
}

bool Payment::automatic() const { return takesPayment() && !isAdvance() && paidOnTheSpot(); }
bool Payment::linksPayments() const
{
    return documentId() > 0 && hasSettlement() && !edit.overDocument() && (edit.viewing() || !edit.frozen());
}
decimal Payment::currentInBase() const { return inCurrency() ? ROUND(WPLATA_BIEZACA * DOKH.PRZELICZNIK_WAL_PZ, grosz) : +WPLATA_BIEZACA; }

date Payment::termBase() const
{
    return invoices::payments::termBegins(POBIERZPARAMKONF("s", "TermPlatOdDaty"), isAdvance() || typeIs("FR"), DOKH.DATA_WYSTAWIENIA,
                                          DOKH.DATA_SPRZEDAZY);
}

// The form of a warehouse document stores its invoice last.
void Payment::countAdvances()
{
    if (edit.overDocument() && edit.adding() && hasSettlement())
        deposits = std::min<decimal>(totals.DO_ZAPLATY,
                                     prepayments::heldForOrders(database(), "ID_DOK_MAGAZYNOWEGO", DOKMAG.ID_DOK_MAGAZYNOWEGO,
                                                                DOKH.ID_PLATNIKA, isSale(), DOKH.DOK_WAL ? CLIP(DOKH.SYM_WAL) : ""));
}

void Payment::takeAdvances()
{
    if (!linksPayments()) return;
    edit.store();
    const auto linked = tryOne<decimal>("call HX_PodlaczZaliczkiZamowien({},{})", documentId(), GLO::ID_UZYTKOWNIKA);
    if (!linked) return MSG_OSTRZEZENIE(FILEERRORMSG());
    if (DOKH.ZALICZKA == *linked) return;
    DOKH.ZALICZKA = *linked;
    edit.changed = true;
    if (isAdvance()) DataZaliczki();
    OdswiezPlatnosci();
}

// Another sum takes another part of the orders' advances.
void Payment::followSum()
{
    if (std::exchange(linkedFor, totals.DO_ZAPLATY) != totals.DO_ZAPLATY && DOKH.ZALICZKA > 0 && !edit.viewing()) takeAdvances();
    OdswiezPlatnosci();
}

void Payment::OdswiezPlatnosci()
{
    if (edit.viewing()) return;
    countAdvances();
    if (controlsLimit == 0) list.limitLifted = 1;
    if (DOKH.FORMA_PLATNOSCI == prepaid) TERMIN_PLAT = 0;
    if (!isAdvance()) DOKH.ZALICZKA_ODROCZONA = 0;
    DOKH.TERMIN_PLAT = termBase() + TERMIN_PLAT;
    if (!edit.unbooked()) return;
    const decimal left = std::max(0.0, stillDue());
    if (isAdvance() && !hasSettlement() && WPLATA_BIEZACA > 0) notTaken = WPLATA_BIEZACA;
    else if (isAdvance() && hasSettlement() && notTaken > 0) WPLATA_BIEZACA = std::exchange(notTaken, 0);
    const bool whole = automatic(), noLonger = std::exchange(wasAutomatic, whole) && !whole;
    WPLATA_BIEZACA = whole ? left : !takesPayment() || noLonger ? 0 : std::min<decimal>(WPLATA_BIEZACA, left);
}

// What has been paid for an advance does not depend on the term.
void Payment::termsChanged()
{
    if (edit.unbooked() && !isAdvance() && (TERMIN_PLAT > 0 || DOKH.FORMA_PLATNOSCI == transferForm)) WPLATA_BIEZACA = 0;
    OdswiezPlatnosci();
    account.propose();
    if (edit.adding()) edit.store();
    SprawdzLimitKupiecki();
}

void Payment::dueDayTyped()
{
    TERMIN_PLAT = std::max(0, DOKH.TERMIN_PLAT - termBase());
    termsChanged();
}

// Whoever is over his limit may still get a remark on an approved document, or a lower one.
bool Payment::owesNoMoreThanBefore() const
{
    return edit.changing()
           && one<bool>("select 1 from T_DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}"
                        " and round(WARTOSC_BRUTTO - ZALICZKA * iif(DOK_WAL, PRZELICZNIK_WAL, 1), 2)>={}"
                        " and coalesce(ID_PLATNIKA, ID_KONTRAHENTA)={}",
                        documentId(), Decimal<2>(DOKH.WARTOSC_BRUTTO - DOKH.ZALICZKA * (inCurrency() ? +DOKH.PRZELICZNIK_WAL : 1)),
                        DOKH.ID_PLATNIKA);
}

bool Payment::SprawdzLimitKupiecki()
{
    if (controlsLimit == 0) list.limitLifted = 1;
    if (edit.viewing() || DOKH.ID_PLATNIKA == 0 || list.limitLifted || !needsCredit()) {
        PozostalyLimitKupiecki[DocumentFamily::commercial] = unlimitedCredit;
        return true;
    }
    const bool toTakeUpIssues = edit.purpose == Purpose::overMarked && documentId() == 0;  // they have left, and follow the header
    return KontrolaLimituDokHandl(DocumentFamily::commercial, DOKH.WARTOSC_BRUTTO, toTakeUpIssues || owesNoMoreThanBefore(),
                                  list.limitLifted);
}

// --- Choosing the terms

void Payment::UstawFormePlatnosci(text name) { DOKH.FORMA_PLATNOSCI = CLIP(name).empty() ? cashForm : name; }

// Of the one in KON.
std::pair<std::string, int32> Payment::contractors()
{
    const std::string form = KON.FORMA_PLATNOSCI.blank() ? std::string(cashForm) : CLIP(KON.FORMA_PLATNOSCI);
    return {form, form == prepaid ? 0 : contractorsDays()};
}

void Payment::takeContractors()
{
    proposed = contractors();
    UstawFormePlatnosci(proposed.first);
    TERMIN_PLAT = proposed.second;
}

void Payment::offerContractors()
{
    const bool same = DOKH.FORMA_PLATNOSCI == KON.FORMA_PLATNOSCI && TERMIN_PLAT == contractorsDays();
    // Whoever may not choose terms has only the contractor's, or takes the money at once.
    const bool chosen = terms() != proposed && (mayType(DOKH.TERMIN_PLAT) || paidOnTheSpot());
    if (edit.adding() ? !chosen : !same && confirmed("Forma/termin płatności kontrahenta są inne niż na dokumencie!|Czy zmienić?"))
        takeContractors();
}

void Payment::takeForm()
{
    UstawFormePlatnosci(FORP.NAZWA);
    if (edit.unbooked()) {
        TERMIN_PLAT = isSale() ? FORP.DNI_NALEZNOSCI : FORP.DNI_ZOBOWIAZAN;
        WPLATA_BIEZACA = 0;
    }
    if (!mayType(DOKH.TERMIN_PLAT)) TERMIN_PLAT = means() == Means::later ? contractorsDays() : 0;
    formChosen();
}

void Payment::chooseContractors()
{
    if (owner.acceptTyped() || KON.read(DOKH.ID_KONTRAHENTA)) return;
    takeContractors();
    formChosen();
}

void Payment::formChosen()
{
    if (edit.adding()) slots.run("XGHODZFP2");
    slots.run("XGHOAZFP2");
    termsChanged();
}

void Payment::SprawdzFormePlatnosciZamowien()
{
    if (!edit.stored() || !mayType(DOKH.TERMIN_PLAT)) return;
    std::string name = CLIP(DOKH.FORMA_PLATNOSCI);
    int32 days = TERMIN_PLAT;
    const date day = DOKH.DATA_SPRZEDAZY > 0 ? DOKH.DATA_SPRZEDAZY : DOKH.DATA_WYSTAWIENIA;
    if (ZAMOWIENIA_KONTROLAFORMYPATNOSCI(documentId(), DOKH.ID_PLATNIKA, day, name, days) != 1) return;
    if (DOKH.FORMA_PLATNOSCI == name && days == TERMIN_PLAT) return;
    UstawFormePlatnosci(name);
    TERMIN_PLAT = days;
    proposed = terms();  // they go with the customer, as his orders do
    if (edit.adding() && means() == Means::later) WPLATA_BIEZACA = 0;
    termsChanged();
    owner.select(PaymentForm.Value);
}

// --- Paying

void Payment::linkPayments()
{
    if (owner.acceptTyped()) return;
    if (totals.DO_ZAPLATY <= 0) return MSG_OSTRZEZENIE("Aby skojarzyć płatność wartość do zapłaty musi być większa od 0.");
    const decimal before = DOKH.ZALICZKA;
    edit.store();
    KojarzenieRozliczen(edit.request(), totals.DO_ZAPLATY - deposits - (isAdvance() && edit.adding() ? +WPLATA_BIEZACA : booked));
    if (edit.viewing() || DOKH.ZALICZKA == before) return;
    edit.changed = true;
    if (isAdvance()) DataZaliczki();
    OdswiezPlatnosci();
    SprawdzLimitKupiecki();
}

void Payment::PlatnosciWInnychFormach()
{
    if (owner.acceptTyped() || (totals.DO_ZAPLATY <= 0 && !otherForms)) return;
    decimal paid = 0, change = 0;
    const Decimal<2> due = stillDue();
    const PaymentsEntered entered = ZatwierdzParagonNew(documentId(), due, paid, change, isAdvance());
    otherForms = paid > 0;
    if (entered != PaymentsEntered::leftUnconfirmed || !dueInOtherForms) dueInOtherForms = due;
    edit.changed = true;
    TERMIN_PLAT = std::max(0, DOKH.TERMIN_PLAT - termBase());
    OdswiezPlatnosci();
}

// More than is due is taken as what is due, unless it can only be a barcode.
void Payment::paymentTyped()
{
    if (WPLATA_BIEZACA > totals.DO_ZAPLATY + mostChange) {
        WPLATA_BIEZACA = 0;
        refused(implausibleAmount, &Current);
    }
    OdswiezPlatnosci();
}

void Payment::showChange()
{
    if (!owner.acceptTyped()) WYDAWANIERESZTY(WPLATA_BIEZACA, DOKH.SYM_WAL);
}

void Payment::followVatCheck(decimal dueBefore)
{
    const decimal left = std::max(0.0, stillDue());
    if (totals.DO_ZAPLATY == dueBefore || !takesPayment() || !paidOnTheSpot() || WPLATA_BIEZACA == Decimal<2>(left)) return;
    if (confirmed(inCurrency() ? "Wartość walutowa do zapłaty dokumentu jest różna od wartości walutowej wpłaty bieżącej.|"
                                 "Czy zmodyfikować walutową wpłatę bieżącą?"
                               : "Wartość do zapłaty dokumentu jest różna od wartości wpłaty bieżącej.|Czy zmodyfikować wpłatę bieżącą?"))
        WPLATA_BIEZACA = left;
}

// The customer has been asked for what stood there before.
void Payment::tellOfThreshold(decimal announced)
{
    if (WPLATA_BIEZACA == announced || !maySeePrices(DOKH)) return;
    summary = inWords();  // it stands behind the box
    MSG_INFORMACJA("Wartość dokumentu przekroczyła próg rabatowy.|Do zapłaty jest teraz " + format(toValue(WPLATA_BIEZACA), money) + " "
                   + (inCurrency() ? CLIP(DOKH.SYM_WAL) : CLIP(GLO::WAL_BAZOWA)) + ".");
}

bool Payment::mayBookPayment() const
{
    // Beside a form that pays later a payment is cash, but on an advance what has come to the bank.
    if (means() == Means::cash || (means() == Means::later && !isAdvance())) return mayAddCashDocument(cashRegister(), isSale());
    return mayAddOtherFinancialDocument(isSale());
}

// A card would be charged with what was due when its payment was entered.
bool Payment::otherFormsFit()
{
    const auto fit = [this] { return !otherForms || dueInOtherForms == Decimal<2>(stillDue()); };
    if (fit()) return true;
    MSG_OSTRZEZENIE("Kwota do zapłaty zmieniła się po wprowadzeniu wpłat.|Proszę je sprawdzić.");
    PlatnosciWInnychFormach();
    return otherForms && fit();
}

bool Payment::valid()
{
    if (!otherFormsFit()) return false;
    if (edit.adding() && hasSettlement() && !acceptedWithoutAdvances(edit.overDocument() ? ref(DOKMAG.ID_DOK_MAGAZYNOWEGO) : ref()))
        return false;
    if (WPLATA_BIEZACA <= 0 || !edit.unbooked() || DOKH.ZALICZKA_ODROCZONA) return true;
    if (DOKH.FORMA_PLATNOSCI == "pobranie"
        && !confirmed("Wybrana forma płatności: " + CLIP(DOKH.FORMA_PLATNOSCI) + "|Czy akceptujesz wpłatę bieżącą?")) {
        owner.select(Current);
        return false;
    }
    return mayBookPayment();
}

bool Payment::suitsKind()
{
    if (isAdvance() && DOKH.ZALICZKA == 0 && WPLATA_BIEZACA == 0 && !otherForms) {
        if (!DOKH.ZALICZKA_ODROCZONA)
            return refused("Nie można zapisać faktury zaliczkowej bez wpłaty bieżącej lub powiązania z płatnością! ", &Current);
        if (edit.adding()) return refused("Nie można zapisać faktury zaliczkowej bez określenia kwoty zaliczki odroczonej! ", &Current);
    }
    return !isSale() || !DOKH.WEWNETRZNY || WPLATA_BIEZACA == 0
           || refused("Do faktury wewnętrznej, która nie generuje rozrachunku nie można wprowadzać wpłaty gotówkowej!");
}

// An approved advance is worth what was paid for it, and the links of a frozen document cannot be undone. What a changed document no
// longer asks for is free again, unless it is for the user to choose.
bool Payment::linkedFit()
{
    const auto fit = [this](decimal ofOrders = 0) {
        return Decimal<2>(totals.DO_ZAPLATY - deposits - std::max<decimal>(WPLATA_BIEZACA, booked)) >= Decimal<2>(DOKH.ZALICZKA - ofOrders);
    };
    if (DOKH.ZALICZKA > 0 && !fit() && edit.adding()) takeAdvances();
    if (DOKH.ZALICZKA > 0 && !fit() && edit.changing() && !isAdvance() && !edit.frozen()
        && (totals.DO_ZAPLATY <= deposits + booked
            || fit(one<decimal>("select total(abs(kwota)) from dbo.HX_Func_PodajZaliczkiFaktury('f',{},{},{}) where numer_zamowienia<>''",
                                DOKH.ID_PLATNIKA, documentId(), DOKH.TYP_DOKUMENTU))))
        return true;
    return DOKH.ZALICZKA <= 0 || fit() || (isAdvance() && !edit.adding()) || edit.frozen()
           || invalid("Suma skojarzonych płatności nie może być większa od wartości dokumentu pomniejszonej o wpłatę bieżącą.");
}

void Payment::tellOfDifference() const
{
    const bool otherForm = DOKH.FORMA_PLATNOSCI != formBefore;
    ::tellOfDifference(documentId(), unpaidBefore, WPLATA_BIEZACA > 0 && paidOnTheSpot() && !otherForm);
    if (otherForm) tellWhatStands(means() != Means::later && settlements::areAutomatic(database(), DOKH.ID_FIRMY));
    const Decimal<2> freed =
        DOKH.ZALICZKA - one<decimal>("select ZALICZKA from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", documentId());
    if (freed > 0)
        MSG_INFORMACJA("Zaliczki przekraczały wartość dokumentu o " + format(toValue(+freed), "@n14_`2") + " "
                       + (inCurrency() ? CLIP(DOKH.SYM_WAL) : CLIP(GLO::WAL_BAZOWA))
                       + ".|Nadwyżkę można wykorzystać na innym dokumencie albo zwrócić.");
}

// A refused card leaves its part unpaid. The cash that has come beside it is booked all the same.
bool Payment::approveWith(const std::function<void()>& approve)
{
    if (!hasSettlement() || DOKH.ZALICZKA_ODROCZONA) return doneOrWarned([&] { database().atomic(approve); });
    const Settling outcome = approveAndSettle(
        {.document = documentId(),
         .amount = WPLATA_BIEZACA,
         .currency = CLIP(DOKH.SYM_WAL),
         .advances = std::fabs(DOKH.ZALICZKA),
         .cashRegister = cashRegister(),
         .account = isSale() ? DOKH.ID_RACHUNKU : ref(),
         .refund = DOKH.WARTOSC_NETTO < 0,
         .byTerminal = isSale()},
        [&](decimal) { approve(); }, RefusedCard::offersOtherForm);
    refusedCard = outcome == Settling::cardRefused;
    return outcome != Settling::failed;
}

}
