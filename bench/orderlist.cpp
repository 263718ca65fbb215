// The list of orders on the large company: a page in every order at every node of its tree, its tabs, and an article's orders.
#include "bench/largedesk.hpp"
#include "bench/treepages.hpp"
#include "dokument/orders.hpp"
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/orders.hpp"
#include "platform/tables/artykul.hpp"
#include <utility>

namespace {

constexpr auto root = "Wszystko w głównym rejestrze", tree = "Rejestry zamówień";

// One order in twenty is urgent, can wait, or is closed, cancelled or in the buffer, so that few nodes are merely empty.
Desk& variedDesk(benchmark::State& state)
{
    Desk& desk = deskFor(state);
    static bool varied = false;
    if (std::exchange(varied, true)) return desk;
    for (int offset = 0;
         std::string columns : {"PRIORYTET_ZAMOWIENIA=1", "PRIORYTET_ZAMOWIENIA=3", "STATUS_ZAM='Y', TRYBREJESTRACJI=Zamowienie::closed",
                                "STATUS_ZAM='A', TRYBREJESTRACJI=Zamowienie::cancelled", "TRYBREJESTRACJI=Zamowienie::buffer"})
        desk.company.db.execute("update ZAMOWIENIE set " + columns + " where ID_ZAMOWIENIA>={} and ID_ZAMOWIENIA/2%100={}",
                                large::firstDocument, ++offset);
    return desk;
}

void everyNode(benchmark::State& state, text order)
{
    Desk& desk = variedDesk(state);
    desk.open(ZAMOWIENIE_BRW);
    desk.pick("Sortuj wg", order);
    for (TreeNode& node : ZAM_DRZEWKO) node.POZIOM = std::abs(node.POZIOM);
    measureEveryNode(state, desk, ZAM_DRZEWKO, tree);
    desk.choose(root, tree);
    state.counters["rows_read"] = double(std::ranges::count(desk.rows("Termin realizacji"), '\n'));
    desk.key(Key::Esc);
}
ON_LARGE(everyNode, "data wystawienia");
ON_LARGE(everyNode, "numer");
ON_LARGE(everyNode, "termin realizacji");
ON_LARGE(everyNode, "nr zam. klienta");
ON_LARGE(everyNode, "kontrahent");
ON_LARGE(everyNode, "kwota");
ON_LARGE(everyNode, "kod kreskowy");
ON_LARGE(everyNode, "pracownik");

void details(benchmark::State& state, text tab)
{
    Desk& desk = variedDesk(state);
    desk.open(ZAMOWIENIE_BRW);
    desk.choose(root, tree);
    desk.press(tab);
    measure(
        state, [&] { desk.key(Key::F5); }, [] {});
    desk.key(Key::Esc);
}
ON_LARGE(details, "Pozycje");
ON_LARGE(details, "Realizacje");

void overdue(benchmark::State& state)
{
    Desk& desk = variedDesk(state);
    desk.open(ZAMOWIENIE_BRW);
    const auto press = [&] { desk.press("Zamówienia niezrealizowane po terminie realizacji."); };
    measure(state, press, press);
    desk.key(Key::Esc);
}
ON_LARGE(overdue);

void opening(benchmark::State& state, text window)
{
    Desk& desk = variedDesk(state);
    const auto open = [=] {
        ART.read(large::busiestArticle);
        if (window == "history") HISTORIAZAMOWIENASORT(1);
        else
            Zamowienie_wybierz(window == "uninvoiced" ? OrdersOffered::uninvoicedFromCustomers : OrdersOffered::openOfCustomer,
                               large::bigCustomer, sample::mainWarehouse);
    };
    const auto close = [&] {
        state.counters["rows_read"] = double(std::ranges::count(desk.rows(), '\n'));
        desk.key(Key::Esc);
    };
    measure(
        state, [&] { desk.open(open); }, close);
}
ON_LARGE(opening, "history");
ON_LARGE(opening, "uninvoiced");
ON_LARGE(opening, "open of a customer");

void choiceForRealization(benchmark::State& state, int readiness)
{
    Desk& desk = variedDesk(state);
    const auto open = [&] {
        desk.open([] {
            Zamowienie_Select(RealizedAs::issue, RealizationMode::chosen, {ref(), WarehouseOrCommercial::commercial}, large::bigCustomer);
        });
        desk.key(Key::Ctrl + Key::Shift + readiness);
    };
    measure(state, open, [&] { desk.key(Key::Esc); });
}
ON_LARGE(choiceForRealization, 'R');
ON_LARGE(choiceForRealization, 'G');

// The list's opening with these criteria of its filter.
void filtered(benchmark::State& state, text criteria)
{
    Desk& desk = variedDesk(state);
    for (const std::string& criterion : split(criteria, ' ')) Record(GLOFZ).field(split(criterion, '=')[0]).set(split(criterion, '=')[1]);
    if (GLOFZ.ASORTYMENT) GLOFZ.ASORTYMENT = large::busiestArticle;
    const auto close = [&] {
        state.counters["rows_read"] = double(std::ranges::count(desk.rows("Termin realizacji"), '\n'));
        desk.key(Key::Esc);
    };
    measure(
        state, [&] { desk.open(ZAMOWIENIE_BRW); }, close);
    clearOrderCriteria();
}
ON_LARGE(filtered, "ZAMTYP=0");
ON_LARGE(filtered, "STANZAM=C");
ON_LARGE(filtered, "FLAGADATARLZ=2");
ON_LARGE(filtered, "FLAGAPRZETERM=1");
ON_LARGE(filtered, "UWAGI=pilne");
ON_LARGE(filtered, "OPIS_POZYCJI=pilne");
ON_LARGE(filtered, "ASORTYMENT=1");
ON_LARGE(filtered, "KATEGORIA=1");
ON_LARGE(filtered, "NADOKONUMERZE=1 NUMERDOKMH=77/");
ON_LARGE(filtered, "NADOKONUMERZE=2 NUMERDOKMH=77/");
ON_LARGE(filtered, "DOKMAGBEZHANDL=1");
ON_LARGE(filtered, "FZALBEZKON=1");
ON_LARGE(filtered, "FZALNA100PROC=1");
ON_LARGE(filtered, "CZESCOWOGOTOWEDOREALIZ=1");
ON_LARGE(filtered, "CALEGOTOWEDOREALIZ=1");

void totals(benchmark::State& state, text ofOrders)
{
    Desk& desk = variedDesk(state);
    desk.open(ZAMOWIENIE_BRW);
    desk.choose(ofOrders, tree);
    measure(
        state, [&] { desk.key(Key::Ctrl + 'S'); }, [&] { desk.key(Key::Esc); });
    desk.choose(root, tree);
    desk.key(Key::Esc);
}
ON_LARGE(totals, "niezrealizowane");
ON_LARGE(totals, root);

void markingAll(benchmark::State& state)
{
    Desk& desk = variedDesk(state);
    desk.open(ZAMOWIENIE_BRW);
    measure(
        state, [&] { desk.key(Key::Plus); }, [&] { desk.key(Key::Minus); });
    desk.key(Key::Esc);
}
ON_LARGE(markingAll);

}
