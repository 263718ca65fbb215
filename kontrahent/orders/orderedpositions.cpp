#include "kontrahent/orders/orderedpositions.hpp"
#include "kontrahent/orders/filter.hpp"
#include "platform/kadris/withheld.hpp"
#include "platform/services/articlerights.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/orderrights.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/values/pictures.hpp"
#include "platform/values/wholeunits.hpp"
#include <cmath>
#include <fmt/format.h>

std::string OrderedPositions::quantityText(decimal quantity)
{
    const std::string shown = format(toValue(quantity), isWhole(toPlaces(quantity, 4)) ? "@n-16_`0" : "@n-16_`4");
    return shown.substr(std::min(shown.find_first_not_of(' '), shown.size()));
}

OrderedPositions::OrderedPositions(WINDOWMANAGER& manager, Use given)
    : Component(manager), article(ART.ID_ARTYKULU), window(manager), use(std::move(given)),
      Rows(window, PZAV, columns(),
           {.sorts = sorts(),
            .filter =
                sqlText("A.TRYBREJESTRACJI<>{} and A.ID_ARTYKULU={} and A.ID_MAGAZYNU+0={}", Zamowienie::buffer, article, GLO::ID_MAGAZYNU),
            .row = {this, &OrderedPositions::fillRow},
            .layoutKey = use.layoutKey})
{
    using namespace Key;
    constexpr int byDueDate = 3;
    figures.name = CLIP(ART.NAZWA);
    figures.index = CLIP(ART.INDEKS_KATALOGOWY);
    Rows.key = Marked.id = PZAV.ID_POZYCJI_ZAMOWIENIA;
    Rows.emptyText = "Brak zamówień spełniających warunki filtrów";
    Rows.SetSort(byDueDate);
    Rows.onKey(Shift + F2, [this] { openOrder(false); });
    window.onKey(Ctrl + F8, {this, &OrderedPositions::dropCriteria});
    window.onKey(Ctrl + F9, {&Dates, &DateRangeFilter::clear});
    window.FirstField = &Rows;
    Dates.cutsOffOld = false;
}

void OrderedPositions::open()
{
    LADUJKOLEJKESTATUSOW();
    GLO::ID_ARTYKULU_WSKAZANEGO = article;
    Rows.setFilter(FILTRUPRAWTYLKOWGLISTZAZN("OKontr", 1), "permitted contractors");
    if (use.side) presetCriteria();
    applyCriteria();
    readArticle();
}

void OrderedPositions::prepare()
{
    Filter.on = !Rows.filter("criteria").empty();
    Filter.icon = Filter.on ? "filtryes" : "filtrno";
}

void OrderedPositions::close() { GLO::ID_ARTYKULU_WSKAZANEGO = 0; }

void OrderedPositions::refresh()
{
    readArticle();
    Dates.follow();
    Rows.reload();
}

void OrderedPositions::addMenuItems()
{
    POPUPCLASS& menu = Rows.Popup;
    Marked.addItems(menu);
    menu.separator();
    menu.add(Dates.FILTRCZASU, "Filtr zakresu dat");
    menu.add(Filter, "Filtr zamówienia");
    menu.add("Kasuj filtr", {}, "kasuj_filtry");
    addClearingItems(menu, 2);
    menu.separator();
}

void OrderedPositions::addShowingItems()
{
    Rows.Popup.add(
        "Pokaż zamówienie <Shift+F2>", [this] { openOrder(false); }, "pokaz2");
    Rows.Popup.add(
        "Eksport do Excela", [this] { EXPORTBROWSERTOEXCEL(Rows); }, "export");
}

void OrderedPositions::openOrder(bool toChange)
{
    constexpr int order = 2;  // among the host's kinds of documents
    if (Rows.empty() || (toChange && !mayChangeOrder(PZAV))) return;
    GLO::ID_ARTYKULU_WSKAZANEGO = article;
    GLO::KONTEKST = fmt::format("{},{},{}", int(toChange), order, std::int64_t(PZAV.ID_ZAMOWIENIA));
    ::post(Event::OpenDocument, GLO::WATEKAPP);
    GLO::KONTEKST = "";
}

// --- Rows

std::vector<Column> OrderedPositions::columns()
{
    constexpr auto amountPicture = "@n-14_`2";
    std::vector<Column> all{{.field = PZAV.ID_POZYCJI_ZAMOWIENIA, .picture = Column::iconOnly, .fixed = true},
                            {"Numer", PZAV.NUMER, "", 16},
                            {.header = "S", .field = PZAV.STAN_ZAM, .width = 2, .tip = "Stan zamówienia"},
                            {"Data", PZAV.DATA},
                            {"Termin realizacji", PZAV.DATA_REALIZACJI},
                            {"Zamówiono", PZAV.ZAMOWIONO, quantityPicture, 11},
                            {"Zrealizowano", PZAV.ZREALIZOWANO, quantityPicture, 11}};
    all.insert(all.end(), use.reservations.begin(), use.reservations.end());
    all.insert(all.end(), {{"Opis", PZAV.OPIS, "", 18},
                           {"Kontrahent", PZAV.KONTRAHENT, "", 24},
                           {"Nr zam. klienta", PZAV.NR_ZAMOWIENIA_KLIENTA, "", 16},
                           {"Priorytet", PZAV.PRIORYTET},
                           {"Cena netto", prices.net, amountPicture},
                           {"Wartość netto", prices.netValue, amountPicture},
                           {"Wartość brutto", prices.grossValue, amountPicture},
                           {"Waluta", PZAV.SYM_WAL},
                           {"Cena netto wal.", prices.currencyNet, amountPicture},
                           {"Wart. netto wal.", prices.currencyNetValue, amountPicture},
                           {"Wart. brutto wal.", prices.currencyGrossValue, amountPicture}});
    return all;
}

std::vector<SortOrder> OrderedPositions::sorts() const
{
    std::vector<SortOrder> all{{"wg daty wystawienia", {PZAV.DATA}},
                               {"wg numeru", {PZAV.NUMER}},
                               {"wg terminu realizacji", {PZAV.DATA_REALIZACJI}},
                               {"wg nr zam. klienta", {PZAV.NR_ZAMOWIENIA_KLIENTA}}};
    if (use.seesNames && use.sortsByName)
        all.push_back({.name = "wg kontrahenta", .fields = {PZAV.KONTRAHENT}, .locator = Locator::Begins, .marksWhileTyping = true});
    return all;
}

void OrderedPositions::fillRow(Row& row)
{
    for (Decimal<6>* quantity : {&PZAV.ZAMOWIONO, &PZAV.ZREALIZOWANO, &PZAV.ZAREZERWOWANO}) row[*quantity].shown = quantityText(*quantity);
    if (!use.seesNames) PZAV.KONTRAHENT = "*****";
    use.row(owner, row);
    prices = {};
    if (!maySeePrices(PZAV))
        return withhold(
            row, {prices.net, prices.netValue, prices.grossValue, prices.currencyNet, prices.currencyNetValue, prices.currencyGrossValue});
    for (auto [net, gross, currencyNet, currencyGross] : rows<decimal, decimal, decimal, decimal>(
             "select WARTOSC_NETTO, WARTOSC_BRUTTO, WARTOSC_NETTO_WAL, WARTOSC_BRUTTO_WAL from POZYCJA_ZAMOWIENIA_V"
             " where ID_POZYCJI_ZAMOWIENIA={}",
             PZAV.ID_POZYCJI_ZAMOWIENIA))
        prices = {PZAV.CENA_NETTO / PZAV.PRZELICZNIK, net, gross, PZAV.CENA_NETTO_WAL / PZAV.PRZELICZNIK, currencyNet, currencyGross};
}

void OrderedPositions::readArticle()
{
    const bool seesStock = may("ArtykOgladStanow", warehouseOfArticle(article));
    for (auto [inStock, due, wanted, held] : rows<decimal, decimal, decimal, decimal>(
             "select STAN, OD_DOSTAWCOW, DO_ODBIORCOW, ZAREZERWOWANO from ARTYKUL where ID_ARTYKULU={}", article))
        figures = {figures.name,      figures.index,        seesStock ? quantityText(inStock) : "",
                   quantityText(due), quantityText(wanted), quantityText(held)};
}

// --- Filters

void OrderedPositions::presetCriteria()
{
    std::vector<std::string> open;
    for (const OrderStateMark& state : Q_STATUSY)
        if (state.LITERA != "A" && state.LITERA != "Y" && state.LITERA != "Z") open.push_back(CLIP(state.LITERA));
    order_filter::choose(criteria, open);
    criteria.ZAMTYP = use.side;
    criteria.TRYBREZ = criteria.anyReserving;
}

void OrderedPositions::applyCriteria()
{
    criteria.ASORTYMENT = 0;  // every row is of the article
    Rows.setFilter(order_filter::conditionOnPositions(criteria), "criteria");
    criteria.ASORTYMENT = article;
}

void OrderedPositions::editCriteria()
{
    if (order_filter::edit(criteria, order_filter::Use::positionsOfArticle)) applyCriteria();
    owner.select(Rows);
}

void OrderedPositions::chooseSavedCriteria()
{
    if (order_filter::chooseSaved(criteria)) applyCriteria();
    owner.select(Rows);
}

void OrderedPositions::dropCriteria() { Rows.setFilter("", "criteria"); }

void OrderedPositions::dropFilters()
{
    dropCriteria();
    Dates.clear();
}

void OrderedPositions::addClearingItems(POPUPCLASS& menu, int level)
{
    menu.add(ClearAll, "Kasuj wszystkie filtry", level);
    menu.separator(level);
    menu.add("Kasuj filtr zamówienia <Ctrl+F8>", {this, &OrderedPositions::dropCriteria}, "", level);
    menu.add("Kasuj filtr zakresu dat <Ctrl+F9>", {&Dates, &DateRangeFilter::clear}, "", level);
}

void OrderedPositions::chooseWhatToClear()
{
    POPUPCLASS menu(owner);
    addClearingItems(menu, 1);
    menu.ASK(&ClearSome);
    owner.select(Rows);
}
