#include "dokument/commercial_form/printing.hpp"
#include "dokument/analyses.hpp"
#include "dokument/commercial.hpp"
#include "dokument/payments.hpp"
#include "platform/common/devices/fiscal.hpp"
#include "platform/common/dialogs/change.hpp"
#include "platform/common/printouts/printouts.hpp"
#include "platform/services/documentrights.hpp"

namespace commercial_form {
namespace {

namespace Printout {
constexpr int32 invoice = 1, receipt = 5, bill = 23, farmersInvoice = 45, marginInvoice = 61, otherPayment = 110, cashSlip = 111;
}

bool mayHaveFiscalReceipt(text signature, byte registration)
{
    if (signature == "PR" || signature == "PM") return true;
    return (signature == "FV" || signature == "FW" || signature == "FM" || signature == "FUE")
           && (registration == Registration::ordinary || (registration == Registration::advance && settingIs("s", "DrukParagZaliczka")));
}

// True = a receipt came out. Receipts themselves are printed as documents.
bool ParagonFiskalnyPoFakturze(int32 window)
{
    if (!ISDEFAULTFPRN() || isReceipt() || DOKH.WARTOSC_BRUTTO == 0 || !mayHaveFiscalReceipt(TYPDH.SYGNATURA, DOKH.TRYBREJESTRACJI))
        return false;
    if (one<bool>("select FISKALNY_OK from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", documentId())) return false;
    if (!sellsToConsumer() && !settingIs("u", "AutoParPoFak")
        && !(settingIs("u", "AutoParPoFak", "Pytaj") && confirmed("Czy drukować paragon fiskalny?")))
        return false;
    if (typeIs("FUE") && !confirmed("Czy dla dokumentu Dostawy UE wykonać fiskalizację?")) return false;
    if (XPRINTFISCALBILL(window, documentId())) return true;
    if (confirmed("Fiskalizacja na drukarce fiskalnej nie powiodła się.|Czy wydrukować paragon systemowy na zwykłej drukarce?"))
        EXECRAP(Printout::receipt, documentId());
    return false;
}

int32 imagePrintout()
{
    if (typeIs("FV", "FW", "FUE")) return Printout::invoice;
    if (typeIs("FM", "PM")) return Printout::marginInvoice;
    return typeIs("PR") ? Printout::receipt : typeIs("RZ") ? Printout::bill : typeIs("FR") ? Printout::farmersInvoice : 0;
}

}

Printing::Printing(Window& window, const Edit& edit, const Payment& payment) : Component(window), edit(edit), payment(payment) {}

Setup Printing::remembered(text setting, const Text<3>& choice, const char* tip)
{
    return {.accepted = [setting, &choice] { USTAWPARAMKONF("u", setting, choice); }, .skipped = true, .tip = tip};
}

void Printing::open()
{
    const bool prints = edit.adding() && !inState(Registration::unregistered, Registration::pattern);
    auto choice = [&](text setting) { return prints ? POBIERZPARAMKONF("u", setting) : "Nie"; };
    document = choice("WydrDokHandlPoZap");
    cash = choice("WydrDokFinPoHan");
    goods = choice("WydrDokMagPoHan");
    transfer = choice("WydrPrzelewPoHan");
}

void Printing::prepare()
{
    const bool offered = edit.adding() && !edit.overDocument(), printable = !typeIs("FZ") || DOKH.WEWNETRZNY;
    Print.hidden = edit.overDocument();
    Print.disabled = documentId() == 0 || edit.changing() || (!issuedByUs() && !DOKH.WEWNETRZNY);
    Intro.hidden = Cash.hidden = !offered;
    Document.hidden = !offered || !printable;
    Goods.hidden = !offered || !inState(Registration::ordinary, Registration::unregistered, Registration::deferred);
    Transfer.hidden = !offered || !isSale() || !hasSettlement() || DOKH.FORMA_PLATNOSCI == "przedpłata";
    Document.icon = document == "Tak" ? "ico_fv_on" : "druk_handl";
    Cash.icon = cash == "Tak" ? "ico_kp_on" : "druk_fin";
    Goods.icon = goods == "Tak" ? "ico_wz_on" : "druk_mag";
    Grouped.hidden = !issuedByUs() && !DOKH.WEWNETRZNY;
    Grouped.disabled = edit.viewing();
}

// A document that is not approved has no number and no payments yet, and must not reach the fiscal printer.
void Printing::printNow()
{
    if (owner.acceptTyped()) return;
    if (!edit.viewing()) {
        if (edit.store()) WYBIERZ_RAPORT(ownOrPlainReportOf(DOKH), "", documentId());
        return;
    }
    byte fiscalised = 0;
    DrukujDokumentHandlowy(owner.id(), fiscalised);
    ParagonFiskalnyPoFakturze(owner.id());
}

void Printing::afterApproval()
{
    prepare();
    byte fiscalised = 0;
    if (document == "Tak" && !Document.hidden) DrukujDokumentHandlowy(owner.id(), fiscalised);
    fiscalised |= ParagonFiskalnyPoFakturze(owner.id());
    if (documentOnly) return;
    if (cash == "Tak" && !payment.cardRefused()) printPayments();
    if (goods == "Tak" && !Goods.hidden) DrukujDokumentyMagazynoweDokHandl(documentId(), CLIP(DOKH.TYP_DOKUMENTU));
    if (settingIs("u", "OknoReszty") && payment.paidOnTheSpot() && payment.current() > 0 && !fiscalised)
        WYDAWANIERESZTY(payment.current(), DOKH.SYM_WAL);
    if (transfer == "Tak" && !Transfer.hidden && DOKH.WARTOSC_BRUTTO > 0) printTransferOrder();
}

void Printing::printPayments() const
{
    const auto booked = tryRows<ref, ref, std::string>(
        "select id_dokumentu_finansowego, id_typu, sygnatura from dbo.HX_Func_PodajZaplatyRozrachunku({})", documentId());
    if (booked.failed) MSG_OSTRZEZENIE(FILEERRORMSG());
    for (const auto& [slip, type, signature] : booked) {
        PARAMETRYRPORTUG = {};
        PARAMETRYRPORTUG.ID = type;
        PARAMETRYRPORTUG.OPIS = signature;
        if (signature == "KP" || signature == "KW") EXECRAP(Printout::cashSlip, slip);
        if (signature == "IW" || signature == "IY") EXECRAP(Printout::otherPayment, slip);
    }
}

void Printing::printTransferOrder() const
{
    const auto settlement =
        one<ref>("select ID_ROZRACHUNKU from ROZRACHUNEK where TYP_DOK='h' and ID_DOKUMENTU={} and ID_POZYCJI=0", documentId());
    if (!settlement) MSG_OSTRZEZENIE("Brak rozrachunku dla tego dokumentu!|Nie można wydrukować polecenia przelewu.");
    else if (leftToPay(documentId()) > 0) POLECENIEPRZELEWU(settlement);
}

void DokumentyAkcyzowe()
{
    if (settingIs("s", "AutoGenDokAkcyza")
        && one<bool>("select 1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO={} and AKCYZA=1", documentId()))
        GENERUJDOKDOSTAWYAKCYZOWEJ(documentId(), DocumentFamily::commercial, 0, 1);
}

void ZapiszObrazDokumentu()
{
    const bool wanted = settingIs("s", "ZapiszObrazEDok", "Po zatwierdzeniu")
                        || (settingIs("s", "ZapiszObrazEDok", "Po zatwierdzeniu gdy dokument z zamówienia internetowego")
                            && one<bool>("select dbo.WU_Func_CzyDHzZamInternetowego({})", documentId()));
    if (!wanted || imagePrintout() == 0) return;
    GLO::EXECRAPTRYBCICHY = 1;
    EXECRAP(imagePrintout(), documentId());
}

}

void holdForFiscalReceipt(ref invoice)
{
    using namespace commercial_form;
    if (!ISDEFAULTFPRN()) return;
    for (const auto& [kind, signature, registration, buyer] : database().select<Text<2>, Text<5>, byte, ref>(
             "select TYP_DOKUMENTU, SYGNATURA, TRYBREJESTRACJI, ID_KONTRAHENTA from DOKUMENT_HANDLOWY_V where ID_DOKUMENTU_HANDLOWEGO={}"
             " and FLAGA_STANU=EditState::atRest and FISKALNY_OK=0",
             invoice))
        if ((sellsToConsumer(kind, signature, buyer) || settingIs("u", "AutoParPoFak")) && mayHaveFiscalReceipt(signature, registration))
            database().execute("update DOKUMENT_HANDLOWY set SEMAFOR={} where ID_DOKUMENTU_HANDLOWEGO={}", GLO::ID_UZYTKOWNIKA, invoice);
}

void releaseAfterPrinting(ref invoice)
{
    runSql(
        sqlText("update DOKUMENT_HANDLOWY set SEMAFOR={} where ID_DOKUMENTU_HANDLOWEGO={} and FLAGA_STANU=EditState::atRest and SEMAFOR={}",
                ref(), invoice, GLO::ID_UZYTKOWNIKA));
}

void remindOfMissingReceipts()
{
    std::string numbers;
    const auto left = rows<ref, std::string>("select ID_DOKUMENTU_HANDLOWEGO, NUMER from DOKUMENT_HANDLOWY h where SEMAFOR={}"
                                             " and FLAGA_STANU=EditState::atRest and FISKALNY_OK=0 and exists (select 1 from BLOKADA b"
                                             " where b.TABELA='DOKUMENT_HANDLOWY' and b.ID=h.ID_DOKUMENTU_HANDLOWEGO"
                                             " and b.PROGRAM=this_program()) order by 1",
                                             GLO::ID_UZYTKOWNIKA);
    for (const auto& [invoice, number] : left) numbers += (numbers.empty() ? "" : ", ") + CLIP(number);
    if (left.empty()) return;
    MSG_OSTRZEZENIE("Program przerwał pracę, zanim wydrukował paragony fiskalne do zapisanych dokumentów: " + numbers
                    + ".|Wydrukuj je z listy dokumentów handlowych.");
    for (const auto& [invoice, number] : left) releaseAfterPrinting(invoice);
}

void finishInvoiceOverDocument(int32 window, ref invoice)
{
    if (DOKH.read(invoice) || TYPDH.read(DOKH.ID_TYPU)) return;
    commercial_form::ParagonFiskalnyPoFakturze(window);
    releaseAfterPrinting(invoice);
    commercial_form::ZapiszObrazDokumentu();
}
