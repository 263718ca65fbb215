// The list of commercial documents on the large company: a page in every order, at every node of its tree.
#include "bench/largedesk.hpp"
#include "bench/treepages.hpp"
#include "dokument/commercial.hpp"
#include "dokument/frame/filters/criteria.hpp"
#include "platform/tables/globals.hpp"

namespace {

// One document in fifty is of another type, in a currency or in a chain of advances, so that no node is merely empty.
void addVariety(Server& db)
{
    const auto every = [&](int nth, int offset, const std::string& columns) {
        db.execute("update DOKUMENT_HANDLOWY set " + columns + " where ID_DOKUMENTU_HANDLOWEGO>={} and ID_DOKUMENTU_HANDLOWEGO%{}={}",
                   large::firstDocument, nth, offset);
    };
    every(200, 1, "DOK_WAL=1, DOK_WAL_KRAJOWY=1");
    every(200, 2, "ID_FZAL_ORG=ID_DOKUMENTU_HANDLOWEGO");
    every(200, 3, "DOK_KOREKTY=1, ID_TYPU=(select ID_TYPU from TYP_DOKUMENTU_HANDLOWEGO where SYGNATURA='FVk')");
    every(200, 4, "ID_TYPU=(select ID_TYPU from TYP_DOKUMENTU_HANDLOWEGO where SYGNATURA='PR')");
    every(200, 5, "TRYBREJESTRACJI=Registration::advance, ID_FZAL_ORG=ID_DOKUMENTU_HANDLOWEGO, ID_FZAL_OST=ID_DOKUMENTU_HANDLOWEGO");
}

Desk& openList(benchmark::State& state, text order = "numer")
{
    Desk& desk = deskFor(state);
    static const bool varied = (addVariety(desk.company.db), true);
    benchmark::DoNotOptimize(varied);
    desk.open(DOKUMENT_HANDLOWY_BRW);
    desk.pick("Sortuj wg", order);
    desk.choose("Wszystko", "Typy dokumentów");
    desk.key(Key::Tab);
    return desk;
}

void everyNode(benchmark::State& state, text order)
{
    Desk& desk = openList(state, order);
    measureEveryNode(state, desk, DOKHANDL_DRZEWKO, "Typy dokumentów");
    desk.key(Key::Esc);
}
ON_LARGE(everyNode, "numer");
ON_LARGE(everyNode, "data wystawienia");
ON_LARGE(everyNode, "kontrahent");
ON_LARGE(everyNode, "kwota");
ON_LARGE(everyNode, "płatnik");
ON_LARGE(everyNode, "wyróżnik");
ON_LARGE(everyNode, "kod kreskowy");
ON_LARGE(everyNode, "data otrzymania");
ON_LARGE(everyNode, "pracownik");

void nextPage(benchmark::State& state)
{
    Desk& desk = deskFor(state);
    desk.open(DOKUMENT_HANDLOWY_BRW);
    desk.choose("Wszystko", "Typy dokumentów");
    desk.key(Key::Tab);
    desk.key(Key::Ctrl + Key::Home);
    measure(
        state, [&] { desk.key(Key::PageDown); }, [] {});
    desk.key(Key::Esc);
}
ON_BOTH(nextPage);

void details(benchmark::State& state, text tab)
{
    Desk& desk = deskFor(state);
    desk.open(DOKUMENT_HANDLOWY_BRW);
    desk.press(tab);
    measure(
        state, [&] { desk.key(Key::F5); }, [] {});
    desk.key(Key::Esc);
}
ON_LARGE(details, "Dokumenty magazynowe");
ON_LARGE(details, "Pozycje");
ON_LARGE(details, "Zamówienia");
ON_LARGE(details, "Zapłaty");

// From F10 in the filter to the first page of the list.
void filter(benchmark::State& state, text criteria)
{
    Desk& desk = openList(state);
    const auto prepare = [&] {
        desk.key(Key::Ctrl + Key::F10);
        desk.key(Key::Ctrl + Key::Home);
        for (const std::string& one : split(criteria, ' '))
            Record(document_filter::GLOFH).field(one.substr(0, one.find('='))).set(one.substr(one.find('=') + 1));
        desk.key(Key::F8);
    };
    prepare();
    measure(
        state, [&] { desk.key(Key::F10); }, prepare);
    desk.key(Key::Esc);
    desk.key(Key::Ctrl + Key::F10);
    desk.key(Key::Esc);
}
ON_LARGE(filter, "STAN_TRANSAKCJI=2");
ON_LARGE(filter, "STAN_TRANSAKCJI=3");
ON_LARGE(filter, "ASORTYMENT=48514");
ON_LARGE(filter, "ASORTYMENT=16838");
ON_LARGE(filter, "KATEGORIA=2");
ON_LARGE(filter, "ODWROTNY=1");
ON_LARGE(filter, "MARZOWY=1");
ON_LARGE(filter, "DOK_ZABLOKOWANE=1");
ON_LARGE(filter, "DOKSER=1");
ON_LARGE(filter, "DOKSER=3");
ON_LARGE(filter, "ZALICZKOWY=3");
ON_LARGE(filter, "ZALICZKOWY=5");
ON_LARGE(filter, "ZALICZKOWY=8");
ON_LARGE(filter, "ZALICZKOWY=9");
ON_LARGE(filter, "ZALICZKOWY=11");
ON_LARGE(filter, "ID_MAGAZYNU=2");
ON_LARGE(filter, "NUMER_DOK=012345");
ON_LARGE(filter, "NUMER_ZAM=012345");
ON_LARGE(filter, "NUMER_ZAM=ZO");
ON_LARGE(filter, "UWAGI=pilne");
ON_LARGE(filter, "UWAGI_POZYCJI=pilne");
ON_LARGE(filter, "NR_SERII=pilne");
ON_LARGE(filter, "FLAGAKWOTA=1 KWOTAOD=1 KWOTADO=2");
ON_LARGE(filter, "ZAKRESOKRES=dowolny ZAKRESDATAOD=80000 ZAKRESDATADO=80030");
ON_LARGE(filter, "WPLYWOKRES=dowolny WPLYWDATAOD=80000 WPLYWDATADO=80030");
ON_LARGE(filter, "DATAVATOKRES=dowolny DATAVATOD=80000 DATAVATDO=80030");

// The first page of the big customer, of a month's purchases and of everything marked, in an order that they have no key for.
void narrowed(benchmark::State& state, text what)
{
    Desk& desk = openList(state, "kontrahent");
    if (what == "customer") {
        desk.keys("Generalny");
        desk.key(Key::Shift + Key::F7);
    } else if (what == "month") {
        GLO::ZAKRESPOS = 9;
        GLO::DATA_OD = TODAY() - 400;
        GLO::DATA_DO = TODAY() - 370;
        desk.key(Key::F5);
        desk.choose("Zakup", "Typy dokumentów");
        desk.key(Key::Tab);
    } else {
        desk.key(Key::Plus);
        desk.key(Key::Shift + Key::F5);
    }
    desk.pick("Sortuj wg", "kwota");
    measure(
        state, [&] { desk.key(Key::Ctrl + Key::Up); }, [] {});
    desk.key(Key::Ctrl + Key::F10);
    desk.key(Key::Esc);
}
ON_LARGE(narrowed, "customer");
ON_LARGE(narrowed, "month");
ON_LARGE(narrowed, "marked");

// The last key of a search for what few documents hold.
void search(benchmark::State& state, text order, text typed)
{
    Desk& desk = openList(state, order);
    desk.keys(typed.substr(0, typed.size() - 1));
    measure(
        state, [&] { desk.keys(typed.substr(typed.size() - 1)); }, [&] { desk.key(Key::Back); });
    while (desk.windows() > 0) desk.key(Key::Esc);
}
ON_LARGE(search, "numer (intuicja)", "012345");
ON_LARGE(search, "kontrahent (intuicja)", "12345");

void totalsOfEverything(benchmark::State& state, bool full)
{
    Desk& desk = openList(state);
    const auto sum = [&] { desk.key(Key::Ctrl + 'S'); };
    sum();
    const auto again = [&] {
        desk.key(Key::Esc);
        if (full) sum();
    };
    again();
    measure(
        state, [&] { full ? desk.press("pełne (w cenach zakupu i sprzedaży)") : sum(); }, again);
    while (desk.windows() > 0) desk.key(Key::Esc);
}
ON_LARGE(totalsOfEverything, false);
ON_LARGE(totalsOfEverything, true);

void markingAll(benchmark::State& state, int key, int back)
{
    Desk& desk = openList(state);
    desk.key(back);
    measure(
        state, [&] { desk.key(key); }, [&] { desk.key(back); });
    desk.key(Key::Minus);
    desk.key(Key::Esc);
}
ON_LARGE(markingAll, Key::Plus, Key::Minus);
ON_LARGE(markingAll, Key::Minus, Key::Plus);

void deferredPurchases(benchmark::State& state)
{
    Desk& desk = deskFor(state);
    measure(
        state, [&] { desk.open([] { MP_OdlozoneWCzasie(WarehouseOrCommercial::commercial); }); }, [&] { desk.key(Key::Esc); });
}
ON_LARGE(deferredPurchases);

}
