#include "dokument/order_list/dialogs.hpp"
#include "platform/common/dialogs/figures.hpp"
#include "platform/procedures/orders/reservations.hpp"
#include "platform/services/conditions.hpp"
#include "platform/services/eachrow.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/orderrights.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/values/positionvalue.hpp"
#include <unordered_map>

namespace {

struct SummedQuantity {
    text caption, column;
    bool ofSuppliers;  // they reserve nothing
};
constexpr std::array quantities{SummedQuantity{"Zamówiono", "ZAMOWIONO", true}, SummedQuantity{"Zrealizowano", "ZREALIZOWANO", true},
                                SummedQuantity{"Do rezerwacji", "DO_REZERWACJI", false},
                                SummedQuantity{"Zarezerwowano", "ZAREZERWOWANO", false}};

struct Worth {
    Decimal<2> atPurchase, atOrder;
};
using Sums = std::array<Worth, quantities.size()>;

// Adds up the positions of one side. Most have been realized whole, so a quantity is often that of the one before it.
class Adding {
public:
    // `figures` are the net price, its surcharge, the units' factor and the quantities.
    void position(decimal purchasePrice, std::span<const decimal> figures)
    {
        decimal quantity = 0, atPurchase = 0, atOrder = 0;
        for (std::size_t at = 0; at < quantities.size(); ++at) {
            const decimal next = figures[3 + at];
            if (next != quantity) {
                quantity = next;
                atPurchase = toPlaces(purchasePrice * quantity, 2);
                atOrder = PositionValue({figures[0], figures[1], 0, 2, quantity, figures[2]}).value;
            }
            totals[at].first += atPurchase;
            totals[at].second += atOrder;
        }
    }
    void into(Sums& sums) const
    {
        for (std::size_t at = 0; at < sums.size(); ++at) sums[at] = {totals[at].first, totals[at].second};
    }
private:
    std::array<std::pair<decimal, decimal>, quantities.size()> totals{};
};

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
        if (!sum()) return MSG_OSTRZEZENIE("Wystąpił błąd podczas wykonywania podsumowania zamówień!|" + FILEERRORMSG());
        for (std::size_t at = 0; at < balance.size(); ++at)
            balance[at] = quantities[at].ofSuppliers
                              ? Worth{suppliers[at].atPurchase - customers[at].atPurchase, suppliers[at].atOrder - customers[at].atOrder}
                              : customers[at];
    }

    // Reads each position and each article once, which is several times quicker than SQL that looks up an article for each position.
    bool sum()
    {
        std::unordered_map<std::int64_t, decimal> purchasePrices;
        const auto keepPrice = [&](std::span<const decimal> row) { purchasePrices.emplace(std::int64_t(row[0]), toPlaces(row[1], 2)); };
        if (!eachRow("select ID_ARTYKULU, CENA_ZAKUPU_NETTO from ARTYKUL", keepPrice)) return false;

        Adding sold, bought;
        const auto add = [&](std::span<const decimal> row) {
            const auto price = purchasePrices.find(std::int64_t(row[1]));
            if (price != purchasePrices.end()) (row[0] == +orders::toSupplier ? bought : sold).position(price->second, row.subspan(2));
        };
        if (!eachRow(positions(), add)) return false;
        sold.into(customers);
        bought.into(suppliers);
        return true;
    }

    std::string positions() const
    {
        std::string select = "select pz.TYP, pz.ID_ARTYKULU, pz.CENA_NETTO, pz.NARZUT, pz.PRZELICZNIK";
        for (const SummedQuantity& quantity : quantities) select.append(", pz.").append(quantity.column);
        select += " from ZAMOWIENIE_V A cross join POZYCJA_ZAMOWIENIA pz on pz.ID_ZAMOWIENIA=A.ID_ZAMOWIENIA where "
                  + sqlText("A.ID_MAGAZYNU+0={}", GLO::ID_MAGAZYNU);
        if (!seesPurchases) select += sqlText(" and A.TYPNUM+0={}", +orders::fromCustomer);
        const std::string chosen = ofMarked ? "A.ID_ZAMOWIENIA in (" + markedSelect(MarkKind::orders) + ")" : readingAll(condition);
        return CLIP(chosen).empty() ? select : select + " and (" + chosen + ")";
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
