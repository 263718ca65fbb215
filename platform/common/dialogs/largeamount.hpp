#pragma once
#include "platform/runtime/layout.hpp"
#include "platform/values/pictures.hpp"

// An amount that the cashier and the customer can read from a step away, after its caption and before its currency.
class LargeAmount : public Component {
public:
    static constexpr int points = 28;
    static constexpr int32 changeColour = rgb(0, 122, 51), missingColour = rgb(192, 0, 0);
    LargeAmount(Window& window, text caption, Field amount, text currency, int32 colour = noColour)
        : Component(window), name(caption), Caption(window, "", name), Value(window, "", amount, {.bold = true, .picture = "@n-14_`2"}),
          Currency(window, currency)
    {
        Value.tip = caption;
        Value.style.size = points;
        Value.style.colour = colour;
        Caption.style.size = Currency.style.size = points / 2;
    }
    Node place() override { return row(Caption, stretch(), Value, Currency); }
    std::string name;
    Label Caption, Value, Currency;
};

// The same to be typed. The window is reset at every key, so that what follows from `typed` keeps up.
class LargeAmountEntry : public Component {
public:
    LargeAmountEntry(Window& window, text caption, Field amount, text currency, Handler accepted = {})
        : Component(window), Caption(window, caption),
          Value(window, "", amount, {.accepted = std::move(accepted), .bold = true, .changed = [] {}, .picture = "@n12_`2"}),
          Currency(window, currency)
    {
        Value.tip = caption;
        Value.style.size = LargeAmount::points;
        Caption.style.size = Currency.style.size = LargeAmount::points / 2;
    }
    Node place() override { return row(Caption, stretch(), Value, Currency); }
    Decimal<2> typed() const
    {
        return numberOf(Value.touched() ? parse(Value.shown, Value.picture, Value.variable.type()) : Value.variable.value());
    }
    Label Caption;
    Entry Value;
    Label Currency;
};
