#include "dokument/commercial_form/heading.hpp"
#include "dokument/commercial_form/rows.hpp"
#include "platform/procedures/common/calls.hpp"
#include "platform/services/command.hpp"
#include "platform/services/descriptions.hpp"
#include "platform/services/marks.hpp"
#include "platform/tables/dokument_magazynowy.hpp"

namespace commercial_form {
namespace {

constexpr text finalCaption = "Faktura końcowa do zaliczkowych", patternCaption = "Szablon dok. seryjnego";

// The server would take the document itself for another one of that number.
bool isOwnNumber()
{
    return one<bool>("select 1 from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={} and NUMER={} and (ID_KONTRAHENTA={} or {})",
                     documentId(), CLIP(DOKH.NUMER), DOKH.ID_KONTRAHENTA, isSale());
}

// The one that TYPDH still holds.
void dropWhatTypeForced()
{
    if (typeIs("FZUE")) DOKH.ODWROTNY = 0;
    if (typeIs("FW", "FUE", "FZUE")) DOKH.DOK_WAL = 0;
}

bool markedWait()
{
    return one<bool>("select 1 from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO in (" + markedSelect(MarkKind::warehouseDocuments)
                     + ") and TRYBREJESTRACJI=Registration::deferred");
}

bool sellsOnly() { return !inState(Registration::ordinary, Registration::deferred); }

}

Heading::Heading(Window& window, Edit& edit, FormSlots& slots, PositionList& list) : Component(window), edit(edit), slots(slots), list(list)
{}

void Heading::open()
{
    Calculation.accepted = [this] {
        edit.store();
        if (edit.overDocument()) registrationChanged(owner);
        else PrzeliczPozycjeAlgorytmem(list);
    };
    if (edit.fresh()) return;
    offerTypes();
    UstawNumeracjeDokumentu();
    if (edit.adding() && issuedByUs() && DOKH.MIEJSCE.blank()) DOKH.MIEJSCE = placeOfIssue();
}

void Heading::prepare()
{
    Side.disabled = !edit.fresh() || sideFixed || continuesChain();
    Type.disabled = !edit.fresh() || continuesChain();
    Number.disabled = edit.viewing() || numbering.automatic();
    Calculation.disabled = calculationFixed();
    Advance.hidden = !isAdvance() && !(edit.adding() && mayBeAdvance());
    Advance.disabled = !edit.fresh() || advanceFixed;
    Deferred.hidden = isSale();
    Deferred.disabled =
        !edit.fresh() || edit.purpose == Purpose::overMarked || (edit.overDocument() && DOKMAG.TRYBREJESTRACJI == Registration::deferred);
    Special.caption = isFinal()                             ? finalCaption
                      : inState(Registration::pattern)      ? patternCaption
                      : inState(Registration::unregistered) ? "Dokument nierejestrowany"
                                                            : "";
    Special.hidden = Special.caption.empty();
    Place.hidden = !issuedByUs();
    Distinguisher.hidden = isSale();
    Distinguisher.disabled = distinguisherNumbering.automatic();
    Basis.hidden = !typeIs("FZ", "FZUE");
    Place.readOnly = Distinguisher.readOnly = Basis.readOnly = edit.viewing();
}

bool Heading::calculationFixed() const
{
    return !edit.adding() || isAdvance() || isFinal() || DOKH.MARZOWY || typeIs("PR", "FN") || (edit.resumed && DOKH.ID_KONTRAHENTA > 0);
}

bool Heading::mayBeAdvance() const
{
    const bool orderIsInvoiced = edit.order && !advanceFixed;
    return typeIs("FV", "FW", "FUE") && inState(Registration::ordinary, Registration::advance) && !isFinal() && !edit.overDocument()
           && edit.purpose != Purpose::overMarked && !orderIsInvoiced;
}

void Heading::offerTypes()
{
    std::string which =
        sqlText("ID_FIRMY={} and AKTYWNY=1 and TYP_DOKUMENTU={} and SYGNATURA not in ('N', 'DRS')", GLO::ID_FIRMY, DOKH.TYP_DOKUMENTU);
    if (edit.overDocument()) which += " and SYGNATURA not in ('FW', 'FUE', 'FZUE', 'FM', 'PM', 'FN')";
    if (inState(Registration::unregistered)) which += " and SYGNATURA not in ('RZ', 'FN')";
    if (inState(Registration::pattern)) which += " and SYGNATURA <> 'FN'";
    if (advanceFixed) which += " and SYGNATURA in ('FV', 'FW', 'FUE')";
    if (!edit.fresh()) which = sqlText("ID_TYPU={}", DOKH.ID_TYPU);
    Type.setChoices(choicesOf("select NAZWA, ID_TYPU from TYP_DOKUMENTU_HANDLOWEGO where " + which + " order by ID_TYPU"));
    if (Type.choice() == 0) Type.choose(1);
    if (TYPDH.read(DOKH.ID_TYPU)) TYPDH.clear();
}

void Heading::beginWith(text side, ref type)
{
    sideFixed = !side.empty() || (sellsOnly() && !inState(Registration::unregistered));
    const std::string ofType = CLIP(one<std::string>("select TYP_DOKUMENTU from TYP_DOKUMENTU_HANDLOWEGO where ID_TYPU={}", type));
    DOKH.TYP_DOKUMENTU = sellsOnly() ? "s" : !side.empty() ? side : ofType == "z" ? "z" : "s";
    DOKH.ID_TYPU = type;
    offerTypes();
    if (inState(Registration::ordinary)) proposeDeferral();
}

void Heading::proposeDeferral()
{
    if (isSale()) return;
    const bool waits = edit.purpose == Purpose::overMarked
                           ? markedWait()
                           : (edit.overDocument() && DOKMAG.TRYBREJESTRACJI == Registration::deferred) || settingIs("u", "OdlozonyMP", "1");
    if (waits) DOKH.TRYBREJESTRACJI = Registration::deferred;
}

void Heading::sideChosen()
{
    if (!isSale() && inState(Registration::unregistered)) {
        DOKH.TYP_DOKUMENTU = "s";
        return MSG_OSTRZEZENIE("Dodanie nierejestrowanego dokumentu zakupu jest niemożliwe!");
    }
    DOKH.TRYBREJESTRACJI = inState(Registration::unregistered) ? Registration::unregistered : Registration::ordinary;
    DOKH.ID_RACHUNKU = 0;
    DOKH.DATA_SPRZEDAZY = DOKH.DATA_WYSTAWIENIA;
    DOKH.DOK_WAL_KRAJOWY = 0;
    proposeDeferral();
    dropWhatTypeForced();
    offerTypes();
    applyType();
    slots.tell("T2");
}

void Heading::typeChosen()
{
    dropWhatTypeForced();
    if (TYPDH.read(DOKH.ID_TYPU)) TYPDH.clear();
    applyType();
}

void Heading::warnOfForbiddenType() const
{
    if (!typeAllowed()) MSG_OSTRZEZENIE(withMissingRight("Brak uprawnień na dodawanie dokumentów wybranego typu!", "DDokHandl"));
}

void Heading::applyType()
{
    warnOfForbiddenType();
    if (!edit.overDocument()) {
        DOKH.OBLICZANIE_WG_CEN = TYPDH.SUMOWANIE == "Brutto" ? "Brutto" : "Netto";
        calculation = {};
    }
    settleRegistration();
    DOKH.MIEJSCE = issuedByUs() ? placeOfIssue() : "";
    if (DOKH.UWAGI.blank() || DOKH.UWAGI == typesRemark)
        DOKH.UWAGI = typesRemark = DOMYSLNYOPISDOK(DescriptionOf::commercialDocument, DOKH.ID_TYPU);
    typeApplied(owner);
}

void Heading::settleRegistration()
{
    if (typeIs("FN")) DOKH.TRYBREJESTRACJI = Registration::nonTurnover;
    else if (inState(Registration::nonTurnover) || (isAdvance() && !mayBeAdvance())) DOKH.TRYBREJESTRACJI = Registration::ordinary;
    followCalculation();
    UstawNumeracjeDokumentu();
}

bool Heading::followCalculation()
{
    return calculation.follow(DOKH.OBLICZANIE_WG_CEN, isAdvance() || isFinal() || typeIs("FM", "PM", "FN") || sellsToConsumer());
}

void Heading::registrationToggled()
{
    if (!isSale()) USTAWPARAMKONF("u", "OdlozonyMP", inState(Registration::deferred) ? "1" : "0");
    settleRegistration();
    registrationChanged(owner);
}

void Heading::UstawNumeracjeDokumentu()
{
    numbering = Numbering::read(Numbering::Of::commercialDocument, DOKH.ID_TYPU, DOKH.ID_MAGAZYNU);
    if (inState(Registration::unregistered, Registration::pattern) || (!edit.adding() && inState(Registration::deferred)))
        numbering.mode = FormatNumeracji::byHand;
    distinguisherNumbering = Numbering::read(Numbering::Of::distinguisher, DOKH.ID_TYPU, DOKH.ID_MAGAZYNU);
    if (isSale()) distinguisherNumbering.mode = FormatNumeracji::byHand;
    if (!edit.adding()) {
        if (!edit.resumed) numberChecked = DOKH.NUMER;
        return;
    }
    numbering.prepare(DOKH.NUMER);
    distinguisherNumbering.prepare(DOKH.WYROZNIK);
    if (inState(Registration::pattern) && DOKH.NUMER.blank()) DOKH.NUMER = "Szablon1";
    numberChecked.clear();
}

bool Heading::numberValid(bool atApproval)
{
    if (numbering.automatic()) return true;
    if (DOKH.NUMER.blank()) return invalid("Numer dokumentu nie może być pusty. Proszę wprowadzić numer dokumentu!", &Number);
    if (DOKH.NUMER == numberChecked || DOKH.ID_KONTRAHENTA == 0 || isOwnNumber()) return true;
    std::string question;
    if (!runSql(call(WU_SprawdzUnikalnoscNumeru{.company = GLO::ID_FIRMY,
                                                .warehouse = DOKH.ID_MAGAZYNU,
                                                .number = CLIP(DOKH.NUMER),
                                                .family = int32(DocumentFamily::commercial),
                                                .type = DOKH.ID_TYPU,
                                                .contractor = DOKH.ID_KONTRAHENTA,
                                                .year = calendarOf(DOKH.DATA_WYSTAWIENIA).year}))) {
        if (!atApproval || !isSale() || inState(Registration::ordinary)) return refused(FILEERRORMSG(), &Number);
        question = "Istnieje już dokument nierejestrowany o podanym numerze!|Czy kontynuować?";
    } else if (
        !isSale()
        && one<bool>(
            "select 1 from ROZRACHUNEK_TORVAN_V where ID_FIRMY={} and ID_KONTRAHENTA={} and TYP_KARTOTEKI='k' and ID_NAG_DOK_F > 0 and NR_DOK={}",
            GLO::ID_FIRMY, DOKH.ID_KONTRAHENTA, CLIP(DOKH.NUMER)))
        question = "Znaleziono rozrachunek o numerze " + CLIP(DOKH.NUMER) + " w systemie FK.|Czy kontynuować?";
    if (!question.empty() && !confirmed(question)) {
        owner.select(Number);
        return false;
    }
    numberChecked = DOKH.NUMER;
    return true;
}

bool Heading::placeValid()
{
    return !DOKH.MIEJSCE.blank() || !issuedByUs() || typeIs("PR") || invalid("Proszę wprowadzić miejsce wystawienia dokumentu!", &Place);
}

bool Heading::documentsAgree()
{
    const bool blocks = settingIs("u", "KontrSumDokHanMag", "Blokuj");
    if ((!blocks && !settingIs("u", "KontrSumDokHanMag", "Ostrzegaj"))
        || !one<bool>("select 1 from DOKUMENT_MAGAZYNOWY where ID_DOKUMENTU_HANDLOWEGO={} and BRUTTO_NETTO <> {}", documentId(),
                      DOKH.OBLICZANIE_WG_CEN))
        return true;
    if (blocks)
        MSG_OSTRZEZENIE(
            "Istnieje dokument magazynowy z trybem sumowania różnym od zatwierdzanego dokumentu.|Brak możliwości zatwierdzenia.");
    else if (confirmed("Istnieje dokument magazynowy z trybem sumowania różnym od zatwierdzanego dokumentu.|Czy kontynuować?")) return true;
    if (Calculation.enabled()) owner.select(Calculation);
    return false;
}

}
