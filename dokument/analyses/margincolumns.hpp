// What every list of margins shows of a position, be it of a document or of an order.
#pragma once
#include "platform/kadris/browse.hpp"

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
