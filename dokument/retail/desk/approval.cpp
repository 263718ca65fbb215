#include "dokument/retail/desk/approval.hpp"
#include "dokument/analyses.hpp"
#include "dokument/corrections.hpp"
#include "dokument/frame.hpp"
#include "dokument/frame/gifts.hpp"
#include "dokument/frame/headerparts.hpp"
#include "dokument/payments.hpp"
#include "dokument/payments/orderadvances.hpp"
#include "dokument/payments/paymentforms.hpp"
#include "dokument/retail.hpp"
#include "dokument/retail/desk/deskrights.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/common/printouts/printouts.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/procedures/commercial/calls.hpp"
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/common/calls.hpp"
#include "platform/procedures/contractors/contractors.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/forma_platnosci.hpp"

namespace retail_desk {
namespace {

bool hasPosition(text condition)
{
    return one<bool>("select top 1 1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p cross join ARTYKUL a on a.ID_ARTYKULU=p.ID_ARTYKULU"
                     " where p.ID_DOK_HANDLOWEGO={} and p.ILOSC<>0 and "
                         + std::string(condition),
                     Receipt::id());
}

void printCashDocuments()
{
    constexpr int32 cashPrintout = 111;
    for (const auto& [document, type, signature] : rows<ref, ref, std::string>(
             "select * from dbo.HX_Func_PodajZaplatyRozrachunku({}) where sygnatura in ('KP','KW') order by 1 desc", Receipt::id())) {
        PARAMETRYRPORTUG = {.ID = type, .OPIS = signature};
        EXECRAP(cashPrintout, document);
    }
}

void makeExciseDeliveries(DocumentFamily family, ref document)
{
    const text owner = family == DocumentFamily::warehouse ? "ID_DOK_MAGAZYNOWEGO" : "ID_DOK_HANDLOWEGO";
    if (settingIs("s", "AutoGenDokAkcyza")
        && one<bool>("select 1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where " + std::string(owner) + "={} and AKCYZA+0=1", document))
        GENERUJDOKDOSTAWYAKCYZOWEJ(document, family, 0, 1);
}

}

Approval::Outcome Approval::run(bool asInvoice)
{
    takeThresholdBack();
    invoice = asInvoice;
    desk.receipt.takeType(invoice ? Receipt::invoiceType() : GLO::ID_TYPU_PARAGONU);
    const Outcome outcome = attempt();
    if (outcome == Outcome::finished) {
        change = changeDue;
        CZYSCDMFAKTURY(Receipt::id());
    } else {
        DOKH.ID_TYPU = GLO::ID_TYPU_PARAGONU;
        takeThresholdBack();
    }
    invoice = false;
    return outcome;
}

Approval::Outcome Approval::attempt()
{
    changeDue = 0;
    desk.lines.List.refresh();
    if (linkedArticlesAdded() || !headerPasses() || !reverseChargePasses() || !detailsPass()) return Outcome::stays;
    offerThreshold();
    if (!desk.terms.withinLimit() || !desk.slots.allow("Z1") || !Receipt::storeHeader() || !desk.receipt.storeFields())
        return Outcome::stays;
    if (desk.options.issueOnly()) return approveIssuesOnly() ? Outcome::finished : Outcome::stays;

    // A bill that is open already ends as a receipt to the invoice.
    const bool invoiceToPrinter = invoice && desk.bill.isFiscal() && !desk.bill.isOpen() && !desk.options.printsSale() && ISINVOICEFPRN();
    return desk.bill.isFiscal() && !invoiceToPrinter ? printOnDesk() : approveWithoutPrinter(invoiceToPrinter);
}

// --- Before

bool Approval::linkedArticlesAdded()
{
    if (linkedOffered || desk.bill.isLineByLine() || !settingIs("s", "SprzedazPowiazana")) return false;
    linkedOffered = one<bool>("select top 1 1 from dbo.HX_Func_PodajArtykulyWiazane({},{})", DocumentFamily::commercial, Receipt::id());
    if (!linkedOffered
        || SprzedazWiazana(DocumentFamily::commercial, DOKH.DATA_SPRZEDAZY, Linked::articles, Receipt::id(), 0, DOKH.ID_KONTRAHENTA)
               != LinkedOutcome::added)
        return false;
    LADUJDMFAKTURY(Receipt::id());
    desk.lines.List.wereChanged();
    return true;
}

// Told before anything is paid, as the server would refuse it only after the card was charged.
bool Approval::numberIsFree() const
{
    return desk.receipt.numbering.automatic() || desk.options.issueOnly()
           || runSql(call(WU_SprawdzUnikalnoscNumeru{.company = GLO::ID_FIRMY,
                                                     .warehouse = DOKH.ID_MAGAZYNU,
                                                     .number = CLIP(DOKH.NUMER),
                                                     .family = int32(DocumentFamily::commercial),
                                                     .type = DOKH.ID_TYPU,
                                                     .year = calendarOf(DOKH.DATA_WYSTAWIENIA).year}));
}

bool Approval::headerPasses()
{
    WINDOWMANAGER& window = desk.window;
    window.Reset();
    if (!desk.receipt.numbering.automatic() && DOKH.NUMER.blank())
        return !window.refuse("Numer dokumentu nie może być pusty!|Proszę wprowadzić numer dokumentu.", desk.header.Number);
    if (DOKH.DATA_WYSTAWIENIA == 0) return !window.refuse("Proszę wprowadzić datę wystawienia dokumentu!", desk.header.Day.Value);
    if (!numberIsFree()) return !window.refuse(FILEERRORMSG(), desk.header.Number);
    if (!invoice && !desk.options.issueOnly() && DOKH.OBLICZANIE_WG_CEN == "Netto")
        return !window.refuse("Nie można wystawić paragonu w trybie netto!", desk.header.Mode);
    if (DOKH.WARTOSC_BRUTTO <= 0) return !window.refuse("Wartość dokumentu musi być dodatnia!.|Proszę zmodyfikować dokument!");
    if (!invoice || !Receipt::anonymous()) return true;
    if (desk.header.chooseBuyer(true)) window.press(Key::F9);  // once more, with his prices on the screen
    return false;
}

bool Approval::reverseChargePasses()
{
    if (!invoice)
        return !hasPosition("p.KOD_VAT='--' and a.ODWROTNY=1")
               || confirmed("Na paragonie są pozycje asortymentowe podlegające odwrotnemu obciążeniu VAT ze stawką \"--\".|"
                            "Paragon nie powinien posiadać takich pozycji.|Czy kontynuować mimo to?");
    if (!one<bool>("select VAT_CZYNNY from KONTRAHENT where ID_KONTRAHENTA={}", DOKH.ID_KONTRAHENTA)) return true;
    if (!desk.bill.isOpen() && EXECSQL("call HX_WalidujOdwrotny({},0,'',{},{},0)", Receipt::id(), DOKH.DATA_SPRZEDAZY, DOKH.ID_KONTRAHENTA)
        && confirmed(FILEERRORMSG() + "|Czy zmienić kod vat w pozycjach dokumentów na '--'?")) {
        DOKH.ODWROTNY = 1;
        if (Receipt::storeHeader() && runOrWarn("call HX_UstawOdwrotneObciazenie({},{})", Receipt::id(), ref()))
            desk.lines.List.wereRepriced();
        return false;
    }
    return !hasPosition("p.KOD_VAT<>'--' and a.ODWROTNY=1")
           || confirmed("Na fakturze są pozycje asortymentowe podlegające odwrotnemu obciążeniu VAT.|"
                        "Dla kontrahenta będącego czynnym podatnikiem VAT pozycje te muszą mieć stawkę \"--\".|Czy kontynuować mimo to?");
}

bool Approval::detailsPass()
{
    if (invoicesNeedEmployee() && !desk.header.Employee.named()) {
        MSG_OSTRZEZENIE("Proszę wybrać pracownika!");
        desk.header.Employee.choose();
        return false;
    }
    if (!KontrolaDodawaniaDokMag(Receipt::id()) || !giftsAccepted(DocumentFamily::commercial, Receipt::id())
        || !runOrWarn("call WU_SprawdzPozycjePrzedZatwierdzeniem({})", Receipt::id()))
        return false;
    if (KLASYFIKATORY_WALIDUJ("Dokument_handlowy", desk.receipt.fields) == 1) {
        desk.header.editFields();
        return false;
    }
    desk.header.carryRemarks();
    return true;
}

// Asked once for each receipt. The threshold's percent comes on top of the document's discount for as long as the approval runs, so the next
// attempt goes by what is on the receipt then. A bare issue leaves that to its invoice.
void Approval::offerThreshold()
{
    if (desk.options.issueOnly() || desk.bill.isOpen() || acceptsThreshold == false || !settingIs("u", "ProgiRabat")) return;
    const decimal threshold = invoices::thresholdDiscount(database(), GLO::ID_FIRMY, DOKH.WARTOSC_BRUTTO);
    if (threshold == 0) return;
    if (!acceptsThreshold)
        acceptsThreshold =
            confirmed("Wartość dokumentu przekroczyła próg rabatowy. Czy udzielić rabatu w wysokości " + amountText(threshold) + "% ?");
    if (!*acceptsThreshold) return;
    thresholdGiven = true;
    desk.lines.putOnPositions(DOKH.NARZUT_RABAT, threshold);
}

// What the printer has already stands.
void Approval::takeThresholdBack()
{
    if (!thresholdGiven || desk.bill.isOpen()) return;
    thresholdGiven = false;
    desk.lines.giveDiscount();
}

// --- Paying and approving

// The payments may give the document other terms, which the limit must allow too.
bool Approval::paymentsTaken()
{
    if (DOKH.WEWNETRZNY) return true;  // nothing is owed
    const std::string form = DOKH.FORMA_PLATNOSCI;
    decimal paid = 0;
    const auto advances = tryOne<decimal>("call HX_PodlaczZaliczkiZamowien({},{})", Receipt::id(), GLO::ID_UZYTKOWNIKA);
    if (!advances) return !desk.window.refuse(FILEERRORMSG());
    if (!acceptedWithoutAdvances()) return false;
    const decimal due = std::max(0.0, std::fabs(DOKH.WARTOSC_BRUTTO) - *advances);
    changeDue = handedBack;
    const bool taken = ZatwierdzParagonNew(Receipt::id(), due, paid, changeDue) == PaymentsEntered::confirmed;
    handedBack = changeDue - std::max(0.0, paid - due);
    if (DOKH.FORMA_PLATNOSCI == form) return taken;
    desk.terms.followHeader();
    return desk.terms.changed() && taken;
}

void Approval::approveOnServer() const
{
    const auto& h = DOKH;
    const Numbering& numbering = desk.receipt.numbering;
    const std::string receiver = contractors::usualReceiver(database(), h.ID_KONTRAHENTA);
    database().run(call(QZ_ZatwierdzDokumentHandlowy{.invoice = Receipt::id(),
                                                     .type = h.ID_TYPU,
                                                     .number = h.NUMER,
                                                     .format = numbering.format,
                                                     .perWarehouse = numbering.perWarehouse != 0,
                                                     .numberingMode = numbering.mode,
                                                     .restart = numbering.restart,
                                                     .company = h.ID_FIRMY,
                                                     .warehouse = h.ID_MAGAZYNU,
                                                     .paymentForm = h.FORMA_PLATNOSCI,
                                                     .place = h.MIEJSCE,
                                                     .receiptDay = h.DATA_WPLYWU,
                                                     .issueDay = h.DATA_WYSTAWIENIA,
                                                     .saleDay = h.DATA_SPRZEDAZY,
                                                     .contractor = h.ID_KONTRAHENTA,
                                                     .payer = h.ID_PLATNIKA,
                                                     .receivedBy = receiver,
                                                     .remarks = h.UWAGI,
                                                     .discount = std::fabs(h.NARZUT_RABAT),  // without the threshold's: a copy gets its own
                                                     .discountSign = signFor(h.NARZUT_RABAT),
                                                     .dueDay = h.TERMIN_PLAT,
                                                     .payment = desk.receipt.currentPayment,
                                                     .rate = h.PRZELICZNIK_WAL,
                                                     .kind = "s",
                                                     .mode = h.OBLICZANIE_WG_CEN,
                                                     .till = GLO::ID_KASY,
                                                     .user = GLO::ID_UZYTKOWNIKA,
                                                     .employee = h.ID_PRACOWNIKA,
                                                     .account = h.ID_RACHUNKU,
                                                     .confirmedInEu = true,
                                                     .limitLifted = true}));  // held against it before anything was paid
}

DocumentPayment Approval::payment()
{
    return {.document = Receipt::id(), .cashRegister = GLO::ID_KASY, .account = DOKH.ID_RACHUNKU, .atDesk = true, .byTerminal = true};
}

Approval::Outcome Approval::printOnDesk()
{
    const BillEnd end = desk.bill.end({.takePayments = [this] { return paymentsTaken(); },
                                       .approve =
                                           [this] {
                                               approveOnServer();
                                               settle(payment());
                                           }});
    if (end != BillEnd::finished) return desk.bill.hasFailed() ? Outcome::billFailed : Outcome::stays;
    followUp(false);
    return Outcome::finished;
}

// A refused card does not stop the sale: its part is paid in another form, or stays a debt.
Approval::Outcome Approval::approveWithoutPrinter(bool invoiceToPrinter)
{
    if (!paymentsTaken()
        || approveAndSettle(
               payment(), [this](decimal) { approveOnServer(); }, RefusedCard::offersOtherForm)
               == Settling::failed)
        return Outcome::stays;
    followUp(invoiceToPrinter);
    return Outcome::finished;
}

// --- After

void Approval::followUp(bool invoiceToPrinter)
{
    const ref id = Receipt::id();
    DOKH.read(id);
    NUMERACJADOKMAGDOKHANDL(id);
    desk.slots.tellOutcome("Z2", true);
    if (desk.options.printsSale()) printForCustomer(id);
    else if (invoiceToPrinter) XPRINTFISCALINVOICE(desk.window.id(), id, true);
    if (desk.options.printsCashDocuments()) printCashDocuments();
    if (desk.options.printsIssues()) DrukujDokumentyMagazynoweDokHandl(id, "s");
    makeExciseDeliveries(DocumentFamily::commercial, id);
}

bool Approval::approveIssuesOnly()
{
    const auto& h = DOKH;
    if ((hasPosition("p.RODZAJ_ARTYKULU<>'U'") && !mayAddIssue("WZ", "Brak uprawnień na dodawanie dokumentów WZ!"))
        || (hasPosition("p.RODZAJ_ARTYKULU='U'") && !mayAddIssue("SU", "Brak uprawnień na dodawanie dokumentów SU!"))
        || !voidCardCharge({Receipt::id()}))
        return false;
    const auto made = tryRows<ref, std::string, date>(call(HX_ZatwierdzDetalTylkoWZ{.invoice = Receipt::id(),
                                                                                    .company = h.ID_FIRMY,
                                                                                    .warehouse = h.ID_MAGAZYNU,
                                                                                    .receiptDay = h.DATA_WPLYWU,
                                                                                    .issueDay = h.DATA_WYSTAWIENIA,
                                                                                    .saleDay = h.DATA_SPRZEDAZY,
                                                                                    .contractor = h.ID_KONTRAHENTA,
                                                                                    .remarks = h.UWAGI,
                                                                                    .discount = std::fabs(h.NARZUT_RABAT),
                                                                                    .discountSign = signFor(h.NARZUT_RABAT),
                                                                                    .kind = "s",
                                                                                    .mode = h.OBLICZANIE_WG_CEN,
                                                                                    .user = GLO::ID_UZYTKOWNIKA,
                                                                                    .employee = h.ID_PRACOWNIKA}));
    if (made.failed) return !desk.window.refuse(FILEERRORMSG());
    std::vector<ref> issues;
    for (const auto& issue : made) issues.push_back(std::get<ref>(issue));
    NUMERACJADOKMAGDOKHANDL(0, issues);
    for (const auto& [issue, number, day] : made)
        if (settingIs("s", "OpakowaniaPowiazane"))
            SprzedazWiazana(DocumentFamily::warehouse, day, Linked::packaging, 0, issue, h.ID_KONTRAHENTA);
    desk.slots.tellOutcome("Z2", true);
    for (ref issue : issues) {
        if (desk.options.printsIssues()) WYBIERZ_RAPORT("QZ_WZ_Dom", "", issue);
        if (!DOKMAG.read(issue)) makeExciseDeliveries(DocumentFamily::warehouse, issue);
    }
    return true;
}

}
