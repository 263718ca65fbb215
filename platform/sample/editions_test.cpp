// edition0.db.gz is the sample company as the first released program made it.
#include "platform/sample/empty.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/testing/fixture.hpp"
#include <cstdint>
#include <filesystem>
#include <fmt/format.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace sample;

// An older build leaves a file alone only if its edition is higher, so tables must not change within one.
TEST(Editions, TablesAreThoseOfTheirEdition)
{
    Company company(Company::Empty);
    std::uint32_t fingerprint = 0;
    for (unsigned char letter : shown(company.db.query("select sql from sqlite_master where sql is not null order by name")))
        fingerprint = fingerprint * 16'777'619 ^ letter;
    const std::string applicationId = shown(company.db.query("select application_id from pragma_application_id"));
    EXPECT_EQ(fmt::format("{} {:08x}", applicationId, fingerprint), "1414682207 7959a99e")
        << "A table, key, view or trigger has changed: raise `edition` in engine/schema.cpp, then write both new numbers here.";
}

namespace {
void unpackFirst(const std::string& file)
{
    ASSERT_EQ(std::system(fmt::format("gzip -dc '{}/platform/sample/edition0.db.gz' > '{}'", TORVAN_SOURCES, file).c_str()), 0);
}
}

TEST(Editions, FileOfTheFirstIsKeptSoundAndCanDoWhatANewOneCan)
{
    const Company beside;
    const std::string file = beside.file() + ".old";
    unpackFirst(file);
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

// The second one has found the work undone, and waits until the first has done it.
TEST(Editions, SeveralProgramsStartTogetherOnAnOlderFile)
{
    const std::filesystem::path folder = fmt::format("{}torvan-{}", testing::TempDir(), getpid());
    std::filesystem::create_directories(folder);
    const std::string file = folder / "firma.db";
    unpackFirst(file);
    int open[2], begin[2];
    ASSERT_EQ(pipe(open) + pipe(begin), 0);
    const pid_t second = fork();
    if (second == 0) {
        char go;
        int failed = 1;
        try {
            Server db(file);
            if (write(open[1], "x", 1) == 1 && read(begin[0], &go, 1) == 1) completeOlderCompany(db), failed = 0;
        } catch (const std::exception& failure) {
            fmt::print(stderr, "{}\n", failure.what());
        }
        _exit(failed);
    }
    char ready;
    ASSERT_EQ(read(open[0], &ready, 1), 1);
    int status = -1;
    {
        Server db(file);
        db.atomic([&] {
            db.run("update FIRMA set NAZWA = NAZWA");
            ASSERT_EQ(write(begin[1], "x", 1), 1);
            usleep(300'000);
            completeOlderCompany(db);
        });
        waitpid(second, &status, 0);
        EXPECT_EQ(status, 0);
        EXPECT_EQ(inconsistencies(db), std::vector<std::string>());
    }
    for (int end : {open[0], open[1], begin[0], begin[1]}) close(end);
    std::filesystem::remove_all(folder);
}
