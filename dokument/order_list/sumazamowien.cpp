#include "dokument/order_list/dialogs.hpp"
#include "platform/common/dialogs/figures.hpp"
#include "platform/procedures/orders/reservations.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/orderrights.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include <fmt/format.h>

namespace {

struct Quantity {
    text caption, column;
    bool ofSuppliers;  // they reserve nothing
};
constexpr std::array quantities{Quantity{"Zamówiono", "ZAMOWIONO", true}, Quantity{"Zrealizowano", "ZREALIZOWANO", true},
                                Quantity{"Do rezerwacji", "DO_REZERWACJI", false}, Quantity{"Zarezerwowano", "ZAREZERWOWANO", false}};

struct Worth {
    Decimal<2> atPurchase, atOrder;
};
using Sums = std::array<Worth, quantities.size()>;

class OrderTotals final : public WINDOWMANAGER {
public:
    OrderTotals(text condition, bool marked)
        : WINDOWMANAGER("SumaZamowien", "Podsumowanie zamówień"), condition(condition), ofMarked(marked)
    {
        help("mag_zam.htm");
        Marked.disabled = !marked;
        addLines("ODBIORCY: stan magazynu (-)", customers, true);
        addLines("DOSTAWCY: stan magazynu (+)", suppliers, false);
        addLines("SALDO", balance, true);
        if (!seesPurchases) Table.hideColumn(0);
        if (!maySeeOrderPrices(orders::fromCustomer, GLO::ID_MAGAZYNU)) Table.hideColumn(1);
        layout(column(Heading, row(Filtered, Marked, stretch()), Table, row(stretch(), Close)));
    }
private:
    byte Init() override
    {
        return mayOrWarned("PodglCen", "Podgląd cen jest wyłączony. Sumowanie nie może być wykonane.") ? WINDOWMANAGER::Init()
                                                                                                       : notifyLevel;
    }

    void Open() override
    {
        WINDOWMANAGER::Open();
        compute();
    }

    void addLines(text heading, Sums& sums, bool reserving)
    {
        Table.heading(heading);
        for (std::size_t at = 0; at < sums.size(); ++at)
            if (reserving || quantities[at].ofSuppliers) Table.line(quantities[at].caption, {sums[at].atPurchase, sums[at].atOrder});
    }

    void compute()
    {
        customers = suppliers = balance = {};
        if (!sum(orders::fromCustomer, customers) || (seesPurchases && !sum(orders::toSupplier, suppliers)))
            return MSG_OSTRZEZENIE("Wystąpił błąd podczas wykonywania podsumowania zamówień!|" + FILEERRORMSG());
        for (std::size_t at = 0; at < balance.size(); ++at)
            balance[at] = quantities[at].ofSuppliers
                              ? Worth{suppliers[at].atPurchase - customers[at].atPurchase, suppliers[at].atOrder - customers[at].atOrder}
                              : customers[at];
    }

    bool sum(orders::Side side, Sums& sums)
    {
        std::string columns;
        for (const Quantity& quantity : quantities)
            columns += fmt::format("{0}total(round(round(art.CENA_ZAKUPU_NETTO,2)*pz.{1},2)) filter (where pz.{1}<>0),"
                                   "total(round(price_after_discounts(pz.CENA_NETTO,pz.NARZUT,0,2)*round(pz.{1}/pz.PRZELICZNIK,4),2))"
                                   " filter (where pz.{1}<>0)",
                                   columns.empty() ? "" : ",", quantity.column);
        const std::string chosen = ofMarked ? "A.ID_ZAMOWIENIA in (" + markedSelect(MarkKind::orders) + ")" : condition;
        const auto found = runSql("select " + columns
                                  + " from ZAMOWIENIE_V A cross join POZYCJA_ZAMOWIENIA pz on pz.ID_ZAMOWIENIA=A.ID_ZAMOWIENIA"
                                    " cross join ARTYKUL art on art.ID_ARTYKULU=pz.ID_ARTYKULU where "
                                  + sqlText("A.TYPNUM+0={} and A.ID_MAGAZYNU+0={}", +side, GLO::ID_MAGAZYNU)
                                  + (CLIP(chosen).empty() ? "" : " and (" + chosen + ")"));
        if (!found) return false;
        for (const auto& row : found->rows)
            for (std::size_t at = 0; at < sums.size(); ++at) sums[at] = {numberOf(row[2 * at]), numberOf(row[2 * at + 1])};
        return true;
    }

    const std::string condition;
    const bool seesPurchases = maySeeOrderPrices(orders::toSupplier, GLO::ID_MAGAZYNU);
    byte ofMarked;
    Sums customers, suppliers, balance;

    Label Heading{*this, "Podsumowanie zamówień (wartości podano w netto)", {.bold = true}};
    Radio Filtered{*this, "tylko zamówienia &filtrowane", ofMarked, 0, {.accepted = &OrderTotals::compute}};
    Radio Marked{*this, "tylko zamówienia &zaznaczone", ofMarked, 1, {.accepted = &OrderTotals::compute}};
    FigureTable Table{*this, {{"wg cen zakupu"}, {"wg cen na zam."}}};
    Button Close{*this, "Zamknij", &OrderTotals::closes, {.icon = "zamknij", .key = Key::Esc}};
};

}

void SumaZamowien(text condition, bool marked) { OrderTotals(condition, marked).Run(); }
