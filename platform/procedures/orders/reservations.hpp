// What orders hold on deliveries and what documents have realized of them.
// DO_REZ_USER is the lasting wish; DO_REZERWACJI is what is wanted now, more than the wish during a realization.
#pragma once
#include "platform/procedures/warehouse/stock.hpp"

namespace orders {
enum Side { fromCustomer = 1, toSupplier = 2 };
enum Tie { reservation = 1, realization = 2 };  // REZ_REALIZ
inline constexpr int beingRealized = 5;         // FLAGA_STANU

std::vector<ref> positionsOf(Server&, ref order);
// Reserves or lets go until the position holds what it wants, as far as goods are free.
void reserve(Server&, ref position, text withdrawal = {});
// Lets go of up to the quantity, of one delivery when it is named, and answers where the goods lie.
std::vector<warehouse::Share> release(Server&, ref position, decimal quantity, ref delivery = 0);
// Counts anew what documents realize of the position, and reserves by its wish.
void followRealization(Server&, ref position);
void returnToWishes(Server&, ref order);  // and nothing is chosen for realization any more
void unlockRealization(Server&, ref order, ref user);
// Frees the user's realization locks that no open document needs.
void endRealizations(Server&, ref user);
void recompute(Server&, ref order);  // the side of its prices that is not entered, and its totals

// Over a position `p` of an order.
inline const std::string presentVatCode =
    "(select case p.TYP when 1 then x.VAT_SPRZEDAZY else x.VAT_ZAKUPU end from ARTYKUL x where x.ID_ARTYKULU = p.ID_ARTYKULU)";
}
