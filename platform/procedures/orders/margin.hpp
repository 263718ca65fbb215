// A row of WU_PrognozaMarzyZamowienia: what a position will bring, in the base currency.
#pragma once
#include "platform/values/fields.hpp"

namespace orders {
struct Margin : Group {
    COLUMN(std::string, message);
    COLUMN(ref,         order);
    COLUMN(ref,         article);
    COLUMN(std::string, name);
    COLUMN(std::string, index);
    COLUMN(decimal,     quantity);  // storage units
    COLUMN(decimal,     net);
    COLUMN(decimal,     netCost);
    COLUMN(decimal,     gross);
    COLUMN(decimal,     grossCost);
    COLUMN(decimal,     margin);  // percents
    COLUMN(decimal,     markup);
    COLUMN(decimal,     netProfit);
    COLUMN(decimal,     grossProfit);
    COLUMN(decimal,     leastMarkup);
    COLUMN(std::string, unused);
    COLUMN(ref,         position);
};
}
