// An article's purchase price is that of its latest delivery, by day, whatever document was saved last; its sale prices follow by their
// markups (saleprices.hpp). An internal receipt counts only for goods that were never bought.
//
// CENA_Z_DOSTAWY notes which delivery that is, what it says and whether the article took it. So the price changes only when another delivery
// is the latest or that one's price has changed, and goes back when it is corrected, dated otherwise or deleted. What a person has typed
// since stands until the next delivery, and returns when that one goes.
#pragma once
#include "platform/procedures/warehouse/documents.hpp"

namespace prices {
// After a document's positions have become final. `update` is a warehouse::PriceUpdate: what the person who saves it has said about prices.
// Without that a new delivery changes none; others follow as they did when they were taken.
void followReceipt(Server&, ref document, int update);
int wantedUpdate(Server&, const warehouse::Document& receipt);  // where nobody was asked
void takeTypedSalePrices(Server&, ref document);                // those that somebody has typed on it for the price list
void noteDeliveries(Server&);                                   // of a company that has followed none yet; changes no price
void followLastDelivery(Server&, ref article);                  // at once, and its purchase price alone
}
