// The margin that an order promises, position by position.
#include "dokument/analyses/margincolumns.hpp"
#include "dokument/orders.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/procedures/orders/margin.hpp"
#include "platform/services/command.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/orderrights.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/pozycja_zamowienia_v.hpp"
#include <map>

namespace {

class MarginForecast final : public WINDOWMANAGER {
public:
    MarginForecast(ref order, ref position, text filter)
        : WINDOWMANAGER("PrognozaMarzyZamowienia", "Specyfikacja marży zamówienia"), order(order), position(position)
    {
        help("mag_zam.htm");
        Rows.setFilter(replaced(filter, "POZZV:", "PZAMV3:"), "caller's");
        Rows.emptyText = "Brak pozycji";
        FirstField = &Rows;
        layout(column(Heading, Rows, Message, row(Totals, stretch(), Close)));
    }
private:
    byte Init() override
    {
        if (!maySomewhereOrWarned("ArtykCenOZ", "Brak uprawnień na oglądanie cen zakupu oraz narzutów i marż!")) return notifyLevel;
        for (const auto& [side, warehouse] : rows<byte, ref>("select TYP, ID_MAGAZYNU from ZAMOWIENIE where ID_ZAMOWIENIA={}", order))
            if (!maySeeOrderPrices(side, warehouse))
                return refuse(withMissingRight("Brak uprawnień na oglądanie cen sprzedaży!", "ArtykCenSprz"));
        const auto found = tryRecords<orders::Margin>("call WU_PrognozaMarzyZamowienia({},{})", order, GLO::ID_FIRMY);
        if (found.failed) return refuse(FILEERRORMSG());
        for (const orders::Margin& each : found) forecast[each.position] = each;
        for (auto [warehouse, basis] :
             rows<ref, Text<6>>("select ID_MAGAZYNU, OBLICZANIE_WG_CEN from ZAMOWIENIE where ID_ZAMOWIENIA={}", order)) {
            withheld = !may("ArtykCenOZ", warehouse);
            if (withheld) Totals.hide();
            else sum(basis == "Netto");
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
        for (auto [listed] : rows<ref>(Rows.selectOf("A.ID_POZYCJI_ZAMOWIENIA"))) Totals.add(forecast[listed], !byNet);
    }

    void fillRow(Row& row)
    {
        shown = forecast[PZAMV3.ID_POZYCJI_ZAMOWIENIA];
        if (withheld) withholdCosts(row, shown);
        else warnOfLosses(row, shown);
    }

    std::vector<Column> columns()
    {
        std::vector<Column> all = marginColumns(shown, "Marża %", "Narzut %");
        all.push_back({.header = "Informacja", .field = shown.message, .width = 40, .hidden = true});
        return all;
    }

    ref order, position;
    bool withheld = false;
    std::map<ref, orders::Margin> forecast;
    orders::Margin shown;
    std::string message;

    Label Heading{*this, "Specyfikacja marży i narzutu zamówienia", {.bold = true}};
    Browse Rows{*this, PZAMV3, columns(), {.range = {{PZAMV3.ID_ZAMOWIENIA, order}}, .row = &MarginForecast::fillRow}};
    Entry Message{*this, "", message, {.readOnly = true, .skipped = true, .tip = "Informacja", .width = 100}};
    MarginTotals Totals{*this};
    Button Close{*this, command::close, &MarginForecast::closes};
};

}

void PrognozaMarzyZamowienia(ref order, ref position, text filter) { MarginForecast(order, position, filter).Run(); }
