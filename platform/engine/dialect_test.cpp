#include "platform/engine/dialect.hpp"
#include "platform/testing/shown.hpp"
#include <gmock/gmock.h>

using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

struct Towar : Group {
    static constexpr auto table = "TOWAR";
    COLUMN(ref,        ID, "key");
    COLUMN(ref,        ID_GRUPY, "also ID_DZIALU");
    COLUMN(ref,        ID_FAKTURY, "zero");
    COLUMN(Text<40>,   NAZWA);
    COLUMN(Text<40>,   NAZWA2);
    COLUMN(Decimal<4>, STAN);
    COLUMN(Decimal<4>, WYDANO);
    static constexpr TableKey keys[] = {{"NAZWA", "NAZWA"}, {"GRUPA", "ID_GRUPY"}};
};
struct Grupa : Group {
    static constexpr auto table = "GRUPA";
    enum Kind : byte { food = 1, chemicals = 2 };
    COLUMN(ref,      ID_GRUPY, "key");
    COLUMN(Text<40>, OPIS);
};
struct TowarV : Towar {
    static constexpr auto table = "TOWAR_V";
    static constexpr auto from = "from TOWAR a left join GRUPA g on g.ID_GRUPY = a.ID_GRUPY";
    COLUMN(Text<40>,   OPIS,  "= coalesce(g.OPIS, '')");
    COLUMN(Decimal<4>, WOLNE, "= a.STAN - a.WYDANO - 0.7");
    COLUMN(byte,       JADALNY, "= a.ID_GRUPY is Grupa::food");
};
TABLE(Towar);
TABLE(Grupa);
TABLE(TowarV);
CODES(Grupa, Kind, Grupa);

std::string nameOf(Server& db, ref id) { return db.value<std::string>("select NAZWA from TOWAR where ID={}", id); }
const ScalarFunction nameFunction{"Func_Nazwa", nameOf};
// Asks for itself with a statement of the very shape that is running.
int factorial(Server& db, int n) { return n < 2 ? 1 : n * db.value<int>("select dbo.Func_Silnia({})", n - 1); }
const ScalarFunction factorialFunction{"Func_Silnia", factorial};
Rows ofGroup(Server& db, ref group) { return db.query("select ID, NAZWA from TOWAR where ID_GRUPY={} order by ID", group); }
const TableFunction groupFunction{"Func_Towary", "id_towaru, nazwa", ofGroup};

struct Shop : Server {
    Shop() : Server(":memory:")
    {
        run("insert into GRUPA(OPIS) values ('Żywność'), ('chemia')");
        run("insert into TOWAR(ID_GRUPY, ID_FAKTURY, NAZWA, NAZWA2, STAN, WYDANO)"
            " values (1, null, 'Łosoś', 'wędzony', 0.8, 0.1), (1, 7, 'lody', '12', 5, 0), (0, 0, 'Mąka ', '', 2, 0)");
    }
};

struct Case {
    const char *sql, *rows;
};

TEST(Dialect, SelectsAnswerAsTheTextsMeanThem)
{
    const Case cases[] = {
        {"select top 1 nazwa from dbo.towar t with (nolock) order by id desc", "Mąka "},
        {"select (select top 1 id from towar (NOLOCK) order by stan desc), count(*) from towar with(nolock)", "2|3"},
        {"select top 1 id from towar where id=2 union select id from towar where id<>2", "1; 2; 3"},
        {"select isnull(sum(stan),0), isnull(max(id_grupy),-1) from towar where id=3and 1=1", "2|-1"},
        {"select left(nazwa,1*2), right(nazwa,2), len('ąb  '), substring(nazwa,2,2) from towar where id=1", "Ło|oś|2|os"},
        {"select rtrim(a.nazwa)+space(1)+'('+rtrim(a.nazwa2)+')' from towar a where id=1", "Łosoś (wędzony)"},
        {"select id from towar where nazwa+nazwa2='LODY12'", "2"},
        {"select case when id=1 then 'a' else 'b' end+dbo.Func_Nazwa(id), id+1 from towar where id=2", "blody|3"},
        {"select isnumeric('12.5'), isnumeric('1a'), isnumeric(''), isnumeric(null),"
         " convert(numeric,' 7 '), convert(numeric(9,2),'x')",
         "1|0|0|0|7|null"},
        {"select month(cast(78165-36163 as datetime)), year(convert(datetime,42002)), getdate()>45000, convert(varchar(9),5)+'x'",
         "12|2014|1|5x"},
        {"select id from towar a where a.stan-a.wydano-0.7>0 order by 1 desc", "3; 2"},
        {"select wolne=0, opis='ŻYWNOŚĆ' from towar_v where id=1", "1|1"},
        {"select stan/2, stan--1, 1/0, round(1.005,2), round(-2.5), round(1250,-2) from towar where id=2", "2.5|6|null|1.01|-3|1300"},
        {"select sum(stan-wydano)=7.7, sum(stan)-7.8 from towar", "1|0"},
        {"select id from towar where stan*2>'5'", "2"},
        {"select upper('żółć'), lower('ŻÓŁĆ'), 'a '='A', upper(nazwa) in ('łosoś'), 'ł' between 'l' and 'm' from towar where id=1",
         "ŻÓŁĆ|żółć|1|1|1"},
        {"select nazwa from towar order by nazwa", "lody; Łosoś; Mąka "},
        {"select rtrim(nazwa) n from towar order by n desc", "Mąka; Łosoś; lody"},
        {"select id_grupy from grupa g order by (select opis from grupa where id_grupy=g.id_grupy)", "2; 1"},
        {"select id from towar where nazwa like 'ŁO%'", "1"},
        {"select id from towar where nazwa like '%Ą_A' or nazwa2 like '[0-9][^a-z]' order by 1", "2; 3"},
        {"select id from towar where nazwa not like 'l%' and not nazwa like 'm%'", "1"},
        {"select id from towar where nazwa like 'mąka %'", "3"},
        {"select 'a%b' like 'a\\%b' escape '\\', 'axb' like 'a\\%b' escape '\\', '' like '%', null like '%'", "1|0|1|null"},
        {"select id from towar where id_grupy=null", ""},
        {"select id from towar where id_grupy is null", "3"},
        {"select id from towar where id_faktury=null and id_grupy<>null and id>null", "1"},
        {"select count(*) from towar where (null=0 or id=1) and isnull(id_grupy,0)=null", "1"},
        {"select count(*) from towar where id_grupy=0", "0"},
        {"select t.id_dzialu from towar t where id=1", "1"},
        {"select g.opis, b.id from grupa g left outer join towar a inner join towar b on (b.id=a.id+1) on (a.id_grupy=g.id_grupy)"
         " order by 1, 2",
         "chemia|null; Żywność|2; Żywność|3"},
        {"select g.id_grupy, t.nazwa from grupa g join dbo.Func_Towary (g.id_grupy) t on t.nazwa='LODY'", "1|lody"},
        {"select id from towar where id in (select id_towaru from dbo.func_towary(null))", ""},
        {"select dbo.Func_Silnia(5)", "120"},
        {"select A.ID from TOWAR A left join GRUPA B on B.ID_GRUPY=A.ID_GRUPY where (A.NAZWA, A.ID) > ('LODY', 2)"
         " order by A.NAZWA, A.ID limit 1 offset 1",
         "3"},
        {"with recursive n(i) as (select 1 union all select i+1 from n where i<3) select sum(i) over (order by i) - 1 from n", "0; 2; 5"},
        {"select id from towar where id_grupy in(Grupa::food,grupa::Chemicals) and nazwa<>'Grupa::food' order by id desc", "2; 1"},
        {"select jadalny, 'Grupa::x', -Grupa::chemicals from towar_v order by id_grupy=Grupa::food, id",
         "0|Grupa::x|-2; 1|Grupa::x|-2; 1|Grupa::x|-2"},
        {"select count(*) filter (where stan>1) + 1, x'4142', 'it''s -- /* top 1' from towar;", "3|AB|it's -- /* top 1"},
    };
    Shop db;
    for (auto [sql, rows] : cases)
        for (int time = 0; time < 2; ++time) EXPECT_EQ(shown(db.run(sql)), rows) << sql;
}

TEST(Dialect, WritesChangeWhatTheTextsMean)
{
    const Case cases[] = {
        {"delete towar where id>1", "1|0|0.8"},
        {"update towar set id_grupy=0, id_faktury=null, stan=stan/3 where id<3", "null|0|0.2667; null|0|1.6667; null|0|2"},
        {"update towar set id_grupy=2, stan=9 where id_grupy=null", "1|0|0.8; 1|7|5; null|0|2"},
        {"update p set p.stan=1, p.id_faktury=g.id_grupy from towar p inner join grupa g on (g.id_grupy=p.id_grupy) where p.id=2 or p.id=3",
         "1|0|0.8; 1|1|1; null|0|2"},
        {"update towar set stan=3 from grupa g, towar p with (rowlock) where g.id_grupy=p.id_grupy", "1|0|3; 1|7|3; null|0|2"},
        {"update p set stan=4 from towar p left join grupa g on g.id_grupy=p.id_grupy where g.opis is null", "1|0|0.8; 1|7|5; null|0|4"},
        {"update p set p.id_grupy=2 from towar p inner join dbo.Func_Towary(1) f on (f.id_towaru=p.id)", "2|0|0.8; 2|7|5; null|0|2"},
        {"update towar set stan=g.id_grupy from grupa g where g.opis='chemia' and id=1", "1|0|2; 1|7|5; null|0|2"},
        {"if not exists (select 1 from towar where id=3) insert into towar(stan) select 1", "1|0|0.8; 1|7|5; null|0|2"},
        {"if not exists (select 1 from towar where id=4) insert into towar(id_grupy, stan) select 0, 1.00005",
         "1|0|0.8; 1|7|5; null|0|2; null|0|1.0001"},
        {"insert into towar(id, stan) values (1, 1) on conflict(id) do update set stan=stan+excluded.stan, id_grupy=null",
         "null|0|1.8; 1|7|5; null|0|2"},
    };
    for (auto [sql, rows] : cases) {
        Shop db;
        db.run(sql);
        EXPECT_EQ(shown(db.run("select ID_GRUPY, ID_FAKTURY, STAN from TOWAR order by ID")), rows) << sql;
    }
}

TEST(Dialect, IndexesStillServe)
{
    const Case cases[] = {
        {"select * from towar where nazwa like 'ło%'", "TOWAR__NAZWA (NAZWA>? AND NAZWA<?)"},
        {"select * from towar_v where nazwa>='ł' order by nazwa, id", "TOWAR__NAZWA (NAZWA>?)"},
        {"select * from towar where nazwa=upper('x')", "TOWAR__NAZWA (NAZWA=?)"},
        {"select * from towar where id_grupy='1'", "TOWAR__GRUPA (ID_GRUPY=?)"},
        {"select * from towar where id_grupy=null", "TOWAR__GRUPA (ID_GRUPY=?)"},
    };
    Shop db;
    for (auto [sql, index] : cases) EXPECT_THAT(shown(db.run(std::string("explain query plan ") + sql)), HasSubstr(index)) << sql;
}

TEST(Dialect, StatementsThatDifferOnlyInValuesHaveOneShape)
{
    auto shapeOf = [](text sql) {
        engine::Tokens tokens = engine::scan(sql);
        return engine::liftValues(tokens);
    };
    EXPECT_EQ(shapeOf("select 1 from T where A='x' and B=2.5 limit 3"), shapeOf("select 2  from T where A='y''' and B=7 limit 9"));
    EXPECT_NE(shapeOf("select A, B from T order by 1"), shapeOf("select A, B from T order by 2"));
    EXPECT_NE(shapeOf("select 1 from T where A like 'x%'"), shapeOf("select 1 from T where A like '%x'"));
}

TEST(Dialect, AnyValueComesBackAndIsFoundByItself)
{
    const char* values[] = {
        "O'Neil",   "''",      "100%",        "1000", "a_b",  "axb", "[a-z]", "q", "[", "x]", "{}", "\\", "\"; drop table TOWAR; --",
        "/* top 1", "&x[OUT]", "dwie\nlinie", "?1",   "Ćma €"};
    Shop db;
    for (const char* value : values) db.execute("insert into TOWAR(NAZWA) values ({})", value);
    for (const char* value : values) {
        EXPECT_EQ(shown(db.query("select NAZWA from TOWAR where NAZWA={}", value)), value);
        EXPECT_EQ(shown(db.query("select NAZWA from TOWAR where NAZWA like {}", likeEscaped(value))), value);
    }
    EXPECT_EQ(shown(db.query("select NAZWA from TOWAR where NAZWA like {}", "%" + likeEscaped("%") + "%")), "100%");
}

TEST(Dialect, BrokenTextsAreErrorsThatSayWhy)
{
    const Case cases[] = {
        {"", "puste"},
        {"select 'x", "Niezamknięty"},
        {"select (1", "brakuje"},
        {"select 1)", "syntax error"},
        {"update towar set", "Błąd bazy danych"},
        {"update p set from", "Błąd bazy danych"},
        {"select top", "Błąd bazy danych"},
        {"select brak from towar where id={}", "brak"},
        {"select 1; delete from towar", "jedno polecenie"},
        {"commit", "Transakcją"},
        {"select dbo.Func_Brak(1)", "Func_Brak"},
        {"select dbo.Func_Nazwa(1,2)", "Func_Nazwa"},
        {"select * from dbo.Func_Towary()", "Func_Towary"},
    };
    Shop db;
    for (const Case& c : cases) EXPECT_THAT([&] { db.check(c.sql); }, ThrowsMessage<DatabaseError>(HasSubstr(c.rows))) << c.sql;
    db.check("delete towar where id>{}");
    EXPECT_EQ(db.value<int>("select count(*) from TOWAR"), 3);
}

}
