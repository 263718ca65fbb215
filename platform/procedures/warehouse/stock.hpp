// Stock and deliveries.
//
// HISTORIA_MAGAZYNU holds what approved documents moved, and ARTYKUL.STAN is its sum. An issue takes its deliveries as soon
// as it is stored. What open edits hold follows from that: the stock less what is still left on the deliveries.
// Both steps here bring the database in line with the positions as they stand, whatever changed them, and may be repeated.
//
// So deleting a document is booking it with quantities of 0, and cancelling a change is booking its copies. A plain UPDATE of a position is
// noted by a trigger and followed before the commit.
#pragma once
#include "platform/procedures/warehouse/costs.hpp"

namespace warehouse {
// Over a position `p`: does it count for the stock?
inline const std::string movesStock = "(p.RODZAJ_ARTYKULU <> 'U' and p.TRYBREJESTRACJI = Registration::ordinary)";

struct Share {
    ref delivery;
    decimal quantity;
};
// Over a position of a document or of an order: the delivery that somebody has chosen for it, wherever its corrections have taken that.
// Nothing else is taken or reserved for it then, also after the document was given up or the order opened again.
#define CHOSEN_DELIVERY(POSITION)                                                                                                          \
    "(select coalesce(c.ID_OST_KOREKTY, c.ID_POZ_DOK_MAG) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO c where c.ID_POZ_DOK_MAG = " POSITION        \
    ".ID_POZ_DOSTAWY)"
// What is free on each delivery, in the order of issue, or on that one. An empty withdrawal is the company's setting.
std::vector<Share> freeDeliveries(Server&, ref article, text withdrawal = {}, ref only = 0);
// SQL from "from": the returns `z` to a delivery after that day, of what had left it by then.
std::string returnsAfter(const std::string& delivery, date day);
// The deliveries to issue goods of a batch from: the first that has enough, else those that have it together. One share of no delivery where
// nobody has entered the batches; refuses another batch.
std::vector<Share> sharesOfBatch(Server&, ref article, text batch, decimal quantity);
// The first of the shares that together make the quantity, or all of them.
std::vector<Share> firstOf(const std::vector<Share>&, decimal quantity);
decimal sumOf(const std::vector<Share>&);
// Brings ILOSC_EDYTOWANA and ZAREZERWOWANO up to date. `articles` is SQL that stands after "in".
void countHeld(Server&, const std::string& articles);

// The step after each change of a position of an open document. Refuses what the stock cannot give.
void followPosition(Server&, ref position, text withdrawal = {});
// Gives issues exactly their quantity, as booking would; a pending change has no copies any more.
void finishIssues(Server&, ref document);
// The step that makes a document's positions final: stock, history, totals and the prices that follow deliveries. Positions of quantity 0 go,
// but from a correction. `prices` is a PriceUpdate.
void book(Server&, ref document, int prices);
void book(Server&, ref document);  // as before
// Moves an issue onto exactly these deliveries, as far as they have the goods. False = one had too little.
bool takeExactly(Server&, ref position, const std::vector<Share>&);
// Where the company forbids to issue what came later, the issues of an open document take their goods anew after its day has changed, as if
// they had been entered on it. What somebody has chosen or ordered stays while the day allows it.
void takeByDay(Server&, ref document);
// Lets go of what the issues of a document took beyond their copies.
void giveBackBeyondCopies(Server&, ref document);
// Removes positions that hold nothing any more, with what hangs on them. `positions` stands after "in".
void erasePositions(Server&, const std::string& positions);
void refuseRepeatedOnInvoice(Server&, const std::string& positions);  // of a receipt that has an invoice
}
