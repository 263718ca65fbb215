// The margin that an order promises, position by position.
#include "dokument/analyses/margincolumns.hpp"
#include "dokument/orders.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/procedures/orders/margin.hpp"
#include "platform/services/vestran/messages.hpp"
#include "platform/services/vestran/rights.hpp"
#include "platform/services/vestran/sql.hpp"
#include "platform/tables/pozycja_zamowienia_v.hpp"
#include <map>

namespace {

constexpr auto amountPicture = "@n-14_`2", percentPicture = "@n-9_`2";

class MarginForecast final : public WINDOWMANAGER {
public:
    MarginForecast(ref order, ref position, text filter)
        : WINDOWMANAGER("PrognozaMarzyZamowienia", "Specyfikacja marży zamówienia"), order(order), position(position)
    {
        help("mag_zam.htm");
        Rows.setFilter(replaced(filter, "POZZV:", "PZAMV3:"), "caller's");
        Rows.emptyText = "Brak pozycji";
        FirstField = &Rows;
        layout(column(Heading, Rows, Message, row(Margin, Profit, NetProfit, GrossProfit, stretch(), Close)));
    }
private:
    byte Init() override
    {
        if (!permitted("ArtykCenOZ", "Brak uprawnień na oglądanie cen zakupu oraz narzutów i marż!")) return notifyLevel;
        const auto found = records<orders::Margin>("call WU_PrognozaMarzyZamowienia({},{})", order, GLO::ID_FIRMY);
        if (found.failed) return refuse(FILEERRORMSG());
        for (const orders::Margin& each : found) forecast[each.position] = each;
        for (auto [warehouse, basis] :
             rows<ref, Text<6>>("select ID_MAGAZYNU, OBLICZANIE_WG_CEN from ZAMOWIENIE where ID_ZAMOWIENIA={}", order)) {
            if (POBIERZUPRAWNIENIE("ArtykCenOZ", warehouse)) sum(basis == "Netto");
            else hideCosts();
        }
        return WINDOWMANAGER::Init();
    }

    void Open() override
    {
        WINDOWMANAGER::Open();
        if (position > 0) Rows.locate(position);
    }

    void Reset() override { message = forecast[Rows.id()].message; }

    void sum(bool byNet)
    {
        decimal sale = 0, purchase = 0;
        for (auto [listed] : rows<ref>(Rows.selectOf("A.ID_POZYCJI_ZAMOWIENIA"))) {
            const orders::Margin& each = forecast[listed];
            sale += byNet ? each.net : each.gross;
            purchase += byNet ? each.netCost : each.grossCost;
            netProfit = netProfit + each.netProfit;
            grossProfit = grossProfit + each.grossProfit;
        }
        margin = sale == 0 ? 0 : (sale - purchase) / sale * 100;
    }

    void hideCosts()
    {
        for (auto& [id, each] : forecast) each.netCost = each.grossCost = each.margin = each.markup = each.netProfit = each.grossProfit = 0;
    }

    void fillRow(Row& row)
    {
        constexpr int32 red = rgb(255, 0, 0), darkRed = rgb(172, 0, 0), white = rgb(255, 255, 255);
        const auto warn = [&](const Field& figure, int32 selected) {
            Cell& cell = row[figure];
            std::tie(cell.colour, cell.selectedColour, cell.selectedBackground) = std::tuple(red, white, selected);
        };
        shown = forecast[PZAMV3.ID_POZYCJI_ZAMOWIENIA];
        if (shown.netCost == 0 || shown.grossCost == 0)
            for (decimal* cost : {&shown.netCost, &shown.grossCost}) warn(*cost, red);
        for (decimal* gain : {&shown.margin, &shown.markup, &shown.netProfit, &shown.grossProfit})
            if (*gain <= 0) warn(*gain, darkRed);
    }

    std::vector<Column> columns()
    {
        std::vector<Column> all = marginColumns(shown, "Marża %", "Narzut %");
        all.push_back({.header = "Informacja", .field = shown.message, .width = 40, .hidden = true});
        return all;
    }

    ref order, position;
    std::map<ref, orders::Margin> forecast;
    orders::Margin shown;
    std::string message;
    Decimal<2> margin, netProfit, grossProfit;

    Label Heading{*this, "Specyfikacja marży i narzutu zamówienia", {.bold = true}};
    Browse Rows{*this, PZAMV3, columns(), {.range = {{PZAMV3.ID_ZAMOWIENIA, order}}, .row = &MarginForecast::fillRow}};
    Entry Message{*this, "", message, {.readOnly = true, .skipped = true, .tip = "Informacja", .width = 100}};
    Label Margin{*this, "Marża [%]", margin, {.bold = true, .picture = percentPicture}};
    Label Profit{*this, "Zysk"};
    Label NetProfit{*this, "Netto", netProfit, {.bold = true, .picture = amountPicture}};
    Label GrossProfit{*this, "Brutto", grossProfit, {.bold = true, .picture = amountPicture}};
    Button Close{*this, command::close, &MarginForecast::closes};
};

}

void PrognozaMarzyZamowienia(ref order, ref position, text filter) { MarginForecast(order, position, filter).Run(); }
