// What a payer has used of his credit: one sum for the check that blocks a sale and for the window that explains it.
#pragma once
#include "platform/engine/server.hpp"

namespace credit {
enum Object { warehouseDocument = 1, commercialDocument = 2 };
// Being checked: it is left out with the deposits that it replaces, since its amount comes with the question.
struct Document {
    int object = 0;
    ref id;
    ref invoice() const { return object == commercialDocument ? id : ref(); }
};
struct Used {
    decimal owed = 0, overdue = 0;
};
struct Terms : Group {
    COLUMN(int32,   BLOKOWANIE);
    COLUMN(decimal, LIMIT_KUPIECKI);
    COLUMN(int32,   DNI_PO_TERMINIE);
};
Terms termsOf(Server&, ref contractor);
ref payerOf(Server&, ref contractor);
// He or his payer is blocked, or late with more than he may be. What is owed in time is a matter of the limit alone.
bool isBlockedOrLate(Server&, ref contractor, date day);
Used usedBy(Server&, ref payer, date overdueBefore, const Document& except = {});
decimal issuesToInvoice(Server&, ref payer, const Document& except = {});  // to him and to those who pay through him
// For goods before they are invoiced, the document's among them: advances and deposits. So much of them needs no credit.
decimal paidBefore(Server&, ref payer, const Document& = {});
decimal paidFor(Server&, ref payer, const Document&);  // of it, what was paid for the goods of the document itself
}
