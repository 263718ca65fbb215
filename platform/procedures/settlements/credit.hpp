// What a payer has used of his credit: one sum for the check that blocks a sale and for the window that explains it.
#pragma once
#include "platform/engine/server.hpp"

namespace credit {
enum Object { warehouseDocument = 1, commercialDocument = 2 };
struct Document {  // being checked: it is left out, since its amount comes with the question
    int object = 0;
    ref id;
};
struct Used {
    decimal owed = 0, overdue = 0;
};
ref payerOf(Server&, ref contractor);
Used usedBy(Server&, ref payer, date overdueBefore, const Document& except = {});
decimal issuesToInvoice(Server&, ref payer, const Document& except = {});  // to him and to those who pay through him
}
