// Between a list and the commercial document's form: decides whether the document in DOKH may be changed or deleted, and how.
#include "dokument/commercial.hpp"
#include "dokument/corrections.hpp"
#include "dokument/frame.hpp"
#include "dokument/frame/deletion.hpp"
#include "dokument/frame/unapproved.hpp"
#include "dokument/warehouse.hpp"
#include "dokument/warehouse/documentstate.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/common/devices/fiscal.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/commercial/calls.hpp"
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/refusals.hpp"
#include "platform/services/desktop.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/openhere.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/blokada.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include <algorithm>
#include <utility>

namespace {

ref documentId() { return DOKH.ID_DOKUMENTU_HANDLOWEGO; }
bool isCorrected() { return DOKH.ID_OST_KOREKTY && DOKH.ID_OST_KOREKTY != documentId(); }

// The steps answer whether the request was carried out, the checks whether it may go on.
bool openForm(FormMode mode, CommercialPurpose purpose = CommercialPurpose::plain, const NewDocument& added = {})
{
    GLOBALREQUEST = changeRecord;
    DOKUMENT_HANDLOWY_UPD(mode, purpose, "", added);
    return GLOBALRESPONSE == completed;
}

// --- Deleting

bool mayOpenCorrections() { return mayOrWarned("KorDokHandl", "Brak uprawnień na dostęp do korekt dokumentów handlowych!"); }

bool offerCorrections()
{
    const std::string impossible = DOKH.DOK_KOREKTY
                                       ? "Usuwanie korekty z tego miejsca jest niemożliwe."
                                       : "Usuwanie dokumentu pierwotnego, do którego istnieją korekty, z tego miejsca jest niemożliwe.";
    if (!confirmed(impossible + "|Czy chcesz wejść w edycję korekt?")) return false;
    if (!mayOpenCorrections()) return false;
    KOREKTA_PRE(insertRecord);
    return true;
}

// They go with the invoice, so they ask what their own list asks.
bool mayDeleteWarehouseDocuments()
{
    return mayAllOrWarned(Action::remove, DocumentFamily::warehouse, sqlText("A.ID_DOKUMENTU_HANDLOWEGO={}", documentId()));
}

bool isSuspended() { return one<bool>("select " + isSuspendedReceipt(sqlText("{}", documentId()))) && !refused(waitsAtTheDesk); }

bool remove()
{
    if (isSuspended()) return false;
    if (DOKH.SEMAFOR)
        return refused("Nie można usunąć dokumentu, ponieważ jest on teraz modyfikowany przez inną stację roboczą"
                       + heldBy(database(), DOKH.SEMAFOR) + "!");
    if (DOKH.FISKALNY_OK) return refused("Usunięcie dokumentu FISKALNEGO nie jest możliwe!");
    if (DOKH.ID_FZAL_ORG && DOKH.ID_FZAL_OST != documentId() && !DOKH.DOK_KOREKTY)
        return refused("Nie można usunąć faktury zaliczkowej, do której wystawiono inne faktury zaliczkowe lub fakturę końcową!");
    if (DOKH.DOK_KOREKTY || isCorrected()) return offerCorrections();

    const CommercialDeletion choice = POTWIERDZUSUWANIEDOKHANDL();
    if (choice == CommercialDeletion::nothing) return false;
    const bool keep = choice == CommercialDeletion::invoiceOnly && DOKH.TRYBREJESTRACJI != invoices::nonTurnover
                      && DOKH.TRYBREJESTRACJI != invoices::advance;
    const std::vector<ref> packaging = keep ? std::vector<ref>() : hangingOn(DOKH).packaging;
    if ((!keep && !mayDeleteWarehouseDocuments())
        || !runOrWarn(call(QZ_AnulujDokumentHandlowy{.invoice = documentId(),
                                                     .action = "Del",
                                                     .company = GLO::ID_FIRMY,
                                                     .warehouse = DOKH.ID_MAGAZYNU,
                                                     .type = DOKH.ID_TYPU,
                                                     .day = DOKH.DATA_WYSTAWIENIA,
                                                     .figure = DOKH.AUTONUMER,
                                                     .keepDocuments = keep,
                                                     .withdrawal = POBIERZPARAMKONF("s", "FIFO_LIFO"),
                                                     .registration = DOKH.TRYBREJESTRACJI,
                                                     .user = GLO::ID_UZYTKOWNIKA})))
        return false;
    offerDeletingPackaging(packaging);
    return true;
}

// --- Changing

bool issuesAllowChange()
{
    if (DOKH.TYP_DOKUMENTU != "z" || !settingIs("s", "OstrzPozDokPrzych")) return true;
    if (!confirmed("Modyfikacja dokumentu przychodu|nie będzie miała wpływu na dokumenty rozchodowe|wyceniane w cenach zakupu.|"
                   "Czy kontynuować?"))
        return false;
    return mayChangeIssuedReceipt(WarehouseOrCommercial::commercial, documentId(), DOKH.ID_MAGAZYNU);
}

bool correctionsAllowChange()
{
    if (!isCorrected()) return true;
    if (!confirmed("Dokument posiada korektę.|Czy chcesz zmienić dane opisowe tego dokumentu bez modyfikacji pozycji?")) return false;
    return mayOrWarned("KorDokHandlEOryg", "Brak uprawnień na edycję dokumentów oryginalnych,|do których wystawiono korekty!",
                       DOKH.ID_MAGAZYNU);
}

bool repricingConfirmed()
{
    if (DOKH.FISKALNY_OK || DOKH.DOK_ZABLOKOWANY || DOKH.DOK_ZAKSIEGOWANY || DOKH.TRYBREJESTRACJI == invoices::advance) return false;
    if (DOKH.TYP_DOKUMENTU == "s" && DOKH.MARZOWY) return refused("Dla dokumentów podlegających VAT-marża operacja niedozwolona!");
    if (isCorrected()) return refused("Dla dokumentów korygowanych operacja niedozwolona!");
    return MESSAGE("Czy zmienić ceny na pozycjach dokumentu nr " + CLIP(DOKH.NUMER) + " na aktualne z cennika?", "TORVAN: Pytanie",
                   ICON::WARNING, BUTTON::YES + BUTTON::NO, BUTTON::NO)
           == BUTTON::YES;
}

bool isWarehouseDocumentOpen()
{
    const auto documents = rows<ref>("select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where ID_DOKUMENTU_HANDLOWEGO={}", documentId());
    return std::ranges::any_of(documents, [](const auto& document) { return ISKOO(std::get<ref>(document), openInForm); });
}

// Orders stand in the queue under the same kind, so an entry counts only while the user holds this document.
bool resumed()
{
    if (DOKH.SEMAFOR != GLO::ID_UZYTKOWNIKA || !isUnapproved(Unapproved::invoiceOrOrder, documentId())) return false;
    if (isWarehouseDocumentOpen()) {
        MSG_OSTRZEZENIE("Powiązany dokument magazynowy jest otwarty w innym oknie programu!");
        return true;
    }
    if (DOKH.FLAGA_STANU == EditState::added && XPOS_CANCELBILL(0) != 1) return true;  // the retail desk may have been cut off
    forgetUnapproved(Unapproved::invoiceOrOrder, documentId());                        // from now on a window holds it
    UnapprovedDocument left;
    left.RODZAJ = int16(Unapproved::invoiceOrOrder);
    left.ID = documentId();
    openForm(FormMode::resume);
    keepUnlessFinished(left, "DOKUMENT_HANDLOWY");
    return true;
}

// Those of what the books or later invoices have taken over stay free.
bool offerRemarks()
{
    const bool forGood = refusalKind() == refusals::descriptive;
    MSG_OSTRZEZENIE(FILEERRORMSG());
    if (forGood && confirmed("Czy chcesz zmienić uwagi dokumentu?"))
        UWAGIDOKUMENTU(MarkKind::commercialDocuments, DOKH.ID_TYPU, documentId());
    return false;
}

bool change(bool repricing)
{
    if (isInvoiceOpenInAnotherWindow(documentId()) || isSuspended()) return false;
    if (DOKH.DOK_KOREKTY) {
        if (!mayOpenCorrections()) return false;
        KOREKTA_PRE(changeRecord);
        return GLOBALRESPONSE == completed;
    }
    if (!issuesAllowChange() || !correctionsAllowChange()) return false;
    if (resumed()) return true;
    if (repricing && !repricingConfirmed()) return false;
    if (!runSql(sqlText("call QZ_PoprawDokumentHandlowyPre({},{},{})", documentId(), DOKH.TRYBREJESTRACJI, GLO::ID_UZYTKOWNIKA)))
        return offerRemarks();
    if (repricing) runOrWarn("call WU_UstawCenyAktualneDM_DH({},{},2,0)", documentId(), GLO::ID_UZYTKOWNIKA);
    return openForm(FormMode::change);
}

}

void DOKUMENT_HANDLOWY_UPD_PRE(const DocumentRequest& request)
{
    bool done = false;
    switch (std::exchange(GLOBALREQUEST, 0)) {
    case insertRecord: done = openForm(FormMode::create, CommercialPurpose::plain, request.added); break;
    case invoiceMarked: done = openForm(FormMode::create, CommercialPurpose::overMarked, request.added); break;
    case invoiceReceipts: done = openForm(FormMode::create, CommercialPurpose::forReceipts, request.added); break;
    case changeRecord: done = change(request.atPresentPrices); break;
    case deleteRecord: done = remove(); break;
    default: return;
    }
    GLOBALRESPONSE = done ? completed : cancelled;
}
