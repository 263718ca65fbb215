// Zapisz and Drukuj. Whatever stops the saving leaves the window open and the document unapproved.
#include "dokument/analyses.hpp"
#include "dokument/commercial.hpp"
#include "dokument/payments.hpp"
#include "dokument/retail.hpp"
#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/form.hpp"
#include "platform/common/printouts/printouts.hpp"
#include "platform/procedures/warehouse/calls.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/tables/dokument_handlowy.hpp"

namespace warehouse_form {
namespace {

namespace Printout {
constexpr byte invoice = 1, warehouseIssue = 3, receipt = 5, bill = 23, packaging = 54;
}

// The forms of positions empty DOKH, and the saving passes its amounts on.
void holdCommercialDocument()
{
    const ref invoice = DOKMAG.ID_DOKUMENTU_HANDLOWEGO;
    if (invoice == 0) DOKH.clear();
    else if (DOKH.ID_DOKUMENTU_HANDLOWEGO != invoice) DOKH.read(invoice);
}

void printIssueWithInvoice()
{
    const auto signature = one<std::string>("select SYGNATURA from TYP_DOKUMENTU_HANDLOWEGO where ID_TYPU={}", DOKH.ID_TYPU);
    byte commercial = signature == "PR" ? Printout::receipt : signature == "RZ" ? Printout::bill : Printout::invoice;
    byte warehouse = Printout::warehouseIssue, financial = 0;
    if (ZATWIERDZWYDRUKDOKMAG(commercial, warehouse, financial) != 1) return;
    const text report = commercial == Printout::receipt ? "QZ_Paragon_S" : commercial == Printout::bill ? "QZ_Rachunek_S" : "QZ_FV_S";
    if (commercial != 0) WYBIERZ_RAPORT(report, "", DOKMAG.ID_DOKUMENTU_HANDLOWEGO);
    if (warehouse != 0) WYBIERZ_RAPORT("QZ_WZ_Dom", "", documentId());
}

void issueExciseDocument()
{
    if (settingIs("s", "AutoGenDokAkcyza")
        && one<bool>("select 1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO={} and AKCYZA=1", documentId()))
        GENERUJDOKDOSTAWYAKCYZOWEJ(documentId(), DocumentFamily::warehouse, 0, 1);
}

}

void Form::save()
{
    if (acceptTyped() || Reader.Quick.stopsSave()) return;
    select(Save);
    if (addedLinkedArticles()) return;
    sumHeader();
    if (!Slots.allow("Z1")) return;
    documentChanged = true;
    if (!valid()) return;
    if (adding() && CZY_FAKTURA && !registerCommercialDocument()) return;
    holdCommercialDocument();
    const bool mayLeaveGoodsWaiting = adding() || sendsReceipt();
    if (!storeHeader() || !vatAgrees() || !(adding() ? approve() : saveChange())) return;

    KLASYFIKATORY_ZAPISZ(documentTable, documentKey, documentId(), additionalFields);
    Response = completed;  // from here on nothing may take the document back
    DOKMAG.read(documentId());
    Slots.tellOutcome("Z2", true);
    if (DRUKUJPOZAPISIE == "Tak") print(true);
    if (adding() && CZY_FAKTURA) finishInvoiceOverDocument(id(), DOKMAG.ID_DOKUMENTU_HANDLOWEGO);
    issueExciseDocument();
    if (mayLeaveGoodsWaiting) tellOfWaitingGoods(WarehouseOrCommercial::warehouse, documentId());
    DOKMAG.read(documentId());
    finish(completed);
}

// True: the user is to see the added positions before saving again.
bool Form::addedLinkedArticles()
{
    if (linkedArticlesAdded || frozen() || !settingIs("s", "SprzedazPowiazana") || !(documentIs("WZ") || documentIs("MW"))) return false;
    linkedArticlesAdded = SprzedazWiazana(DocumentFamily::warehouse, DOKMAG.DATA, Linked::articles, 0, documentId(), DOKMAG.ID_KONTRAHENTA)
                          == LinkedOutcome::added;
    if (linkedArticlesAdded) Positions.wereAdded();
    return linkedArticlesAdded;
}

PricesFollowing Form::priceRecalculation() const
{
    return documentIs("PZ") && !MP_ODLOZONY ? USTALPRZELICZANIECEN() : PricesFollowing::none;
}

bool Form::approve()
{
    const bool transfer = documentIs("MW");
    const bool addsPriceColumns = transfer && settingIs("s", "DodajRubrykiMM");
    GLOBALRESPONSE = completed;
    const PricesFollowing targetPrices = transfer && !MP_ODLOZONY ? pricesAfterTransfer() : PricesFollowing::none;
    const ref contractorOrDeferral = transfer ? ref(MP_ODLOZONY) : DOKMAG.ID_KONTRAHENTA;
    const PricesFollowing ownPrices = priceRecalculation();
    if (GLOBALRESPONSE == cancelled) return false;  // instead of an answer about prices
    const auto& d = DOKMAG;
    QZ_ZatwierdzDokumentMagazynowy approval{.document = documentId(),
                                            .day = d.DATA,
                                            .contractor = contractorOrDeferral,
                                            .target = d.ID_MAGAZYNU_DOCELOWEGO,
                                            .number = d.NUMER,
                                            .format = numbering.format,
                                            .perWarehouse = numbering.perWarehouse != 0,
                                            .numberingMode = numbering.mode,
                                            .restart = numbering.restart,
                                            .mode = d.BRUTTO_NETTO,
                                            .prices = int32(ownPrices),
                                            .addPriceColumns = addsPriceColumns,
                                            .targetPrices = int32(targetPrices),
                                            .till = GLO::ID_KASY,
                                            .advances = DOKH.ZALICZKA,
                                            .user = GLO::ID_UZYTKOWNIKA,
                                            .employee = d.ID_PRACOWNIKA,
                                            .remarks = d.UWAGI,
                                            .packagingOf = d.ID_RO,
                                            .packagingPayment = RO_FORMA,
                                            .packagingDays = RO_TERMIN,
                                            .vatDay = d.DATA_VAT,
                                            .limitLifted = Positions.limitLifted == 1};
    if (d.ID_DOKUMENTU_HANDLOWEGO == 0) return approveWithDeposit(documentId(), [&] { database().run(call(approval)); });
    const auto approveBoth = [&](decimal payment) {
        approval.payment = payment;
        database().run(call(approval));
        holdForFiscalReceipt(d.ID_DOKUMENTU_HANDLOWEGO);
    };
    return approveAndSettle({.document = d.ID_DOKUMENTU_HANDLOWEGO,
                             .amount = DOKH.ZAPLACONO - DOKH.ZALICZKA,
                             .advances = DOKH.ZALICZKA,
                             .cashRegister = GLO::ID_KASY,
                             .account = d.ROZCHOD ? DOKH.ID_RACHUNKU : ref(),
                             .byTerminal = d.ROZCHOD == 1},
                            approveBoth, RefusedCard::offersOtherForm)
           != Settling::failed;
}

bool Form::saveChange()
{
    GLOBALRESPONSE = completed;
    const PricesFollowing ownPrices = priceRecalculation();
    if (GLOBALRESPONSE == cancelled) return false;
    const auto& d = DOKMAG;
    const QZ_ZatwierdzZmianyDokumentuMagazynowego approval{.document = documentId(),
                                                           .day = d.DATA,
                                                           .number = d.NUMER,
                                                           .contractor = documentIs("MW") ? ref(MP_ODLOZONY) : d.ID_KONTRAHENTA,
                                                           .withdrawal = POBIERZPARAMKONF("s", "FIFO_LIFO"),
                                                           .mode = d.BRUTTO_NETTO,
                                                           .prices = int32(ownPrices),
                                                           .user = GLO::ID_UZYTKOWNIKA,
                                                           .employee = d.ID_PRACOWNIKA,
                                                           .remarks = d.UWAGI,
                                                           .packagingOf = d.ID_RO,
                                                           .packagingPayment = RO_FORMA,
                                                           .packagingDays = RO_TERMIN,
                                                           .vatDay = d.DATA_VAT};
    const decimal leftBefore = leftToPay(d.ID_DOKUMENTU_HANDLOWEGO);
    if (!approveWithDeposit(documentId(), [&] { database().run(call(approval)); })) return false;
    if (d.ID_DOKUMENTU_HANDLOWEGO) tellOfDifference(d.ID_DOKUMENTU_HANDLOWEGO, leftBefore, true);
    return true;
}

void Form::print(bool afterApproval)
{
    if (documentIs("RO")) EXECRAP(Printout::packaging, documentId());
    else if (documentIs("WZ") && afterApproval) printIssueWithInvoice();
    else if (documentIs("WZ") || documentIs("PZ") || isTransfer())
        WYBIERZ_RAPORT("QZ_" + CLIP(DOKMAG.RODZAJ_DOKUMENTU) + "_Dom", "", documentId());
}

void Form::printNow() { print(false); }

void Form::printingToggled() { USTAWPARAMKONF("u", "WydrDokMagPoZap", DRUKUJPOZAPISIE); }

}
