// What orders hold on deliveries and what documents have realized of them.
// DO_REZ_USER is the lasting wish; DO_REZERWACJI is what is wanted now, more than the wish during a realization.
// A position for which somebody has chosen a delivery holds goods of no other.
// Only customers' orders of the main register hold anything, and goods that arrive are reserved by nobody until he asks.
#pragma once
#include "platform/procedures/warehouse/stock.hpp"
#include "platform/tables/tabela_powiazan_zamowien.hpp"
#include "platform/tables/zamowienie.hpp"

namespace orders {
using enum EditState::State;
using enum TabelaPowiazanZamowien::Tie;
using enum Zamowienie::OrderState;
using enum Zamowienie::Register;
using enum Zamowienie::Reserving;
using enum Zamowienie::Side;

// Over a position `p` of an order: does it ask for goods?
inline const std::string reservesGoods =
    "(p.TYP = Zamowienie::fromCustomer and (select RODZAJ not like 'U%' from ARTYKUL x where x.ID_ARTYKULU = p.ID_ARTYKULU))";

// Reserves or lets go until the position holds what it wants, as far as goods are free.
void reserve(Server&, ref position, text withdrawal = {});
void reserveAll(Server&, ref order, text withdrawal = {});
// Reserves up to the quantity more, of the preferred deliveries first, but no more than the position wants.
void reserveFrom(Server&, ref position, decimal quantity, const std::vector<warehouse::Share>& preferred);
// What the position wants and the delivery that was chosen for it doesn't give; 0 where none was.
decimal lackingOfChosen(Server&, ref position);
// The articles of open positions whose chosen delivery was deleted, so that they take from any; empty for none.
std::string withoutChosenDelivery(Server&, ref order);
// Lets go of up to the quantity, of one delivery when it is named, and answers where the goods lie.
std::vector<warehouse::Share> release(Server&, ref position, decimal quantity, ref delivery = 0);
void releaseAll(Server&, const std::string& positions);         // these, as they stand after "in", hold nothing any more
void wishEverything(Server&, ref order, text withdrawal = {});  // its open goods, for good

void countRealized(Server&, ref position);  // anew, from the documents
void storeProgress(Server&, ref order);     // STAN_REALIZ
// The step after each change of a document's position that realizes this one: it is counted and reserves by its wish.
void followRealization(Server&, ref position);
void returnToWishes(Server&, ref order);  // and nothing is chosen for realization any more

// Ends the user's choosing from an order. Its lock goes too, unless an open document of his has its positions.
void stopRealizing(Server&, ref order, ref user);
// After a document was closed: frees the user's realization locks, but those of orders that he is still choosing from.
void endRealizations(Server&, ref user);
}
