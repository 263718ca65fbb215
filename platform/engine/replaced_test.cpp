// What people do with the company's file around the programs that have it open.
#include "platform/engine/body.hpp"
#include "platform/engine/companyfile.hpp"
#include "platform/engine/fixture.hpp"
#include <csignal>
#include <fmt/format.h>
#include <fstream>
#include <random>

namespace {

struct CompanyFile : Engine {
    fs::path elsewhere = folder / "gdzie indziej.db", backup = folder / "kopia.db";

    void work(int transfers)
    {
        Server db(file);
        for (int i = 0; i < transfers; ++i) db.call("Przelej", 1);
    }
    std::string balancesOf(const fs::path& company)
    {
        Server db(company);
        return balances(db);
    }
    // The file that the text names.
    static fs::path named(const std::string& told)
    {
        const auto begin = told.find("/"), end = told.find(". Aby");
        return told.substr(begin, end - begin);
    }
    int restore(const fs::path& copy) { return restore(copy, file); }
    int restore(const fs::path& copy, const fs::path& place)
    {
        return std::system(
            fmt::format("'{}/restore' '{}' '{}' >'{}/mówi' 2>&1", TORVAN_SOURCES, copy.string(), place.string(), folder.string()).c_str());
    }
    std::string said()
    {
        std::ifstream text(folder / "mówi");
        return {std::istreambuf_iterator(text), {}};
    }
};

}

TEST_F(CompanyFile, TakesNothingOnceItWasMovedOrReplacedAndLeavesItsLastState)
{
    Server(file).copyTo(backup);
    const std::pair<text, std::function<void()>> ways[] = {
        {"moved", [&] { fs::rename(file, elsewhere); }},
        {"deleted", [&] { fs::remove(file); }},
        {"replaced", [&] { fs::rename(backup, file); }},
    };
    for (const auto& [way, happens] : ways) {
        SCOPED_TRACE(way);
        fs::remove_all(folder);
        fs::create_directory(folder);
        Server(file).run("insert into KONTO(NAZWA) values ('a'), ('b')");
        Server(file).copyTo(backup);
        std::string last;
        {
            Server db(file), other(file);
            db.call("Przelej", 5);
            EXPECT_EQ(faultOfFile(db), "");
            happens();
            for (Server* one : {&db, &other}) EXPECT_THAT([&] { one->call("Przelej", 1); }, failsWith("Niczego nie można już zapisać"));
            EXPECT_THAT(faultOfFile(other), testing::HasSubstr("przeniesiony albo podmieniony"));
            if (way == "replaced") {
                EXPECT_THAT([&] { Server{file}; }, failsWith("Najpierw zamknij program"));
            }
            last = keepLastState(db);
            EXPECT_EQ(keepLastState(other), last) << "one copy serves all programs";
        }
        EXPECT_EQ(balancesOf(named(last)), "5; -5");
        if (way == "replaced") {
            EXPECT_EQ(balancesOf(file), "0; 0") << "the new file without the old one's log";
        }
    }
}

TEST_F(CompanyFile, GoesOnWhenItComesBackAloneOrWithItsFolder)
{
    Server db(file);
    const fs::path away = folder.string() + "-dalej";
    for (const auto& [from, to] : {std::pair{file, elsewhere}, {folder, away}}) {
        db.call("Przelej", 5);
        fs::rename(from, to);
        EXPECT_THAT([&] { db.call("Przelej", 1); }, failsWith("Niczego nie można już zapisać"));
        if (from == folder) {
            EXPECT_THAT(keepLastState(db), testing::HasSubstr("przenieś go z powrotem"));
            EXPECT_EQ(balancesOf(away / "firma.db"), "10; -10");
        }
        fs::rename(to, from);
    }
    db.call("Przelej", 1);
    EXPECT_EQ(balancesOf(file), "11; -11");
}

TEST_F(CompanyFile, IsFoundDamagedWhenAnOlderOneIsCopiedOverIt)
{
    Server(file).copyTo(backup);
    {
        Server db(file);
        for (int i = 0; i < 3000; ++i) db.execute("insert into KONTO(NAZWA) values ({})", std::to_string(i));
        fs::copy_file(backup, file, fs::copy_options::overwrite_existing);
        for (int i = 0; i < 2; ++i) EXPECT_THAT([&] { db.call("Przelej", 1); }, failsWith("skopiował inny plik"));
    }
    EXPECT_THAT([&] { Server{file}; }, failsWith("uszkodzony"));
    EXPECT_EQ(restore(backup), 0) << said();
    EXPECT_EQ(balancesOf(file), "0; 0");
}

TEST_F(CompanyFile, TakesNothingOnceItsOwnCopyWasPutOverItThoughNothingHasGrownSince)
{
    for (const bool ofSameSession : {false, true}) {
        SCOPED_TRACE(ofSameSession);
        fs::remove_all(folder);
        fs::create_directory(folder);
        Server(file).run("insert into KONTO(NAZWA) values ('a'), ('b')");
        if (!ofSameSession) Server(file).copyTo(backup);
        Server db(file);
        if (ofSameSession) db.copyTo(backup);
        db.call("Przelej", 5);
        fs::copy_file(backup, file, fs::copy_options::overwrite_existing);
        EXPECT_THAT([&] { db.call("Przelej", 1); }, failsWith("skopiował inny plik"));
    }
}

// A file manager copies the file alone, and nothing grows from then on.
TEST_F(CompanyFile, TakesNothingOnceAnOlderStateOfItsWasPutBackByHand)
{
    Server db(file);
    db.run("with recursive n(i) as (select 1 union all select i + 1 from n where i < 90000) insert into KONTO(NAZWA) select i from n");
    const auto work = [&] {
        for (int i = 0; i < 4; ++i) db.run("update KONTO set SALDO = SALDO + 1");
    };
    work();
    fs::copy_file(file, backup);
    work();
    fs::copy_file(backup, file, fs::copy_options::overwrite_existing);
    EXPECT_THAT([&] { db.call("Przelej", 1); }, failsWith("skopiował inny plik"));
}

// File by file, as file managers do it. README tells the safe way.
TEST_F(CompanyFile, ACopyOfItsFolderWhileSomebodyWorksIsWholeOrRefused)
{
    std::minstd_rand random(7);
    int whole = 0;
    for (int round = 0; round < 12; ++round) {
        SCOPED_TRACE(round);
        fs::remove_all(folder);
        fs::create_directories(folder / "kopia");
        {
            Server db(file);
            db.run(
                "with recursive n(i) as (select 1 union all select i + 1 from n where i < 9000) insert into KONTO(NAZWA) select i from n");
        }
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        const pid_t child = program([&] {
            Server db(file);
            std::minstd_rand account(round + 1);
            for (int i = 0;; ++i) {
                db.atomic([&] {
                    for (int change : {1, -1}) db.execute("update KONTO set SALDO=SALDO+{} where ID={}", change, account() % 9000 + 1);
                });
                if (i == 100 && write(ends[1], "x", 1) != 1) return;
            }
        });
        char none;
        ASSERT_EQ(read(ends[0], &none, 1), 1);
        usleep(random() % 100000);
        const fs::path copy = folder / "kopia" / "firma.db";
        for (auto ending : {"", "-shm", "-wal"}) {
            if (round % 3) usleep(random() % 30000);
            fs::copy_file(file.string() + ending, copy.string() + ending);
        }
        kill(child, SIGKILL);
        endOf(child);
        try {
            Server db(copy);
            EXPECT_EQ(db.value<int>("select sum(SALDO) from KONTO"), 0);
            EXPECT_EQ(shown(db.run("pragma integrity_check")), "ok");
            ++whole;
        } catch (const DatabaseError& failure) {
            EXPECT_THAT(failure.what(), testing::HasSubstr("nie pasują do siebie"));
        }
    }
    EXPECT_GT(whole, 0);
}

// What lies beside the company looks like rubbish.
TEST_F(CompanyFile, TakesNothingOnceItsLogWasClearedAwayAndHasAllOfIt)
{
    const std::string log = file.string() + "-wal", index = file.string() + "-shm";
    const std::pair<text, std::function<void()>> ways[] = {
        {"log deleted", [&] { fs::remove(log); }},
        {"index deleted", [&] { fs::remove(index); }},
        {"both deleted", [&] { fs::remove(log), fs::remove(index); }},
        {"log moved", [&] { fs::rename(log, elsewhere); }},
    };
    int all = 0;
    for (const auto& [way, happens] : ways) {
        SCOPED_TRACE(way);
        {
            Server db(file), other(file);
            db.call("Przelej", 5);
            happens();
            for (Server* one : {&db, &other}) EXPECT_THAT([&] { one->call("Przelej", 1); }, failsWith("Niczego nie można już zapisać"));
            EXPECT_THAT([&] { Server{file}; }, failsWith("Najpierw zamknij program"));
            EXPECT_THAT(keepLastState(db), testing::HasSubstr("jest w pliku firmy"));
            fs::copy_file(file, backup, fs::copy_options::overwrite_existing);  // as if the machine stopped here
        }
        all += 5;
        const std::string now = fmt::format("{0}; -{0}", all);
        EXPECT_EQ(balancesOf(backup), now);
        EXPECT_EQ(balancesOf(file), now);
    }
}

TEST_F(CompanyFile, TakesNothingOnceItsLogWasCopiedOver)
{
    const fs::path log = file.string() + "-wal";
    for (const bool emptied : {false, true}) {
        SCOPED_TRACE(emptied);
        {
            Server db(file), other(file);
            db.call("Przelej", 5);
            if (emptied) fs::resize_file(log, 0);
            else {
                fs::copy_file(log, elsewhere);
                db.call("Przelej", 1);
                fs::copy_file(elsewhere, log, fs::copy_options::overwrite_existing);
            }
            for (Server* one : {&other, &db})
                EXPECT_THAT([&] { one->run("insert into KONTO(NAZWA) values ('c')"); },
                            failsWith("sprawdź, czy są w nim ostatnie dokumenty"));
        }
        EXPECT_EQ(balancesOf(file), "5; -5") << "as it was when the log was copied, or last emptied by the program";
    }
}

// The log of the program that was killed holds changes of the newer file.
TEST_F(CompanyFile, IsRefusedWhenAnOlderOneTakesItsPlaceAfterACrash)
{
    for (const bool marked : {true, false}) {
        fs::remove_all(folder);
        fs::create_directory(folder);
        {
            Server db(file);
            db.run(
                "with recursive n(i) as (select 1 union all select i + 1 from n where i < 500) insert into KONTO(NAZWA) select i from n");
            db.copyTo(backup);
        }
        const pid_t child = program([&] {
            Server db(file);
            db.run("delete from KONTO where ID % 2 = 0");
            db.run("pragma wal_checkpoint(truncate)");
            const std::string change = "update KONTO set SALDO = 1 where ID = 101";
            if (marked) db.run(change);
            else db.body().native(change);  // as another tool, whose log tells nothing
            kill(getpid(), SIGKILL);
        });
        endOf(child);
        fs::copy_file(backup, file, fs::copy_options::overwrite_existing);
        fs::last_write_time(file.string() + "-wal", fs::file_time_type::clock::now() - std::chrono::hours(1));
        EXPECT_THAT([&] { Server{file}; }, failsWith(marked ? "nie pasują do siebie" : "uszkodzony"));
    }
}

// A program that dies while it begins a new log leaves the first frame's page as it was in the former one.
TEST_F(CompanyFile, OpensWhenTheFirstFrameOfItsLogWasNotWrittenWhole)
{
    constexpr int page = 32 + 24, pageSize = 4096;
    const fs::path log = file.string() + "-wal";
    endOf(program([&] {
        Server db(file);
        for (int i = 0; i < 3; ++i) db.call("Przelej", 1);
        db.run("pragma wal_checkpoint(full)");
        fs::copy_file(log, elsewhere);
        db.call("Przelej", 1);
        kill(getpid(), SIGKILL);
    }));
    std::string former(pageSize, ' ');
    std::ifstream(elsewhere, std::ios::binary).seekg(page).read(former.data(), pageSize);
    std::fstream(log, std::ios::binary | std::ios::in | std::ios::out).seekp(page).write(former.data(), pageSize);
    EXPECT_EQ(balancesOf(file), "3; -3");
}

TEST_F(CompanyFile, IsCopiedByTheCommandOfTheReadmeWhileSomebodyWorks)
{
    std::ifstream readme(TORVAN_SOURCES "/README.md");
    std::string command;
    while (std::getline(readme, command) && !(command.starts_with("    ") && command.find(".backup") != std::string::npos)) {}
    ASSERT_TRUE(readme);
    Server(file).run(
        "with recursive n(i) as (select 1 union all select i + 1 from n where i < 1500000) insert into KONTO(NAZWA) select i from n");
    std::vector<pid_t> desks;
    for (int i = 0; i < 3; ++i)
        desks.push_back(program([&] {
            Server db(file);
            for (;;) db.call("Przelej", 1);
        }));
    EXPECT_EQ(std::system(fmt::format("cd '{}' && timeout 60 {} > /dev/null", folder.string(), command).c_str()), 0);
    for (pid_t desk : desks) kill(desk, SIGKILL), endOf(desk);
    Server copy(backup);
    EXPECT_EQ(shown(copy.run("select sum(SALDO), count(*) from KONTO")), "0|1500002");
    EXPECT_EQ(shown(copy.run("pragma integrity_check")), "ok");
}

TEST_F(CompanyFile, TakesNothingFromAJournalThatLiesBesideIt)
{
    work(5);
    std::ofstream(file.string() + "-journal") << std::string(4096, 'x');
    EXPECT_THAT([&] { Server{file}; }, failsWith("Przenieś go w inne miejsce"));
    fs::rename(file.string() + "-journal", elsewhere);
    EXPECT_EQ(balancesOf(file), "5; -5");
}

TEST_F(CompanyFile, OpensWhenSeveralProgramsStartAtANewOneTogether)
{
    for (int round = 0; round < 30; ++round) {
        fs::remove_all(folder);
        fs::create_directory(folder);
        {
            Server made(":memory:");
            made.run("insert into KONTO(NAZWA) values ('a'), ('b')");
            made.copyTo(file);
        }
        std::vector<pid_t> programs;
        for (int i = 0; i < 4; ++i)
            programs.push_back(program([&] {
                usleep(i * 700);
                Server db(file);
            }));
        for (pid_t one : programs) EXPECT_EQ(endOf(one), 0);
    }
}

TEST_F(CompanyFile, ComesBackWithWhatLiesBesideItsCopy)
{
    const pid_t child = program([&] {
        Server(file).run("pragma user_version");
        Server db(file);
        db.call("Przelej", 7);
        kill(getpid(), SIGKILL);
    });
    endOf(child);
    Server(folder / "inna.db").run("insert into KONTO(NAZWA) values ('a'), ('b')");
    ASSERT_EQ(restore(folder / "inna.db"), 0) << said();
    EXPECT_EQ(balancesOf(file), "0; 0");
    for (const auto& entry : fs::directory_iterator(folder))
        if (const std::string name = entry.path();
            name.find(".odstawiona-") != name.npos && !name.ends_with("-wal") && !name.ends_with("-shm"))
            elsewhere = name;
    for (int within = 0; within < 3; ++within) {  // one second
        ASSERT_EQ(restore(elsewhere), 0) << said();
        EXPECT_EQ(balancesOf(file), "7; -7");
    }
    EXPECT_EQ(balancesOf(elsewhere), "7; -7") << "what was put aside is never put aside over";

    Server open(elsewhere);
    EXPECT_NE(restore(elsewhere), 0);
    EXPECT_THAT(said(), testing::HasSubstr("otwarta"));
    std::ofstream(backup.string() + "-journal") << "reszta";
    open.copyTo(folder / "kopia2.db");
    fs::rename(folder / "kopia2.db", backup);
    EXPECT_NE(restore(backup), 0);
    EXPECT_THAT(said(), testing::HasSubstr("kopia.db-journal"));
    EXPECT_NE(restore(file, folder), 0);
    EXPECT_THAT(said(), testing::HasSubstr("to folder"));
    EXPECT_NE(restore(file, folder / "nie ma" / "firma.db"), 0);
    EXPECT_THAT(said(), testing::HasSubstr("Nie ma folderu"));
}

// Two programs work while their file is moved, replaced, put back or loses one of them: every change that was accepted is in one of the files.
TEST_F(CompanyFile, LosesNothingThatWasAcceptedWhateverHappensToIt)
{
    std::minstd_rand random(7);
    for (int round = 0; round < 24; ++round) {
        SCOPED_TRACE(round);
        fs::remove_all(folder);
        fs::create_directory(folder);
        Server(file).run("insert into KONTO(NAZWA) values ('a'), ('b')");
        Server(file).copyTo(backup);
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        const auto work = [&](char letter) {
            Server db(file);
            try {
                for (;; usleep(100)) {
                    db.call("Przelej", 1);
                    if (write(ends[1], &letter, 1) != 1) return;
                }
            } catch (const DatabaseError&) {
                keepLastState(db);
            }
        };
        const pid_t programs[] = {program([&] { work('a'); }), program([&] { work('b'); })};
        close(ends[1]);
        char each;
        int accepted = 0;
        for (std::string heard; (heard.find('a') == heard.npos || heard.find('b') == heard.npos) && read(ends[0], &each, 1) == 1;
             ++accepted)
            heard += each;  // both have the file open
        usleep(random() % 20000);
        const int event = round % 4;
        if (event == 0) fs::rename(file, elsewhere);
        if (event == 1) fs::rename(backup, file);
        if (event == 2) kill(programs[0], SIGKILL);
        if (event == 3) fs::remove(file);
        if (event == 2) {
            usleep(random() % 20000);
            kill(programs[1], SIGKILL);
        }
        while (read(ends[0], &each, 1) == 1) ++accepted;
        close(ends[0]);
        for (pid_t one : programs) endOf(one);
        int best = 0;
        for (const auto& entry : fs::directory_iterator(folder)) {
            const std::string name = entry.path();
            if (name.ends_with(".db") || name.find(".ocalona-") != name.npos)
                best = std::max(best, Server(name).value<int>("select SALDO from KONTO where ID=1"));
        }
        EXPECT_GE(best, accepted);
    }
}

TEST_F(CompanyFile, ReachesNoOtherAndNoCode)
{
    Server db(file);
    for (text script : {"attach '{}' as inna", "vacuum into '{}'", "select fts3_tokenizer('obcy', x'4141414141414141')"})
        EXPECT_THROW(db.run(fmt::format(fmt::runtime(script), elsewhere.string())), DatabaseError) << script;
    EXPECT_FALSE(fs::exists(elsewhere));
}

TEST_F(CompanyFile, IsWaitedForByAProgramThatStarts)
{
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    const pid_t child = program([&] {
        Server db(file);
        db.atomic([&] {
            db.call("Przelej", 1);
            if (write(ends[1], "x", 1) != 1) return;
            sleep(6);
        });
    });
    char none;
    ASSERT_EQ(read(ends[0], &none, 1), 1);
    std::string told;
    bool stoppable = false;
    const PatientOpening patient([&](text what, bool waits) {
        told = what;
        stoppable = waits;
        return true;
    });
    Server db(file);
    db.call("Przelej", 1);
    EXPECT_THAT(told, testing::HasSubstr("Inny program"));
    EXPECT_TRUE(stoppable);
    EXPECT_EQ(balances(db), "2; -2");
    EXPECT_EQ(endOf(child), 0);
}
