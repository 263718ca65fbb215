// The type of the document, what follows from it, and the header's row on the server.
#include "platform/procedures/warehouse/header.hpp"
#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/form.hpp"
#include "platform/procedures/common/remarks.hpp"
#include "platform/procedures/warehouse/calls.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/command.hpp"
#include "platform/services/descriptions.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/kontrahent.hpp"

namespace warehouse_form {
namespace {

constexpr int32 usualPackagingDays = 60;

struct DocumentKind {
    text ofType, code;
    int32 receipt, issue;
};
constexpr DocumentKind documentKinds[] = {
    {"Przychód", "PZ", 1, 0},       {"Zakup usług", "PZ", 1, 0}, {"Rozchód", "WZ", 0, 1},
    {"Sprzedaż usług", "WZ", 0, 1}, {"MW", "MW", 0, 1},          {"Opakowanie", "RO", 1, 1},
};

}

void addRemark(text remark) { DOKMAG.UWAGI = DODAJTEKSTJESLINIEMA(DOKMAG.UWAGI, remark); }

void Form::offerTypes()
{
    const std::string which = documentId() > 0
                                  ? sqlText("ID_TYPU={}", DOKMAG.ID_TYPU)
                                  : sqlText("ID_FIRMY={} and SYGNATURA <> 'OO'"
                                            " and RODZAJ in ('Przychód', 'Rozchód', 'Zakup usług', 'Sprzedaż usług', 'MW', 'Opakowanie')",
                                            GLO::ID_FIRMY);
    TYPDOKUMENTU.setChoices(choicesOf("select case SYGNATURA when 'MW' then 'MM' else rtrim(SYGNATURA) end || ' - ' || NAZWA, ID_TYPU"
                                      " from TYP_DOKUMENTU_MAGAZYNOWEGO where "
                                      + which + " order by ID_TYPU"));
}

void Form::takeGiven()
{
    if (given.type.empty() || order) return;
    DOKMAG.ID_TYPU =
        one<ref>("select ID_TYPU from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_FIRMY={} and SYGNATURA={}", GLO::ID_FIRMY, given.type);
    if (TYPDOKUMENTU.choice() == 0) {  // also a type that nobody adds by hand
        DOKMAG.ID_TYPU = 0;
        return;
    }
    setUpType();
    if (given.contractor > 0 && !documentIs("MW") && admitsContractor(given.contractor)) takeContractor(given.contractor);
    takeTypesRemark();
    if (documentId() == 0) leaveType();
}

// Letters meant for the contractor would choose how to sum where the day is not his to type.
void Form::leaveType()
{
    eventTaken();  // the type decides which fields are open
    if (Day.Value.enabled() || !Counterpart.Value.enabled() || documentIs("PZ") || documentIs("MW")) selectNext();
    else select(Counterpart.Value);
}

void Form::takeTypesRemark()
{
    DOKMAG.UWAGI = withoutRemark(CLIP(DOKMAG.UWAGI), typesRemark);
    typesRemark = CLIP(DOMYSLNYOPISDOK(DescriptionOf::warehouseDocument, DOKMAG.ID_TYPU));
    addRemark(typesRemark);
}

void Form::typeChosen()
{
    deferralForced = 0;
    setUpType();
    takeTypesRemark();
    runTypeSlots();
    if (order) post(&Form::pickCounterpart);
    if (documentId() > 0) select(Positions.Rows);
    else leaveType();
}

void Form::setUpType()
{
    TYPDMAG.read(DOKMAG.ID_TYPU);
    typeRefused = !may("DDokMag", DOKMAG.ID_MAGAZYNU, DOKMAG.ID_TYPU);
    if (typeRefused) MSG_OSTRZEZENIE(withMissingRight("Brak uprawnień na dodawanie dokumentów wybranego typu!", "DDokMag"));
    takeKindOfType();
    CZY_FAKTURA = 0;
    targetRefused = false;
    showCounterpart();
    setUpDeferral();
    setUpNumbers();
    proposeDates();
    showPackagingSettlement();
    shownRows.fitColumnsToKind(*this, Positions.Rows);
    createHeader();
    if (TYPDMAG.SYGNATURA != "RW" || given.contractor > 0 || order) return;
    if (const ref usual = settingNumber("s", "PropKontrRW"); usual > 0) takeContractor(usual);
}

void Form::takeKindOfType()
{
    for (const auto& kind : documentKinds) {
        if (TYPDMAG.RODZAJ != kind.ofType) continue;
        DOKMAG.RODZAJ_DOKUMENTU = kind.code;
        DOKMAG.PRZYCHOD = kind.receipt;
        DOKMAG.ROZCHOD = kind.issue;
    }
    if (documentIs("MW")) DOKMAG.ID_KONTRAHENTA = 0;
    else DOKMAG.ID_MAGAZYNU_DOCELOWEGO = 0;
    if (!documentIs("PZ") && !documentIs("MW")) DOKMAG.MARZOWY = 0;

    DOKMAG.BRUTTO_NETTO = TYPDMAG.SUMOWANIE;
    if (order) DOKMAG.BRUTTO_NETTO = one<std::string>("select OBLICZANIE_WG_CEN from ZAMOWIENIE where ID_ZAMOWIENIA={}", order.id);
    if (DOKMAG.BRUTTO_NETTO.blank()) DOKMAG.BRUTTO_NETTO = "Netto";

    DOKMAG.WYCENA = TYPDMAG.WYCENA;
    if (!DOKMAG.WYCENA.blank()) return;
    MSG_OSTRZEZENIE("Proszę określić czy wybrany typ dokumentu jest wyceniany w cenach zakupu, czy w cenach sprzedaży!|"
                    "Domyślnie system przyjmuje wycenę w cenach sprzedaży.");
    DOKMAG.WYCENA = "S";
}

// A transfer is itself never deferred: its box speaks of the receipt at the other warehouse.
void Form::setUpDeferral()
{
    deferralLocked = false;
    if (documentId() == 0) {
        const bool habit = settingNumber("u", "OdlozonyMP") == 1;
        const bool receiptDeferred = !order && (habit || given.advance == Registration::deferred);
        MP_ODLOZONY = documentIs("MW") ? habit : documentIs("PZ") && receiptDeferred;
    } else if (!documentIs("MW")) MP_ODLOZONY = isDeferred();
    else if (sendsReceipt()) {
        const ref target = DOKMAG.ID_MAGAZYNU_DOCELOWEGO;  // a transfer made from receipts has none yet
        deferralLocked = target && one<std::string>("select STAN_MAGAZYNU from MAGAZYN where ID_MAGAZYNU={}", target) != "Praca";
        MP_ODLOZONY = deferralLocked;
    } else {
        const auto ofReceipt = one<int>("select TRYBREJESTRACJI from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", DOKMAG.ID_MM);
        MP_ODLOZONY = ofReceipt == Registration::deferred;
    }
}

void Form::setUpNumbers()
{
    numbering = Numbering::read(Numbering::Of::warehouseDocument, DOKMAG.ID_TYPU, DOKMAG.ID_MAGAZYNU);
    if (adding()) numbering.prepare(DOKMAG.NUMER);
    numberAtSetUp = DOKMAG.NUMER;
    if (!hasDistinguisher()) return;
    distinguisherNumbering = Numbering::read(Numbering::Of::warehouseDistinguisher, DOKMAG.ID_TYPU, DOKMAG.ID_MAGAZYNU);
    if (adding()) distinguisherNumbering.prepare(DOKMAG.WYROZNIK);
}

// The tax of a changed document goes along with its day, unless another day was typed for it.
void Form::followDay(date taxed)
{
    if (DOKMAG.ID_DOKUMENTU_HANDLOWEGO > 0 && taxed > 0)
        taxed = one<date>("select dbo.HX_Func_DataVatDostawy({},{})", DOKMAG.ID_DOKUMENTU_HANDLOWEGO, taxed);
    if (proposed.vat > 0 && DOKMAG.DATA_VAT == proposed.vat) DOKMAG.DATA_VAT = taxed;
    proposed.vat = taxed;
}

void Form::proposeDates()
{
    const bool invoiceable = TYPDMAG.FAKTURA == 1;
    if (!invoiceable) DOKMAG.DATA_DH_WYMAGANA = 0;
    const int32 vatDelay = DOKMAG.ROZCHOD == 1 ? settingNumber("s", "UstawDateVATDmag") : 0;
    if (!adding()) return followDay(invoiceable ? date(DOKMAG.DATA + vatDelay) : date());
    if (!invoiceable) DOKMAG.DATA_VAT = 0;
    const auto propose = [](date& day, date& before, date now) {
        if (day == 0 || day == before) day = now;
        before = now;
    };
    propose(DOKMAG.DATA_VAT, proposed.vat, invoiceable ? date(DOKMAG.DATA + vatDelay) : date());
    propose(DOKMAG.DATA_DH_WYMAGANA, proposed.invoice,
            warehouse::invoiceDayFor(database(), DOKMAG.ID_TYPU, GLO::ID_UZYTKOWNIKA, DOKMAG.DATA));
}

// False = told why they stay as they were.
bool Form::changeHeader(ref contractor, date day)
{
    if (documentId() == 0) return true;
    HX_ZmienNaglowekDokMag typed;
    Record(typed).copyFrom(DOKMAG.record());
    typed.ID_KONTRAHENTA = contractor;
    typed.DATA = day;
    return runOrWarn(call(typed));
}

void Form::showCounterpart()
{
    KONTRAHENT_MAGAZYN = "<nieokreślony>";
    if (isTransfer() && DOKMAG.ID_MAGAZYNU_DOCELOWEGO > 0)
        KONTRAHENT_MAGAZYN = one<std::string>("select NAZWA from MAGAZYN where ID_MAGAZYNU={}", DOKMAG.ID_MAGAZYNU_DOCELOWEGO);
    else if (DOKMAG.ID_KONTRAHENTA > 0 && !KON.read(DOKMAG.ID_KONTRAHENTA)) KONTRAHENT_MAGAZYN = KON.NAZWA;
    counterpartName = KONTRAHENT_MAGAZYN;
}

void Form::showPackagingSettlement()
{
    if (!documentIs("RO")) DOKMAG.ID_RO = 0;
    showSettledNumber();
    RO_FORMA = documentIs("RO") ? "gotówka" : "";
    RO_TERMIN = documentIs("RO") ? usualPackagingDays : 0;
    if (!documentIs("RO") || documentId() == 0) return;
    const text sql = "select FORMA_PLATNOSCI, TERMIN_PLATNOSCI from ROZRACHUNEK where TYP_DOK='m' and ID_DOKUMENTU={} and ID_POZYCJI=0";
    for (const auto& [paymentForm, due] : rows<std::string, date>(sql, documentId())) {
        RO_FORMA = paymentForm;
        RO_TERMIN = due - DOKMAG.DATA;
    }
}

// What failed, as when another program was writing, is tried again with the next choice of the counterpart.
void Form::createHeader()
{
    const bool hasCounterpart = DOKMAG.ID_KONTRAHENTA > 0 || DOKMAG.ID_MAGAZYNU_DOCELOWEGO > 0 || DOKMAG.ID_KONTRAHENTA2 > 0;
    if (documentId() > 0 || DOKMAG.ID_TYPU == 0 || !hasCounterpart || typeRefused || targetRefused) return;
    creationTried = true;
    DOKMAG.TRYBREJESTRACJI = MP_ODLOZONY && !documentIs("MW") ? Registration::deferred : Registration::ordinary;
    if (DOKMAG.MARZOWY) CZY_FAKTURA = 0;
    DOKMAG.ID_DOK_MAGAZYNOWEGO = tryOne<ref>(call(QZ_DodajDokumentMagazynowy{.warehouse = DOKMAG.ID_MAGAZYNU,
                                                                             .day = DOKMAG.DATA,
                                                                             .type = DOKMAG.ID_TYPU,
                                                                             .contractor = DOKMAG.ID_KONTRAHENTA,
                                                                             .target = DOKMAG.ID_MAGAZYNU_DOCELOWEGO,
                                                                             .receipt = DOKMAG.PRZYCHOD == 1,
                                                                             .issue = DOKMAG.ROZCHOD == 1,
                                                                             .kind = DOKMAG.RODZAJ_DOKUMENTU,
                                                                             .valuation = DOKMAG.WYCENA,
                                                                             .mode = DOKMAG.BRUTTO_NETTO,
                                                                             .user = GLO::ID_UZYTKOWNIKA,
                                                                             .registration = DOKMAG.TRYBREJESTRACJI,
                                                                             .marginVat = DOKMAG.MARZOWY == 1}))
                                     .value_or(ref());
    if (documentId() == 0) return MSG_OSTRZEZENIE(FILEERRORMSG());
    DOKMAG.FLAGA_STANU = byte(FormMode::create);
    noteAsOpen();
    documentChanged = true;
    Slots.run("XGMODDND2");
}

bool Form::storeHeader()
{
    const byte wanted = MP_ODLOZONY ? Registration::deferred : Registration::ordinary;
    const byte opposite = MP_ODLOZONY ? Registration::ordinary : Registration::deferred;
    if (DOKMAG.PRZYCHOD == 1 && DOKMAG.TRYBREJESTRACJI == opposite) DOKMAG.TRYBREJESTRACJI = wanted;
    return changeHeader(DOKMAG.ID_KONTRAHENTA, DOKMAG.DATA);
}

void repricePositions()
{
    runOrWarn("call HX_PrzeliczPozDokAlgorytmem({},{},{},'')", documentId(), DocumentFamily::warehouse, DOKMAG.BRUTTO_NETTO);
}

static bool owesNoMore()
{
    return one<bool>("select 1 from T_DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={} and WARTOSC_BRUTTO>={} and ID_KONTRAHENTA={}",
                     documentId(), DOKMAG.WARTOSC_BRUTTO, DOKMAG.ID_KONTRAHENTA);
}

bool creditAllows(byte& limitLifted)
{
    if (!documentIs("WZ") || DOKMAG.ID_KONTRAHENTA <= 0) return true;
    return KontrolaLimituKupieckiego(DOKMAG.ID_KONTRAHENTA, LimitObject::warehouseDocument, DOKMAG.DATA, DocumentFamily::warehouse,
                                     documentId(), DOKMAG.WARTOSC_BRUTTO, owesNoMore(), limitLifted);
}

// At the end of the way, when it is known what has been paid for and whether an invoice comes with it.
bool Form::mayLend()
{
    const bool invoiced = DOKMAG.ID_DOKUMENTU_HANDLOWEGO || DOKMAG.ID_FZAL_ORG || (adding() && CZY_FAKTURA);
    if (invoiced || lendingAgreed || owesNoMore()) return true;
    return lendingAgreed = lendingConfirmed(documentId());
}

}
