// An article's purchase price is that of its latest delivery, by day, whatever document was saved last. An internal receipt counts only for
// goods that were never bought.
//
//   the delivery is               purchase price    sale prices
//   new                           its own           stay or follow, as the answer was: as far as both their markup of today and the one
//                                                   by which they were set ask for, which a purchase that they do not follow leaves known
//   mended, also by its invoice   its own           the same, but at a loss they stay
//   corrected                     its own           as its last answer was, where deliveries have moved them
//   deleted and entered again     stays             stay, if its price is the same
//   deleted, or all given back    as it found it    as it found them; one that somebody has typed since stays
//
// So each delivery remembers the prices that it has found (standing.hpp).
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
