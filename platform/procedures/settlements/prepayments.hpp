// Payments that came before their invoice. Each has a settlement of its own, on the side opposite to the invoice's, and one tie that
// made it: that tie names the order and the invoice to which it is linked. It is linked whole; to link less, it is split in two,
// and its free parts grow together again. A part that was given back is paid like any settlement, and no longer free. One that the accounting program registered (ID_NAG_DOK_F) is an "other payment".
#pragma once
#include "platform/procedures/settlements/settlements.hpp"

namespace prepayments {
using enum InterFinRozrach::State;

ref add(Server&, const settlements::Money&, const settlements::Payment&, const settlements::Cashier&, ref order = 0);  // its settlement
// Amounts are in the payment's currency. Both refuse one that is not free, of the other side or in another currency.
void linkToInvoice(Server&, ref settlement, decimal amount, ref invoice, bool sale, text currency);
void linkToOrder(Server&, ref settlement, decimal amount, ref order);
// What was paid on orders pays the documents that take their goods, by whatever way: up to `due`, the rest stays on the order.
void linkThoseOfOrders(Server&, ref invoice, ref payer, bool sale, text currency, decimal due);
std::string ordersOfGoods(text column, ref document);  // in brackets, to stand after "in"
// How much of it there is for the goods of a document, which `column` of their positions names.
decimal heldForOrders(Server&, text column, ref document, ref payer, bool sale, text currency);
// Of the advances on those orders, what cannot pay the document: each begins with a new line and names its order, amount and payer.
std::string unfitForGoods(Server&, text column, ref document, ref payer, bool sale, text currency);
void unlinkFromInvoice(Server&, ref settlement, ref invoice);
void unlinkFromOrder(Server&, ref settlement, ref order);

// The links follow the edit of their invoice.
void beginEdit(Server&, ref invoice);
void cancelEdit(Server&, ref invoice);
// Answers their sum, which is no more than `most`: what the document no longer asks for is free again, on its order.
decimal approveEdit(Server&, ref invoice, bool sale, text currency, decimal most);
void use(Server&, ref invoice, ref settlement);  // they pay its settlement
void releaseAll(Server&, ref invoice);

// What was paid for an invoice and its corrections beyond their amount is free too, once somebody wants it. Answers the free payments
// and how much of each that is.
struct Part {
    ref settlement;
    decimal amount;
};
std::vector<Part> freeOverpaid(Server&, ref settlement, decimal amount);

// Of a free payment, to whom it came from. `rate` is that of the day, for a currency.
void giveBack(Server&, ref settlement, decimal amount, decimal rate, const settlements::Payment&, const settlements::Cashier&);

// Money outlives the document it was paid for. Of a correction it goes over to the documents that remain, else it is free again.
void removeSettlement(Server&, ref settlement);
void removeSettlements(Server&, ref invoice);  // with those of its costs
}
