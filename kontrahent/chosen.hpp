// What a person has chosen for a position, whichever way he took: the article list, a code, a delivery, the collector.
#pragma once
#include "platform/values/quantity.hpp"

// Typed before the article is known. The next one takes it, whichever way it is chosen and whatever becomes of it.
struct TypedAhead {
    decimal quantity = 0;
    decimal price = 0;  // gross and in the base currency, of one unit of the position
};

struct Chosen {
    ref article;          // 0 = the marked ones; or none, as the window that was asked has put goods on the document itself
    bool marked = false;  // the marked articles, each with the quantity of its mark
    Quantity quantity = Quantity::inUsualUnits(0);
    bool measured = false;  // its code leaves the quantity to the person, who must be asked
    bool weighed = false;   // the label of the scales tells how much, whatever was typed
    decimal toPay = 0;      // for the whole quantity, gross and in the base currency, as a label of the scales says; 0 = by the price list
    decimal price = 0;      // that somebody has typed ahead; it goes before both
    ref delivery;           // to issue from
    std::string instanceCode;  // of the goods there
    std::string description;   // that the code gives to the position

    void take(const TypedAhead& typed)
    {
        if (typed.quantity > 0 && !weighed) quantity = quantity.with(typed.quantity);
        if (typed.price > 0) price = typed.price;
    }
};
