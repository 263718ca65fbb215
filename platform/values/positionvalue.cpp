#include "platform/values/positionvalue.hpp"

namespace {
// A product of several doubles may lie further under a half than one rounding lifts.
decimal rounded(decimal value, int places) { return toPlaces(toPlaces(value, 8), places); }
}

PositionValue::PositionValue(const Terms& t)
    : discount(rounded(t.discount + t.documentDiscount + t.discount * t.documentDiscount / 100, 2)),
      price(rounded(t.price * (1 + discount / 100), t.places)), quantity(toPlaces(t.factor > 0 ? t.quantity / t.factor : t.quantity, 4)),
      value(rounded(price * quantity, 2))
{}
