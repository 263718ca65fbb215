// Deleting a document, with what is tied to it: its commercial document, the other half of a transfer, its packaging.
#include "dokument/frame.hpp"
#include "dokument/warehouse/dokument_magazynowy_upd_pre/dispatcher.hpp"
#include "platform/procedures/warehouse/calls.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"

namespace warehouse_dispatcher {
namespace {

using enum Deletion;

// What the rights to delete depend on, in either family of documents.
struct Protection {
    ref warehouse, type, author;
    bool blocked = false, posted = false;
};
struct Family {
    std::string right, noun;
};
const Family warehouseFamily{"UDokMag", "dokumentów magazynowych"}, commercialFamily{"UDokHandl", "dokumentów handlowych"};

bool mayDelete(const Family& family, const Protection& document)
{
    if (!POBIERZUPRAWNIENIE(family.right, document.warehouse, document.type))
        return refused("Brak uprawnień na usuwanie " + family.noun + " lub dokumentów wybranego typu!");
    if (DOSTEPDOWLASNYCHDOKUMENTOW(family.right) && document.author != GLO::ID_UZYTKOWNIKA)
        return refused("Twoje uprawnienia pozwalają na kasowanie jedynie własnych " + family.noun + "!");
    if (document.blocked && !POBIERZUPRAWNIENIE(family.right + "Blok", document.warehouse))
        return refused("Twoje uprawnienia nie pozwalają na usuwanie zablokowanych " + family.noun + ".");
    if (document.posted && !POBIERZUPRAWNIENIE(family.right + "Ksieg", document.warehouse))
        return refused("Twoje uprawnienia nie pozwalają na usuwanie zaksięgowanych " + family.noun + ".");
    return true;
}

bool mayDelete(const DokumentMagazynowy& document)
{
    return mayDelete(warehouseFamily, {document.ID_MAGAZYNU, document.ID_TYPU, document.ID_UZYTKOWNIKA, document.DOK_ZABLOKOWANY != 0,
                                       document.DOK_ZAKSIEGOWANY != 0});
}

// With `alone` the commercial document must exist, and a protected one is asked about once more.
bool mayDeleteInvoice(ref invoice, bool alone)
{
    auto found = rows<ref, ref, bool, bool>("select ID_TYPU, ID_UZYTKOWNIKA, DOK_ZABLOKOWANY, DOK_ZAKSIEGOWANY from DOKUMENT_HANDLOWY"
                                            " where ID_DOKUMENTU_HANDLOWEGO={}",
                                            invoice);
    if (found.failed) return refused(FILEERRORMSG());
    if (found.empty()) return !alone;
    auto [type, author, blocked, posted] = found[0];
    if (!mayDelete(commercialFamily, {.type = type, .author = author, .blocked = blocked, .posted = posted})) return false;
    return !alone || !(blocked || posted) || confirmed("Dokument handlowy jest zaksięgowany lub zablokowany, czy kontynuować mimo to?");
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

bool deleteAlone(const DokumentMagazynowy& document) { return KontrolaUsuwaniaDokMag() && runOrWarn(deletion(document, true)); }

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
    return confirmed("Powiązany dokument " + CLIP(other.NUMER) + " nie został usunięty!|" + failure + "|Czy kontynuować usuwanie dokumentu "
                     + CLIP(document.NUMER) + "?")
           && runOrWarn(deletion(document, true));
}

bool deleteTransfer(const DokumentMagazynowy& document)
{
    if (settingIs("s", "KasowanieMWMP", "Nie"))
        return confirmed("Usunięcie dokumentu nie będzie miało wpływu na powiązany dokument w innym magazynie.|Czy kontynuować?")
               && deleteAlone(document);
    auto found = records<DokumentMagazynowy>("select * from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", document.ID_MM);
    if (found.failed) return refused(FILEERRORMSG());
    if (found.empty()) return deleteAlone(document);
    const DokumentMagazynowy& other = found[0];
    return confirmed("Usunięcie dokumentu " + CLIP(document.NUMER) + " spowoduje usunięcie dokumentu " + CLIP(other.NUMER) + " w magazynie|"
                     + CLIP(document.KONTRAHENT) + ".|Czy kontynuować?")
           && KontrolaUsuwaniaDokMag() && mayDelete(other) && deleteBothHalves(document, other);
}

void offerDeletingPackaging(ref settlement)
{
    if (confirmed("Czy usunąć również powiązany z usuniętym dokumentem magazynowym dokument RO?") && DOKMAG.read(settlement) == 0
        && KontrolaUsuwaniaDokMag())
        runOrWarn(deletion(DOKMAG, false));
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
    const ref packaging = one<ref>("select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where ID_RO={}", document.ID_DOK_MAGAZYNOWEGO);
    const bool deleted = transfer                 ? deleteTransfer(document)
                         : choice == documentOnly ? deleteAlone(document)
                                                  : mayDeleteWithInvoice(document) && runOrWarn(deletion(document, false));
    if (deleted && packaging) offerDeletingPackaging(packaging);
    return deleted;
}

}
