#include "platform/desk/desk.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/kadris/lists.hpp"
#include "platform/runtime/outside.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/cena_kategorii.hpp"
#include "platform/tables/jednostka.hpp"
#include "platform/tables/vax.hpp"
#include <fmt/format.h>
#include <fstream>
#include <gtest/gtest.h>

namespace {

constexpr ref firm = 77;
constexpr int32 kind = 104;
void unitList();

class UnitForm final : public WINDOWMANAGER {
public:
    UnitForm() : WINDOWMANAGER("Jednostki_Upd", "Jednostka miary") { edits(JED); }
private:
    void like()
    {
        auto own = JED.saveBuffer();
        GLOBALREQUEST = selectRecord;
        unitList();
        decimal factor = GLOBALRESPONSE == completed ? double(JED.PRZELICZNIK) : 0;
        JED.restoreBuffer(own);
        if (factor) JED.PRZELICZNIK = factor;
    }
    Entry Name{*this, "&Nazwa", JED.NAZWA, {.required = true}};
    Entry Factor{*this, "&Przelicznik", JED.PRZELICZNIK};
    Button Like{*this, "Jak inna", &UnitForm::like};
    FormButtons Buttons{*this};
};

class Units;
Units* opened = nullptr;

class Units final : public WINDOWMANAGER {
public:
    Units() : WINDOWMANAGER("Jednostki_Brw", "Jednostki miary")
    {
        opened = this;
        layout(column(row(Sort, stretch(), Marked), Rows, Buttons));
    }
    // Runs on the window's thread, as a handler would.
    std::function<void()> command;
    std::function<void()> atEachRow;
    void fill(Row& row)
    {
        EXECSQL("select NAZWA from ARTYKUL where ID_ARTYKULU={}", JED.ID_ARTYKULU);
        article = nextRow() ? std::string(VAX.P1) : "";
        if (JED.PRZELICZNIK == 0) row.colour = 255;
        if (atEachRow) atEachRow();
    }
    ref company = firm;
    std::string article;
    Browse Rows{
        *this,
        JED,
        {{"", JED.ID_JEDNOSTKI, Column::iconOnly}, {"Nazwa", JED.NAZWA}, {"Przelicznik", JED.PRZELICZNIK, "n6_`1"}, {"Artykuł", article}},
        {.sorts = {{"nazwa", {JED.NAZWA}},
                   {"przelicznik", {JED.PRZELICZNIK}},
                   {"artykuł", {JED.ID_ARTYKULU, JED.PRZELICZNIK}},
                   {"intuicja", {JED.NAZWA}, Locator::Contains}},
         .range = {{JED.ID_FIRMY, company}},
         .row = &Units::fill,
         .form = {askedByWindow, [] { UnitForm{}.Run(); }},
         .layoutKey = "Jednostki_Brw"}};
    SortBox Sort{*this, Rows};
    Marks Marked{*this, Rows, kind, "jednostek"};
    ListButtons Buttons{*this, Rows};
    byte TakeUnknownKey() override { return keyCode() == Key::F12 ? (command(), goOn) : goOn; }
};

void unitList() { Units{}.Run(); }

struct Bench {
    // Many rows share a factor, and every third has no article.
    explicit Bench(int count)
    {
        database().atomic([&] {
            for (int i = 0; i < count; ++i)
                database().execute("insert into JEDNOSTKA (ID_FIRMY, ID_ARTYKULU, NAZWA, PRZELICZNIK) values ({}, {}, {}, {})", firm,
                                   ref(i % 3), fmt::format("{} {:04}", i % 2 ? "żółć" : "Łopata", i), i % 7 * 0.1);
        });
        desk.open(unitList);
    }
    void inWindow(std::function<void(Units&)> work)
    {
        opened->command = [work = std::move(work)] { work(*opened); };  // outlives this call while a question waits
        desk.key(Key::F12);
    }
    std::vector<std::string> expected(text rest)
    {
        std::vector<std::string> names;
        for (auto [name] : database().select<std::string>("select NAZWA from JEDNOSTKA A where " + std::string(rest)))
            names.push_back(name);
        return names;
    }
    std::vector<std::string> walk(int key)
    {
        std::vector<std::string> names;
        while (names.empty() || names.back() != desk.selected("Nazwa")) {
            names.push_back(desk.selected("Nazwa"));
            desk.key(key);
        }
        return names;
    }
    Desk desk;
};

}

TEST(Browse, PagesMissAndRepeatNoRowInAnyOrderOrDirection)
{
    Bench b(160);
    struct {
        text sort;
        bool descending;
        text order;
    } cases[] = {
        {"nazwa", false, "NAZWA"},
        {"przelicznik", true, "PRZELICZNIK desc, ID_JEDNOSTKI desc"},
        {"artykuł", true, "ID_ARTYKULU desc, PRZELICZNIK desc, ID_JEDNOSTKI desc"},
        {"artykuł", false, "ID_ARTYKULU, PRZELICZNIK, ID_JEDNOSTKI"},
    };
    for (auto [sort, descending, order] : cases) {
        if (descending != opened->Rows.descending()) b.desk.key(Key::Ctrl + Key::Up);
        b.desk.pick("Sortuj wg", sort);
        auto all = b.expected("ID_FIRMY=77 order by " + std::string(order));
        b.desk.key(Key::Home);
        EXPECT_EQ(b.walk(Key::Down), all) << order;
        b.desk.key(Key::End);
        std::ranges::reverse(all);
        EXPECT_EQ(b.walk(Key::Up), all) << order;
    }
}

TEST(Browse, RareRowsThatTakeLongToFindAreCompleteInEveryOrderAndFollowEveryChange)
{
    Bench b(300);
    const std::string rare = "A.PRZELICZNIK=0.3 and (with recursive n(i) as (select 1 union all select i+1 from n where i<50000)"
                             " select max(i) from n)>0";
    b.inWindow([](Units& w) { w.Rows.locateWhere("A.NAZWA='żółć 0151'"); });
    b.inWindow([&](Units& w) { w.Rows.setFilter(rare); });
    EXPECT_EQ(b.desk.selected("Nazwa"), "żółć 0157") << "the next of them";
    const auto expectAll = [&](text order) {
        auto all = b.expected("ID_FIRMY=77 and PRZELICZNIK=0.3 order by " + std::string(order));
        b.desk.key(Key::Home);
        EXPECT_EQ(b.walk(Key::Down), all) << order;
        std::ranges::reverse(all);
        EXPECT_EQ(b.walk(Key::Up), all) << order;
    };
    expectAll("NAZWA");
    b.desk.pick("Sortuj wg", "artykuł");
    expectAll("ID_ARTYKULU, PRZELICZNIK, ID_JEDNOSTKI");
    database().execute("update JEDNOSTKA set PRZELICZNIK=0.3 where ID_FIRMY=77 and PRZELICZNIK=0 and ID_JEDNOSTKI%5=0");
    b.inWindow([](Units& w) { w.Rows.reload(); });
    expectAll("ID_ARTYKULU, PRZELICZNIK, ID_JEDNOSTKI");
}

TEST(Browse, ARowThatMovedSinceItWasReadCutsNoListShortWhoseRowsTakeLongToFind)
{
    Bench b(300);
    b.inWindow([](Units& w) {
        w.Rows.setFilter("(with recursive n(i) as (select 1 union all select i+1 from n where i<50000) select max(i) from n)>0");
    });
    b.desk.key(Key::Ctrl + Key::Home);
    auto all = b.expected("ID_FIRMY=77 order by NAZWA");
    const auto read = std::size_t(std::ranges::count(b.desk.rows("", {"Nazwa"}), '\n'));
    ASSERT_LT(read, all.size());
    database().execute("update JEDNOSTKA set NAZWA='żółć 9' where NAZWA={}", all[read - 1]);
    all.push_back("żółć 9");
    EXPECT_EQ(b.walk(Key::Down), all);
}

TEST(Browse, ManyRowsThatTakeLongToSortAreReadFromBothEndsAndAroundARow)
{
    Bench b(1);
    database().execute("with recursive n(i) as (select 1 union all select i+1 from n where i<10500)"
                       " insert into JEDNOSTKA (ID_FIRMY, ID_ARTYKULU, NAZWA, PRZELICZNIK)"
                       " select {}, nullif(i%3,0), printf('%05d', i*7919%10500), i%700*0.1 from n",
                       firm);
    b.inWindow([](Units& w) {
        w.Rows.setFilter("(with recursive n(i) as (select 1 union all select i+1 from n where i<50000) select max(i) from n)>0");
    });
    for (auto [sort, order] :
         {std::pair{"przelicznik", "PRZELICZNIK, ID_JEDNOSTKI"}, {"artykuł", "ID_ARTYKULU, PRZELICZNIK, ID_JEDNOSTKI"}}) {
        b.desk.pick("Sortuj wg", sort);
        const auto all = b.expected("ID_FIRMY=77 order by " + std::string(order));
        const auto expectFrom = [&](std::size_t place, int key) {
            constexpr int farther = 150;  // than a reading of the whole table goes
            for (int step = 0; step < farther && place < all.size(); ++step, place += key == Key::Down ? 1 : -1) {
                ASSERT_EQ(b.desk.selected("Nazwa"), all[place]) << sort << " " << place;
                b.desk.key(key);
            }
        };
        b.desk.key(Key::Ctrl + Key::Home);
        expectFrom(0, Key::Down);
        b.desk.key(Key::Ctrl + Key::End);
        expectFrom(all.size() - 1, Key::Up);
        for (int key : {Key::Up, Key::Down}) {
            b.inWindow([&](Units& w) { w.Rows.locateWhere("A.NAZWA='" + all[5000] + "'"); });
            expectFrom(5000, key);
        }
    }
    b.desk.pick("Sortuj wg", "przelicznik");
    b.desk.fill("Szukaj", "ata 0000");
    b.desk.key(Key::Tab);
    EXPECT_EQ(b.desk.selected("Nazwa"), "Łopata 0000");
}

TEST(Browse, AListHoldsOnlyAFewPagesAndKeepsItsRowThroughChanges)
{
    Bench b(3000);
    for (int i = 0; i < 150; ++i) b.desk.key(Key::PageDown);
    EXPECT_LE(split(b.desk.rows(), '\n').size(), 501u);
    std::string here = b.desk.selected("Nazwa");
    EXPECT_EQ(here, b.expected("ID_FIRMY=77 order by NAZWA")[150 * 15]);
    b.desk.clickHeader("Przelicznik");
    b.desk.clickHeader("Przelicznik");
    EXPECT_EQ(b.desk.selected("Nazwa"), here);
    b.inWindow([&](Units& w) {
        EXPECT_EQ(w.Rows.orderText(), "JED:ID_FIRMY,-JED:PRZELICZNIK,-JED:ID_JEDNOSTKI");
        EXPECT_EQ(JED.NAZWA, here) << "rows that ran SQL of their own left the highlighted one in the buffer";
        w.Rows.SetOrder(replaced(w.Rows.orderText(), "-JED:PRZELICZNIK", "-JED:NAZWA"));
        w.Rows.first();
    });
    EXPECT_EQ(b.desk.selected("Nazwa"), "żółć 2999");
    b.desk.key(Key::Esc);
    b.desk.open(unitList);
    EXPECT_EQ(b.desk.field("Sortuj wg"), "przelicznik");
    EXPECT_TRUE(opened->Rows.descending());
}

TEST(Browse, TheScrollbarReachesTheMiddleAndBothEndsWithoutReadingAll)
{
    Bench b(3000);
    const auto names = b.expected("ID_FIRMY=77 order by NAZWA");
    for (auto [way, place] :
         {std::pair{screen::wholeWay / 2, 1490u}, {screen::wholeWay, 2999u}, {screen::wholeWay / 4 * 3, 2235u}, {0, 0u}}) {
        b.desk.send({.gesture = screen::Gesture::Jump, .control = b.desk.window().focus, .row = 20, .value = way});
        EXPECT_EQ(b.desk.selected("Nazwa"), names[place]);
        EXPECT_LE(split(b.desk.rows(), '\n').size(), 501u);
    }
}

TEST(Browse, ConditionsAddUpAndTheirTextsServeOtherStatements)
{
    Bench b(40);
    auto shown = [&] { return split(b.desk.rows("", {"Nazwa"}) + "x", '\n').size() - 1; };
    auto expect = [&](text condition) {
        auto names = b.expected(std::string(condition) + " order by NAZWA, ID_JEDNOSTKI");
        EXPECT_EQ(shown(), names.size()) << condition;
        EXPECT_EQ(b.desk.selected("Nazwa").empty(), names.empty());
        b.inWindow([&](Units& w) { EXPECT_EQ(database().run(UPPER(w.Rows.statement())).rows.size(), names.size()) << condition; });
    };
    b.inWindow([](Units& w) {
        w.Rows.setFilter("sql(A.NAZWA like 'Żółć%')", "name");
        w.Rows.setFilter("JED:ID_ARTYKULU=0", "article");
        w.Rows.setFilter("JED:PRZELICZNIK>0.15 or JED:NAZWA='sql(JED:X)'", "factor");
    });
    expect("ID_FIRMY=77 and NAZWA like 'ż%' and ID_ARTYKULU is null and PRZELICZNIK>0.15");
    b.inWindow([](Units& w) { w.Rows.setFilter("", "article"); });
    expect("ID_FIRMY=77 and NAZWA like 'ż%' and PRZELICZNIK>0.15");
    b.inWindow([](Units& w) { w.Rows.setSqlFilter("+A.ID_ARTYKULU=2"); });
    expect("ID_FIRMY=77 and NAZWA like 'ż%' and PRZELICZNIK>0.15 and ID_ARTYKULU=2");
    b.inWindow([](Units& w) { w.Rows.setSqlFilter("A.ID_ARTYKULU=2"); });
    expect("ID_ARTYKULU=2");
    b.inWindow([](Units& w) { w.Rows.setSqlFilter("1=0"); });
    expect("1=0");
    EXPECT_FALSE(b.desk.enabled("Popraw"));
    EXPECT_TRUE(b.desk.enabled("Dodaj"));
}

TEST(Browse, Locators)
{
    Bench b(200);
    b.desk.keys("ŻÓŁĆ 015");
    EXPECT_EQ(b.desk.selected("Nazwa"), "żółć 0151");
    EXPECT_EQ(b.desk.field("Szukaj"), "ŻÓŁĆ 015");
    b.desk.key(Key::Down);
    b.desk.key(Key::Ctrl + Key::Up);
    b.desk.keys("łopata 01");
    EXPECT_EQ(b.desk.selected("Nazwa"), "Łopata 0198");
    b.desk.key(Key::F2);  // the next search begins anew
    b.desk.key(Key::Esc);
    b.desk.keys("łopata 000");
    EXPECT_EQ(b.desk.selected("Nazwa"), "Łopata 0008");
    b.desk.key(Key::Ctrl + Key::Up);

    b.desk.pick("Sortuj wg", "przelicznik");
    b.desk.keys("0,45");
    EXPECT_EQ(b.desk.focus(), "Szukaj");
    b.desk.key(Key::Enter);
    EXPECT_EQ(b.desk.selected("Przelicznik") + b.desk.focus(), "0,5lista");
    b.desk.keys(" ");
    EXPECT_EQ(ILEZAZNACZONYCH(kind), 1) << "the row found";

    b.desk.pick("Sortuj wg", "intuicja");
    b.desk.keys("ć 019");
    EXPECT_EQ(b.desk.rows("", {"Nazwa"}), "żółć 0191\nżółć 0193\nżółć 0195\nżółć 0197\nżółć 0199\n");
    b.desk.keys(" ");
    EXPECT_EQ(b.desk.selected("Nazwa"), "żółć 0191") << "a further word may follow";
    b.desk.key(Key::Back);
    b.desk.keys("%x");
    b.desk.answer("Brak rekordów spełniających warunek!");
    b.desk.key(Key::Back);
    EXPECT_EQ(b.desk.selected("Nazwa"), "żółć 0191");
}

TEST(Browse, NumbersAreFoundHoweverTheirHyphensAreTyped)
{
    Bench b(5);
    for (text name : {"Alfa 123-456-32-18", "Beta 5260250995"})
        database().execute("insert into JEDNOSTKA (ID_FIRMY, NAZWA) values ({}, {})", firm, name);
    b.desk.pick("Sortuj wg", "intuicja");
    for (auto [typed, found] : {std::pair{"1234563218", "Alfa 123-456-32-18\n"},
                                {"526-025-09-95", "Beta 5260250995\n"},
                                {" 526 025 09 95", "Beta 5260250995\n"}}) {
        b.desk.fill("Szukaj", typed);
        EXPECT_EQ(b.desk.rows("", {"Nazwa"}), found);
    }
    b.desk.fill("Szukaj", "");
    b.desk.key(Key::Tab);
    b.desk.keys("1234563218");
    EXPECT_EQ(b.desk.rows("", {"Nazwa"}), "Alfa 123-456-32-18\n");
}

TEST(Browse, TextThatFitsNoRowMarksTheFieldKeepsTheRowAndEnterTakesNothing)
{
    Bench b(40);
    auto marked = [&] { return b.desk.control("Szukaj").style.colour != noColour; };
    b.desk.keys("żółć 003x");
    EXPECT_EQ(b.desk.selected("Nazwa"), "żółć 0031");
    EXPECT_TRUE(marked());
    for (int key : {Key::Enter, Key::F2, Key::Delete}) b.desk.key(key);
    EXPECT_EQ(b.desk.title(), "Jednostki miary");
    b.desk.key(Key::Back);
    EXPECT_FALSE(marked());
    b.desk.key(Key::Enter);
    EXPECT_EQ(b.desk.title(), "Jednostka miary");
    b.desk.key(Key::Esc);

    b.desk.keys("nikt");
    b.desk.send({.gesture = screen::Gesture::SelectRow, .control = b.desk.window().focus, .row = 2, .column = 1});
    EXPECT_FALSE(marked()) << "a click means its row";
    const std::string clicked = b.desk.selected("Nazwa");

    b.desk.pick("Sortuj wg", "przelicznik");
    b.desk.type("Szukaj", "9");
    EXPECT_TRUE(marked());
    EXPECT_EQ(b.desk.selected("Nazwa"), clicked);
    b.desk.fill("Szukaj", "nikt");
    b.desk.key(Key::F2);
    b.desk.fill("Szukaj", "nikt inny");
    b.desk.press("Popraw");
    EXPECT_EQ(b.desk.title(), "Jednostki miary") << "a command is not for the row that was kept";
    b.desk.fill("Szukaj", "nikt");
    b.desk.key(Key::Insert);
    EXPECT_EQ(b.desk.title(), "Jednostka miary");
    b.desk.key(Key::Esc);
}

TEST(Browse, TypingAfterAnotherActionBeginsANewSearch)
{
    Bench b(40);
    b.desk.pick("Sortuj wg", "intuicja");
    b.desk.keys("003");
    b.desk.key(Key::F2);
    b.desk.key(Key::Esc);
    b.desk.keys("002");
    EXPECT_EQ(b.desk.field("Szukaj"), "002");
    b.desk.key(Key::Down);
    b.desk.key(Key::Back);
    b.desk.keys("1");
    EXPECT_EQ(b.desk.field("Szukaj"), "001") << "what is corrected goes on";
    b.desk.keys("x");
    EXPECT_TRUE(b.desk.control("Popraw").disabled);
}

TEST(Browse, AnOrderOfNumbersFindsNamesTooAndAValueLeftByTabOrTheMouseMovesTheList)
{
    Bench b(40);
    b.desk.pick("Sortuj wg", "przelicznik");
    b.desk.type("Szukaj", "0,45");
    EXPECT_EQ(b.desk.selected("Przelicznik") + b.desk.focus(), "0,5lista");
    b.desk.keys("0017");
    b.desk.keys(" x");
    b.desk.key(Key::Enter);
    EXPECT_EQ(b.desk.selected("Przelicznik") + b.desk.focus(), "0,5Szukaj");
    b.desk.fill("Szukaj", "ć 0017");
    b.desk.press("Popraw");
    EXPECT_EQ(b.desk.field("Nazwa"), "żółć 0017");
    b.desk.key(Key::Esc);
    b.desk.fill("Szukaj", "a 0012");
    b.desk.key(Key::F2);
    EXPECT_EQ(b.desk.field("Nazwa"), "Łopata 0012");
    b.desk.key(Key::Esc);
}

TEST(Browse, AClickedRowIsMeantWhateverWasTypedBefore)
{
    Bench b(40);
    for (text order : {"przelicznik", "nazwa", "intuicja"}) {
        b.desk.pick("Sortuj wg", order);
        b.desk.key(Key::End);
        b.desk.fill("Szukaj", same(order, "przelicznik") ? "0,3" : "Łopata 003");
        std::string clicked = b.desk.rows("", {"Nazwa"});
        clicked = clicked.substr(0, clicked.find('\n'));
        b.desk.choose(clicked);
        EXPECT_EQ(b.desk.selected("Nazwa"), clicked) << order;
        b.desk.key(Key::F2);
        EXPECT_EQ(b.desk.field("Nazwa"), clicked) << order;
        b.desk.key(Key::Esc);
    }
}

TEST(Browse, MarksCoverTheWholeFilteredSet)
{
    Bench b(300);
    b.desk.key(Key::Space);
    EXPECT_EQ(b.desk.iconOf("Łopata 0000", "") + b.desk.iconOf("Łopata 0002", "") + b.desk.selected("Nazwa"), "boxonboxoffŁopata 0002");
    b.inWindow([](Units& w) { w.Rows.setFilter("A.ID_ARTYKULU=1"); });
    b.desk.key(Key::Plus);
    EXPECT_TRUE(b.desk.has("Ilość zaznaczonych jednostek: 101"));
    b.inWindow([](Units& w) { w.Rows.setFilter(""); });
    b.desk.key(Key::Multiply);
    EXPECT_EQ(ILEZAZNACZONYCH(kind), 199);
    b.desk.key(Key::Shift + Key::F5);
    EXPECT_EQ(b.desk.rows().find("Łopata 0000"), std::string::npos);
    b.desk.picture("list");
    b.desk.key(Key::Minus);
    b.desk.key(Key::Home);
    EXPECT_EQ(b.desk.selected("Nazwa"), "Łopata 0000");
}

TEST(Browse, MarkingALongListCanBeStoppedAndThenLeavesNoMarks)
{
    Bench b(300);
    database().execute(
        "insert into JEDNOSTKA (ID_FIRMY, NAZWA, PRZELICZNIK) select A.ID_FIRMY, A.NAZWA||B.NAZWA, 1 from JEDNOSTKA A, JEDNOSTKA B");
    b.desk.key(Key::Space);
    for (text answer : {"Nie", "Tak"}) {
        b.inWindow([](Units& w) {
            start([worker = THREAD(), list = topWindowOf(THREAD())] {
                while (topWindowOf(worker) == list) withoutTurn([] {});
                report({.gesture = screen::Gesture::CloseBox, .window = topWindowOf(worker)});
            });
            w.Marked.markAll();
        });
        b.desk.answer("Czy chcesz przerwać proces zaznaczania?", answer);
        EXPECT_EQ(ILEZAZNACZONYCH(kind),
                  same(answer, "Nie") ? database().value<int>("select count(*) from JEDNOSTKA where ID_FIRMY={}", firm) : 0);
    }
}

TEST(Browse, RowsThatOnlyShareTheKeyOfAListAreNotInIt)
{
    Desk desk;
    desk.run([] {
        CENK.ID_KATEGORII = one<ref>("select min(ID_KATEGORII) from CENA_KATEGORII");
        ref category = CENK.ID_KATEGORII;
        VIEWMANAGER markups(CENK, {{CENK.ID_KATEGORII, category}});
        markups.key = CENK.ID_CENY;
        markups.SetOrder("CENK:NARZUT");
        int rows = 0;
        markups.each([&] { return ++rows, true; });
        EXPECT_EQ(rows, one<int>("select count(*) from CENA_KATEGORII where ID_KATEGORII={}", category));
    });
}

TEST(Browse, AWalkCanBeBrokenOffAndLeavesTheListOnItsRow)
{
    Bench b(300);
    b.desk.choose("Łopata 0100");
    b.desk.key(Key::Plus);
    int seen = 0;
    b.inWindow([&](Units& w) {
        bool all = w.Marked.walk("Operacja", [&](ref id) {
            JED.read(id);
            if (++seen == 50) report({.gesture = screen::Gesture::CloseBox, .window = topWindowOf(THREAD())});
            return Marks::Step::done;
        });
        EXPECT_EQ(w.Marked.count(), 200);  // for another time
        if (!all && confirmed("Odznaczyć?")) w.Marked.clear();
    });
    b.desk.answer("Odznaczyć?", "Tak");
    EXPECT_EQ(seen, 100);
    EXPECT_EQ(ILEZAZNACZONYCH(kind), 0);
    EXPECT_EQ(b.desk.selected("Nazwa"), "Łopata 0100");
}

TEST(Browse, ASavedRowStaysHighlightedAlsoWhereAFilterHidesIt)
{
    Bench b(4);
    b.inWindow([](Units& w) { w.Rows.setFilter("A.PRZELICZNIK<>7"); });
    const std::string before = b.desk.rows("Nazwa", {"Nazwa"});
    b.desk.key(Key::Insert);
    b.desk.type("Nazwa", "karton");
    b.desk.type("Przelicznik", "7");
    b.desk.key(Key::F10);
    EXPECT_EQ(b.desk.selected("Nazwa"), "karton");
    b.inWindow([](Units& w) { w.Rows.reload(); });
    EXPECT_EQ(b.desk.selected("Nazwa"), "karton");
    b.desk.key(Key::Home);
    b.inWindow([](Units& w) { w.Rows.reload(); });
    EXPECT_EQ(b.desk.rows("Nazwa", {"Nazwa"}), before);

    const std::string changed = b.desk.selected("Nazwa");
    b.desk.key(Key::F2);
    b.desk.type("Przelicznik", "7");
    b.desk.key(Key::F10);
    EXPECT_EQ(b.desk.selected("Nazwa"), changed);
}

TEST(Browse, ADeletedRowIsToldBeforeACommandTakesItsNeighbour)
{
    Bench b(4);
    const std::string meant = b.desk.selected("Nazwa");
    b.desk.company.db.execute("delete from JEDNOSTKA where NAZWA={}", meant);
    bool there = true;
    b.inWindow([&](Units& w) { there = w.Rows.stillThere(); });
    b.desk.answer("Mógł zostać usunięty przez innego użytkownika.");
    EXPECT_FALSE(there);
    EXPECT_NE(b.desk.selected("Nazwa"), meant);
}

TEST(Browse, MarkedRowsThatAFilterHidesAreNamedBeforeACommandTakesThem)
{
    Bench b(4);
    const std::string marked = b.desk.selected("Nazwa");
    b.desk.key(Key::Shift + Key::Space);
    b.desk.pick("Sortuj wg", "intuicja");
    b.desk.keys("0003");
    b.inWindow([](Units& w) { EXPECT_TRUE(w.Marked.meant()) << "a search hides nothing"; });
    EXPECT_EQ(b.desk.question(), "");
    b.desk.pick("Sortuj wg", "nazwa");
    std::string results;
    for (text choice : {"Anuluj", "Tak", "Nie, odznacz je"}) {
        b.inWindow([&](Units& w) {
            w.Rows.setFilter(sqlText("A.NAZWA<>{}", marked));
            results += w.Marked.meant() ? "goes on with " : "stops with ";
            results += std::to_string(w.Marked.count()) + ", ";
        });
        b.desk.answer(marked, choice);
    }
    EXPECT_EQ(results, "stops with 1, goes on with 1, stops with 0, ");
}

TEST(Browse, MarksOfDeletedRowsGoAndTheHighlightedRowIsNotTakenInstead)
{
    Bench b(4);
    for (text left : {"goes on with 1", "stops with 0"}) {
        const std::string doomed = b.desk.selected("Nazwa");
        b.desk.key(Key::Space);
        if (left == "goes on with 1") b.desk.key(Key::Space);
        b.desk.company.db.execute("delete from JEDNOSTKA where NAZWA={}", doomed);
        std::string result;
        b.inWindow([&](Units& w) {
            result = w.Marked.meant() ? "goes on with " : "stops with ";
            result += std::to_string(w.Marked.count());
            w.Marked.clear();
        });
        b.desk.answer("zostały w międzyczasie usunięte: 1.");
        EXPECT_EQ(result, left);
    }
}

TEST(Browse, FormsAndPickersNestOverOneBuffer)
{
    Bench b(4);
    b.desk.key(Key::Insert);
    b.desk.type("Nazwa", "karton");
    b.desk.press("Jak inna");
    b.desk.choose("żółć 0003");
    b.desk.key(Key::F2);
    b.desk.type("Przelicznik", "12");
    b.desk.key(Key::F10);
    b.desk.key(Key::Enter);
    b.desk.key(Key::F10);
    EXPECT_EQ(b.desk.rows("", {"Nazwa", "Przelicznik"}),
              "karton | 12,0\nŁopata 0000 | 0,0\nŁopata 0002 | 0,2\nżółć 0001 | 0,1\nżółć 0003 | 12,0\n");
    EXPECT_EQ(b.desk.selected("Nazwa"), "karton");
    b.desk.menu("Usuń");
    b.desk.answer("usunąć", "Tak");
    EXPECT_EQ(b.desk.selected("Nazwa"), "Łopata 0000");
    database().execute("delete from JEDNOSTKA where NAZWA='Łopata 0000'");
    b.desk.key(Key::F2);
    b.desk.answer("Zapis nie istnieje");
}

TEST(Browse, AListChangesItsTableAndColumnsWhileOpen)
{
    Bench b(2);
    b.inWindow([](Units& w) {
        database().execute("create temp view INNE as select * from JEDNOSTKA where ID_ARTYKULU=1");
        w.Rows.setSource("INNE");
        w.Rows.setColumns({{"Inna", JED.NAZWA}});
    });
    EXPECT_EQ(b.desk.rows("Inna"), "żółć 0001\n");
    b.inWindow([](Units& w) {
        w.Rows.setSource("");
        w.Rows.setColumns({{"Ile", JED.PRZELICZNIK, "n4_`1"}, {"Co", JED.NAZWA}});
    });
    EXPECT_EQ(b.desk.rows("Co"), "0,0 | Łopata 0000\n0,1 | żółć 0001\n");
}

TEST(Browse, EditingInPlaceKeepsARefusedValueInTheEditor)
{
    Bench b(6);
    b.inWindow([](Units& w) {
        w.Rows.edit(
            JED.PRZELICZNIK, [&w] { return JED.PRZELICZNIK > 9 ? w.refuse("Za dużo") : JED.update(); }, true);
    });
    b.desk.keys("1");
    b.desk.key(Key::Enter);
    b.desk.keys("20");
    b.desk.key(Key::Down);
    b.desk.answer("Za dużo");
    EXPECT_EQ(b.desk.window().controls[std::size_t(b.desk.window().focus - 1)]->list->edited, "20");
    b.desk.keys("2");
    b.desk.key(Key::Down);
    b.desk.keys("3");
    b.desk.choose("żółć 0005");
    b.desk.keys("4");
    b.desk.key(Key::Esc);
    EXPECT_EQ(b.desk.rows("", {"Przelicznik"}), "1,0\n2,0\n3,0\n0,1\n0,3\n0,5\n");
}

TEST(Browse, WhatWasTypedForOneRowNeverReachesAnother)
{
    Bench b(700);
    b.inWindow([](Units& w) { w.Rows.edit(JED.PRZELICZNIK, [] { return JED.update(); }); });
    b.desk.keys("77");
    for (int page = 0; page < 6; ++page) b.desk.send({.gesture = screen::Gesture::More, .control = opened->Rows.number, .value = 100});
    EXPECT_NE(b.desk.selected("Nazwa"), "Łopata 0000") << "scrolling has taken the highlight along";
    EXPECT_FALSE(opened->Rows.editing());
}

TEST(Browse, AFailedReadingIsToldOnceAndShowsNoOldRows)
{
    Bench b(3);
    for (text condition : {"A.NIE_MA=1", "JED:NIE_MA=1"}) {
        b.inWindow([&](Units& w) { w.Rows.setFilter(condition); });
        b.desk.answer("NIE_MA");
        b.desk.key(Key::Down);
        EXPECT_EQ(b.desk.question() + b.desk.rows(), "");
        EXPECT_EQ(opened->Rows.list->emptyText, "Nie udało się odczytać listy");
        EXPECT_FALSE(b.desk.enabled("Usuń"));
        b.inWindow([](Units& w) { w.Rows.setFilter(""); });
        EXPECT_EQ(b.desk.selected("Nazwa"), "Łopata 0000");
    }
}

TEST(Browse, RowHandlersMayFailOrReloadWhileAPageIsRead)
{
    Bench b(200);
    opened->atEachRow = [] {
        if (JED.NAZWA != "Łopata 0100") return;
        opened->atEachRow = [] {
            if (JED.NAZWA == "Łopata 0198") throw std::runtime_error("zły wiersz");
        };
        opened->Rows.reload();
        EXPECT_FALSE(opened->Rows.empty());
    };
    for (int page = 0; page < 10 && !b.desk.box(); ++page) b.desk.key(Key::PageDown);
    b.desk.answer("zły wiersz");
    for (int key : {Key::PageDown, Key::Up}) b.desk.key(key);
    EXPECT_EQ(b.desk.question(), "");
    auto shown = split(b.desk.rows("", {"Nazwa"}), '\n'), all = b.expected("ID_FIRMY=77 order by NAZWA");
    shown.pop_back();
    EXPECT_GT(shown.size(), 50u);
    EXPECT_FALSE(std::ranges::search(all, shown).empty()) << "no row is missing or repeated";
}

TEST(Browse, AnyHeaderSortsAShortListUntilItsOwnOrderReturns)
{
    Bench b(3);
    b.inWindow([](Units& w) {
        w.Rows.setSorts({{"przelicznik", {JED.PRZELICZNIK}}});
        w.Rows.columns[0].header = "Id";
        w.Rows.sortByAnyHeader({JED.ID_JEDNOSTKI});
    });
    constexpr text own = "0,0\n0,1\n0,2\n", byName = "0,0\n0,2\n0,1\n", byNameBackwards = "0,1\n0,2\n0,0\n";
    const std::pair<text, text> clicks[] = {{"Nazwa", byName}, {"Id", byName}, {"Nazwa", byNameBackwards}, {"Artykuł", own}};
    for (auto [header, factors] : clicks) {
        b.desk.clickHeader(header);
        EXPECT_EQ(b.desk.rows("", {"Przelicznik"}), factors) << header;
    }
}

TEST(Browse, AWindowThatCannotKeepItsSettingsSaysSoOnceAndCloses)
{
    Bench b(3);
    b.desk.pick("Sortuj wg", "przelicznik");
    b.desk.key(Key::Ctrl + Key::Up);
    b.desk.send({.gesture = screen::Gesture::ColumnResized, .control = opened->Rows.number, .column = 1, .value = 9});
    for (text change : {"columns and order", "order alone"}) {
        database().run("pragma query_only=1");
        b.desk.key(Key::Esc);
        b.desk.answer("Nie zapisano ustawień okna.");
        ASSERT_EQ(b.desk.question() + b.desk.title(), "") << change;
        database().run("pragma query_only=0");
        b.desk.open(unitList);
        EXPECT_NE(b.desk.field("Sortuj wg"), "nazwa") << "kept for this session";
        b.desk.pick("Sortuj wg", "artykuł");
    }
}

TEST(Browse, ColumnsAreArrangedKeptAndExportedAsSeen)
{
    Bench b(1);
    database().execute("update JEDNOSTKA set NAZWA='=1+\"1\"', PRZELICZNIK=1234.5 where ID_FIRMY=77");
    opened->command = [] { KONFIGURACJA_KOLUMN(opened->Rows); };
    b.desk.key(Key::F12);
    b.desk.choose("Artykuł");
    b.desk.key(Key::Space);
    b.desk.choose("Przelicznik");
    b.desk.key(Key::Ctrl + Key::Up);
    b.desk.picture("columns");
    b.desk.key(Key::F10);
    b.desk.key(Key::Esc);
    b.desk.open(unitList);
    b.inWindow([](Units& w) { EXPORTBROWSERTOEXCEL(w.Rows, "PROBA"); });
    std::ifstream file(b.desk.opened.at(0));
    EXPECT_EQ(std::string(std::istreambuf_iterator<char>(file), {}),
              "\xEF\xBB\xBF\"Przelicznik\";\"Nazwa\"\r\n1234,5;\"'=1+\"\"1\"\"\"\r\n");
}

TEST(Tree, BranchesOpenAndCloseAndTheChoiceIsTold)
{
    Queue<TreeNode> nodes;
    for (auto [name, level] : {std::pair{"Wszystkie", 1}, {"Przychody", -2}, {"PZ", 3}, {"Rozchody", 2}, {"WZ", 3}}) {
        nodes.emplace_back().NAZWA = name;
        nodes.back().POZIOM = level;
    }
    std::string told;
    Desk desk;
    desk.open([&] {
        WINDOWMANAGER window("Drzewo", "Drzewo");
        Tree tree(window, nodes, [&] { told += tree.node()->NAZWA + " "; });
        window.Run();
    });
    EXPECT_EQ(desk.rows(), "Wszystkie\nPrzychody\nRozchody\nWZ\n");
    for (int key : {Key::Down, Key::Right, Key::Down, Key::Down, Key::Space}) desk.key(key);
    EXPECT_EQ(desk.rows(), "Wszystkie\nPrzychody\nPZ\nRozchody\n");
    EXPECT_EQ(told, "Przychody PZ Rozchody ");
}

TEST(MemoryList, IsSearchedByAllLettersTypedInARowUnlessABlankMarksItsRows)
{
    std::vector<std::string> rights{"Oglądanie", "Dodawanie", "Poprawianie", "Poprawianie zablokowanych", "Usuwanie"};
    std::string current;
    int granted = 0;
    Desk desk;
    auto open = [&](bool grants) {
        desk.open([&, grants] {
            WINDOWMANAGER window("Lista", "Lista");
            MemoryList list(window, rights, current, {{"Uprawnienie", current, "", 30}});
            if (grants) list.onKey(Key::Space, [&] { ++granted; });
            window.Run();
        });
    };
    open(false);
    for (auto [typed, found] : {std::pair{"usu", "Usuwanie"}, {"zablok", "Poprawianie zablokowanych"}, {"og", "Oglądanie"}}) {
        desk.keys(typed);
        EXPECT_EQ(desk.selected("Uprawnienie"), found);
        desk.key(Key::Home);
    }
    desk.keys("xyz");
    EXPECT_EQ(desk.selected("Uprawnienie"), "Oglądanie");
    desk.key(Key::Esc);
    open(true);
    desk.keys("usu ");
    EXPECT_EQ(desk.selected("Uprawnienie") + std::to_string(granted), "Oglądanie1");
}

namespace {
// Everything in its rows but the name is computed from the stock and from what the goods cost.
class Stock final : public WINDOWMANAGER {
public:
    Stock() : WINDOWMANAGER("Stany", "Stany") { layout(Rows); }
private:
    void fill(Row& row)
    {
        vat = ART.CENA_ZAKUPU_BRUTTO - ART.CENA_ZAKUPU_NETTO;
        Cell& name = row[ART.NAZWA];
        name.tip = fmt::format("Stan: {}", double(ART.STAN));
        name.icon = ART.STAN > 1 ? "jest" : "brak";
        name.background = ART.STAN > 1 ? 1 : 2;
        row.colour = ART.STAN > 1 ? 3 : 4;
        row.bold = ART.STAN > 1;
        row[ART.RODZAJ].icon = "towar";
    }
    Decimal<2> vat;
    Browse Rows{*this,
                ART,
                {{"Nazwa", ART.NAZWA}, {"Rodzaj", ART.RODZAJ}, {"VAT", vat}},
                {.filter = sqlText("A.ID_ARTYKULU={}", sample::cement), .row = &Stock::fill}};
};
}

TEST(Browse, NothingInARowTellsOfWhatTheUserMayNotSee)
{
    Desk desk;
    const auto look = [&] {
        desk.open([] { Stock{}.Run(); });
        const std::string name = desk.selected("Nazwa");
        const screen::Cell cell = desk.cell(name, "Nazwa");
        EXPECT_GT(desk.cell(name, "Rodzaj").icon, 0) << "it has nothing to do with the stock";
        std::string told =
            fmt::format("{}|{}|{}|{}|{}|{}", desk.selected("VAT"), cell.tip, cell.icon > 0, cell.colour, cell.background, cell.bold);
        desk.key(Key::Esc);
        return told;
    };
    desk.company.db.execute("update ARTYKUL set CENA_ZAKUPU_NETTO=100, CENA_ZAKUPU_BRUTTO=123, STAN=5 where ID_ARTYKULU={}",
                            sample::cement);
    EXPECT_EQ(look(), "23,00|Stan: 5|true|3|1|true");
    desk.loginAs(sample::guest);
    EXPECT_EQ(look(), "||false|-1|-1|false");
}
