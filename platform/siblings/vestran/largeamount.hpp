#pragma once
#include "platform/runtime/layout.hpp"

// An amount that the cashier and the customer can read from a step away, after its caption and before its currency.
class LargeAmount : public Component {
public:
    static constexpr int points = 28;
    static constexpr int32 changeColour = rgb(0, 122, 51), missingColour = rgb(192, 0, 0);
    LargeAmount(Window& window, text caption, Field amount, text currency, int32 colour = noColour)
        : Component(window), Caption(window, caption), Value(window, "", amount, {.bold = true, .picture = "@n-14_`2"}),
          Currency(window, currency)
    {
        Value.tip = caption;
        Value.style.size = points;
        Value.style.colour = colour;
        Caption.style.size = Currency.style.size = points / 2;
    }
    Node place() override { return row(Caption, stretch(), Value, Currency); }
    Label Caption, Value, Currency;
};
