// Commercial documents: invoices, receipts and bills.
#pragma once
#include "dokument/warehouse.hpp"
#include "platform/values/family.hpp"
#include "platform/values/fields.hpp"

// The list; request 4 picks. GLO::KONTEKST may hold a condition on the contractor.
void DOKUMENT_HANDLOWY_BRW();
// The chain of advance invoices that begins with this one; 0 = none yet.
void FZAL_BRW(ref firstAdvance);
// Adds (request 1), changes (2) or deletes (3) the document in DOKH, or adds one for the marked warehouse documents or receipts.
constexpr byte invoiceMarked = 11, invoiceReceipts = 12;
void DOKUMENT_HANDLOWY_UPD_PRE(const DocumentRequest& = {});
enum class CommercialDeletion : byte { nothing = 0, withWarehouseDocuments = 1, invoiceOnly = 2 };
CommercialDeletion POTWIERDZUSUWANIEDOKHANDL();
// Approval of receipts deferred in time: of warehouse receipts, or of purchase documents.
void MP_OdlozoneWCzasie(WarehouseOrCommercial);
// After a document was saved, and of transfers once a login. Nothing when its goods are in stock.
void tellOfWaitingGoods(WarehouseOrCommercial, ref document);

// Adds a position to DOKH (request 1), or hands the one in POZDOKMAGV to its form (2, 3); response 1 = done.
// The form keeps the map of the invoice's warehouse documents (LADUJDMFAKTURY, CZYSCDMFAKTURY).
// 1 = the marked articles were added at once.
byte POZYCJA_DOKUMENTU_HANDLOWEGO_UPD_PRE(FormMode mode, ArticleSource source = ArticleSource::list, const Chosen& chosen = {},
                                          byte retail = 0);

enum class CommercialPurpose : int16 {
    plain = 0,
    overDocument = 1,  // the invoice of the warehouse document whose form is open
    unregistered = 2,
    advance = 3,
    finalInvoice = 4,
    duplicate = 5,
    pattern = 6,
    overMarked = 7,   // of the marked warehouse documents
    forReceipts = 8,  // repeats the marked receipts, whose goods have left
};
// The form; kind "s" sale, "z" purchase. Response 1 = saved, and in DOKH.
void DOKUMENT_HANDLOWY_UPD(FormMode, CommercialPurpose = CommercialPurpose::plain, text kind = "", const NewDocument& = {});
// In the transaction that approves a sale whose fiscal receipt comes by itself: until that is printed nobody may change it, and the lock
// tells the next login that the program was cut off before.
void holdForFiscalReceipt(ref invoice);
void releaseAfterPrinting(ref invoice);
void remindOfMissingReceipts();  // to the user whose program it was; then they are released
// For the warehouse form, once its approval has made the invoice over it final: the fiscal receipt and the stored image.
void finishInvoiceOverDocument(int32 window, ref invoice);
