// What every list of margins shows of a position, be it of a document or of an order.
#pragma once
#include "platform/kadris/browse.hpp"
#include "platform/kadris/withheld.hpp"
#include "platform/procedures/prices/margins.hpp"

template <class Margin> std::vector<Column> marginColumns(Margin& shown, const char* margin, const char* markup)
{
    constexpr auto amount = "@n-14_`2", percent = "@n-9_`2";
    return {{"Nazwa artykułu", shown.name, "", 26},
            {"Indeks katalogowy", shown.index, "", 16},
            {"Ilość", shown.quantity, "@n-14_`4", 11},
            {"Wartość netto", shown.net, amount},
            {"Wartość n. zakupu", shown.netCost, amount},
            {"Wartość brutto", shown.gross, amount},
            {"Wartość b. zakupu", shown.grossCost, amount},
            {margin, shown.margin, percent},
            {markup, shown.markup, percent},
            {"Zysk netto", shown.netProfit, amount, 11},
            {"Zysk brutto", shown.grossProfit, amount, 11}};
}

// A forecast shows in red a cost that is not known and whatever brings nothing.
template <class Margin> void warnOfLosses(Row& row, Margin& shown)
{
    const auto warn = [&](decimal& figure) {
        Cell& cell = row[figure];
        cell.colour = cell.selectedBackground = rgb(200, 0, 0);
        cell.selectedColour = rgb(255, 255, 255);
    };
    if (shown.netCost == 0 || shown.grossCost == 0)
        for (decimal* cost : {&shown.netCost, &shown.grossCost}) warn(*cost);
    for (decimal* gain : {&shown.margin, &shown.markup, &shown.netProfit, &shown.grossProfit})
        if (*gain <= 0) warn(*gain);
}

// From a user without the right to purchase prices there.
template <class Margin> void withholdCosts(Row& row, Margin& shown)
{
    withhold(row, {shown.netCost, shown.grossCost, shown.margin, shown.markup, shown.netProfit, shown.grossProfit});
}

// Margin and profit of all the positions listed.
class MarginTotals : public Component {
public:
    using Component::Component;
    Node place() override { return row(Margin, Profit, NetProfit, GrossProfit); }

    template <class Position> void add(const Position& each, bool byGross)
    {
        sale += byGross ? each.gross : each.net;
        purchase += byGross ? each.grossCost : each.netCost;
        netProfit = netProfit + each.netProfit;
        grossProfit = grossProfit + each.grossProfit;
        margin = prices::percentOf(sale - purchase, sale);
    }
    void hide()
    {
        for (Label* each : {&Margin, &Profit, &NetProfit, &GrossProfit}) each->hidden = true;
    }
private:
    decimal sale = 0, purchase = 0;
    Decimal<2> margin, netProfit, grossProfit;
    Label Margin{owner, "Marża [%]", margin, {.bold = true, .picture = "@n-9_`2"}};
    Label Profit{owner, "Zysk"};
    Label NetProfit{owner, "Netto", netProfit, {.bold = true, .picture = "@n-14_`2"}};
    Label GrossProfit{owner, "Brutto", grossProfit, {.bold = true, .picture = "@n-14_`2"}};
};
