// What is due for documents, and the cash that pays it.
#pragma once
#include "platform/engine/server.hpp"

namespace settlements {
inline constexpr text ofInvoice = "h", ofWarehouseDocument = "m";  // TYP_DOK

struct Debt {
    text kind;
    ref document, company, warehouse, payer;
    std::string number;
    date day, due;
    std::string paymentForm;
    decimal amount = 0;  // positive is owed to us
    std::string currency;
    decimal currencyAmount = 0;
};
struct Cashier {
    ref till, user, employee;  // no till: the company's first
};

ref store(Server&, const Debt&);  // opens or updates the document's settlement, and answers it
decimal leftToPay(Server&, ref settlement);
void payInCash(Server&, ref settlement, decimal amount, const Cashier&);  // KP for a receivable, KW for a liability
void remove(Server&, text kind, ref document);                            // with the payments made for it alone

// The deposit of an approved RO; with 0 days it changes hands at once.
void settlePackaging(Server&, ref document, text paymentForm, int days, const Cashier&);
}
