// The orders of an article: a row for each position.
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/orders/filter.hpp"
#include "kontrahent/orders/totals.hpp"
#include "platform/services/vestran/marks.hpp"
#include "platform/services/vestran/orderrights.hpp"
#include "platform/services/vestran/rights.hpp"
#include "platform/services/vestran/sql.hpp"
#include "platform/siblings/vestran/daterange.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/pozycje_zamowien_artykulu_v.hpp"
#include "platform/values/pictures.hpp"
#include <cmath>
#include <fmt/format.h>

namespace {

constexpr byte withoutEditing = 10;  // added to the kind
constexpr auto amountPicture = "@n-14_`2", quantityPicture = "@n-14_`4";
constexpr int byDueDate = 3;

std::string quantityText(decimal quantity)
{
    const std::string shown = format(toValue(quantity), toPlaces(quantity, 4) == std::round(quantity) ? "@n-16_`0" : "@n-16_`4");
    return shown.substr(std::min(shown.find_first_not_of(' '), shown.size()));
}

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
        using namespace Key;
        help("mag_zam.htm");
        Rows.key = Marked.id = PZAV.ID_POZYCJI_ZAMOWIENIA;
        Rows.emptyText = "Brak zamówień spełniających warunki filtrów";
        Rows.SetSort(byDueDate);
        Rows.onKey(F2, [this] { openOrder(edits); });
        Rows.onKey(Shift + F2, [this] { openOrder(false); });
        onKey(Ctrl + F8, &OrdersOfArticle::dropCriteria);
        onKey(Ctrl + F9, {&Dates, &DateRangeFilter::clear});
        Dates.cutsOffOld = false;
        Reserving.hidden = side == OrderCriteria::toSuppliers;
        FirstField = &Rows;
        layout(column(row(Name, Index, stretch()), row(Stock, Coming, Leaving, Reserved, stretch()),
                      row(Sort, stretch(), Reserving, Filter, SavedFilters, Dates, ClearAll, ClearSome, Refresh), Rows,
                      row(Marked, stretch(), Sum, Close)));
    }
private:
    void Open() override
    {
        WINDOWMANAGER::Open();
        LADUJKOLEJKESTATUSOW();
        GLO::ID_ARTYKULU_WSKAZANEGO = article;
        Rows.setFilter(FILTRUPRAWTYLKOWGLISTZAZN("OKontr", 1), "permitted contractors");
        if (side) presetCriteria();
        applyCriteria();
        readArticle();
        buildMenu();
    }

    void Reset() override
    {
        Rows.setFilter(onlyReserving ? "A.ZAREZERWOWANO>0" : "", "reserving");
        Filter.on = !Rows.filter("criteria").empty();
        Filter.icon = Filter.on ? "filtryes" : "filtrno";
        Sum.disabled = Rows.empty();
    }

    // An order is changed in a window of its own, which this one does not wait for.
    byte TakeEvent() override
    {
        if (event() == Event::Reload || (event() == Event::GainedFocus && orderOpened)) refresh();
        return WINDOWMANAGER::TakeEvent();
    }

    byte Kill() override
    {
        if (Opened) ODZNACZALLSQL(Marked.kind);
        GLO::ID_ARTYKULU_WSKAZANEGO = 0;
        return WINDOWMANAGER::Kill();
    }

    void buildMenu()
    {
        POPUPCLASS& menu = Rows.Popup;
        menu.clear();
        menu.add(Sum);
        menu.separator();
        Marked.addItems(menu);
        menu.separator();
        menu.add(Dates.FILTRCZASU, "Filtr zakresu dat");
        menu.add(Filter, "Filtr zamówienia");
        menu.add("Kasuj filtr", {}, "kasuj_filtry");
        addClearingItems(menu, 2);
        menu.separator();
        if (edits)
            menu.add(
                "Popraw zamówienie <F2>", [this] { openOrder(true); }, "popraw2");
        menu.add(
            "Pokaż zamówienie <Shift+F2>", [this] { openOrder(false); }, "pokaz2");
        menu.add(
            "Eksport do Excela", [this] { EXPORTBROWSERTOEXCEL(Rows); }, "export");
    }

    // --- Rows

    std::vector<Column> columns()
    {
        return {{.field = PZAV.ID_POZYCJI_ZAMOWIENIA, .picture = Column::iconOnly, .fixed = true},
                {"Numer", PZAV.NUMER, "", 16},
                {.header = "S", .field = PZAV.STAN_ZAM, .width = 2, .tip = "Stan zamówienia"},
                {"Data", PZAV.DATA},
                {"Termin realizacji", PZAV.DATA_REALIZACJI},
                {"Zamówiono", PZAV.ZAMOWIONO, quantityPicture, 11},
                {"Zrealizowano", PZAV.ZREALIZOWANO, quantityPicture, 11},
                {"Zarezerwow.", PZAV.ZAREZERWOWANO, quantityPicture, 11},
                {"Opis", PZAV.OPIS, "", 18},
                {"Kontrahent", PZAV.KONTRAHENT, "", 24},
                {"Nr zam. klienta", PZAV.NR_ZAMOWIENIA_KLIENTA, "", 16},
                {"Priorytet", PZAV.PRIORYTET},
                {"Cena netto", prices.net, amountPicture},
                {"Wartość netto", prices.netValue, amountPicture},
                {"Wartość brutto", prices.grossValue, amountPicture},
                {"Waluta", PZAV.SYM_WAL},
                {"Cena netto wal.", prices.currencyNet, amountPicture},
                {"Wart. netto wal.", prices.currencyNetValue, amountPicture},
                {"Wart. brutto wal.", prices.currencyGrossValue, amountPicture}};
    }

    std::vector<SortOrder> sorts() const
    {
        std::vector<SortOrder> all{{"wg daty wystawienia", {PZAV.DATA}},
                                   {"wg numeru", {PZAV.NUMER}},
                                   {"wg terminu realizacji", {PZAV.DATA_REALIZACJI}},
                                   {"wg nr zam. klienta", {PZAV.NR_ZAMOWIENIA_KLIENTA}}};
        if (seesNames)
            all.push_back({.name = "wg kontrahenta", .fields = {PZAV.KONTRAHENT}, .locator = Locator::Begins, .marksWhileTyping = true});
        return all;
    }

    void fillRow(Row& row)
    {
        for (Decimal<6>* quantity : {&PZAV.ZAMOWIONO, &PZAV.ZREALIZOWANO, &PZAV.ZAREZERWOWANO})
            row[*quantity].shown = quantityText(*quantity);
        if (!seesNames) PZAV.KONTRAHENT = "*****";
        prices = {};
        if (!maySeePrices(PZAV)) return;
        for (auto [net, gross, currencyNet, currencyGross] : rows<decimal, decimal, decimal, decimal>(
                 "select WARTOSC_NETTO, WARTOSC_BRUTTO, WARTOSC_NETTO_WAL, WARTOSC_BRUTTO_WAL from POZYCJA_ZAMOWIENIA_V"
                 " where ID_POZYCJI_ZAMOWIENIA={}",
                 PZAV.ID_POZYCJI_ZAMOWIENIA))
            prices = {PZAV.CENA_NETTO / PZAV.PRZELICZNIK, net, gross, PZAV.CENA_NETTO_WAL / PZAV.PRZELICZNIK, currencyNet, currencyGross};
    }

    void readArticle()
    {
        for (auto [inStock, due, wanted, held] : rows<decimal, decimal, decimal, decimal>(
                 "select STAN, OD_DOSTAWCOW, DO_ODBIORCOW, ZAREZERWOWANO from ARTYKUL where ID_ARTYKULU={}", article))
            figures = {quantityText(inStock), quantityText(due), quantityText(wanted), quantityText(held)};
    }

    void refresh()
    {
        orderOpened = false;
        readArticle();
        Dates.follow();
        Rows.reload();
    }

    // --- Filters

    void presetCriteria()
    {
        std::vector<std::string> open;
        for (const OrderStateMark& state : Q_STATUSY)
            if (state.LITERA != "A" && state.LITERA != "Y" && state.LITERA != "Z") open.push_back(CLIP(state.LITERA));
        order_filter::choose(criteria, open);
        criteria.ZAMTYP = side;
        criteria.TRYBREZ = criteria.anyReserving;
    }

    void applyCriteria()
    {
        criteria.ASORTYMENT = 0;  // every row is of the article
        Rows.setFilter(order_filter::conditionOnPositions(criteria), "criteria");
        criteria.ASORTYMENT = article;
    }

    void editCriteria()
    {
        if (order_filter::edit(criteria, order_filter::Use::positionsOfArticle)) applyCriteria();
        select(Rows);
    }

    void chooseSavedCriteria()
    {
        if (order_filter::chooseSaved(criteria)) applyCriteria();
        select(Rows);
    }

    void dropCriteria() { Rows.setFilter("", "criteria"); }

    void dropFilters()
    {
        dropCriteria();
        Dates.clear();
    }

    void addClearingItems(POPUPCLASS& menu, int level)
    {
        menu.add(ClearAll, "Kasuj wszystkie filtry", level);
        menu.separator(level);
        menu.add("Kasuj filtr zamówienia <Ctrl+F8>", &OrdersOfArticle::dropCriteria, "", level);
        menu.add("Kasuj filtr zakresu dat <Ctrl+F9>", {&Dates, &DateRangeFilter::clear}, "", level);
    }

    void chooseWhatToClear()
    {
        POPUPCLASS menu(*this);
        addClearingItems(menu, 1);
        menu.ASK(&ClearSome);
        select(Rows);
    }

    // --- Other windows

    void sum()
    {
        SumaHistoriiZamowienAsort(article, Rows.condition(), Marked.count() > 0);
        select(Rows);
    }

    void openOrder(bool toChange)
    {
        constexpr int order = 2;  // among the host's kinds of documents
        if (Rows.empty() || (toChange && !mayChangeOrder(PZAV))) return;
        orderOpened = toChange;
        GLO::ID_ARTYKULU_WSKAZANEGO = article;
        GLO::KONTEKST = fmt::format("{},{},{}", int(toChange), order, std::int64_t(PZAV.ID_ZAMOWIENIA));
        ::post(Event::OpenDocument, GLO::WATEKAPP);
        GLO::KONTEKST = "";
    }

    const byte side;
    const bool edits;
    const bool seesNames = !side || POBIERZUPRAWNIENIE(side == OrderCriteria::fromCustomers ? "OKontrO" : "OKontrD");
    const ref article = ART.ID_ARTYKULU;
    std::string name = CLIP(ART.NAZWA), index = CLIP(ART.INDEKS_KATALOGOWY);
    struct {
        std::string stock, coming, leaving, reserved;
    } figures;
    struct {
        Decimal<2> net, netValue, grossValue, currencyNet, currencyNetValue, currencyGrossValue;
    } prices;
    OrderCriteria criteria;
    byte onlyReserving = 0;
    bool orderOpened = false;

    Label Name{*this, "Nazwa asortymentu", name, {.bold = true}};
    Label Index{*this, "Indeks katalogowy", index, {.bold = true}};
    Label Stock{*this, "Stan magazynu", figures.stock};
    Label Coming{*this, "Dostawcy dostarczą", figures.coming};
    Label Leaving{*this, "Odbiorcy odbiorą", figures.leaving};
    Label Reserved{*this, "Zarezerwowano", figures.reserved};
    Browse Rows{*this,
                PZAV,
                columns(),
                {.sorts = sorts(),
                 .filter = sqlText("A.TRYBREJESTRACJI<3 and A.ID_ARTYKULU={} and A.ID_MAGAZYNU+0={}", article, GLO::ID_MAGAZYNU),
                 .row = &OrdersOfArticle::fillRow,
                 .layoutKey = "HistoriaZamowienAsort"}};
    SortBox Sort{*this, Rows};
    Marks Marked{*this, Rows, MarkKind::historyOrders, "pozycji"};
    DateRangeFilter Dates{*this, Rows, "A.DATA"};
    Check Reserving{*this,
                    "Rezerwujące",
                    onlyReserving,
                    {.key = Key::F7, .skipped = true, .tip = "F7 Pozycje rezerwujące asortyment (Zarezerowano > 0)"}};
    Button Filter{*this, command::filter, &OrdersOfArticle::editCriteria, {.tip = "F8 Filtr zamówień."}};
    Button SavedFilters{
        *this, command::savedFilters, &OrdersOfArticle::chooseSavedCriteria, {.tip = "Shift+F8 Lista zapisanych filtrów zamówień"}};
    Button ClearAll{*this, command::clearFilters, &OrdersOfArticle::dropFilters, {.tip = "Ctrl+F10 Kasuj wszystkie filtry."}};
    Button ClearSome{
        *this, "", &OrdersOfArticle::chooseWhatToClear, {.icon = "rozwin2", .skipped = true, .tip = "Kasuj filtry wariantowo."}};
    Button Refresh{*this, command::refresh, &OrdersOfArticle::refresh};
    Button Sum{*this, command::sum, &OrdersOfArticle::sum};
    Button Close{*this, command::close, &OrdersOfArticle::closes};
};

}

void HISTORIAZAMOWIENASORT(byte kind) { OrdersOfArticle(kind).Run(); }
