// Deleting a document, with what is tied to it: its commercial document, the other half of a transfer, its packaging.
#include "dokument/frame.hpp"
#include "dokument/frame/deletion.hpp"
#include "dokument/warehouse/dokument_magazynowy_upd_pre/dispatcher.hpp"
#include "platform/procedures/warehouse/calls.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"

namespace warehouse_dispatcher {
namespace {

using enum Deletion;

bool mayDelete(const DokumentMagazynowy& document)
{
    return mayOrWarned(Action::remove, DocumentFamily::warehouse, document.ID_DOK_MAGAZYNOWEGO);
}

// With `alone` the commercial document must exist, and a protected one is asked about once more.
bool mayDeleteInvoice(ref invoice, bool alone)
{
    auto found =
        tryRows<bool>("select DOK_ZABLOKOWANY=1 or DOK_ZAKSIEGOWANY=1 from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", invoice);
    if (found.failed) return refused(FILEERRORMSG());
    if (found.empty()) return !alone;
    if (!mayOrWarned(Action::remove, DocumentFamily::commercial, invoice)) return false;
    const bool isProtected = std::get<0>(found[0]);
    return !alone || !isProtected || confirmed("Dokument handlowy jest zaksięgowany lub zablokowany, czy kontynuować mimo to?");
}

bool mayDeleteWithInvoice(const DokumentMagazynowy& document)
{
    if (!mayDelete(document)) return false;
    if ((document.DOK_ZABLOKOWANY || document.DOK_ZAKSIEGOWANY)
        && MESSAGE("Dokument magazynowy jest zaksięgowany lub zablokowany, czy kontynuować mimo to?", "TORVAN: Pytanie", ICON::QUESTION,
                   BUTTON::YES + BUTTON::NO, BUTTON::NO)
               != BUTTON::YES)
        return false;
    return mayDeleteInvoice(document.ID_DOKUMENTU_HANDLOWEGO, false);
}

std::string deletion(const DokumentMagazynowy& document, bool keepInvoice)
{
    return call(QZ_AnulujDokumentMagazynowy{
        .document = document.ID_DOK_MAGAZYNOWEGO, .action = "Del", .keepInvoice = keepInvoice, .user = GLO::ID_UZYTKOWNIKA});
}

bool deleteInvoice(const DokumentMagazynowy& document)
{
    return mayDeleteInvoice(document.ID_DOKUMENTU_HANDLOWEGO, true)
           && runOrWarn("call QZ_AnulujDokumentPlatnosci({},{},{},{},{})", document.ID_DOKUMENTU_HANDLOWEGO, GLO::ID_FIRMY,
                        document.ID_MAGAZYNU, POBIERZPARAMKONF("s", "FIFO_LIFO"), GLO::ID_UZYTKOWNIKA);
}

bool deleteAlone(const DokumentMagazynowy& document) { return mayDelete(document) && runOrWarn(deletion(document, true)); }

// Both halves or none, or the goods would be in two warehouses at once. Only the user may settle for one.
bool deleteBothHalves(const DokumentMagazynowy& document, const DokumentMagazynowy& other)
{
    bool otherDeleted = false;
    std::string failure;
    bool deleted = inTransaction([&] {
        otherDeleted = runSql(deletion(other, true)).has_value();
        if (otherDeleted && runSql(deletion(document, true))) return true;
        failure = FILEERRORMSG();
        return false;
    });
    if (deleted) return true;
    if (otherDeleted || failure.empty()) return refused(failure.empty() ? FILEERRORMSG() : failure);
    return confirmedAgainstDefault("Powiązany dokument " + CLIP(other.NUMER) + " nie został usunięty!|" + failure
                                   + "|Czy kontynuować usuwanie dokumentu " + CLIP(document.NUMER) + "?")
           && runOrWarn(deletion(document, true));
}

bool deleteTransfer(const DokumentMagazynowy& document)
{
    if (settingIs("s", "KasowanieMWMP", "Nie"))
        return confirmed("Usunięcie dokumentu nie będzie miało wpływu na powiązany dokument w innym magazynie.|Czy kontynuować?")
               && deleteAlone(document);
    auto found = tryRecords<DokumentMagazynowy>("select * from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", document.ID_MM);
    if (found.failed) return refused(FILEERRORMSG());
    if (found.empty()) return deleteAlone(document);
    const DokumentMagazynowy& other = found[0];
    return confirmed("Usunięcie dokumentu " + CLIP(document.NUMER) + " spowoduje usunięcie dokumentu " + CLIP(other.NUMER) + " w magazynie|"
                     + CLIP(document.KONTRAHENT) + ".|Czy kontynuować?")
           && mayDelete(document) && mayDelete(other) && deleteBothHalves(document, other);
}

}

bool deleteDocument()
{
    const DokumentMagazynowy document = DOKMAG;
    const bool transfer = ofKind(document, {"MW", "MP"});
    const Deletion choice = transfer ? documentOnly : POTWIERDZUSUWANIEDOKMAG();
    if (choice == nothing) return false;
    if (choice == invoiceOnly) return deleteInvoice(document);

    // Read first: deleting clears the link.
    const std::vector<ref> packaging = hangingOn(document).packaging;
    const bool deleted = transfer                 ? deleteTransfer(document)
                         : choice == documentOnly ? deleteAlone(document)
                                                  : mayDeleteWithInvoice(document) && runOrWarn(deletion(document, false));
    if (deleted) offerDeletingPackaging(packaging);
    return deleted;
}

}
