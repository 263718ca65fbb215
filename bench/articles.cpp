// The list of articles over a warehouse of 50 000, from the key to the rows on the screen, beside the bare statements.
#include "kontrahent/articles.hpp"
#include "bench/timing.hpp"
#include "platform/desk/desk.hpp"
#include "platform/kadris/window.hpp"

namespace {

// Names do not follow ids, so that the order of the index is not that of the table. The category "Rzadkie" has ten articles.
Desk& warehouse()
{
    static Desk& desk = []() -> Desk& {
        static Desk made;
        Server& db = made.company.db;
        db.run("insert into KATEGORIA_ARTYKULU (ID_KATEGORII, ID_MAGAZYNU, NAZWA) values (900, 1, 'Rzadkie')");
        db.run("insert into KATEGORIA_ARTYKULU_TREE (ID_KATEGORII_TREE, ID_FIRMY, ID_MAGAZYNU, NAZWA, POZIOM, KOD_TREE, ROZWIN_ZWIN)"
               " values (900, 1, 1, 'Rzadkie', 1, '900', 1)");
        db.run("with recursive n(i) as (select 1 union all select i+1 from n where i<50000)"
               " insert into ARTYKUL (ID_MAGAZYNU, ID_KATEGORII, ID_KATEGORII_TREE, ID_CENY_DOM, ID_JEDNOSTKI, RODZAJ, NAZWA,"
               " INDEKS_KATALOGOWY, INDEKS_HANDLOWY, KOD_KRESKOWY, PLU, STAN, CENA_ZAKUPU_NETTO, OPIS)"
               " select 1, case i%5000 when 0 then 900 else 1 end, case i%5000 when 0 then 900 else 2 end, 1, 1, 'Towar',"
               " case i%3 when 0 then 'Śruba żelazna ' when 1 then 'Łożysko kulkowe ' else 'Papier ścierny ' end || (i*7919%50000),"
               " 'K-' || i, 'H' || i, '591' || (1000000000+i), 1000+i, i%7, i%100+0.5, 'Opis artykułu, jaki zwykle podaje jego producent'"
               " from n");
        db.run("insert into CENA_ARTYKULU (ID_CENY, ID_ARTYKULU, CENA_NETTO, CENA_BRUTTO)"
               " select c.ID_CENY, a.ID_ARTYKULU, 100, 123 from ARTYKUL a, CENA c where a.INDEKS_KATALOGOWY like 'K-%'");
        db.run("insert into KOD_KRESKOWY (KOD_KRESKOWY, ID_MAGAZYNU, ID_ARTYKULU)"
               " select KOD_KRESKOWY, 1, ID_ARTYKULU from ARTYKUL where INDEKS_KATALOGOWY like 'K-%'");
        return made;
    }();
    return desk;
}

void open(Desk& desk, text order = "nazwa")
{
    GLO::ID_KATEGORII = 0;
    desk.open(ARTYKUL_BRW);
    desk.pick("Sortuj wg", order);
}

void firstRows(benchmark::State& state)
{
    Desk& desk = warehouse();
    measure(
        state, [&] { desk.open(ARTYKUL_BRW); }, [&] { desk.key(Key::Esc); });
}
BENCHMARK(firstRows) TIMED;

void selectionFirstRows(benchmark::State& state, text context, text priceList)
{
    Desk& desk = warehouse();
    auto pick = [=] {
        GLO::KONTEKST = context;
        GLO::KONTEKST_ARTYKULU = priceList;
        GLOBALREQUEST = selectRecord;
        SUROWCE_BRW();
    };
    measure(
        state, [&] { desk.open(pick); }, [&] { desk.key(Key::Esc); });
}
BENCHMARK_CAPTURE(selectionFirstRows, all, "", "") TIMED;
BENCHMARK_CAPTURE(selectionFirstRows, priceList, "Artykuł dla kontrahenta", "2 and 0") TIMED;
BENCHMARK_CAPTURE(selectionFirstRows, fewOfTheKind, "Opakowanie", "") TIMED;

// The list opens under the criteria that the filter was left with.
void filteredFirstRows(benchmark::State& state, text criteria)
{
    Desk& desk = warehouse();
    USTAWFA("");
    USTAWFA("<GRUPA>" + std::string(criteria) + "</GRUPA>");
    measure(
        state, [&] { desk.open([] { SUROWCE_BRW(); }); }, [&] { desk.key(Key::Esc); });
    USTAWFA("");
}
BENCHMARK_CAPTURE(filteredFirstRows, name, "<NAZWA>śruba żelazna 123</NAZWA>") TIMED;
BENCHMARK_CAPTURE(filteredFirstRows, barcode, "<KOD_KRESKOWY>59110000300</KOD_KRESKOWY>") TIMED;
BENCHMARK_CAPTURE(filteredFirstRows, markup, "<ID_CENY>1</ID_CENY><NARZUT_CENY>10</NARZUT_CENY>") TIMED;

// The last character of `typed`.
void locatorKey(benchmark::State& state, text order, text typed)
{
    Desk& desk = warehouse();
    open(desk, order);
    desk.keys(typed.substr(0, typed.size() - 1));
    measure(
        state, [&] { desk.keys(typed.substr(typed.size() - 1)); }, [&] { desk.key(Key::Back); });
    desk.key(Key::Esc);
}
BENCHMARK_CAPTURE(locatorKey, name, "nazwa", "papier ścierny 3") TIMED;
BENCHMARK_CAPTURE(locatorKey, catalogueIndex, "nr katalogowy", "k-3") TIMED;
BENCHMARK_CAPTURE(locatorKey, plu, "nr PLU", "3000") TIMED;
BENCHMARK_CAPTURE(locatorKey, barcode, "kod kreskowy", "59110000300") TIMED;
BENCHMARK_CAPTURE(locatorKey, insideNameOften, "nazwa (intuicja)", "kulk") TIMED;
BENCHMARK_CAPTURE(locatorKey, insideNameSeldom, "nazwa (intuicja)", "zna 1234") TIMED;
BENCHMARK_CAPTURE(locatorKey, insideWholeNameNever, "nazwa cała (intuicja)", "kulx") TIMED;

void key(benchmark::State& state, int pressed, int back)
{
    Desk& desk = warehouse();
    open(desk);
    measure(
        state, [&] { desk.key(pressed); }, [&] { desk.key(back); });
    desk.key(Key::Esc);
}
BENCHMARK_CAPTURE(key, down, Key::Down, Key::Up) TIMED;
BENCHMARK_CAPTURE(key, end, Key::End, Key::Home) TIMED;
BENCHMARK_CAPTURE(key, onlyAvailable, Key::F7, Key::F7) TIMED;
BENCHMARK_CAPTURE(key, substitutes, Key::F4, Key::Ctrl + Key::F4) TIMED;
BENCHMARK_CAPTURE(key, markAll, Key::Plus, Key::Minus) TIMED;

void category(benchmark::State& state, text page, text name)
{
    Desk& desk = warehouse();
    open(desk);
    desk.press(page);
    desk.choose("Bateria prysznicowa", "R");
    desk.key(Key::Shift + Key::Tab);
    measure(
        state, [&] { desk.choose(name); }, [&] { desk.key(Key::Home); });
    desk.key(Key::Esc);
}
BENCHMARK_CAPTURE(category, flatSmall, "1) Kategorie", "Rzadkie") TIMED;
BENCHMARK_CAPTURE(category, branchSmall, "2) Kategorie wielopoziomowe", "Rzadkie") TIMED;
BENCHMARK_CAPTURE(category, branchLarge, "2) Kategorie wielopoziomowe", "Budowa") TIMED;

void scan(benchmark::State& state)
{
    Desk& desk = warehouse();
    open(desk);
    measure(
        state, [&] { desk.scan(sample::screwsBarcode); }, [&] { desk.key(Key::Home); });
    desk.key(Key::Esc);
}
BENCHMARK(scan) TIMED;

void searchAnywhere(benchmark::State& state)
{
    Desk& desk = warehouse();
    open(desk);
    auto type = [&] {
        desk.key(Key::Ctrl + Key::F9);
        desk.key(Key::F10);
        desk.keys("zna 1234");
    };
    type();
    measure(
        state, [&] { desk.key(Key::Enter); }, type);
    desk.key(Key::Esc);
    desk.key(Key::Esc);
}
BENCHMARK(searchAnywhere) TIMED;

void bare(benchmark::State& state, std::string condition)
{
    Server& db = warehouse().company.db;
    measure(
        state, [&] { db.run("select * from ARTYKUL where ID_MAGAZYNU=1 and " + condition + " order by NAZWA limit 45"); }, [] {});
}
BENCHMARK_CAPTURE(bare, firstRows, "1=1") TIMED;
BENCHMARK_CAPTURE(bare, name, "NAZWA>='papier ścierny 3'") TIMED;
BENCHMARK_CAPTURE(bare, insideNameSeldom, "NAZWA like '%zna 1234%'") TIMED;

void bareAnywhere(benchmark::State& state)
{
    Server& db = warehouse().company.db;
    std::string sql = "select ID_ARTYKULU from ARTYKUL where ID_MAGAZYNU=1 and (NAZWA like '%zna 1234%'";
    for (std::string column : {"NAZWA2", "INDEKS_KATALOGOWY", "INDEKS_HANDLOWY", "UWAGI", "OPIS"})
        sql += " or " + column + " like '%zna 1234%'";
    measure(
        state, [&] { db.run(sql + ") order by ID_ARTYKULU"); }, [] {});
}
BENCHMARK(bareAnywhere) TIMED;

}
