// What a person has chosen for a position, whichever way he took: the article list, a code, a delivery, the collector.
#pragma once
#include "platform/values/quantity.hpp"

struct Chosen {
    ref article;          // 0 = the marked ones; or none, as the window that was asked has put goods on the document itself
    bool marked = false;  // the marked articles, each with the quantity of its mark
    Quantity quantity = Quantity::inUsualUnits(0);
    bool measured = false;  // its code leaves the quantity to the person, who must be asked
    decimal toPay = 0;      // for the whole quantity, gross and in the base currency, as a label of the scales says; 0 = by the price list
    ref delivery;           // to issue from
    std::string instanceCode;  // of the goods there
    std::string description;   // that the code gives to the position
};
