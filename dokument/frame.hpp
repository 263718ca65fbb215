// What all document windows lean on: checks, the article list, small services and dialogs.
// A window procedure takes its request from GLOBALREQUEST and leaves 1 (completed) or 2 (cancelled) in GLOBALRESPONSE.
#pragma once
#include "kontrahent/chosen.hpp"
#include "platform/tables/globals.hpp"
#include "platform/values/family.hpp"
#include <optional>
#include <utility>

// The bare frame: a hidden window that closes as soon as it has opened, after the events that wait for its thread.
void OKNOBEZSENSU();

// --- The article list on its own thread
// Waits until the user picks an article for the document; the list stays open for the next position. Response 1, and the id stands in
// ART.ID_ARTYKULU (the row is not read); or nothing and response 2.
// Before the call: the list's context in GLO::KONTEKST, GLO::KONTEKST_ARTYKULU and PARAMETRYRPORTUG.ID.
std::optional<Chosen> chooseArticle(const CallingDocument& document);
// For the Kill of a document form: the list, which stays open, no longer answers to this thread.
void releaseArticleList();
// Closes the list that serves documents, or the one from the menu on `thread`, and waits for it. 1 = refused and told.
byte ARTYKUL_BRW_THREADSAFECLOSE(int32 thread = 0);

// --- Rights to documents. True = he may; a refusal is told to the user, and a failed query refuses.
// May the user add the warehouse documents that this commercial document is about to issue?
bool KontrolaDodawaniaDokMag(ref commercialDocument);
bool mayCopyGoods(ref commercialDocument);  // in the warehouses where they lie
bool KontrolaEdycjiDokMag();                // DOKMAG
// Whether the document in DOKMAG or DOKH may take the present prices of the price list, once it was approved.
bool mayReprice(DocumentFamily);
bool KontrolaUsuwaniaDokMag();                                  // DOKMAG
bool KontrolaEdycjiDokHandl(bool ofWarehouseDocument = false);  // DOKH, or the commercial document of DOKMAG
bool KontrolaUsuwaniaDokHandl(bool correction = false);         // DOKH, or the correction in KOR
// Quantities and prices of DOKMAG; its commercial document may leave only the descriptions to change.
bool mayChangeAmounts();
// Changing a receipt or a purchase whose goods have left at purchase prices takes a right of its own.
bool mayChangeIssuedReceipt(WarehouseOrCommercial, ref document, ref warehouse);

// --- Credit limit
enum class LimitObject : byte { warehouseDocument = 1, commercialDocument = 2, order = 3 };
constexpr decimal unlimitedCredit = 999999999;
// What is left of the limit for the document of each family that is open on this thread.
struct CreditLeft {
    Decimal<2>& operator[](DocumentFamily family) { return amounts.at(byte(family)); }
    std::array<Decimal<2>, byte(DocumentFamily::commercial) + 1> amounts;
};
extern constinit thread_local CreditLeft PozostalyLimitKupiecki;

bool needsCredit();  // the invoice or receipt in DOKH, as its approval will decide
// Reads what is left of the contractor's limit and keeps it. False = blocked and told; `silent` never blocks.
// `lifted` becomes 1 when the limit no longer applies to the document. Without a day nobody counts as overdue.
bool KontrolaLimituKupieckiego(ref contractor, LimitObject, date day, DocumentFamily, ref document, decimal amount, bool silent,
                               byte& lifted);
// The same for the invoice or receipt in DOKH, as its approval will decide.
bool KontrolaLimituDokHandl(DocumentFamily, decimal amount, bool silent, byte& lifted);
// For a WZ as in DOKMAG that is to leave without an invoice: asks where nobody else holds it against somebody who is blocked or late.
bool lendingConfirmed(ref document);  // 0 = a copy of it that is made today
// Holds the rise of a position's value against the limit kept. False = blocked and told.
bool KontrolaLimituKupieckiegoKwoty(DocumentFamily, byte& lifted, decimal newAmount, decimal oldAmount);

// --- Which warehouse document carries an invoice's goods ("T") or services ("U") of a warehouse
// 0 = none yet. Documents of corrections are never found.
ref PodajDMFaktury(ref invoice, ref warehouse, text kind);
void DodajDMFaktury(ref invoice, ref warehouse, ref warehouseDocument, byte correction, text kind);
void CZYSCDMFAKTURY(ref invoice);
// Adds what the database knows of the invoice.
void LADUJDMFAKTURY(ref invoice);

// --- New documents
// New sale ("s") or purchase ("z") documents, one after another until one is left unsaved.
void SPRZEDAZZAKUP(text kind);

// --- Positions
// Whether a correction keeps the position in POZDOKMAGV of the document in DOKH from being changed, which is told.
bool KONTROLAZMIANYPOZDOKHAN();
// Description, serial number and expiry date of the position in POZDOKMAGV, or of all marked with `marks`. Request 6 views.
void OPIS_POZYCJI_UPD(int32 marks = 0);
// Serial number and expiry date of one position; response 1 = stored.
void NRSERYJNE(ref position, text serialNumber, date expiry);
// Additional fields of a position; modes 1 and 2 store them, others only show. True = stored.
bool POLA_DODATKOWE_POZ_MAG(ref id, byte mode, text table = "", text keyColumn = "");
// One of the goods with an index, instance code or serial number, from their delivery; the article is in ART. Nothing: told.
std::optional<Chosen> ODBIERZKODEGZSERII(DocumentFamily, text codeKind, text code);
bool isBarcodeForIndex(DocumentFamily, text codeKind, text code);  // an index was asked for, and this is none but a barcode
// Which prices of its articles a purchase changes. May ask the user.
enum class PricesFollowing : byte { none = 0, purchase = 1, purchaseAndSale = 2 };
PricesFollowing USTALPRZELICZANIECEN();
PricesFollowing pricesAfterTransfer();  // the same for the warehouse that receives
// The call has a receipt set the default sale prices typed on it, once it is saved. Tells which of them will stay.
void chooseSalePrices(text call);
// Picker of an active VAT rate, which it leaves in VAT.
void WYBIERZVAT();

struct ChosenPrice {
    decimal net = 0, gross = 0;  // for side "P" in: the position's prices; out: per storage unit
    std::string currency;
    decimal discount = 0;  // percent: below 0 a discount, above a markup
    std::string name, source;
};
// All prices of the article for the contractor; request 4 chooses, 6 views. Side "P" receipt, "R" issue. `factor` is
// storage units per document unit. `price` changes only with response 1. The position in POZDMAG is no "last price".
void WYBIERZCENEARTYKULU(byte request, ref article, ref contractor, ChosenPrice& price, text side, decimal factor, decimal rate = 0);

// --- Marks
// The marked articles become positions of a warehouse or commercial document, at sale ("s") or purchase ("z") prices. What is `returned`
// comes back although the document could issue it.
void DodajZaznaczoneArtykulyNaDokument(DocumentFamily, date day, ref document, ref contractor, text prices, bool returned = false);
// Saves the articles of the marked positions as a named list.
void UTWORZLISTEARTYKULOWZPOZDOK(DocumentFamily, ref document, int32 marks);
// Marks exactly a document and its corrections.
void ZaznaczDokumentyOryginalu(int32 marks, WarehouseOrCommercial, ref document);

// --- Deleting, printing, totals
enum class Deletion : byte { nothing, invoiceOnly, withInvoice, documentOnly };
// What is to go of the document in DOKMAG and its payment document.
Deletion POTWIERDZUSUWANIEDOKMAG();
// Which printouts of DOKMAG to print: each stays as given or becomes 0. 1 = confirmed.
byte ZATWIERDZWYDRUKDOKMAG(byte& commercial, byte& warehouse, byte& financial);
// Prints DOKH of the type in TYPDH; `fiscalised` becomes 1 when a fiscal receipt came out.
void DrukujDokumentHandlowy(int32 window, byte& fiscalised);
// Prints each warehouse document of a sale ("s") or purchase.
void DrukujDokumentyMagazynoweDokHandl(ref commercialDocument, text kind);
// Totals of the documents that PARAMETRYRPORTUG describes (WARUNEK, and FILTR after its "+"), or of the marked ones.
void Suma_DokHandl(byte marked);
void Suma_DokMag(byte marked, byte packaging);

// --- Orders, as other documents need them
struct OrderTypes {
    ref ZO, ZD;  // from customers, to suppliers
    ref company;
};
extern OrderTypes TypyZamowien;

// Fills TypyZamowien, once a company.
void INITTYPOWZAMOWIEN();
// Orders for the article; ART stays as it was.
void PokazHistorieZamowienArtykulu(ref article, byte mode);
