#include "platform/desk/desk.hpp"
#include "platform/services/extensions/operations.hpp"
#include "platform/services/extensions/slots.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/sql.hpp"
#include <gtest/gtest.h>

namespace {

struct Nothing : Group {};
const Procedure telling{"SKONCZONE", +[](Server&, const Nothing&) -> Rows { throw Done("Policzono."); }};

struct Slots : testing::Test {
    ~Slots() noexcept override { SLOTY_KASUJZMIENNEGNIAZDA(code); }
    void define(text script) { desk.company.db.execute("insert into GNIAZDO (KOD, TRESC, AKTYWNE) values ({}, {}, 1)", code, script); }
    void run()
    {
        desk.open([this] { allowed = SLOTY_RUN(code, sample::cement, MarkKind::articles); });
    }
    std::string remarks(ref article) { return one<std::string>("select UWAGI from ARTYKUL where ID_ARTYKULU={}", article); }
    static constexpr text code = "XGAOAZ1";
    Desk desk;
    bool allowed = false;
};

}

TEST_F(Slots, UndefinedSlotAllows)
{
    run();
    EXPECT_TRUE(allowed);
    EXPECT_THROW(SLOTY_RUN("$Nazwa", 1, 1), std::logic_error);
}

TEST_F(Slots, VariablesAreLiteralsAndOnlyWritableOnesComeBack)
{
    define("update ARTYKUL set UWAGI=$Nazwa + ' $Cena;' where ID_ARTYKULU=$IdObiektu; -- it's done; $Nic\n"
           "select 5-$Cena as Cena, 'inna' as Nazwa, $Wspolna as Opis;");
    SLOTY_USTAWZMIENNA(code, "$Nazwa", "varchar(50)", "'; drop table ARTYKUL; --");
    SLOTY_USTAWZMIENNA(code, "$Cena", "decimal(14,4)", "-2.5", 1);
    SLOTY_USTAWZMIENNA(code, "$Opis", "varchar(50)", "", 1);
    SLOTY_USTAWZMIENNA("XGAOA", "$Wspolna", "varchar(5)", "x");
    run();
    EXPECT_TRUE(allowed) << desk.question();
    EXPECT_EQ(remarks(sample::cement), "'; drop table ARTYKUL; -- $Cena;");
    EXPECT_EQ(SLOTY_POBIERZZMIENNA(code, "$Cena") + SLOTY_POBIERZZMIENNA(code, "$Opis"), "7.5x");
    EXPECT_NE(SLOTY_POBIERZZMIENNA(code, "$Nazwa"), "inna");
}

TEST_F(Slots, RefusalUndoesTheScript)
{
    define("update ARTYKUL set UWAGI='x' where ID_ARTYKULU=$IdObiektu; select 0, 'Nie wolno' as KOMUNIKAT");
    run();
    desk.answer("Nie wolno");
    EXPECT_FALSE(allowed);
    EXPECT_NE(remarks(sample::cement), "x");
}

TEST_F(Slots, BrokenScriptRefuses)
{
    define("select $NieMa");
    run();
    desk.answer("Nieznana zmienna $NieMa");
    EXPECT_FALSE(allowed);
}

TEST_F(Slots, ScriptThatOnlyLooksWaitsForNobodyAndOneThatIsDoneMayTellSomething)
{
    define("select 1, 'Wolno' as KOMUNIKAT");
    Server other(desk.company.file());
    other.atomic([&] {
        other.execute("update ARTYKUL set UWAGI='inny' where ID_ARTYKULU={}", sample::cable);
        run();
        desk.answer("Wolno");
    });
    EXPECT_TRUE(allowed);

    desk.company.db.execute("update GNIAZDO set TRESC={}", "update ARTYKUL set UWAGI='x' where ID_ARTYKULU=$IdObiektu; call SKONCZONE()");
    run();
    desk.answer("Policzono.");
    EXPECT_TRUE(allowed);
    EXPECT_EQ(remarks(sample::cement), "x");
}

TEST_F(Slots, OperationRunsOnMarkedRowsElseOnTheCurrentOne)
{
    desk.company.db.execute("insert into OPERACJA_DODATKOWA (KONTEKST, KOD, TRESC) values ('ART_BRW', 'X', {})",
                            "update ARTYKUL set UWAGI='op' where ID_ARTYKULU=$IdObiektu");
    desk.run([] {
        WYKONAJOPERACJEZEWNETRZNA("ART_BRW", "X", sample::cement, MarkKind::articles);
        ZAZNACZSQL(MarkKind::articles, sample::cable);
        WYKONAJOPERACJEZEWNETRZNA("ART_BRW", "X", sample::screws, MarkKind::articles);
    });
    EXPECT_EQ(one<std::string>("select group_concat(ID_ARTYKULU) from ARTYKUL where UWAGI='op'"), "1,3");
}

TEST_F(Slots, AStoppedOperationIsWholeForEachRowAndLeavesTheRestMarked)
{
    desk.company.db.execute("insert into OPERACJA_DODATKOWA (KONTEKST, KOD, TRESC) values ('ART_BRW', 'X', {})",
                            "update ARTYKUL set UWAGI='op' where ID_ARTYKULU=$IdObiektu");
    desk.run([] {
        for (ref article : {sample::cement, sample::screws, sample::cable}) ZAZNACZSQL(MarkKind::articles, article);
        const auto stopAfterTwo = [](std::int64_t done, std::int64_t all) { return all == 3 && done < 2; };
        EXPECT_FALSE(WYKONAJOPERACJEZEWNETRZNA("ART_BRW", "X", 0, MarkKind::articles, 0, stopAfterTwo));
        EXPECT_EQ(markedIds(MarkKind::articles), std::vector<ref>{sample::cable});
    });
    EXPECT_EQ(one<std::string>("select count(*) from ARTYKUL where UWAGI='op'"), "2");
}
