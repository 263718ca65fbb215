#include "platform/procedures/prices/agreed.hpp"
#include "platform/values/positionvalue.hpp"
#include <utility>

namespace prices {
namespace {
using warehouse::Document, warehouse::NewPosition;
constexpr decimal grosz = 0.01;

decimal entered(const Document& d, const Amount& price) { return isGross(d.BRUTTO_NETTO) ? price.gross : price.net; }

PositionValue valueOf(const Document& d, const NewPosition& p, const Amount& price)
{
    return PositionValue({.price = entered(d, price),
                          .discount = p.discount,
                          .documentDiscount = p.documentDiscount,
                          .places = PositionValue::placesFor(!d.ROZCHOD && p.currencyPrice.net != 0),
                          .quantity = p.quantity,
                          .factor = p.factor});
}
}

void takeUnit(NewPosition& p, const Unit& unit, const Document& d, decimal vat)
{
    if (unit.factor == p.factor) return;
    const decimal share = unit.factor / p.factor;
    const int places = d.ROZCHOD ? 2 : 4;
    const auto rounded = [&](decimal price) { return toPlaces(toPlaces(price * share, 8), places); };
    NewPosition there = p;
    there.unit = unit.abbreviation;
    there.factor = unit.factor;
    for (Amount NewPosition::*const price : {&NewPosition::price, &NewPosition::currencyPrice}) {
        const Amount& agreed = p.*price;
        there.*price = bothSides({rounded(agreed.net), rounded(agreed.gross)}, d.BRUTTO_NETTO, vat);
        if (valueOf(d, there, there.*price).value != money(valueOf(d, p, agreed).price * p.quantity / p.factor)) return;
    }
    p = there;
}

std::vector<NewPosition> worth(decimal value, const NewPosition& p, const Document& d, decimal vat)
{
    constexpr decimal tooMuch = 1;
    const auto at = [&](decimal listed) {
        NewPosition part = p;
        part.price = bothSides({listed, listed}, d.BRUTTO_NETTO, vat);
        return part;
    };
    const auto missed = [&](decimal listed) { return money(value - valueOf(d, p, at(listed).price).value); };
    decimal near = entered(d, p.price);
    if (std::fabs(missed(near)) < tooMuch) return {p};
    // The next price that misses it on the other side. What both discounts leave of a grosz may be none, or two.
    const decimal step = missed(near) > 0 ? grosz : -grosz;
    decimal far = money(near + step);
    while (missed(far) * step > 0) near = std::exchange(far, money(far + step));
    std::vector<NewPosition> parts{at(near), at(far)};
    const decimal units = std::round(p.quantity / p.factor * missed(near) / (missed(near) - missed(far)));
    parts[1].quantity = quantityOf(units * p.factor);
    parts[0].quantity = quantityOf(p.quantity - parts[1].quantity);
    std::erase_if(parts, [](const NewPosition& part) { return part.quantity <= 0; });
    return parts;
}
}
