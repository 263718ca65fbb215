// What windows ask and tell of the rights to documents and orders, and what the user may see of their prices.
#pragma once
#include "platform/procedures/rights/documents.hpp"

struct DokumentHandlowy;
struct DokumentMagazynowy;

std::string objection(Action, DocumentFamily, ref id);  // also when the database has failed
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
text missingForPrices(const DokumentHandlowy&);
bool mayPrintPrices(const DokumentHandlowy&);  // whoever issued a sale gives its customer the whole of it
// Conditions over alias A: on the invoices whose prices the user may see, never empty, and on those that a list may show him, empty =
// all. Who may only add them sees his own.
std::string invoicePricesVisible();
std::string invoiceAccess();

bool maySeeSalePrices(ref warehouse);  // of its articles
