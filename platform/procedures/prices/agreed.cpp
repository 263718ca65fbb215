#include "platform/procedures/prices/agreed.hpp"
#include "platform/values/positionvalue.hpp"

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
    const PositionValue now = valueOf(d, p, p.price);
    const decimal lower = now.quantity < 1 ? 0 : std::floor(toPlaces(value / now.quantity / grosz, 4)) * grosz;
    if (std::fabs(money(now.value - value)) <= grosz || lower <= 0) return {p};
    const decimal dearer = std::round((value - lower * now.quantity) / grosz) * p.factor;
    std::vector<NewPosition> parts;
    const auto add = [&](decimal quantity, decimal price) {
        if (quantity <= 0) return;
        NewPosition& part = parts.emplace_back(p);
        part.quantity = quantityOf(quantity);
        const decimal listed = money(price / (1 + now.discount / 100));
        part.price = bothSides({listed, listed}, d.BRUTTO_NETTO, vat);
        if (valueOf(d, part, part.price).price == money(price)) return;
        part.price = bothSides({money(price), money(price)}, d.BRUTTO_NETTO, vat);
        part.discount = part.documentDiscount = 0;
    };
    add(dearer, lower + grosz);
    add(p.quantity - dearer, lower);
    return parts;
}
}
