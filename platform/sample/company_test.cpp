#include "platform/engine/schema.hpp"
#include "platform/testing/company.hpp"
#include "platform/testing/shown.hpp"
#include <fmt/format.h>
#include <gmock/gmock.h>

using namespace sample;
using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;

TEST(SampleCompany, IsSoundAndAsItsHeaderSays)
{
    Company c;
    EXPECT_THAT(inconsistencies(c.db), IsEmpty());
    for (auto [article, stock] :
         {std::pair{cement, 150}, {screws, 5000}, {cable, 500}, {paint, 40}, {soldOut, 0}, {pallet, 60}, {bricks, 4000}})
        EXPECT_EQ(c.available(article), stock) << article;
    auto articleOf = [&](text code) { return c.db.value<ref>("select ID_ARTYKULU from KOD_KRESKOWY where KOD_KRESKOWY = {}", code); };
    EXPECT_EQ(articleOf(cementBarcode), cement);
    EXPECT_EQ(articleOf(screwsBarcode), screws);
    EXPECT_EQ(articleOf(screwsBoxBarcode), screws);
    EXPECT_EQ(c.db.value<int>("select count(*) from KONTRAHENT"), 50);
    EXPECT_GE(c.db.value<int>("select count(*) from ARTYKUL"), 200);
    EXPECT_GT(c.db.value<decimal>("select sum(POZOSTALO) from ROZRACHUNEK where ID_PLATNIKA = {}", customer), 0);
    EXPECT_EQ(c.db.value<int>("select count(distinct RODZAJ_DOKUMENTU) from DOKUMENT_MAGAZYNOWY"), 5);
}

TEST(SampleCompany, DamageIsFound)
{
    const std::pair<text, text> cases[] = {
        {"update ARTYKUL set STAN = STAN + 1 where ID_ARTYKULU = 1", "sum of its history"},
        {"update ARTYKUL set ILOSC_EDYTOWANA = 1 where ID_ARTYKULU = 1", "held quantity"},
        {"update TABELA_POWIAZAN_POZYCJI set ILOSC = ILOSC + 1", "took another quantity"},
        {"delete from TABELA_POWIAZAN_ZAMOWIEN", "not that of the orders"},
        {"delete from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = 1", "positions outlive"},
        {"update DOKUMENT_MAGAZYNOWY set NUMER = 'A' where ID_DOK_MAGAZYNOWEGO < 3", "number given twice"},
        {"delete from NUMERACJA", "beyond the counter"},
        {"update DOKUMENT_MAGAZYNOWY set SEMAFOR = 2 where ID_DOK_MAGAZYNOWEGO = 1", "state and lock"},
        {"update ZAMOWIENIE set SEMAFOR = 2, FLAGA_STANU = 5", "nobody has open"},
    };
    for (auto [damage, finding] : cases) {
        Company c;
        c.db.execute(damage);
        EXPECT_THAT(inconsistencies(c.db), Contains(HasSubstr(std::string(finding)))) << damage;
    }
}

// Where it had the trigger, only in other words, purchases have left the price behind since.
TEST(OlderFile, MarkupsEndThatDisagreeWithTodaysPricesUnlessItHadTheirTrigger)
{
    for (const auto& [had, ofCement] : {std::pair(false, "0"), {true, "1.3"}}) {
        Company company;
        company.db.run("drop trigger CENA_USTALONA_INACZEJ");
        company.db.execute("update CENA_ARTYKULU set KROTNOSC_ZAKUPU = iif(ID_ARTYKULU = {}, 1.3, 1.66666667)", sample::cement);
        if (had) company.db.run("create trigger CENA_USTALONA_INACZEJ after update of CENA_NETTO on CENA_ARTYKULU begin select 1; end");
        company.db.run("pragma user_version=1");
        useDatabase(nullptr);
        Server later(company.file());
        EXPECT_EQ(shown(later.query("select ID_ARTYKULU, KROTNOSC_ZAKUPU from CENA_ARTYKULU where ID_CENY = {} and ID_ARTYKULU in ({}, {})"
                                    " order by 1",
                                    sample::retailPrice, sample::cement, sample::paint)),
                  fmt::format("1|{}; 4|1.66666667", ofCement))
            << "cement is sold at 20.00 and bought at 14.00, paint at 100.00 and 60.00";
    }
}

TEST(OlderFile, KeptColumnsAreFilledWhenTheyArrive)
{
    Company company;
    Server& db = company.db;
    db.execute("insert into PROGRAM_LOJAL (ID_KONTRAHENTA, ID_UZYTKOWNIKA, ILOSC_PKT, WARTOSC) values ({}, {}, 7, 1.5)", sample::customer,
               sample::storeman);
    std::vector<std::pair<std::string, std::string>> kept;
    for (const TableInfo* table : tables())
        for (const ColumnInfo& column : table->layout->columns)
            if (!table->isView() && !table->inMemory && hasNote(column, "kept")) kept.emplace_back(table->name, column.name);
    const auto contents = [&](Server& in) {
        std::string all = shown(in.run("select count(*) from POZYCJA_ZMIENIONA"));
        for (const auto& [table, column] : kept) all += "\n" + shown(in.run("select " + column + " from " + table + " order by rowid"));
        return all;
    };
    const std::string before = contents(db);
    for (text kind : {"trigger", "view", "index"})
        for (auto [name] : db.select<std::string>("select name from sqlite_master where type={} and sql is not null", kind))
            db.run("drop " + std::string(kind) + " " + name);
    for (const auto& [table, column] : kept) db.run("alter table " + table + " drop column " + column);
    db.run("pragma user_version=1");

    useDatabase(nullptr);
    Server later(company.file());
    EXPECT_EQ(contents(later), before);
}
