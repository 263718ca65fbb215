#include "dokument/commercial_form/approval.hpp"
#include "dokument/commercial.hpp"
#include "dokument/corrections.hpp"
#include "dokument/retail.hpp"
#include "dokument/vat.hpp"
#include "platform/procedures/commercial/calls.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/tables/dokument_magazynowy.hpp"

namespace commercial_form {
namespace {

int32 signOf(decimal amount) { return amount < 0 ? 0 : 2; }

bool vatConfirmed()
{
    if (DOKH.DATA_SPRZEDAZY >= dateOf(2014, 1, 1) && (!inState(Registration::deferred) || typeIs("FZUE")))
        KONTROLAVATZPZ_2014(documentId());
    else if (typeIs("FUE", "FZUE") && !DOKH.POTWIERDZONY_UE) KONTROLAVATUEZPZ(documentId());
    else if (typeIs("FR")) return true;
    else KONTROLAVATZPZ(documentId());
    return GLOBALRESPONSE == completed;
}

// All positions that somebody had chosen for the cost were deleted, so the goods would come in without it.
bool agreedToLostCosts()
{
    const auto lost = rows<std::string>(
        "select NAZWA from KOSZT_DOK_HANDL k where ID_DOKUMENTU_HANDLOWEGO={} and ILOSC<>0 and RODZAJ_KOSZTU=KosztDokHandl::onChosen"
        " and exists (select 1 from KOSZT_BEZ_POZYCJI l where l.ID_KOSZTU=k.ID_KOSZTU)"
        " and not exists (select 1 from INTER_KOSZT_POZ b where b.ID_KOSZTU=k.ID_KOSZTU)",
        documentId());
    return std::ranges::all_of(lost, [](const auto& cost) {
        return confirmed("Pozycje, na które miał wpływ koszt " + CLIP(std::get<0>(cost))
                         + ", zostały usunięte, więc nie zwiększy on ceny żadnego towaru.|Czy kontynuować?");
    });
}

}

bool Approval::approve()
{
    if (!dates.documentsAgree() || !heading.documentsAgree() || !edit.store() || !dates.settleTaxPoints()) return false;
    currency.followTaxPoints();
    if (addedLinkedArticles() || !slots.allow("Z1") || !edit.store()) return false;
    totals.SumujDokument();
    if (!WalidujDokumentHandlowy(*this) || !advances.ratesValid()) return false;
    const decimal announced = payment.current();
    discount.ZastosujProgiRabatowe();
    payment.tellOfThreshold(announced);
    if (!payment.otherFormsFit() || !payment.linkedFit()) return false;
    if (!isSale() && !edit.overDocument() && !purchaseAgrees()) return false;
    if (isSale() && !isAdvance()) DOKH.DATA_WPLYWU = DOKH.DATA_SPRZEDAZY;
    if (!edit.store()) return false;
    return edit.changing() ? approveChange() : edit.overDocument() ? addOverDocument() : approveNew();
}

// True: the user is to see the added positions before saving again.
bool Approval::addedLinkedArticles()
{
    if (linkedArticlesAdded || !isSale() || !list.access().add || DOKH.ID_FZAL_ORG != DOKH.ID_FZAL_OST
        || !settingIs("s", "SprzedazPowiazana"))
        return false;
    edit.store();
    linkedArticlesAdded =
        SprzedazWiazana(DocumentFamily::commercial, DOKH.DATA_WYSTAWIENIA, Linked::articles, documentId(), 0, DOKH.ID_KONTRAHENTA)
        == LinkedOutcome::added;
    if (linkedArticlesAdded) list.wereAdded();
    return linkedArticlesAdded;
}

bool Approval::purchaseAgrees()
{
    if (one<bool>("select 1 from KOSZT_DOK_HANDL where ID_DOKUMENTU_HANDLOWEGO={}", documentId())) {
        if (inCurrency() && !edit.frozen() && !agreedToLostCosts()) return false;
        currency.computeBasePrices();
    }
    pricesFollow = USTALPRZELICZANIECEN();
    if (GLOBALRESPONSE == cancelled) return false;
    if (!edit.frozen()) return ObliczVAT();
    totals.takeFromVatTable();
    return true;
}

bool Approval::ObliczVAT()
{
    if (!edit.store() || !runOrWarn("call QZ_ObliczVATDokumentuHandlowego({},0,{})", documentId(), DOKH.OBLICZANIE_WG_CEN)) return false;
    const decimal due = totals.DO_ZAPLATY;
    GLOBALREQUEST = 0;
    if (!vatConfirmed()) return false;
    totals.KwotaDoZaplaty();
    payment.followVatCheck(due);
    return true;
}

// --- The three roads

template <class Call> Call Approval::headerFor() const
{
    Call a;
    a.type = DOKH.ID_TYPU;
    a.number = DOKH.NUMER;
    a.company = GLO::ID_FIRMY;
    a.warehouse = DOKH.ID_MAGAZYNU;
    a.paymentForm = DOKH.FORMA_PLATNOSCI;
    a.place = DOKH.MIEJSCE;
    a.receiptDay = DOKH.DATA_WPLYWU;
    a.issueDay = DOKH.DATA_WYSTAWIENIA;
    a.saleDay = DOKH.DATA_SPRZEDAZY;
    a.receivedDay = DOKH.DATA_OTRZYMANIA;
    a.dueDay = DOKH.TERMIN_PLAT;
    a.contractor = DOKH.ID_KONTRAHENTA;
    a.payer = DOKH.ID_PLATNIKA;
    a.receivedBy = DOKH.ODEBRAL;
    a.remarks = DOKH.UWAGI;
    a.discount = std::fabs(DOKH.NARZUT_RABAT);
    a.discountSign = signOf(DOKH.NARZUT_RABAT);
    a.advances = DOKH.ZALICZKA;
    a.payment = payment.currentInBase();
    a.net = DOKH.WARTOSC_NETTO;
    a.gross = DOKH.WARTOSC_BRUTTO;
    a.kind = text(DOKH.TYP_DOKUMENTU);
    a.mode = DOKH.OBLICZANIE_WG_CEN;
    a.user = GLO::ID_UZYTKOWNIKA;
    a.employee = DOKH.ID_PRACOWNIKA;
    a.registration = DOKH.TRYBREJESTRACJI;
    return a;
}

template <class Call> Call Approval::withTerms(Call a) const
{
    a.invoice = documentId();
    a.inCurrency = inCurrency();
    a.currency = DOKH.SYM_WAL;
    a.rate = DOKH.PRZELICZNIK_WAL;
    a.rateDay = DOKH.DATA_KURS_WAL;
    a.currencyPayment = inCurrency() ? payment.current() : 0;
    a.currencyNet = DOKH.WARTOSC_NETTO_WAL;
    a.currencyGross = DOKH.WARTOSC_BRUTTO_WAL;
    a.prices = int32(pricesFollow);
    a.account = DOKH.ID_RACHUNKU;
    a.confirmedInEu = DOKH.POTWIERDZONY_UE;
    a.triangular = DOKH.TROJSTRONNY_UE;
    a.simplified = DOKH.UPROSZCZONY;
    a.advanceDeferred = DOKH.ZALICZKA_ODROCZONA;
    return a;
}

template <class Call> Call Approval::numbered(Call a) const
{
    a.format = heading.numbering.format;
    a.perWarehouse = heading.numbering.perWarehouse;
    a.numberingMode = heading.numbering.mode;
    a.restart = heading.numbering.restart;
    return a;
}

bool Approval::approveNew()
{
    auto a = numbered(withTerms(headerFor<QZ_ZatwierdzDokumentHandlowy>()));
    a.valueSign = signOf(a.net);
    a.till = payment.cashRegister();
    a.firstAdvance = DOKH.ID_FZAL_ORG;
    a.limitLifted = list.limitLifted == 1;
    return payment.approveWith([this, text = call(a)] {
        database().run(text);
        holdForFiscalReceipt(documentId());
    });
}

bool Approval::addOverDocument()
{
    auto a = numbered(headerFor<QZ_DodajDokumentHandlowy>());
    a.document = DOKMAG.ID_DOK_MAGAZYNOWEGO;
    a.threshold = discount.threshold;
    const auto added = tryOne<ref>(call(a));
    if (!added) return refused(FILEERRORMSG());
    DOKH.ID_DOKUMENTU_HANDLOWEGO = *added;
    if (DOKH.WYROZNIK == autoNumber)
        DOKH.WYROZNIK = one<std::string>("select WYROZNIK from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", *added);
    edit.store();
    slots.run("XGHODDND2");
    return true;
}

bool Approval::approveChange()
{
    auto a = withTerms(headerFor<QZ_ZatwierdzZmianyDokumentuHandlowego>());
    a.withdrawal = POBIERZPARAMKONF("s", "FIFO_LIFO");
    a.overDocument = edit.overDocument();
    a.threshold = discount.threshold;
    return runOrWarn(call(a));
}

// Over a warehouse document the approval is that one's, and so is all that follows it.
void Approval::followUp()
{
    const bool own = !edit.overDocument();
    if (own && edit.changing()) payment.tellOfDifference();
    if (own) advances.afterApproval();
    if (own) NUMERACJADOKMAGDOKHANDL(documentId());
    KLASYFIKATORY_ZAPISZ(documentTable, documentKey, documentId(), edit.additionalFields);
    DOKH.read(documentId());
    parties.rememberReceiver();
    if (!own) return slots.tellOutcome("Z2", true);

    slots.tellOutcome("Z2", true);
    if (edit.adding()) printing.afterApproval();
    releaseAfterPrinting(documentId());
    if (edit.adding() && !isSale()) tellOfWaitingGoods(WarehouseOrCommercial::commercial, documentId());
    DokumentyAkcyzowe();
    ZapiszObrazDokumentu();
    if (isSale() && inState(Registration::ordinary) && settingIs("s", "OpakowaniaPowiazane"))
        SprzedazWiazana(DocumentFamily::commercial, DOKH.DATA_WYSTAWIENIA, Linked::packaging, documentId(), 0, DOKH.ID_KONTRAHENTA);
}

}
