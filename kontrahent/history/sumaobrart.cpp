// Opening stock, receipts, issues and closing stock of articles in the common range of dates.
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/history/history.hpp"
#include "platform/kadris/view.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/warehouse/costs.hpp"
#include "platform/services/articlerights.hpp"
#include "platform/services/conditions.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/historia_magazynu.hpp"

namespace history {
namespace {

enum Scope : byte { listed, marked, oneArticle };

// One line of the summary: a quantity, its average price and its value.
class Figures {
public:
    struct Tips {
        const char *quantity, *price, *value;
    };
    Figures(Window& window, text caption, const Tips& tips)
        : Caption(window, caption), Quantity(window, "", quantity, quantityFigure(tips.quantity)),
          Price(window, "", price, moneyFigure(tips.price)), Value(window, "", value, moneyFigure(tips.value))
    {}
    void set(decimal pieces, decimal worth)
    {
        quantity = pieces;
        value = worth;
        price = ratio(value, quantity);
    }
    void addTo(Node& grid) { grid.parts.insert(grid.parts.end(), {Caption, Quantity, Price, Value}); }

    Decimal<4> quantity;
    Decimal<2> price, value;
    Label Caption;
    Entry Quantity, Price, Value;
};

class SumaObrArt final : public WINDOWMANAGER {
public:
    explicit SumaObrArt(byte mode) : WINDOWMANAGER("SumaObrArt", "Podsumowanie obrotów magazynowych"), scope(mode)
    {
        MarkedOnly.disabled = mode == listed;
        ListedOnly.hidden = MarkedOnly.hidden = mode == oneArticle;
        Node atCost = grid(4, stretch(), QuantityHeading, PriceHeading, ValueHeading), atSale = grid(4);
        const auto lacks = [all = warehousesOfArticles(MarkKind::turnoverArticles, article)](text right) {
            return !std::ranges::all_of(all, [=](ref each) { return may(right, each); });
        };
        const bool hidden = lacks("ArtykCenOZ"), stockHidden = lacks("ArtykOgladStanow");
        for (Figures* line : {&Opening, &Receipts, &Issues, &Closing}) {
            line->addTo(atCost);
            line->Price.hidden = line->Value.hidden = hidden;
        }
        for (Figures* line : {&Opening, &Closing})
            if (stockHidden) line->Caption.hidden = line->Quantity.hidden = line->Price.hidden = line->Value.hidden = true;
        PriceHeading.hidden = ValueHeading.hidden = Profit.hidden = Percent.hidden = hidden;
        Sales.addTo(atSale);
        layout(column(Period, row(ListedOnly, MarkedOnly, Services, stretch()), group("Wg cen zakupu", atCost),
                      group("Wg cen sprzedaży", column(atSale, row(stretch(), formOf(2, Profit, Percent)))), row(stretch(), Close)));
    }
private:
    void Open() override
    {
        WINDOWMANAGER::Open();
        compute();
    }

    static std::string conditionOf(text filter, text added)
    {
        VIEWMANAGER view(HIS);
        view.setFilter(filter);
        view.setSqlFilter(added);
        return view.condition();
    }

    std::string articles() const
    {
        Conditions all;
        if (scope == marked) all.add("A.ID_ARTYKULU in (" + markedSelect(MarkKind::turnoverArticles) + ")");
        else if (scope == listed && !CLIP(list.WARUNEK).empty()) all.add(conditionOf(list.WARUNEK, ""));
        else all.add("A.ID_ARTYKULU={}", article);
        return all.when(!withServices, "A.ID_ARTYKULU not in (select ID_ARTYKULU from ARTYKUL where RODZAJ='Usługa')").sql();
    }

    std::string movements() const
    {
        if (scope != listed) return articles() + " and A.DATA " + withinGlobalDates();
        return articles() + " and " + overMovements(conditionOf("", list.FILTR));
    }

    // Zeros after a failure would read as a result, so it is told.
    template <class... T> static std::tuple<T...> sums(const std::string& query)
    {
        const auto found = tryRows<T...>(query);
        if (found.failed) MSG_OSTRZEZENIE(FILEERRORMSG());
        return found.empty() ? std::tuple<T...>() : found[0];
    }

    void compute()
    {
        PleaseWait wait("Podsumowanie obrotów magazynowych", "Sumowanie obrotów .....");
        const auto [stock, worth] =
            sums<decimal, decimal>("select sum(STAN_NA_DZIEN), sum(WARTOSC_NA_DZIEN) from HISTORIA_MAGAZYNU_NA_DZIEN A"
                                   + sqlText(" where A.DATA<{} and ", GLO::DATA_OD) + articles());
        // An issue at purchase prices is worth its cost, which stays out of the sales where it may not be seen.
        const std::string unsold = Issues.Value.hidden ? "(RECEIPT or WYCENA='Z')" : "RECEIPT";
        const auto [received, receivedValue, issued, sold, soldFor, cost, gained] =
            sums<decimal, decimal, decimal, decimal, decimal, decimal, decimal>(
                "select sum(iif(RECEIPT, ILOSC2, 0)), sum(iif(RECEIPT, WARTOSC, 0)), sum(iif(RECEIPT, 0, ILOSC2)), sum(iif(" + unsold
                + ", 0, ILOSC2)), sum(iif(" + unsold + ", 0, WARTOSC)),"
                + sqlText(" sum(iif(RECEIPT and KOREKTA<>{}, 0, WARTOSC_ZAKUPU)),"
                          " sum(iif(RECEIPT and KOREKTA<>{}, 0, ZYSK)) from (select A.*, A.RODZAJ='P' collate binary as RECEIPT"
                          " from HISTORIA_MAGAZYNU A where ",
                          +warehouse::ofIssuedPrice, +warehouse::ofIssuedPrice)
                + movements() + ")");
        Opening.set(stock, worth);
        Receipts.set(received, receivedValue);
        Issues.set(issued, cost);
        Sales.set(sold, soldFor);
        Closing.set(stock + received - issued, Opening.value + Receipts.value - Issues.value);
        profit = gained;
        percent = ratio(profit, Issues.value) * 100;
    }

    const ref article = ART.ID_ARTYKULU;
    const PrintoutParameters list = PARAMETRYRPORTUG;  // taken at once: another window may describe its own list meanwhile
    byte scope, withServices = 1;
    std::string period = GLO::ZAKRESOPIS;
    Decimal<2> profit, percent;

    Label Period{*this, "", period, {.bold = true}};
    Radio ListedOnly{*this, "tylko pozycje wyświetlane", scope, listed, {.accepted = &SumaObrArt::compute}};
    Radio MarkedOnly{*this, "tylko pozycje zaznaczone", scope, marked, {.accepted = &SumaObrArt::compute}};
    Check Services{*this, "Sumuj &usługi", withServices, {.accepted = &SumaObrArt::compute}};
    Label QuantityHeading{*this, "Ilość"}, PriceHeading{*this, "Średnia cena"}, ValueHeading{*this, "Wartość"};
    Figures Opening{*this, "Stan początkowy", {"Ilość początkowa", "Cena początkowa", "Wartość początkowa"}};
    Figures Receipts{*this, "Przychody", {"Ilość przychodów", "Cena przychodów", "Wartość przychodów"}};
    Figures Issues{*this, "Rozchody", {"Ilość rozchodów", "Cena zakupu rozchodów", "Wartość zakupu rozchodów"}};
    Figures Closing{*this, "Stan końcowy", {"Ilość końcowa", "Cena końcowa", "Wartość końcowa"}};
    Figures Sales{*this, "Rozchody", {"Ilość sprzedana", "Cena sprzedaży", "Wartość sprzedaży"}};
    Entry Profit{*this, "Zysk", profit, moneyFigure()};
    Entry Percent{*this, "Zysk [%]", percent, figure("@n-10_`2")};
    Button Close{*this, command::close, &SumaObrArt::closes};
};

}
}

void SUMAOBRART(byte mode) { history::SumaObrArt{mode}.Run(); }
