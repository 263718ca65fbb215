// The one rule for what a position costs, in procedures, windows and printouts alike. Its two discounts make one, which changes the
// price; the rounded price times the quantity as it is shown is the value. Totals add these values up.
// SQL has it as price_after_discounts(price, RABAT, RABAT2, places) and position_value(price, RABAT, RABAT2, places, ILOSC, PRZELICZNIK).
#pragma once
#include "platform/values/numbers.hpp"

struct PositionValue {
    struct Terms {
        decimal price = 0;                           // of one unit of the position
        decimal discount = 0, documentDiscount = 0;  // percent; negative lowers the price
        int places = 2;
        decimal quantity = 1, factor = 1;  // storage units, and how many of them make one unit
    };
    static constexpr int placesFor(bool purchaseInCurrency) { return purchaseInCurrency ? 4 : 2; }

    PositionValue() = default;
    explicit PositionValue(const Terms&);
    // Of a position's row, at one of its four prices: PositionValue(POZDMAG, POZDMAG.CENA_BRUTTO).
    template <class Row> PositionValue(const Row& p, decimal listed) : PositionValue(termsOf(p, listed)) {}

    decimal discount = 0;  // both together
    decimal price = 0;     // after them
    decimal quantity = 0;  // in the position's unit
    decimal value = 0;
private:
    // Goods valued at their cost keep it unrounded, as long as nobody has given them another price.
    template <class Row> static Terms termsOf(const Row& p, decimal listed)
    {
        constexpr int exactPlaces = 8;
        if constexpr (requires { p.CENA_DOKLADNA; })
            if (p.CENA_DOKLADNA != 0 && toPlaces(p.CENA_DOKLADNA, 4) == listed && p.RABAT == 0 && p.RABAT2 == 0)
                return {p.CENA_DOKLADNA, 0, 0, exactPlaces, p.ILOSC, p.PRZELICZNIK};
        return {listed, p.RABAT, p.RABAT2, placesFor(p.RODZAJ_POZYCJI == "P" && p.CENA_NETTO_WAL != 0), p.ILOSC, p.PRZELICZNIK};
    }
};
