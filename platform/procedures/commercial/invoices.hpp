// A commercial document, as far as the warehouse documents under it move it.
#pragma once
#include "platform/procedures/warehouse/documents.hpp"

namespace invoices {
void beginChange(Server&, ref invoice, ref user);  // refuses what only its remarks may change in
void lock(Server&, ref invoice, ref user);         // the same without those refusals, for its own form
void cancelChange(Server&, ref invoice);
// Fills the VAT tables from its positions and those of the warehouse document being entered. Rows changed by hand are copied first.
void computeVat(Server&, ref invoice, text mode, ref document = 0);
// Totals, VAT and settlement follow the positions, and the lock goes. Answers the settlement, when there is one.
ref approve(Server&, ref invoice);
std::vector<warehouse::Document> documentsOf(Server&, ref invoice);
// Those that the open edit made are deleted, those it attached let go, those it changed put back.
void undoEditOfDocuments(Server&, ref invoice);
void remove(Server&, ref invoice, ref user);  // its warehouse documents stay, not invoiced
}
