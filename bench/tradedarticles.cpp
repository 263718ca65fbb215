// What narrows the lists of articles and contractors by their documents: many rows pass, few or none. The first page should take 50 ms
// (3 keys), and so should that of every other order.
#include "bench/largedesk.hpp"
#include "dokument/frame.hpp"
#include "dokument/warehouse.hpp"
#include "kontrahent/articles.hpp"
#include "platform/kadris/window.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "zelkorin/contractors.hpp"

namespace {

void firstRows(benchmark::State& state, Desk& desk, void (*list)())
{
    measure(
        state, [&] { desk.open(list); }, [&] { desk.key(Key::Esc); });
    desk.open(list);
    double slowest = 0;
    for (const std::string& order : std::vector<std::string>(desk.control("Sortuj wg").choices)) {
        const std::clock_t from = std::clock();
        desk.pick("Sortuj wg", order);
        slowest = std::max(slowest, 1000.0 * double(std::clock() - from) / CLOCKS_PER_SEC);
    }
    desk.pick("Sortuj wg", "nazwa");
    desk.key(Key::Esc);
    state.counters["slowest_order_ms"] = slowest;
}

void articles(benchmark::State& state, text criteria)
{
    Desk& desk = deskFor(state);
    USTAWFA("");
    USTAWFA("<GRUPA>" + std::string(criteria) + "</GRUPA>");
    firstRows(state, desk, ARTYKUL_BRW);
    USTAWFA("");
}
ON_LARGE(articles, "<BEZ_DOKUMENTOW>1</BEZ_DOKUMENTOW>");
ON_LARGE(articles, "<BEZ_DOKUMENTOW>2</BEZ_DOKUMENTOW>");
ON_LARGE(articles, "<BEZ_DOKUMENTOW>3</BEZ_DOKUMENTOW>");
ON_LARGE(articles, "<NR_SERII>A</NR_SERII>");
ON_LARGE(articles, "<DATA_WAZNOSCI>81000</DATA_WAZNOSCI>");
ON_LARGE(articles, "<NAZWA_KONTRAHENTA>Generalny</NAZWA_KONTRAHENTA><ID_KONTRAHENTA>1001</ID_KONTRAHENTA>");
ON_LARGE(articles, "<NAZWA_KONTRAHENTA>Nowy</NAZWA_KONTRAHENTA><ID_KONTRAHENTA>1002</ID_KONTRAHENTA>");

void contractors(benchmark::State& state, text withoutDocuments)
{
    Desk& desk = deskFor(state);
    USTAWFK("<GRUPA><BEZ_DOKUMENTOW>" + std::string(withoutDocuments) + "</BEZ_DOKUMENTOW></GRUPA>");
    firstRows(state, desk, [] { KONTRAHENT_BRW("", ""); });
    USTAWFK("");
}
ON_LARGE(contractors, "1");
ON_LARGE(contractors, "2");
ON_LARGE(contractors, "3");
ON_LARGE(contractors, "4");

// What the customer of an open issue has bought or ordered.
void turnover(benchmark::State& state, ref customer, int key)
{
    Desk& desk = deskFor(state);
    desk.open([=] {
        DOKMAG.ID_DOK_MAGAZYNOWEGO = 0;
        POZYCJE_DOKUMENTU_MAGAZYNOWEGO_BRW(FormMode::create, 0, {.type = "WZ", .contractor = customer});
    });
    desk.key(Key::Insert);
    measure(
        state, [&] { desk.key(key); }, [&] { desk.key(Key::Ctrl + Key::Shift + 'H'); });
    while (desk.windows() > 0) {
        desk.key(Key::Esc);
        if (desk.box()) desk.answer("", "Nie");
    }
}
ON_LARGE(turnover, large::bigCustomer, Key::Ctrl + Key::Alt + 'H');
ON_LARGE(turnover, large::newCustomer, Key::Ctrl + Key::Alt + 'H');
ON_LARGE(turnover, large::bigCustomer, Key::Ctrl + Key::Alt + 'G');

void pricePreview(benchmark::State& state, ref article, ref customer)
{
    Desk& desk = deskFor(state);
    const auto open = [=] {
        ChosenPrice price;
        GLOBALREQUEST = selectRecord;
        WYBIERZCENEARTYKULU(selectRecord, article, customer, price, "R", 1);
    };
    measure(
        state, [&] { desk.open(open); }, [&] { desk.key(Key::Esc); });
}
ON_LARGE(pricePreview, large::fastMover, large::newCustomer);
ON_LARGE(pricePreview, large::busiestArticle, large::bigCustomer);

}
