// What the user may do to documents and orders, and what he may see of their prices.
#pragma once
#include "platform/values/family.hpp"
#include "platform/values/texts.hpp"

struct DokumentHandlowy;
struct DokumentMagazynowy;

// The one question about a document or an order, for whatever is done to it: by its form, by a list, on marked rows. It knows the
// record's warehouse, type and author, and whether it is blocked, posted or closed.
enum class Action : byte {
    see,   // also in print: its author always may
    view,  // in its form
    add,   // one of its type in its warehouse
    change,
    remove,
    handle  // by an operation with a right of its own, as closing an order: "only own" and blocks hold as for a change
};
struct Governed {  // what the answer depends on
    DocumentFamily family;
    ref id;
    std::string number;
    ref warehouse, type, author;
    bool blocked = false, posted = false, closed = false;
    bool beingAdded = false;  // by the user, who finishes it with the right to add, also after his program was cut off
};
text rightTo(Action, DocumentFamily);
std::string objection(Action, const Governed&);         // what to tell the user; empty = he may
std::string objection(Action, DocumentFamily, ref id);  // by the row as the database has it; one that is gone is left to what follows
inline bool may(Action action, const Governed& record) { return objection(action, record).empty(); }
inline bool may(Action action, DocumentFamily family, ref id) { return objection(action, family, id).empty(); }
bool mayOrWarned(Action, DocumentFamily, ref id);
// To all of the rows that meet this condition over alias A, or none. The refused are named.
bool mayAllOrWarned(Action, DocumentFamily, const std::string& condition);
// Of the marked rows: those that are refused are named, and lose their marks when the user goes on with the others.
bool mayMarkedOrWarned(Action, DocumentFamily, int32 marks);

// The same of any record that can have additional fields, tables and files, by its table in `registers`. Positions go with their
// document, whose form decides.
std::string objection(Action, text table, ref id);

bool maySee(const DokumentMagazynowy&);
// Receipts and issues at purchase prices need the rights to purchase prices, every issue the right to prices of issues.
bool maySeePrices(const DokumentMagazynowy&);
text missingForPrices(const DokumentMagazynowy&);  // the right that the user lacks; empty = he may see them
bool maySeeAllPrices(ref warehouse);
// The same as a condition over alias A, for sums; never empty.
std::string pricesVisible();

bool maySee(const DokumentHandlowy&);
bool maySeePrices(const DokumentHandlowy&);
// Conditions over alias A: on the invoices whose prices the user may see, never empty, and on those that a list may show him, empty =
// all. Who may only add them sees his own.
std::string invoicePricesVisible();
std::string invoiceAccess();

bool maySeeSalePrices(ref warehouse);  // of its articles
