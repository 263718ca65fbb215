// Orders and their realization into documents.
#pragma once
#include "platform/services/marks.hpp"
#include "platform/values/family.hpp"
#include "platform/values/fields.hpp"
#include <functional>
#include <memory>

// An issue realizes a customer's order, a receipt one to a supplier: the numbers are those of the order's type.
enum class RealizedAs : byte { issue = 1, receipt = 2 };
inline Value toValue(RealizedAs direction) { return std::int64_t(direction); }

// An order that the list sends onto a new document. The choice of the document's type completes it; the document's form realizes it
// as soon as the document has a header.
struct OrderToRealize {
    ref id, contractor, account;
    RealizedAs as = RealizedAs::issue;
    std::string number;
    ref type;                                     // of the document
    byte advance = 0, domestic = 0, reverse = 0;  // an advance invoice, in a currency but domestic, with reverse charge
    explicit operator bool() const { return id > 0 && contractor > 0 && type > 0; }
};

struct DocumentToFill {
    ref id;
    WarehouseOrCommercial kind = WarehouseOrCommercial::warehouse;
};

// What came of a realization; without an order, nothing.
struct RealizedOrder {
    ref order;
    DocumentToFill onto;
    std::string remarks;                            // to be added to the document's
    bool showsRest = false;                         // the user is to see what is left of the order
    std::shared_ptr<const MarkSet> positions = {};  // the marked ones, until they are on the commercial document
    explicit operator bool() const { return order > 0; }
};

// The list. GLO::KONTEKST may hold a condition on the contractor.
void ZAMOWIENIE_BRW();
// The first two have warehouse documents without an invoice; their values are the orders' TYPNUM.
enum class OrdersOffered : byte { uninvoicedFromCustomers = 1, uninvoicedToSuppliers = 2, openOfCustomer = 3 };
// Answers the number chosen, or nothing.
std::string Zamowienie_wybierz(OrdersOffered, ref contractor, ref warehouse);
void ZAMOWIENIE_WYBIERZ_SRC();  // the open ones of the contractor and warehouse in ZAMV; response 1 = the order chosen is there
// The form of an order for a window that only names it; a change asks the rights.
void openOrder(ref order, bool toChange);
// Orders of the web shop that wait to be accepted, and the one in INZ.
void INT_ZAMOWIENIE_BRW();
void INT_ZAMOWIENIE_UPD();
// Proposes orders to suppliers; response 1 = some were made, in the buffer.
void GENZAM();

// From the list: the choice of a type, or the usual one, and the form of a new document. The order is locked meanwhile.
void Wybierz_typ_dokumentu_magazynowego_brw(OrderToRealize, bool usualType);
void Wybierz_typ_dokumentu_handlowego_brw(OrderToRealize, bool usualType);
void newWarehouseDocumentFor(const OrderToRealize&);
void newInvoiceFor(const OrderToRealize&);

enum class RealizationMode : byte { chosen = 0, allOpen = 1, chosenWithoutSlots = 3 };  // which positions; an advance takes all
// Realizes the order from the list, or one of the contractor that the user picks, into a document. For a commercial document it only
// marks the positions, and the caller adds them.
RealizedOrder REALIZACJAZAMOWIEN(ref document, date day, WarehouseOrCommercial, ref contractor, RealizedAs,
                                 RealizationMode = RealizationMode::chosen, const OrderToRealize& listed = {});
// Those positions onto DOKH. A refusal is told, and nothing is realized; what was left out is told too.
bool addRealizedPositions(RealizedOrder&);
// Then, if the user is to see it, what is left of the order; below 0 = of the marked ones.
void KontynuujRealizacjeZamowienia(const RealizedOrder&);
// Picks an order of the contractor and locks it for realization.
RealizedOrder Zamowienie_Select(RealizedAs, RealizationMode, DocumentToFill, ref contractor);
enum class ChoiceOfPositions : byte { toRealize = 0, leftUnrealized = 1 };
// Positions of the order in ZAM, or of the marked orders when its id is not above 0. Answers how many are to be realized.
int32 WYBOR_POZ_ZAM_DO_REALIZACJI(ChoiceOfPositions, DocumentToFill);
void IloscDoRealizacji(text picture, decimal& quantity);  // response 1 = given
// 1 the user chose other terms, or the same; 2 the document's orders agree with it; 0 cancelled.
byte ZAMOWIENIA_KONTROLAFORMYPATNOSCI(ref document, ref payer, date day, std::string& form, int32& days);

// The form of the order in ZAM, of which only the id counts: request 1 adds, 2 changes or resumes, 3 deletes, 6 views.
struct NewOrder {
    byte side = 0;  // TYP
    ref contractor;
    bool inBuffer = false;
};
struct OrderChange {
    NewOrder added;                // what the window that adds it knows of it
    bool atPresentPrices = false;  // the positions get them
    bool duplicate = false;        // the order has just been made as a copy
    bool whileRealized = false;    // onto a document of the same user, who has it locked
};
void ZAMOWIENIE_UPD(OrderChange = {});
void ZAMOWIENIE_UPD_TRYB(byte mode);  // 1 = `whileRealized`
void TYP_ZAMOWIENIA_BRW();

// The user's clipboard. Of a "DM", "DH" or "ZAM": "C" copies the marked positions, "X" cuts them, "V" pastes; response 1 = added.
// Document -1 copies all positions of the marked ones; 0 only shows the clipboard.
void SCHOWEKPOZYCJI(text mode, ref document, text kind, bool whole = false);  // whole: all its positions, marked or not
// Moves reservations between the position and those of other orders.
void PrzenoszenieRezerwacji(ref position, ref article);
void PrognozaMarzyZamowienia(ref order, ref position, text filter);

// Puts a customer's order, given by its number or picked, onto the receipt in DOKH. What was paid on it pays the receipt, which must be
// for the same contractor then: `giveTo` makes it so.
struct OrderOnReceipt {
    ref givenByNumber;  // what the receipt's slots learn of; 0 = picked, or none
    std::string remarks;
};
OrderOnReceipt RealizacjaZamowieniaONumerze(std::function<void(ref contractor)> giveTo = {});
