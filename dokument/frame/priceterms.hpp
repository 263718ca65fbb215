// How the prices of a position are typed and rounded, on documents and on orders.
#pragma once
#include "dokument/warehouse/positioncalls.hpp"

constexpr decimal finePrice = 0.0001;

struct PriceTerms {
    bool gross = false;    // the typed price is the gross one
    bool foreign = false;  // prices and values are in the document's currency
    decimal rate = 1;
    decimal step = grosz;  // to which prices are rounded
    bool margin = false;   // only the margin bears VAT

    decimal toOtherBasis(decimal amount, text vatCode, decimal roundedTo) const;
    // Sets `price` from one typed on the other basis. False = no price leads to that one; the nearest is taken.
    bool takeOtherPrice(Decimal<4>& price, Decimal<4> other, text vatCode) const;
};

// A price that somebody has said for one unit stays exact, however often the unit changes afterwards.
class SaidPrice {
public:
    // `shown` is what stands for a unit of `former` storage units now; answers that of one of `factor`.
    decimal inUnit(decimal shown, decimal former, decimal factor, decimal step)
    {
        if (shown != last) {
            amount = shown;
            unit = former;
        }
        return last = Decimal<4>(ROUND(toPlaces(amount * factor / unit, 8), step));
    }
private:
    decimal amount = 0, unit = 1, last = 0;
};

text priceSourceName(text letter);  // of ZNACZNIK_CENY
