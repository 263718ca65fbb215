// An amount of goods together with the unit that it counts, on its way to a position. Only `prices::portionOf` converts it.
#pragma once
#include "platform/values/fields.hpp"
#include <stdexcept>

// Whose usual unit a position takes: an article has one for purchases and one for sales; without them it is that of its stock.
enum class TradeSide : byte { none, purchase, sale };
// Of a warehouse document, by its WYCENA.
inline TradeSide sideOfValuation(text valuation)
{
    return valuation == "Z" ? TradeSide::purchase : valuation == "S" ? TradeSide::sale : TradeSide::none;
}

// An amount of 0 says that nobody has told how much; the unit counts all the same.
class Quantity {
public:
    enum class Counts : byte { usualUnits, storageUnits, chosenUnits };

    // Of the unit with that id, as a barcode or a person names it.
    Quantity(decimal amount, ref unit) : Quantity(Counts::chosenUnits, amount)
    {
        if (!unit) throw std::logic_error("Ilość bez jednostki miary!");
        id = unit;
    }
    // Of the unit that a position of the article takes by itself.
    static Quantity inUsualUnits(decimal amount) { return {Counts::usualUnits, amount}; }
    // Goods as the stock counts them. The position shows them in its usual unit only when they fill whole ones.
    static Quantity inStorageUnits(decimal amount) { return {Counts::storageUnits, amount}; }
    // The same as another position or list has kept them, which names the unit to show them in.
    static Quantity kept(decimal storageUnits, text shownIn)
    {
        Quantity quantity(Counts::storageUnits, storageUnits);
        quantity.name = CLIP(shownIn);
        return quantity;
    }
    // A code may name no unit, and then counts in the usual one.
    static Quantity ofCode(decimal amount, ref unit) { return unit ? Quantity(amount, unit) : inUsualUnits(amount); }

    Quantity with(decimal other) const  // as much of the same unit
    {
        Quantity changed = *this;
        changed.number = other;
        return changed;
    }
    bool known() const { return number != 0; }
    decimal amount() const { return number; }
    Counts counts() const { return counted; }
    ref unit() const { return id; }                      // of `chosenUnits`
    const std::string& shownIn() const { return name; }  // of `storageUnits`; empty = the usual one, if it fits
private:
    Quantity(Counts counted, decimal amount) : counted(counted), number(amount) {}
    Counts counted;
    decimal number;
    ref id;
    std::string name;
};
