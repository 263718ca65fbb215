// Margin and markup of a position, in the base currency.
#pragma once
#include "platform/procedures/common/amounts.hpp"

namespace prices {
inline decimal percentOf(decimal part, decimal whole) { return whole == 0 ? 0 : money(100 * part / whole); }

// The row that WU_PrognozaMarzyPozycji answers.
struct PositionMargin : Group {
    COLUMN(std::string, message);
    COLUMN(ref,         article);
    COLUMN(ref,         position);
    COLUMN(std::string, name);
    COLUMN(std::string, index);
    COLUMN(decimal,     quantity);
    COLUMN(decimal,     net);
    COLUMN(decimal,     netCost);
    COLUMN(decimal,     gross);
    COLUMN(decimal,     grossCost);
    COLUMN(decimal,     margin);  // percents
    COLUMN(decimal,     markup);
    COLUMN(decimal,     netProfit);
    COLUMN(decimal,     grossProfit);
    COLUMN(decimal,     leastMarkup);

    void weigh(const Amount& sale, const Amount& cost)
    {
        net = sale.net;
        gross = sale.gross;
        netCost = cost.net;
        grossCost = cost.gross;
        netProfit = money(net - netCost);
        grossProfit = money(gross - grossCost);
        margin = percentOf(netProfit, net);
        markup = percentOf(netProfit, netCost);
    }
};
}

struct WU_PrognozaMarzyPozycji : Group {
    static constexpr auto procedure = "WU_PrognozaMarzyPozycji";
    COLUMN(ref,     position);
    COLUMN(ref,     company);
    COLUMN(ref,     article);
    COLUMN(Text<1>, direction);
    COLUMN(decimal, factor);
    COLUMN(decimal, quantity);  // storage units
    COLUMN(Text<6>, mode);
    COLUMN(date,    day);
    COLUMN(Text<1>, valuation);
    COLUMN(decimal, packagingIssued);
    COLUMN(int32,   registration);
    COLUMN(ref,     delivery);
    COLUMN(decimal, gross);  // of the whole position
    COLUMN(decimal, net);
    COLUMN(Text<6>, withdrawal);
    COLUMN(bool,    ofOrder);
    COLUMN(bool,    checkOnly);
};
