// The life of a warehouse document: opened, filled, approved, changed, cancelled, deleted.
#pragma once
#include "platform/procedures/common/amounts.hpp"
#include "platform/procedures/numbering/numbering.hpp"
#include "platform/procedures/rights/documents.hpp"
#include "platform/tables/states.hpp"
#include "platform/values/quantity.hpp"
#include <optional>

namespace warehouse {
using enum EditState::State;
using enum Registration::Mode;
enum Family { ofWarehouse = 1 };  // in calls; any other number means a commercial document
// What a receipt does to the prices of its articles. `asBefore` is for what puts deliveries back or corrects them; where nobody was asked,
// new ones do what the company wants.
enum PriceUpdate { asBefore = -2, unasked = -1, noPrices = 0, purchasePrices = 1, allPrices = 2 };

struct Document : Group {
    COLUMN(ref,        ID_DOK_MAGAZYNOWEGO);
    COLUMN(ref,        ID_FIRMY);
    COLUMN(ref,        ID_MAGAZYNU);
    COLUMN(ref,        ID_MAGAZYNU_DOCELOWEGO);
    COLUMN(ref,        ID_KONTRAHENTA);
    COLUMN(ref,        ID_TYPU);
    COLUMN(Text<3>,    RODZAJ_DOKUMENTU);
    COLUMN(int32,      AUTONUMER);
    COLUMN(Text<30>,   NUMER);
    COLUMN(date,       DATA);
    COLUMN(Text<1>,    WYCENA);
    COLUMN(Text<10>,   BRUTTO_NETTO);
    COLUMN(int32,      PRZYCHOD);
    COLUMN(int32,      ROZCHOD);
    COLUMN(decimal,    WARTOSC_BRUTTO);
    COLUMN(ref,        ID_DOKUMENTU_HANDLOWEGO);
    COLUMN(ref,        ID_DOK_ORYGINALNEGO);
    COLUMN(ref,        ID_DOK_KORYGOWANEGO);
    COLUMN(ref,        ID_OST_KOREKTY);
    COLUMN(byte,       DOK_KOREKTY);
    COLUMN(ref,        ID_MM);
    COLUMN(ref,        ID_PRACOWNIKA);
    COLUMN(ref,        ID_UZYTKOWNIKA);
    COLUMN(byte,       TRYBREJESTRACJI);
    COLUMN(int16,      FLAGA_STANU);
    COLUMN(ref,        SEMAFOR);
    COLUMN(byte,       MARZOWY);
    COLUMN(byte,       DOK_ZABLOKOWANY);
    COLUMN(byte,       DOK_ZAKSIEGOWANY);

    ref id() const { return ID_DOK_MAGAZYNOWEGO; }
    bool isOpen() const { return FLAGA_STANU == added || FLAGA_STANU == changed; }
    bool sells() const { return ROZCHOD && WYCENA == "S"; }
    TradeSide side() const { return sideOfValuation(WYCENA); }
    bool isCorrected() const { return ID_OST_KOREKTY && ID_OST_KOREKTY != id(); }
    bool inCorrectionChain() const { return DOK_KOREKTY || isCorrected(); }
    numbering::Subject subject(int kind = numbering::warehouseDocument) const { return {kind, ID_FIRMY, ID_MAGAZYNU, ID_TYPU, DATA}; }
};

// These refuse a document that is gone or not as asked. A user of 0 is anybody.
Document readDocument(Server&, ref id);
Document heldDocument(Server&, ref id, ref user = 0);  // that is open
// The same for what changes something in it, which takes the right to that.
Document openDocument(Server&, ref id, ref user = 0);
Document openDocumentOf(Server&, ref position);                       // for its prices, as `demandPricing`
std::vector<Document> markedDocuments(Server&, int marks, ref user);  // at least one, all approved
// Refuses without the right to do that to this document. One that only keeps the positions of an invoice takes none, nor do an invoice's
// services and corrections while they are neither blocked nor posted.
void demand(Server&, Action, const Document&);
// To change each document whose positions `p` the condition names.
void demandChange(Server&, const std::string& positions);
void demandPricing(Server&, const std::string& positions);  // which an invoice may do to one that it has just taken up
void refuseForeignLock(Server&, ref holder, ref user);
void refuseSuspended(Server&, const Document&);  // of a receipt that waits for the retail desk
// Condition over positions `p` of a warehouse or a commercial document.
std::string positionsOf(int family, ref document);

std::string articleName(Server&, ref article);
std::string idsOfPositions(ref document);  // to stand after "in"
// Over a type `y`: its documents take services, and then no goods.
#define TAKES_SERVICES "y.RODZAJ in ('Zakup usług', 'Sprzedaż usług')"
bool takesServices(Server&, ref type);
bool takesServices(Server&, const Document&);  // a correction as what it corrects

// A header as a type of the company gives it, and the type by its signature; both refuse what is missing.
Document headerOfType(Server&, ref type);
ref typeWithSignature(Server&, ref company, text signature);
// Inserts the header as a new document, open for ID_UZYTKOWNIKA.
ref addDocument(Server&, const Document& header);
ref addConsequence(Server&, const Document& header);  // the same for what another document brings about, and asks no right by itself

struct ProposedPrice {
    Amount price, currencyPrice;
    decimal discount = 0, documentDiscount = 0;
    std::string source;
};

struct NewPosition {
    ref article;
    decimal quantity = 0;   // storage units
    std::string direction;  // R or P; empty follows the document
    std::string unit;       // empty: the storage unit
    decimal factor = 1;
    std::string vatCode;          // empty: the article's
    Amount price, currencyPrice;  // of one `unit`
    decimal discount = 0, documentDiscount = 0;
    decimal packagingIssued = 0, packagingReceived = 0;  // both 0: as direction and quantity say
    std::string parcel, priceSource, priceNote;
    decimal marginPrice = 0;
    ref invoice;   // none: the document's
    ref delivery;  // to issue from
    ref ordered;   // the order's position that it realizes
    std::string withdrawal;
    std::string description, series;
    date expiry;
    std::optional<ProposedPrice> proposed;  // by the program, when it was asked; other terms hold if the user could have typed them
    bool agreed = false;                    // on an order or in a template: its price and discount are not the user's
    bool byHand = false;                    // a person has seen VAT code and prices: they stand
    bool belowCost = false;                 // and has given the password for a price below the purchase price
    bool passesBlocks = false;              // ends what another document began: a transfer's receipt, the goods of an advance
};
// The one entrance for positions: completes it and refuses what may not be there, by the rules of admission.hpp.
ref addPosition(Server&, const Document& open, NewPosition);
// A position that the pending change found there stays with quantity 0 until approval.
void removePosition(Server&, ref position, text withdrawal = {});

// Gives a new document its number and distinguisher by its type's formats, or by the one given.
void numberDocument(Server&, ref id);
void numberDocument(Server&, ref id, const numbering::Format&);
void renumberByHand(Server&, ref id, text number);

struct Approval {
    int prices = noPrices;         // of the articles that a receipt or a transfer brings
    bool deferReceipt = false;     // a transfer that makes one
    bool addPriceColumns = false;  // a transfer
    bool limitLifted = false;      // a person was asked: the credit limit does not hold
    bool passesBlocks = false;     // ends what another document began, as a final invoice does
    bool onlyRevalues = false;     // moves no goods: a transfer whose receipt was deleted stays without one
};
void makeCopies(Server&, ref document);                  // what cancelChange puts back
void putAddressBack(Server&, const std::string& where);  // the delivery address of the document or the order that `where` names
void beginChange(Server&, const Document&, ref user);
void openWithInvoice(Server&, const Document&, ref user);  // which may leave it as it is, so that the right is asked when something changes
void approve(Server&, ref id, const Approval& = {});       // a new document or a change
void cancelChange(Server&, const Document&);
void deleteDocument(Server&, const Document&);  // in any state; its invoice stays. The right is for the procedure to demand
void eraseHeader(Server&, const Document&);     // of a document without positions, with what hangs on it
}
