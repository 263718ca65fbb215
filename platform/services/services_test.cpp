#include "platform/desk/desk.hpp"
#include "platform/engine/withoutviews.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/conditions.hpp"
#include "platform/services/csv.hpp"
#include "platform/services/dates.hpp"
#include "platform/services/desktop.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/passwords.hpp"
#include "platform/services/pictures.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/session.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/vax.hpp"
#include "platform/values/foreign.hpp"
#include <csignal>
#include <filesystem>
#include <gmock/gmock.h>
#include <sys/resource.h>
#include <unistd.h>

using testing::ElementsAre;

namespace {

struct Session : testing::Test {
    Session() { as(sample::administrator); }
    static void as(ref user) { login(user, sample::company, sample::mainWarehouse); }
    Company company;
};

struct Doubling : Group {
    COLUMN(int32, given);
    COLUMN(int32, doubled, "out");
};
Rows doubling(Server&, Doubling& a)
{
    a.doubled = 2 * a.given;
    return {.code = 7};
}
const Procedure registered{"Test_Podwoj", doubling};

}

TEST_F(Session, FailureIsToldFromNoRows)
{
    EXPECT_FALSE(tryRows<int>("select 1 where 1=0").failed);
    EXPECT_EQ(tryOne<int>("select 1 where 1=0"), 0);
    EXPECT_EQ(ERRORCODE(), 0);
    EXPECT_TRUE(tryRows<int>("select NIC from NIGDZIE").failed);
    EXPECT_THROW(rows<int>("select NIC from NIGDZIE"), DatabaseError);
    EXPECT_THROW(one<int>("select NIC from NIGDZIE"), DatabaseError);
    EXPECT_EQ(tryOne<int>("call Nie_Ma_Takiej()"), std::nullopt);
    EXPECT_EQ(ERRORCODE(), sqlRefused);
    EXPECT_THAT(FILEERRORMSG(), testing::HasSubstr("Nie_Ma_Takiej"));
}

TEST_F(Session, OpenResultsOutliveOtherStatements)
{
    ASSERT_EQ(EXECSQL("select {}, 1 union all select 'b', null", "O'Hara {} 100%"), 0);
    ASSERT_TRUE(nextRow());
    EXECSQL2("select 'other'");
    EXPECT_EQ(one<std::string>("select 2.5"), "2.5");
    EXPECT_EQ(VAX.P1, "O'Hara {} 100%");
    ASSERT_TRUE(nextRow());
    EXPECT_EQ(VAX.P1 + VAX.P2, "b");
    EXPECT_FALSE(nextRow());
    ASSERT_TRUE(nextRow(Result::Vax2));
    EXPECT_EQ(VAX2.P1, "other");
}

TEST_F(Session, CallsFillBoundVariables)
{
    int32 code = 0, doubled = 0;
    BoundVariable first{"RC", code}, second{"wynik", doubled};
    ASSERT_EQ(EXECSQL("&RC = call Test_Podwoj({}, &wynik[OUT])", 21), 0) << FILEERRORMSG();
    EXPECT_EQ(std::pair(code, doubled), std::pair(7, 42));
}

TEST_F(Session, SettingsBelongToCompanyOrUser)
{
    EXPECT_TRUE(settingIs("s", "FIFO_LIFO", "fifo"));
    USTAWPARAMKONF("s", "FIFO_LIFO", "LIFO");
    USTAWPARAMKONF("u", "NaOstatZapis", "Nie");
    ZAPISZPARAMETROKNA("Okno", "porządek", 1);
    ZAPISZPARAMETROKNA("Okno", "porządek", 2);
    as(sample::storeman);
    EXPECT_EQ(POBIERZPARAMKONF("s", "FIFO_LIFO"), "LIFO");
    EXPECT_TRUE(settingIs("u", "NaOstatZapis"));
    EXPECT_EQ(windowNumber("Okno", "porządek", -1), -1);
    as(sample::administrator);
    EXPECT_FALSE(settingIs("u", "NaOstatZapis"));
    EXPECT_EQ(POBIERZPARAMETROKNA("OKNO", "PORZĄDEK"), "2");
    EXPECT_THROW(POBIERZPARAMKONF("FIFO_LIFO", "s"), std::logic_error);
}

TEST_F(Session, MisspeltRightIsAnErrorForTheAdministratorToo)
{
    for (ref user : {builtInAdministrator, sample::guest}) {
        as(user);
        EXPECT_THROW(may("EDokMagg", 1), std::logic_error);
        EXPECT_THROW(documentAccess("ODokHandel"), std::logic_error);
    }
}

TEST_F(Session, RightsHoldOnlyWhereTheyWereGranted)
{
    company.db.execute("insert into UZYTKOWNIKGRUPY (ID_GRUPY, ID_UZYTKOWNIKA) values (77, {})", sample::guest);
    company.db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, ID_GRUPY, KOD, ID_MIEJSCA, ID_TYPU, TYLKO_WLASNE, ID_LISTY) values"
                       " ({}, null, 'EDokMag', 1, 0, 1, null), (null, 77, 'EDokMag', 0, 2, 0, null), (null, 77, 'OKontr', 0, 0, 0, 5)",
                       sample::guest);
    as(sample::guest);
    EXPECT_TRUE(maySomewhere("edokmag"));
    EXPECT_TRUE(may("EDokMag", 2, 2));
    EXPECT_FALSE(may("EDokMag", 0, 1)) << "what lies in no warehouse";
    EXPECT_FALSE(may("EDokMag", 2, 1));
    EXPECT_FALSE(maySomewhere("UDokMag"));
    EXPECT_TRUE(mayOnlyOwn("EDokMag", 1, 1));
    EXPECT_FALSE(mayOnlyOwn("EDokMag", 1, 2));
    company.db.execute("insert into TORVAN_ELEMENTY_LISTY_OBIEKTOW (ID_LISTY, ID_ELEMENTU) values (5, {})", sample::supplier);
    EXPECT_THAT(rows<ref>("select ID_KONTRAHENTA from KONTRAHENT A where " + FILTRUPRAWTYLKOWGLISTZAZN("OKontr")),
                ElementsAre(std::tuple(sample::supplier)));
}

TEST_F(Session, LoginFindsUnapprovedDocumentsAndRefusesBlockedUsers)
{
    ref open = company.open(sample::type::PZ);
    as(sample::administrator);
    ASSERT_EQ(DOKNIEZATWQ.size(), 1u);
    EXPECT_EQ(DOKNIEZATWQ[0].ID, open);
    EXPECT_EQ(GLO::ID_PRACOWNIKA, sample::administratorEmployee);
    company.db.execute("update UZYTKOWNIK set ZABLOKOWANY=1 where ID_UZYTKOWNIKA={}", sample::guest);
    EXPECT_THROW(as(sample::guest), DatabaseError);
    EXPECT_EQ(GLO::ID_UZYTKOWNIKA, sample::administrator);
}

TEST_F(Session, SelectsReadATableWhereItsViewAddsNothingToThem)
{
    const std::string sum = "select sum(a.WARTOSC_NETTO) from ", numbers = " a where a.NUMER <> ' DOKUMENT_HANDLOWY_V '";
    EXPECT_EQ(withoutViews(sum + "DOKUMENT_HANDLOWY_V" + numbers), sum + "DOKUMENT_HANDLOWY" + numbers);
    for (text same : {"select count(*) from dokument_handlowy_v a where a.pozostalo > 0",  // one that the view adds
                      "select count(*) from JEDNOSTKA_PODSTAWOWA", "select count(*) from WARTOSC_ZAKUPU_DOKUMENTU_MAGAZYNOWEGO"})
        EXPECT_EQ(withoutViews(same), same);
}

TEST_F(Session, MarkingAQueryLeavesOtherRowsAndUsersAlone)
{
    constexpr int32 kind = MarkKind::articles;
    ZAZNACZSQL(kind, 9);
    ZAZNACZSQL(kind, 2);
    ZAZNACZSQL(kind, 2);
    EXPECT_EQ(INWERSJASQL(kind, "select * from ARTYKUL A where A.ID_ARTYKULU<=3 order by A.NAZWA", "A.ID_ARTYKULU"), 3);
    EXPECT_THAT(markedIds(kind), testing::UnorderedElementsAre(9, 1, 3));
    EXPECT_EQ(ZAZNACZALLSQL(kind, "select * from ARTYKUL A where A.ID_ARTYKULU<=4", "A.ID_ARTYKULU"), 5);
    as(sample::storeman);
    EXPECT_THAT(markedOr(kind, 7), ElementsAre(7));
    ZAZNACZSQL(kind, 1);
    ODZNACZALLSQL(kind);
    EXPECT_EQ(one<std::string>("select dbo.WU_Func_CzyZaznaczony({}, {}, 1)", kind, sample::administrator), "1");
}

TEST_F(Session, MarksCarryQuantities)
{
    for (ref article : {sample::cement, sample::soldOut}) ZAZNACZSQL(MarkKind::articles, article);
    auto quantities = [] { return rows<ref, decimal>("select ID, ILOSC from ZAZNACZONE where UZYCIE=102 order by ID"); };
    for (decimal quantity : {1.0, 2.5}) company.db.call("HX_ZaznaczIlosc", GLO::ID_UZYTKOWNIKA, 106, sample::soldOut, quantity);
    company.db.call("HX_ZaznaczPrzepiszIlosc", GLO::ID_UZYTKOWNIKA, 102, 106);
    EXPECT_THAT(quantities(), ElementsAre(std::tuple(sample::cement, 0), std::tuple(sample::soldOut, 2.5)));
    company.db.call("HX_PrzygotujWszystkoDoRozchodu", 102, GLO::ID_UZYTKOWNIKA);
    EXPECT_THAT(quantities(), ElementsAre(std::tuple(sample::cement, 150)));
    EXPECT_EQ(one<int>("call WU_ZachowajFiltrZaznaczonych({}, {}, 102, 241)", sample::company, GLO::ID_UZYTKOWNIKA), 1);
}

TEST_F(Session, LinkedRowsAreFoundHoweverManyThereAre)
{
    company.db.execute("with recursive n(i) as (select 1 union all select i+1 from n where i<3002)"
                       " insert into JEDNOSTKA(ID_FIRMY, ID_ARTYKULU, SKROT, PRZELICZNIK)"
                       " select 77, iif(i>3000, {}, {}), i, iif(i>3000, 8, 7) from n",
                       sample::screws, sample::cement);
    const auto articlesWithUnit = [](int factor) {
        Conditions all;
        all.linked("A.ID_ARTYKULU", "select j.ID_ARTYKULU from JEDNOSTKA j cross join ARTYKUL r on r.ID_ARTYKULU=j.ID_ARTYKULU",
                   Conditions().add("j.ID_FIRMY=77 and j.PRZELICZNIK={}", factor));
        const auto found = [](const std::string& condition) {
            return one<std::string>("select group_concat(A.ID_ARTYKULU) from ARTYKUL A where " + condition);
        };
        EXPECT_FALSE(contains(readingAll(all.sql()), "exists"));
        EXPECT_EQ(found(readingAll(all.sql())), found(all.sql()));
        return found(all.sql());
    };
    EXPECT_EQ(articlesWithUnit(7), textOf(toValue(sample::cement)));
    EXPECT_EQ(articlesWithUnit(8), textOf(toValue(sample::screws)));
    EXPECT_EQ(articlesWithUnit(9), "");
}

TEST_F(Session, WhatPeopleTypeStaysAsItIsWhereAllRowsAreRead)
{
    for (text typed : {"A.NAZWA like '%A.ID_FIRMY=1''%'", "A.ID_MAGAZYNU='1'", "A.UWAGI=') found where found.LINK='"})
        EXPECT_EQ(readingAll(typed), typed);
    EXPECT_EQ(readingAll("A.ID_FIRMY=1 and A.NAZWA='it''s'"), "+A.ID_FIRMY=1 and A.NAZWA='it''s'");
    Conditions all;
    all.unlinked("A.ID_ARTYKULU", "select j.ID_ARTYKULU from JEDNOSTKA j", Conditions().add("j.SKROT={}", ") where ("));
    EXPECT_EQ(readingAll(all.sql()), all.sql());
}

TEST_F(Session, AmountsAndRates)
{
    EXPECT_EQ(OBLICZBRUTTO(0.5, "23", 0.01), 0.62);
    EXPECT_EQ(OBLICZBRUTTO(10, "ZW", 0.01), 10);
    EXPECT_EQ(OBLICZNETTO(123, "23", 0.01), 100);
    EXPECT_EQ(OBLICZNETTO(223, "23", 0.01, 100), 200);
    EXPECT_EQ(OBLICZNETTO(90, "23", 0.01, 100), 90);
    AKTUALIZACJAKURSUWAL("NOK", 0.4, TODAY() - 3);
    AKTUALIZACJAKURSUWAL("NOK", 0.5, TODAY() + 1);
    EXPECT_EQ(WAL_POBIERZPRZELICZNIK("", "NOK"), 0.4);
    EXPECT_EQ(WAL_POBIERZPRZELICZNIK("NOK", "", TODAY() + 1), 2);
    EXPECT_EQ(WAL_POBIERZPRZELICZNIK("EUR", "NOK", 0, 4), 0.1);
    EXPECT_EQ(WAL_POBIERZPRZELICZNIK("", "NOK", TODAY() - 4), 0);
}

TEST_F(Session, AdditionalFieldsAreStoredAndFound)
{
    Texts10 values{"d'Artagnan 50%", "12,5"}, flags{"", "1"}, read;
    KLASYFIKATORY_ZAPISZ("Artykul", "id_artykulu", sample::cement, values);
    KLASYFIKATORY_ZAPISZ("Artykul", "id_artykulu in (2, 3)", 0, {"not flagged", "9"}, &flags);
    EXPECT_TRUE(KLASYFIKATORY_INITUSE("Artykul", "", sample::screws, read));
    EXPECT_EQ(read, (Texts10{"", "9"}));
    auto found = [](Texts10 sought, Texts10 operators) {
        return one<std::string>("select group_concat(ID_ARTYKULU) from ARTYKUL A where ID_ARTYKULU<9 and "
                                + KLASYFIKATORY_UTWORZSQL("Artykul", sought, operators));
    };
    EXPECT_EQ(found({"D'ART"}, {"zaczyna się od"}), "1");
    EXPECT_EQ(found({"%"}, {"zawiera"}), "1");
    EXPECT_EQ(found({"", "10"}, {"", "<"}), "2,3");
    EXPECT_EQ(found({"x"}, {"='' or 1=1 or ''="}), "");
    EXPECT_EQ(found({"x"}, {"<"}), "1") << "an empty field is below nothing";
    EXPECT_EQ(found({"5"}, {"<"}), "") << "nor is a word below a number";
}

TEST_F(Session, FiltersTakeWhatWasTypedWithoutTheBlanksAroundItAndABracketAsItStands)
{
    Server& db = database();
    const auto found = [&](const Conditions& all) {
        return db.value<int>("select count(*) from (select 'Budomex [A]' as N) where " + all.sql());
    };
    EXPECT_EQ(found(Conditions().begins("N", " Budomex ").holds("N", "[A").holds("N", "x_[").equals("N", " Budomex [A]")), 1);
    EXPECT_EQ(found(Conditions().holds("N", "[AB]")), 0);
    EXPECT_TRUE(Conditions().begins("N", "  ").empty());
}

TEST(Messages, ClosingAQuestionNeverMeansYes)
{
    Desk desk;
    bool yes = true;
    desk.open([&] { yes = confirmed("Usunąć?|Na pewno?"); });
    EXPECT_EQ(desk.question(), "Usunąć?\nNa pewno?");
    desk.answerWith("");
    EXPECT_FALSE(yes);
}

TEST(Desktop, KeyStaysWithItsOwnThread)
{
    Desk desk;
    int list = desk.open([] { MSG_INFORMACJA("otwarte"); });
    registerWindow("ARTYK", list);
    desk.run([] { SKASUJOKNO("Artyk"); });
    EXPECT_EQ(WEZOKNO("artyk"), list);
    desk.answer("otwarte");
    EXPECT_EQ(WEZOKNO("artyk"), 0);
}

TEST(Dates, LastWorkingDaySkipsWeekendsAndHolidays)
{
    const std::pair<date, text> cases[] = {{dateOf(2024, 6, 17), "2024-06-14"},  {dateOf(2024, 4, 2), "2024-03-29"},
                                           {dateOf(2024, 5, 31), "2024-05-29"},  {dateOf(2024, 12, 27), "2024-12-24"},
                                           {dateOf(2025, 12, 29), "2025-12-23"}, {0, ""}};
    for (auto [day, expected] : cases) EXPECT_EQ(isoDate(PODAJOSTATNIDZIENROBOCZY(day)), expected);
}

TEST(Texts, Helpers)
{
    EXPECT_EQ(DODAJKOMPONENTFILTRA(DODAJKOMPONENTFILTRA("a or b", " "), "c"), "(a or b) and (c)");
    EXPECT_EQ(DODAJTEKSTJESLINIEMA(DODAJTEKSTJESLINIEMA("Pilne ", "Szkło"), "Szkło"), "Pilne Szkło");
    EXPECT_EQ(TEKSTZPOLNAANG("Zażółć gęślą JAŹŃ"), "Zazolc gesla JAZN");
    EXPECT_TRUE(NIPOK("PL 123-456-32-18"));
    EXPECT_FALSE(NIPOK("1234563219"));
    EXPECT_EQ(pictureName("../a/b") + pictureName(".."), ".._a_b_..");
}

TEST(Passwords, AreSalted)
{
    std::string hash = hashOfPassword("żółw");
    EXPECT_NE(hash, hashOfPassword("żółw"));
    EXPECT_TRUE(passwordMatches("żółw", hash));
    EXPECT_FALSE(passwordMatches("Żółw", hash));
    EXPECT_FALSE(passwordMatches("", ""));
}

TEST(Csv, QuotesSeparatorsAndOldCodePage)
{
    using Table = std::vector<std::vector<std::string>>;
    EXPECT_EQ(parseCsv("a;b\r\n\"x;\"\"y\"\"\nz\"; 1,5 \r\n\r\nrura 1\";"), (Table{{"a", "b"}, {"x;\"y\"\nz", "1,5"}, {"rura 1\"", ""}}));
    EXPECT_EQ(parseCsv(toWindows1250("żółć,\"open")), (Table{{"żółć", "open\n"}}));
    EXPECT_EQ(parseCsv("\"a;b\",c\r1,2\r"), (Table{{"a;b", "c"}, {"1", "2"}}));
}

TEST(Files, AFullDiskLosesNoFormerFileAndLeavesNoHalfOne)
{
    const std::string folder = std::filesystem::temp_directory_path() / ("żółte pliki " + std::to_string(getpid())),
                      file = folder + "/a.csv";
    std::filesystem::create_directory(folder);
    EXPECT_EQ(BLOBTOPLIK({"former"}, file), 0);
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit usual;
    getrlimit(RLIMIT_FSIZE, &usual);
    const rlimit full{1000, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    for (text name : {"/a.csv", "/b.csv"}) EXPECT_NE(BLOBTOPLIK({std::string(5000, 'x')}, folder + std::string(name)), 0);
    setrlimit(RLIMIT_FSIZE, &usual);
    Blob left;
    EXPECT_TRUE(PLIKTOBLOB(file, left));
    EXPECT_EQ(left.bytes, "former");
    EXPECT_EQ(BLOBTOPLIK({"new"}, file), 0);
    EXPECT_EQ(std::filesystem::remove_all(folder), 2u);
}

TEST(Csv, NumbersOfOtherProgramsMayPartTheirThousands)
{
    const std::pair<text, decimal> numbers[] = {{"1234,56", 1234.56},  {"1 234,56", 1234.56},        {"1.234,56", 1234.56},
                                                {"1,234.56", 1234.56}, {"-1.234.567,8", -1234567.8}, {"1,234", 1.234}};
    for (auto [written, expected] : numbers) EXPECT_EQ(foreignNumber(written), expected) << written;
    for (text damaged : {"1.23,56", "1.234,567.8", "1.2345,6", "5,9E+12 zł", "1e5", "12.05.2024"})
        EXPECT_EQ(foreignNumber(damaged), std::nullopt) << damaged;
}
