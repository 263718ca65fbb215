// What is due for a commercial document, and what pays it.
#pragma once
#include "platform/procedures/commercial/vat.hpp"
#include "platform/procedures/settlements/settlements.hpp"

namespace invoices::payments {
// The day from which the days of payment count. `setting` is TermPlatOdDaty; an advance and a farmer's invoice ignore it.
inline date termBegins(text setting, bool fromSale, date issued, date sold)
{
    return sold > 0 && (fromSale || !same(setting, "Wystawienia")) ? sold : issued;
}
// To its payer: net when the buyer accounts for the VAT, and without the costs that have a payer of their own.
settlements::Sum dueFor(Server&, const Invoice&);
// Whenever goods have come onto an open document: what was paid on their orders pays it.
void takeAdvancesOfOrders(Server&, ref invoice);
// At approval: the header gets the sum of the linked payments, an advance invoice its amount.
void recordLinked(Server&, Invoice&);
void recordPaidAtOnce(Server&, const Invoice&, decimal amount);
// Opens, updates or removes the settlements of an approved document and of its costs; linked payments pay the first.
void settle(Server&, const Invoice&);
// After money has come for an approved document: an advance that waited for it is taxed on its day.
void taxWhenPaid(Server&, ref settlement);
// Books the payments listed for the document, else the amount in its currency. Does nothing the second time.
void payAtOnce(Server&, const Invoice&, decimal amount, const settlements::Cashier&);
}
