// The warehouse documents under a commercial one.
//
// One that is attached gets a pending change, so that cancelling undoes the invoice's discount and prices. A chain of corrections is
// attached whole, but only the positions of its last member name the invoice. Those that move no goods bear the invoice's number.
#pragma once
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/procedures/warehouse/copies.hpp"

namespace invoices {

std::vector<warehouse::Document> documentsOf(Server&, ref invoice);
// Before all positions change: an edit that began in the form of one warehouse document has left the others shut.
Invoice openWithDocuments(Server&, ref invoice, ref user = 0);
// The same, unless it was fiscalised or corrected, for who may change the documents of the positions, or of those that `only` leaves: it
// begins with " and". Most of the terms of a correction are those of what it corrects.
enum class Corrections { refused, included };
Invoice openForPricing(Server&, ref invoice, ref user = 0, Corrections = Corrections::refused, const std::string& only = {});
ref addDocumentLike(Server&, const Invoice&, ref warehouse, bool services);  // an open WZ, SU, PZ or ZU on its terms, not under it
// The goods of an invoice are brought to the buyer's usual address, when he has one; those of a receipt are taken at the counter.
void giveUsualAddress(Server&, const Invoice&, ref document);
// The document of the open invoice that takes new goods or services of a warehouse; it is made when there is none.
warehouse::Document documentFor(Server&, const Invoice&, ref warehouse, bool services);
// The positions of invoice `source` as they stand after its corrections, each onto the document that `into` names for it.
using DocumentChoice = std::function<warehouse::Document(ref warehouse, bool services)>;
void copyPositions(Server&, ref source, const DocumentChoice& into);
ref copyPosition(Server&, const Invoice& open, ref position, warehouse::Copied);
// The document's discount for positions `p` that allow one. Answers how many got it.
std::string takingDiscount(Server&, ref company);  // over those; begins with " and"
std::int64_t giveDiscount(Server&, ref company, const std::string& positions, decimal percent, decimal threshold = 0);
// SQL of what a position `p` gets of that discount, which may be SQL too. The order has offered the customer's usual one, so its positions
// have it already or were agreed without it.
std::string shareOfDiscount(const std::string& percent, decimal threshold = 0);
// What a document of that value gets on top, its positions alone: a copy gets its own.
decimal thresholdDiscount(Server&, ref company, decimal gross);

void nameAfterInvoice(Server&, ref document, const Invoice&);

void attach(Server&, const Invoice& open, ref document);
void detach(Server&, const Invoice& open, ref document);  // one of an earlier edit leaves at approval
// For the form of a warehouse document that has cancelled its change: the rest of its chain follows.
void followLastOfChain(Server&, const warehouse::Document& last, ref formerInvoice);
// Before a document is deleted alone: its invoice keeps the positions, on a document that moves no goods.
void keepPositionsOf(Server&, const warehouse::Document&);

void approveDocuments(Server&, const Invoice&, const warehouse::Approval&);
// Those that the open edit made are deleted, those it attached let go, those it changed put back.
void undoEditOfDocuments(Server&, ref invoice);
void releaseDocuments(Server&, ref invoice);  // of an invoice that goes; those that move no goods go with it
}
