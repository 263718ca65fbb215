// The article's form, from the key in the list to the form on the screen and back.
#include "bench/largedesk.hpp"
#include "kontrahent/articles.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/settings.hpp"

namespace {

// The list stands on the article with the most positions.
Desk& atList(const benchmark::State& state)
{
    Desk& desk = deskFor(state);
    desk.company.db.execute("update ARTYKUL set ID_KATEGORII_TREE = null where ID_ARTYKULU = {}", large::busiestArticle);
    desk.open([] {
        USTAWPARAMKONF("u", "UnikArtIndeksHandl", "Nie");
        ARTYKUL_BRW();
    });
    desk.pick("Sortuj wg", "nazwa");
    desk.keys("Cement");
    desk.choose(isLarge(state) ? "Cement workowany" : "Cement portlandzki 25 kg", "Nazwa");
    return desk;
}

void opening(benchmark::State& state, int key)
{
    Desk& desk = atList(state);
    measure(
        state, [&] { desk.key(key); }, [&] { desk.press("Anuluj"); });
    desk.key(Key::Esc);
}
ON_BOTH(opening, Key::F2);
ON_BOTH(opening, Key::Insert);

void cancellingNew(benchmark::State& state)
{
    Desk& desk = atList(state);
    desk.key(Key::Insert);
    measure(
        state, [&] { desk.press("Anuluj"); }, [&] { desk.key(Key::Insert); });
    desk.press("Anuluj");
    desk.key(Key::Esc);
}
ON_BOTH(cancellingNew);

void saving(benchmark::State& state)
{
    Desk& desk = atList(state);
    int turn = 0;
    auto edit = [&] {
        desk.key(Key::F2);
        desk.type("Nazwa artykułu cd.", std::to_string(++turn));
        desk.type("Cena zakupu netto", std::to_string(10 + turn));
    };
    edit();
    measure(
        state, [&] { desk.key(Key::F10); }, edit);
    desk.press("Anuluj");
    desk.key(Key::Esc);
}
ON_BOTH(saving);

void groupChangeOfTenThousand(benchmark::State& state)
{
    Desk& desk = deskFor(state);
    int turn = 0;
    auto prepare = [&] {
        desk.open([] {
            ZAZNACZALLSQL(MarkKind::articles,
                          sqlText("select A.ID_ARTYKULU from ARTYKUL A where A.ID_ARTYKULU between {} and {}", large::firstArticle,
                                  large::firstArticle + 9999),
                          "A.ID_ARTYKULU");
            GrupowaZmianaArt(MarkKind::articles);
        });
        desk.press("Wyróżnik");
        desk.type("Nowa wartość: Wyróżnik", std::to_string(++turn));
    };
    prepare();
    measure(
        state, [&] { desk.key(Key::F10); }, prepare);
    desk.press("Rezygnuj");
}
ON_LARGE(groupChangeOfTenThousand);

}
