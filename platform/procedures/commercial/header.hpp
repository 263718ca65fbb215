// Who changes the header of an open commercial document. Its contractor, its days and the terms that decide about VAT hold at once, also for
// the warehouse documents under it: what came with the former ones follows, what a person has typed himself stays.
//
// Windows store what was typed by HX_ZmienNaglowekDokHandl, and take up what the answer says. An issue that was only attached in this edit
// stays with whom it was issued to. Before they name another contractor they ask HX_Func_PowiazaniaKontrahenta, and the person.
#pragma once
#include "platform/procedures/commercial/documents.hpp"

namespace invoices {
// `write` may change any columns.
void changeHeader(Server&, ref invoice, const std::function<void()>& write);
// Terms of payment and a discount that the user could not have typed there give way to those that the document gets by itself: the
// contractor's. As in the form, everybody may have it paid at once.
void bringWithinRights(Server&, ref invoice);
// The user wants thresholds in place of the customers' usual discounts, and the company has some.
bool thresholdsReplaceDiscounts(Server&, ref company, ref user);
// Of a customer; none where thresholds replace it.
decimal usualDiscount(Server&, ref customer, ref user);
// Of a document that the invoice makes: the day of its tax point when it sells, but none later than the invoice's own.
date dayOfGoods(const Invoice&, date taxPoint);
}
