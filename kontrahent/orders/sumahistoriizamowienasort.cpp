#include "kontrahent/orders/totals.hpp"
#include "platform/common/dialogs/figures.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/orders/reservations.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/orderrights.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include <fmt/format.h>

namespace {

struct Figures {
    Decimal<4> quantity;
    Decimal<2> atPurchase, atOrder;
};

// A ratio with nothing to divide by changes nothing.
decimal ratio(decimal part, decimal whole) { return whole == 0 ? 1 : part / whole; }

class Totals final : public WINDOWMANAGER {
public:
    Totals(ref article, text condition, bool marked)
        : WINDOWMANAGER("SumaHistoriiZamowienAsort", "Podsumowanie pozycji zamówień"), article(article), condition(condition),
          ofMarked(marked)
    {
        help("mag_zam.htm");
        Marked.disabled = !marked;
        Table.line("Aktualny stan magazynu", {stock.quantity, stock.atPurchase, {}});
        Table.line("Ilość dostępna", {available.quantity, available.atPurchase, {}});
        Table.heading("DOSTAWCY: stan magazynu (+)");
        line("Zamówiono ogółem", bought);
        line("Pozostało do dostarczenia", coming);
        Table.heading("ODBIORCY: stan magazynu (-)");
        line("Zamówiono ogółem", sold);
        line("Pozostało do odbioru", leaving);
        line("Zarezerwowano", reserved);
        Table.line("Prognozowany stan końcowy magazynu", {forecast.quantity, forecast.atPurchase, forecast.atOrder}, true);
        layout(column(Heading, row(Filtered, Marked, stretch()), Table, row(stretch(), Close)));
    }
private:
    void Open() override
    {
        WINDOWMANAGER::Open();
        compute();
    }

    void line(text caption, Figures& figures) { Table.line(caption, {figures.quantity, figures.atPurchase, figures.atOrder}); }

    void compute()
    {
        stock = available = bought = coming = sold = leaving = reserved = forecast = {};
        const auto articles = rows<decimal, decimal, decimal, bool, ref>(
            "select STAN, STAN-ILOSC_EDYTOWANA-ZAREZERWOWANO, CENA_ZAKUPU_NETTO, RODZAJ like 'U%', ID_MAGAZYNU from ARTYKUL where ID_ARTYKULU={}",
            article);
        if (articles.empty()) return;
        const auto [inStock, free, price, service, warehouse] = articles[0];
        if (!sumOrders(price))
            return MSG_OSTRZEZENIE("Wystąpił błąd podczas wykonywania podsumowania stanów rezerwacji i zamówień!|" + FILEERRORMSG());
        stock = {inStock, inStock * price};
        available = {free, free * price};
        if (!service)
            forecast = {stock.quantity + coming.quantity - leaving.quantity, stock.atPurchase + coming.atPurchase - leaving.atPurchase,
                        stock.atPurchase * ratio(sold.atOrder, sold.atPurchase)
                            + (coming.atPurchase - leaving.atPurchase) * ratio(leaving.atOrder, leaving.atPurchase)};
        hideForbidden(warehouse);
    }

    // A discount lowers the price on the order, not what the goods have cost.
    bool sumOrders(decimal purchasePrice)
    {
        std::string sums;
        for (text quantity : {"A.ZAMOWIONO", "(A.ZAMOWIONO-A.ZREALIZOWANO)", "A.ZAREZERWOWANO"})
            sums += fmt::format(", total({0}), total(round({1}*{0},2)),"
                                " total(round(price_after_discounts(A.CENA_NETTO,A.NARZUT,0,2)*round({0}/A.PRZELICZNIK,4),2))",
                                quantity, sqlText("{}", purchasePrice));
        const std::string marked = "A.ID_POZYCJI_ZAMOWIENIA in (" + markedSelect(MarkKind::historyOrders) + ")";
        const auto found = runSql("select A.TYPNUM" + sums + " from POZYCJE_ZAMOWIEN_ARTYKULU_V A where " + (ofMarked ? marked : condition)
                                  + " group by A.TYPNUM");
        if (!found) return false;
        for (const auto& row : found->rows) {
            const auto figures = [&](std::size_t at) { return Figures{numberOf(row[at]), numberOf(row[at + 1]), numberOf(row[at + 2])}; };
            if (fromValue<int>(row[0]) == orders::toSupplier) std::tie(bought, coming) = std::pair(figures(1), figures(4));
            else std::tie(sold, leaving, reserved) = std::tuple(figures(1), figures(4), figures(7));
        }
        return true;
    }

    void hideForbidden(ref warehouse)
    {
        const auto withholdAll = [this](Figures& of) { Table.withhold({of.quantity, of.atPurchase, of.atOrder}); };
        if (!may("ArtykOgladStanow", warehouse))
            for (Figures* figures : {&stock, &available, &forecast}) withholdAll(*figures);
        if (!maySeeOrderPrices(orders::fromCustomer, warehouse))
            Table.withhold({sold.atOrder, leaving.atOrder, reserved.atOrder, forecast.atOrder});
        if (maySeeOrderPrices(orders::toSupplier, warehouse)) return;
        Table.withhold({bought.atOrder, coming.atOrder, forecast.atOrder});
        for (Figures* figures : {&stock, &available, &bought, &coming, &sold, &leaving, &reserved, &forecast})
            Table.withhold({figures->atPurchase});
    }

    const ref article;
    const std::string condition;
    byte ofMarked;
    Figures stock, available, bought, coming, sold, leaving, reserved, forecast;

    Label Heading{*this, "Podsumowanie pozycji zamówień dla wybranego asortymentu", {.bold = true}};
    Radio Filtered{*this, "tylko zamówienia &filtrowane", ofMarked, 0, {.accepted = &Totals::compute}};
    Radio Marked{*this, "tylko zamówienia &zaznaczone", ofMarked, 1, {.accepted = &Totals::compute}};
    FigureTable Table{*this, {{"Ilość", "@n-16_`4"}, {"Wartość wg cen\newid. zakupu"}, {"Wartość\nwg cen na zam."}}};
    Button Close{*this, "Zamknij", &Totals::closes, {.icon = "zamknij", .key = Key::Esc}};
};

}

void SumaHistoriiZamowienAsort(ref article, text condition, bool marked) { Totals(article, condition, marked).Run(); }
