// The arithmetic of prices, discounts and VAT.
#pragma once
#include "platform/engine/server.hpp"

// To the grosz. A product of several doubles may lie further under a half than one rounding lifts.
inline decimal money(decimal value) { return toPlaces(toPlaces(value, 8), 2); }
inline decimal quantityOf(decimal value) { return toPlaces(value, 6); }
inline bool isGross(text mode) { return same(mode, "Brutto"); }
// Calls pass a discount as its size and a sign, 0 for minus.
inline decimal signedDiscount(decimal size, int sign) { return sign == 0 ? -std::fabs(size) : std::fabs(size); }

struct Amount {
    decimal net = 0, gross = 0;
    Amount operator*(decimal factor) const { return {net * factor, gross * factor}; }
    void operator+=(const Amount& other) { *this = {money(net + other.net), money(gross + other.gross)}; }
    decimal vat() const { return money(gross - net); }
};
inline Amount fromNet(decimal net, decimal rate) { return {net, money(net * (1 + rate / 100))}; }
inline Amount fromGross(decimal gross, decimal rate) { return {money(gross / (1 + rate / 100)), gross}; }
// Keeps the side that the mode enters and computes the other.
inline Amount bothSides(const Amount& a, text mode, decimal rate)
{
    return isGross(mode) ? fromGross(a.gross, rate) : fromNet(a.net, rate);
}

inline decimal vatRate(Server& db, text code) { return db.value<decimal>("select STAWKA from STAWKA_VAT where KOD_VAT = {}", code); }
