#include "platform/engine/body.hpp"
#include "platform/engine/companyfile.hpp"
#include "platform/engine/fixture.hpp"
#include "platform/engine/plans.hpp"
#include "platform/engine/programs.hpp"
#include "platform/engine/schema.hpp"
#include <csignal>
#include <fstream>
#include <grp.h>
#include <optional>
#include <random>
#include <thread>

using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

struct Konto : Group {
    static constexpr auto table = "KONTO";
    COLUMN(ref,      ID, "key");
    COLUMN(Text<20>, NAZWA);
    COLUMN(int32,    SALDO);
    COLUMN(int32,    MNOZNIK, "default 1");
    static constexpr TableKey keys[] = {{"NAZWA", "NAZWA", TableKey::Unique}};
    static constexpr const char* triggers[] = {
        "KONTO_NOTED after update of SALDO on KONTO begin insert into RUCH(ID_KONTA) values (new.ID); end"};
};
struct Ruch : Group {
    static constexpr auto table = "RUCH";
    COLUMN(ref, ID_KONTA);
    COLUMN(ref, ID2, "zero");
    static constexpr TableKey keys[] = {{"RAZ", "ID_KONTA, ID2", TableKey::UniqueIgnore}};
};
TABLE(Konto);
TABLE(Ruch);

void refuseDebts(Server& db)
{
    if (db.value<bool>("select 1 from RUCH join KONTO on ID=ID_KONTA where SALDO<-1000000")) throw Refusal("Debet!");
    db.run("delete RUCH where ID2=0");
}
const BeforeCommit step{refuseDebts};

struct Transfer : Group {
    COLUMN(int32,    amount);
    COLUMN(Text<20>, ending, "optional default ok");
    COLUMN(int32,    balance, "out");
};
Rows transfer(Server& db, Transfer& a)
{
    a.balance = db.value<int32>("select SALDO from KONTO where ID=1") + a.amount;
    db.execute("update KONTO set SALDO={} where ID=1", a.balance);
    if (a.ending == "refuse") throw Refusal("Odmowa!");
    db.execute("update KONTO set SALDO=SALDO-{} where ID=2", a.amount);
    if (a.ending == "done") throw Done("Ostrzeżenie!");
    if (a.ending == "durable") db.commitDurably();
    Rows rows = Rows::of(a.ending);
    rows.code = 7;
    return rows;
}
const Procedure transferProcedure{"Przelej", transfer};

struct Ending : Group {
    COLUMN(Text<20>, ending);
};
Rows transferTwice(Server& db, const Ending& a)
{
    db.call("Przelej", 1, "done");
    return db.call("Przelej", 10, a.ending);
}
Rows balance(Server& db, const Ending&) { return db.run("select SALDO from KONTO where ID=1"); }
const Procedure others[] = {{"PrzelejDwaRazy", transferTwice}, {"PodajSaldo", balance}};

int refusing(Server&, int) { throw Refusal("Z funkcji!"); }
const ScalarFunction refusingFunction{"Func_Odmow", refusing};
Rows refusingRows(Server&) { throw Refusal("Z tabeli!"); }
const TableFunction refusingTable{"Func_OdmowTabela", "x", refusingRows};

// Runs the statement that calls it, and then more others than are kept prepared.
int countingDown(Server& db, int left)
{
    if (left == 0) return 0;
    const int below = db.value<int>("select dbo.Func_Odlicz({})", left - 1);
    for (int i = 0; i < 2500; ++i) db.run("select 1 as N" + std::to_string(i));
    return below + 1;
}
const ScalarFunction countingFunction{"Func_Odlicz", countingDown};

TEST_F(Engine, ProcedureCommitsOrUndoesItself)
{
    Server db(file);
    EXPECT_EQ(shown(db.run("CALL dbo.przelej ( -2.0 )")), "ok");
    EXPECT_THROW(db.run("call Przelej(100, refuse)"), Refusal);
    EXPECT_THROW(db.call("Przelej", 5, "done"), Done);
    db.atomic([&] {
        db.call("Przelej", 10, "durable");
        EXPECT_THROW(db.call("Przelej", 100, "refuse"), Refusal);
    });
    EXPECT_THROW(db.atomic([&] { db.call("Przelej", 100), db.run("select brak"); }), DatabaseError);
    EXPECT_FALSE(db.inTransaction());
    Server other(file);
    EXPECT_EQ(balances(other), "13; -13");
}

TEST_F(Engine, InnerProcedureThatIsDoneDoesNotEndTheOuterOne)
{
    Server db(file);
    EXPECT_THAT([&] { db.call("PrzelejDwaRazy", "ok"); }, ThrowsMessage<Done>(HasSubstr("Ostrzeżenie!")));
    EXPECT_EQ(balances(db), "11; -11");
    EXPECT_THROW(db.call("PrzelejDwaRazy", "refuse"), Refusal);
    EXPECT_EQ(shown(db.call("PodajSaldo", "")), "11");
}

TEST_F(Engine, CallsFillBoundVariablesAndNameWhatIsWrong)
{
    Server db(file);
    Value code, balance;
    auto bound = [&](text name) { return name == "RC" ? &code : name == "x" ? &balance : nullptr; };
    db.run("&RC = call Przelej(3, 'a,b)', &x[OUT])", bound);
    EXPECT_THROW(db.run("&RC = call Przelej(3, 'refuse', &x[OUT])", bound), Refusal);
    EXPECT_EQ(textOf(code) + textOf(balance), "73");
    EXPECT_THAT([&] { db.run("call Przelej(3, '', &y[OUT])", bound); }, failsWith("&y"));
    for (const char* sql : {"call Przelej()", "call Przelej({},{},{},{})", "call Przelej(1,)", "call Przelej(1", "call Przelej(1)(2)"})
        EXPECT_THAT([&] { db.check(sql); }, failsWith("Przelej")) << sql;
    EXPECT_THAT([&] { db.call("Nieznana"); }, failsWith("Nieznana"));
    db.check("&RC = call Przelej({}, {}, &x[OUT])");
    EXPECT_EQ(balances(db), "3; -3");
}

TEST_F(Engine, StepsRunBeforeAPlainStatementCommits)
{
    Server db(file);
    EXPECT_EQ(db.execute("update KONTO set SALDO=5 where ID=1"), 1);
    EXPECT_EQ(db.value<int>("select count(*) from RUCH"), 0);
    EXPECT_THROW(db.run("update KONTO set SALDO=-2000000"), Refusal);
    EXPECT_EQ(balances(db), "5; 0");
}

TEST_F(Engine, WhatAFunctionThrowsReachesTheCaller)
{
    Server db(file);
    EXPECT_THAT([&] { db.run("update KONTO set SALDO=1+dbo.Func_Odmow(ID)"); }, ThrowsMessage<Refusal>("Z funkcji!"));
    EXPECT_THAT([&] { db.run("select * from Func_OdmowTabela()"); }, ThrowsMessage<Refusal>("Z tabeli!"));
    EXPECT_EQ(balances(db), "0; 0");
}

TEST_F(Engine, AFunctionMayRunTheStatementThatCallsIt)
{
    Server db(file);
    for (int i = 0; i < 2; ++i) EXPECT_EQ(db.value<int>("select dbo.Func_Odlicz({})", 3), 3);
}

TEST_F(Engine, KeysRefuseOrIgnoreASecondRow)
{
    Server db(file);
    EXPECT_THAT([&] { db.run("insert into KONTO(NAZWA) values ('A ')"); }, failsWith("Violation of PRIMARY KEY: duplicate row in KONTO"));
    EXPECT_EQ(db.execute("insert into RUCH(ID_KONTA, ID2) values (1, 1), (1, 1), (2, null), (2, 0)"), 2);
    db.run("delete KONTO where ID=2");
    Konto added;
    EXPECT_EQ(db.insert("konto", added), 3);
}

TEST_F(Engine, OlderFileGainsWhatItLacksAndLosesNothing)
{
    {
        Server old(file);
        for (auto sql : {"drop trigger KONTO_NOTED", "drop table RUCH", "drop index KONTO__NAZWA", "alter table KONTO drop column MNOZNIK",
                         "create index KONTO__NAZWA on KONTO(SALDO)", "alter table KONTO add column DAWNA default 'jest'",
                         "create view WLASNY as select top 1 NAZWA from dbo.KONTO order by ID", "pragma user_version=1"})
            old.run(sql);
    }
    Server db(file);
    EXPECT_EQ(shown(db.run("select NAZWA, MNOZNIK, DAWNA, (select * from WLASNY) from KONTO order by ID")), "a|1|jest|a; b|1|jest|a");
    EXPECT_THROW(db.run("update KONTO set NAZWA='a'"), DatabaseError);
    EXPECT_THROW(db.run("update KONTO set SALDO=-2000000"), Refusal);
    const std::string version = shown(db.run("pragma schema_version"));
    EXPECT_EQ(shown(Server(file).run("pragma schema_version")), version);
}

TEST_F(Engine, UpgradeWaitsForOlderProgramsAndKeepsACopy)
{
    {
        Server older(file);
        older.call("Przelej", 3);
        older.run("pragma application_id=0x54525641");
        EXPECT_THAT([&] { Server{file}; }, failsWith("Zamknij najpierw starszą wersję"));
    }
    std::string told;
    bool stoppable = true;
    {
        const PatientOpening patient([&](text what, bool waits) { return told = what, stoppable = waits, true; });
        Server{file};
    }
    EXPECT_THAT(told, HasSubstr("nową wersją"));
    EXPECT_FALSE(stoppable);
    Server copy(file.string() + ".kopia-wersji-0");
    EXPECT_EQ(balances(copy), "3; -3");
}

TEST_F(Engine, NewerFileIsLeftAlone)
{
    {
        Server newer(file);
        newer.run("create index KONTO__NOWY on KONTO(SALDO)");
        newer.run("pragma application_id=0x54526000");
    }
    const auto written = fs::last_write_time(file);
    EXPECT_THAT([&] { Server{file}; }, failsWith("nowszej wersji"));
    EXPECT_EQ(fs::last_write_time(file), written);
}

// The one that opens the file has looked already, and waits for its turn while the other goes on.
TEST_F(Engine, AnOlderProgramThatComesDuringAnUpgradeNeitherJoinsNorIsOverlooked)
{
    constexpr std::chrono::milliseconds longEnough(300);
    const auto meanwhile = [&](text refusal, const std::function<void(engine::Presence&)>& work) {
        std::string told;
        engine::Presence other;
        other.watch(file);
        std::optional<engine::Presence::Turn> turn(std::in_place, other);
        std::thread opening([&] {
            try {
                Server{file};
            } catch (const DatabaseError& failure) {
                told = failure.what();
            }
        });
        std::this_thread::sleep_for(longEnough);
        work(other);
        turn.reset();
        opening.join();
        EXPECT_THAT(told, HasSubstr(refusal));
    };
    Server(file).run("pragma application_id=0x54525641");
    meanwhile("Zamknij najpierw starszą wersję", [](engine::Presence& older) { older.announce(); });
    Server db(file);
    meanwhile("nowszej wersji", [&](engine::Presence&) { db.run("pragma application_id=0x54526000"); });
}

TEST_F(Engine, FileFoundDamagedTakesNothingUntilItIsReplaced)
{
    const fs::path sound = folder / "kopia.db";
    std::int64_t place = 0;
    {
        Server db(file);
        db.copyTo(sound);
        place = db.value<std::int64_t>("select (rootpage - 1) * page_size from sqlite_master, pragma_page_size where name = 'KONTO'");
    }
    std::fstream(file).seekp(place) << std::string(100, 'x');
    {
        Server db(file), other(file);
        EXPECT_THAT([&] { balances(db); }, failsWith("uszkodzony"));
        EXPECT_THAT([&] { other.run("insert into RUCH(ID_KONTA) values (1)"); }, failsWith("niczego zapisać"));
    }
    EXPECT_THAT([&] { Server{file}; }, failsWith("uszkodzony"));
    fs::copy_file(sound, file, fs::copy_options::overwrite_existing);
    EXPECT_NO_THROW(Server(file).call("Przelej", 1));
}

TEST_F(Engine, NetworkSharesAreToldByTheDeepestMount)
{
    std::ofstream(folder / "mounts") << "/dev/sda / ext4 rw 0 0\nserwer:/a /siec nfs4 rw 0 0\n/dev/sdb /siec/dysk ext4 rw 0 0\n"
                                        "//serwer/b /dane\\040firmy cifs rw 0 0\n";
    for (auto [path, remote] :
         {std::pair{"/siec/firma.db", true}, {"/siec2/firma.db", false}, {"/siec/dysk/firma.db", false}, {"/dane firmy/firma.db", true}})
        EXPECT_EQ(isOnNetwork(path, folder / "mounts"), remote) << path;
}

TEST_F(Engine, MembersOfTheFilesGroupWorkAtOnce)
{
    if (geteuid() != 0) GTEST_SKIP() << "only root can act as two users";
    constexpr gid_t staff = 4000;
    for (const fs::path& shared : {folder, file}) {
        ASSERT_EQ(chown(shared.c_str(), 0, staff), 0);
        fs::permissions(shared, fs::perms::owner_all | fs::perms::group_all);
    }
    auto as = [&](uid_t user) {
        if (setgroups(1, &staff) != 0 || setgid(user) != 0 || setuid(user) != 0) throw std::runtime_error("setuid");
    };
    int opened[2];
    ASSERT_EQ(pipe(opened), 0);
    const pid_t first = program([&] {
        as(4001);
        Server db(file);
        db.call("Przelej", 1);
        close(opened[1]);
        pause();
    });
    close(opened[1]);
    char none;
    EXPECT_EQ(read(opened[0], &none, 1), 0);
    auto second = [&] { as(4002), Server(file).call("Przelej", 1); };
    EXPECT_EQ(endOf(program(second)), 0);
    kill(first, SIGKILL);
    endOf(first);
    EXPECT_EQ(endOf(program(second)), 0);
    Server db(file);
    EXPECT_EQ(balances(db), "3; -3");
}

TEST_F(Engine, FilesAndCopiesAreTheOwnersAlone)
{
    Server db(file);
    db.call("Przelej", 4);
    db.copyTo(folder / "kopia.db");
    for (const auto& entry : fs::directory_iterator(folder))
        EXPECT_EQ(entry.status().permissions(), fs::perms::owner_read | fs::perms::owner_write) << entry;
    Server copy(folder / "kopia.db");
    EXPECT_EQ(balances(copy), "4; -4");
}

TEST_F(Engine, FilesInAFolderOfSeveralDesksAreTheirGroups)
{
    using enum fs::perms;
    fs::create_directory(folder / "biuro");
    fs::permissions(folder / "biuro", owner_all | group_all | set_gid);
    Server db(folder / "biuro/firma.db");
    db.copyTo(folder / "biuro/kopia.db");
    for (const auto& entry : fs::directory_iterator(folder / "biuro"))
        EXPECT_EQ(entry.status().permissions(), owner_read | owner_write | group_read | group_write) << entry;
}

TEST_F(Engine, BadFilesAreRefusedInPolishAndLeftAlone)
{
    EXPECT_THAT([&] { Server(folder / "brak" / "firma.db"); }, failsWith("nie istnieje"));
    EXPECT_THAT([&] { Server{folder}; }, failsWith("Nie można otworzyć"));

    const std::string letter(3000, 'x');
    std::ofstream(folder / "list.txt") << letter;
    EXPECT_THAT([&] { Server(folder / "list.txt"); }, failsWith("nie jest bazą danych"));
    EXPECT_EQ(fs::file_size(folder / "list.txt"), letter.size());

    Server(folder / "obca.db").run("pragma application_id=0");
    EXPECT_THAT([&] { Server(folder / "obca.db"); }, failsWith("nie jest bazą danych"));

    std::fstream(file).seekp(100) << letter;
    EXPECT_THAT([&] { Server{file}; }, failsWith("uszkodzony"));
}

TEST_F(Engine, ReadOnlyFileIsRefused)
{
    fs::permissions(folder, fs::perms::all);
    fs::permissions(file, fs::perms::owner_read | fs::perms::group_read | fs::perms::others_read);
    EXPECT_EQ(endOf(program([&] {
                  constexpr uid_t nobody = 65534;  // root may write anything
                  if (geteuid() == 0 && setuid(nobody) != 0) throw std::runtime_error("setuid");
                  EXPECT_THAT([&] { Server{file}; }, failsWith("tylko do odczytu"));
              })),
              0);
}

TEST_F(Engine, FullDiskUndoesTheWholeOperation)
{
    Server db(file);
    db.run("pragma max_page_count=1");
    auto work = [&] {
        db.call("Przelej", 1);
        EXPECT_THAT([&] { db.execute("insert into KONTO(NAZWA) values ({})", std::string(100000, 'x')); }, failsWith("Brak miejsca"));
        db.call("Przelej", 1);
    };
    EXPECT_THAT([&] { db.atomic(work); }, failsWith("wycofana"));
    EXPECT_EQ(balances(db), "0; 0");
    db.run("pragma max_page_count=100000");
    db.call("Przelej", 1);
    EXPECT_EQ(balances(db), "1; -1");
}

TEST_F(Engine, TellsWhetherASelectIsSorted)
{
    Server db(file);
    EXPECT_FALSE(sorts(db, "select * from KONTO order by NAZWA limit 5"));
    EXPECT_TRUE(sorts(db, "select * from KONTO order by SALDO limit 5"));
    EXPECT_FALSE(sorts(db, "select * from KONTO where ID = 1 order by SALDO")) << "a single row";
    EXPECT_FALSE(sorts(db, "select * from KONTO where ID in (select ID from KONTO order by SALDO limit 5) order by ID"));
}

TEST(Plans, ALongSelectIsCutShortAndAWriteNeverIs)
{
    Server db(":memory:");
    const std::string counting = "with recursive n(i) as (select 1 union all select i + 1 from n where i < {}) ";
    const std::string sum = counting + "select sum(i) from n";
    for (int again = 0; again < 20; ++again)  // SQLite counts on in a statement that is used again
        EXPECT_EQ(shown(runWithin(db, 100'000, sqlText(sum, 3000)).value()), "4501500");
    EXPECT_FALSE(runWithin(db, 100'000, sqlText(sum, 1'000'000)));
    EXPECT_THROW(runWithin(db, 100'000, "select * from NIEMA"), std::exception);
    EXPECT_TRUE(runWithin(db, 1000, sqlText(counting + "insert into KONTO (NAZWA) select i from n", 30'000)));
    EXPECT_EQ(shown(db.query(sqlText(sum, 1'000'000))), "500000500000") << "the allowance went on";

    const DataState before = stateOfData(db);
    db.query("select * from KONTO");
    EXPECT_EQ(stateOfData(db), before);
    db.execute("update KONTO set SALDO = 1 where ID = 1");
    EXPECT_NE(stateOfData(db), before);
}

TEST_F(Engine, ProgramsAtOnceLoseNoChange)
{
    file = folder / "nowa.db";
    auto work = [&] {
        Server db(file);
        db.run("insert or ignore into KONTO(ID, NAZWA) values (1, 'a'), (2, 'b')");
        for (int i = 0; i < 400; ++i) db.call("Przelej", 1);
    };
    for (pid_t child : {program(work), program(work), program(work)}) EXPECT_EQ(endOf(child), 0);
    Server db(file);
    EXPECT_EQ(balances(db), "1200; -1200");
}

TEST_F(Engine, WriterThatNeverEndsGivesAnErrorWhileReadingGoesOn)
{
    Server holder(file), db(file);
    holder.atomic([&] {
        holder.call("Przelej", 1);
        EXPECT_EQ(balances(db), "0; 0");
        EXPECT_EQ(shown(db.call("PodajSaldo", "")), "0");
        writeWhenFree(db, {"update KONTO set NAZWA='później' where ID=1"});
        EXPECT_THAT([&] { db.call("Przelej", 1); }, failsWith("zajęta przez inny program"));
    });
    db.call("Przelej", 1);
    EXPECT_EQ(balances(db), "2; -2");
    writeWhenFree(db, {"update KONTO set NAZWA='teraz' where ID=2"});
    EXPECT_EQ(shown(holder.run("select NAZWA from KONTO order by ID")), "później; teraz");
}

TEST_F(Engine, KilledProgramLeavesWholeProcedures)
{
    std::minstd_rand random(1);
    for (int round = 0; round < 20; ++round) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        pid_t child = program([&] {
            Server db(file);
            for (int32 balance = db.value<int32>("select SALDO from KONTO where ID=1") + 1;; ++balance) {
                db.call("Przelej", 1);
                if (write(ends[1], &balance, sizeof balance) < 0) return;
            }
        });
        close(ends[1]);
        int32 finished = 0;
        ASSERT_GT(read(ends[0], &finished, sizeof finished), 0);
        usleep(random() % 5000);
        kill(child, SIGKILL);
        endOf(child);
        while (read(ends[0], &finished, sizeof finished) > 0) {}
        close(ends[0]);
        Server db(file);
        EXPECT_EQ(shown(db.query("select sum(SALDO), max(SALDO)>={} from KONTO", finished)), "0|1");
        EXPECT_EQ(shown(db.run("pragma integrity_check")), "ok");
    }
}

}
