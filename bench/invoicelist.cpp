// The list of commercial documents on the large company: a page in every order, at every node of its tree.
#include "bench/largedesk.hpp"
#include "bench/treepages.hpp"
#include "dokument/commercial.hpp"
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
}

void everyNode(benchmark::State& state, text order)
{
    Desk& desk = deskFor(state);
    static const bool varied = (addVariety(desk.company.db), true);
    benchmark::DoNotOptimize(varied);
    desk.open(DOKUMENT_HANDLOWY_BRW);
    desk.pick("Sortuj wg", order);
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

}
