// edition0.db.gz is the sample company as the first released program made it.
#include "platform/sample/empty.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/testing/fixture.hpp"
#include <cstdint>
#include <filesystem>
#include <fmt/format.h>

using namespace sample;

// An older build leaves a file alone only if its edition is higher, so tables must not change within one.
TEST(Editions, TablesAreThoseOfTheirEdition)
{
    Company company(Company::Empty);
    std::uint32_t fingerprint = 0;
    for (unsigned char letter : shown(company.db.query("select sql from sqlite_master where sql is not null order by name")))
        fingerprint = fingerprint * 16'777'619 ^ letter;
    const std::string applicationId = shown(company.db.query("select application_id from pragma_application_id"));
    EXPECT_EQ(fmt::format("{} {:08x}", applicationId, fingerprint), "1414682203 2e62d589")
        << "A table, key, view or trigger has changed: raise `edition` in engine/schema.cpp, then write both new numbers here.";
}

TEST(Editions, FileOfTheFirstIsKeptSoundAndCanDoWhatANewOneCan)
{
    const Company beside;
    const std::string file = beside.file() + ".old";
    ASSERT_EQ(std::system(fmt::format("gzip -dc '{}/platform/sample/edition0.db.gz' > '{}'", TORVAN_SOURCES, file).c_str()), 0);

    Server db(file);
    db.execute("insert into JEDNOSTKA (ID_FIRMY, ID_ARTYKULU, SKROT, NAZWA) values ({}, {}, 'szt', 'sztuka')", company, cement);
    db.execute("update ARTYKUL set ID_JEDNOSTKI = {} where ID_ARTYKULU = {}", db.lastId(), cement);
    const auto changed = db.value<ref>("select min(ID_DOK_MAGAZYNOWEGO) from DOKUMENT_MAGAZYNOWY where RODZAJ_DOKUMENTU = 'WZ'");
    db.execute("insert into DOSTAWA (ID_DOK_MAGAZYNOWEGO) values ({})", changed);
    Clerk clerk(db);
    clerk.change(changed, administrator);
    db.execute("delete from T_DOSTAWA");  // as that edition left it
    completeOlderCompany(db);
    clerk.cancel(changed);
    EXPECT_EQ(shown(db.query("select count(*) from DOSTAWA where ID_DOK_MAGAZYNOWEGO = {}", changed)), "1");
    EXPECT_TRUE(std::filesystem::exists(file + ".kopia-wersji-0"));
    EXPECT_EQ(
        shown(db.query("select (select count(*) from DOKUMENT_MAGAZYNOWY), (select count(*) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO),"
                       " (select count(*) from DOKUMENT_HANDLOWY), (select count(*) from ZAMOWIENIE), (select count(*) from ARTYKUL)")),
        "90|462|19|5|226");
    EXPECT_EQ(inconsistencies(db), std::vector<std::string>());

    InvoiceClerk biller(db);
    const ref correction = biller.correct(biller.invoice({{cement, 2, 24.6}}, {.type = type::PR, .paymentForm = "gotówka"}));
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ILOSC = 1 where ID_DOK_HANDLOWEGO = {}", correction);
    biller.approve(correction);
    EXPECT_EQ(shown(db.query("select NUMER, WARTOSC_BRUTTO from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO = {}", correction)),
              "PRk 0001/24|-24.6");
    const text statuses = "select KOD_STATUSU, OPIS_FILTR from SMS_STATUSY_WIADOMOSCI order by 1";
    EXPECT_EQ(shown(db.query(statuses)), shown(beside.db.query(statuses)));
    EXPECT_EQ(inconsistencies(db), std::vector<std::string>());
}
