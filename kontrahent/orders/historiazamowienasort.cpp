// The orders of an article: a row for each position.
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/orders/orderedpositions.hpp"
#include "kontrahent/orders/totals.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/rights.hpp"
#include "platform/tables/artykul.hpp"
#include <utility>

namespace {

constexpr byte withoutEditing = 10;  // added to the kind

std::string titleFor(byte side)
{
    const bool service = startsWith(ART.RODZAJ, "U");
    if (side == OrderCriteria::fromCustomers)
        return (service ? "Planowane wykonanie usługi " : "Planowany odbiór asortymentu ") + CLIP(ART.NAZWA);
    if (side == OrderCriteria::toSuppliers)
        return (service ? "Planowane zapotrzebowanie dla " : "Planowane dostawy dla ") + CLIP(ART.NAZWA);
    return "Zamówienia dla asortymentu";
}

class OrdersOfArticle final : public WINDOWMANAGER {
public:
    explicit OrdersOfArticle(byte kind)
        : WINDOWMANAGER("HistoriaZamowienAsort", titleFor(kind % withoutEditing)), side(kind % withoutEditing), edits(kind < withoutEditing)
    {
        help("mag_zam.htm");
        Rows.onKey(Key::F2, &OrdersOfArticle::openOrder);
        Rows.Popup.add(Sum);
        Rows.Popup.separator();
        Listed.addMenuItems();
        if (edits) Rows.Popup.add("Popraw zamówienie <F2>", &OrdersOfArticle::openOrder, "popraw2");
        Listed.addShowingItems();
        Reserving.hidden = side == OrderCriteria::toSuppliers;
        layout(column(Listed, row(Listed.Sort, stretch(), Reserving, Listed.filters()), Rows, row(Listed.Marked, stretch(), Sum, Close)));
    }
private:
    void Reset() override
    {
        Rows.setFilter(onlyReserving ? "A.ZAREZERWOWANO>0" : "", "reserving");
        Sum.disabled = Rows.empty();
    }

    // An order is changed in a window of its own, which this one does not wait for.
    byte TakeEvent() override
    {
        if (event() == Event::Reload || (event() == Event::GainedFocus && std::exchange(orderOpened, false))) Listed.refresh();
        return WINDOWMANAGER::TakeEvent();
    }

    void sum()
    {
        SumaHistoriiZamowienAsort(Listed.article, Rows.condition(), Listed.Marked.count() > 0);
        select(Rows);
    }

    void openOrder()
    {
        Listed.openOrder(edits);
        orderOpened = edits;
    }

    const byte side;
    const bool edits;
    byte onlyReserving = 0;
    bool orderOpened = false;

    OrderedPositions Listed{*this,
                            {.side = side,
                             .marks = MarkKind::historyOrders,
                             .layoutKey = "HistoriaZamowienAsort",
                             .seesNames = !side || (side == OrderCriteria::fromCustomers ? may("OKontrO") : may("OKontrD")),
                             .sortsByName = true,
                             .reservations = {{"Zarezerwow.", PZAV.ZAREZERWOWANO, OrderedPositions::quantityPicture, 11}}}};
    Browse& Rows = Listed.Rows;
    Check Reserving{*this,
                    "Rezerwujące",
                    onlyReserving,
                    {.key = Key::F7, .skipped = true, .tip = "F7 Pozycje rezerwujące asortyment (Zarezerowano > 0)"}};
    Button Sum{*this, command::sum, &OrdersOfArticle::sum};
    Button Close{*this, command::close, &OrdersOfArticle::closes};
};

}

void HISTORIAZAMOWIENASORT(byte kind) { OrdersOfArticle(kind).Run(); }
