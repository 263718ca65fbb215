// Random work of all subjects, alone and in programs that are killed in the middle of it.
#include "platform/sample/invoices.hpp"
#include "platform/testing/fixture.hpp"
#include "platform/testing/random/work.hpp"
#include "platform/testing/settings.hpp"
#include <csignal>
#include <sys/wait.h>
#include <thread>

using namespace sample;

namespace {
// Answers once the program is at work.
pid_t startProgram(const std::string& file, ref user, unsigned seed)
{
    int working[2];
    if (pipe(working) != 0) return -1;
    pid_t child = fork();
    if (child == 0) {
        try {
            Server db(file);
            random_work::User someone(db, user, seed);
            someone.step();
            close(working[1]);
            for (;;) someone.step();
        } catch (const std::exception& failure) {
            std::fprintf(stderr, "%s\n", failure.what());
            _exit(1);
        }
    }
    close(working[1]);
    char nothing;
    EXPECT_EQ(read(working[0], &nothing, 1), 0);
    close(working[0]);
    return child;
}

using Contents = std::map<std::string, std::vector<std::string>>;  // the rows of each table
Contents contentsOf(Server& db)
{
    // A change books anew, so rows that nothing refers to get other ids.
    const auto hasPassingId = [](text table) { return table == "HISTORIA_MAGAZYNU" || table == "INTER_DOK_VAT"; };
    Contents all;
    for (auto [table] : db.select<std::string>("select name from sqlite_master where type = 'table' and name not like 'sqlite%'"
                                               " and name not in ('LOG_ZMIAN', 'LOG_WYKONANIA', 'ZAZNACZONE')")) {
        for (auto& row : db.run("select * from " + table).rows) {
            if (hasPassingId(table)) row[0] = {};
            all[table].push_back(shown(Rows{{}, {row}}));
        }
        std::ranges::sort(all[table]);
    }
    return all;
}

// What the first has and the second lacks.
std::string missingIn(const Contents& second, const Contents& first)
{
    std::string missing;
    for (const auto& [table, rows] : first) {
        std::vector<std::string> gone;
        const auto there = second.find(table);
        if (there == second.end()) gone = rows;
        else std::ranges::set_difference(rows, there->second, std::back_inserter(gone));
        for (const std::string& row : gone) missing += table + " " + row + "\n";
    }
    return missing;
}

// What the work must have made, to have tried it: more than `least` rows.
struct Made {
    std::string rows;  // "TABLE where …"
    int least = 3;
};
const Made corrections{"DOKUMENT_MAGAZYNOWY where DOK_KOREKTY = 1 and FLAGA_STANU <> 1", 0},
    deposits{"ROZRACHUNEK where TYP_DOK = 'm' and DO_ZAPLATY = 0"};

class RandomWork : public CheckedCompany {
protected:
    void TearDown() override
    {
        CheckedCompany::TearDown();
        if (HasFailure()) ADD_FAILURE() << "These settings were drawn: " << settings;
    }
    // Luck and the settings may let other work than the usual do little of one kind. It then goes on, for as long again.
    void work(int steps, const std::vector<text>& subjects, const std::vector<Made>& made = {}, int checkedEvery = 20)
    {
        const char* chosen = std::getenv("TORVAN_SEED");
        const auto seed = unsigned(chosen ? std::atoi(chosen) : 0);
        random_work::User users[] = {{db, administrator, 2 * seed + 1, subjects}, {db, storeman, 2 * seed + 2, subjects}};
        const int change = steps / 4;  // of the settings; at first they are as delivered
        const auto lacking = [&]() -> std::string {
            const int turns = steps / 2 / int(users[0].accepted.size());
            for (auto [subject, accepted] : users[0].accepted)
                if (accepted <= turns / 4) return std::string(subject);
            for (const Made& each : made)
                if (db.value<int>("select count(*) from " + each.rows) <= each.least) return each.rows;
            return "";
        };
        const int most = chosen ? 2 * steps : steps;
        for (int step = 0; step < steps || (step < most && !lacking().empty()); ++step) {
            if (step % change == 0 && step > 0)
                settings += "\nfrom step " + std::to_string(step) + " on: " + drawSettings(db, 4 * seed + unsigned(step / change));
            users[step % 2].step();
            if (step % checkedEvery != 0) continue;
            ASSERT_THAT(inconsistencies(db), testing::IsEmpty()) << "after step " << step;
        }
        EXPECT_EQ(lacking(), "") << "was done too seldom";
    }

    std::vector<ref> opened(const std::string& table, const std::string& id)
    {
        std::vector<ref> all;
        for (auto [one] : db.select<ref>("select " + id + " from " + table + " where SEMAFOR is not null order by 1 desc"))
            all.push_back(one);
        return all;
    }
    bool anythingOpen()
    {
        return !opened("DOKUMENT_HANDLOWY", "ID_DOKUMENTU_HANDLOWEGO").empty()
               || !opened("DOKUMENT_MAGAZYNOWY", "ID_DOK_MAGAZYNOWEGO").empty() || !opened("ZAMOWIENIE", "ID_ZAMOWIENIA").empty();
    }
    void cancelEverything()
    {
        for (ref id : opened("DOKUMENT_HANDLOWY", "ID_DOKUMENTU_HANDLOWEGO")) InvoiceClerk(db).cancel(id);
        for (ref id : opened("DOKUMENT_MAGAZYNOWY", "ID_DOK_MAGAZYNOWEGO"))
            if (header(id, "DOK_KOREKTY") == "1") db.call("HX_AnulujKorekteDokMag", id, administrator);
            else cancel(id);
        for (ref id : opened("ZAMOWIENIE", "ID_ZAMOWIENIA")) db.call("WU_UsunBlokadeZamowienia", id, false);
    }

    std::string settings;  // drawn so far
};
}

TEST_F(RandomWork, ThatIsCancelledLeavesNoTrace)
{
    const std::string logged = "select count(*) from LOG_ZMIAN";  // whatever was approved
    std::mt19937 dice;
    int compared = 0;
    for (text subject : {"warehouse", "invoices", "orders", "receipts"}) {
        random_work::User user(db, administrator, 1, {subject});
        for (int round = 0; round < 40; ++round) {
            settings = drawSettings(db, unsigned(round));
            for (int step = 0; step < 5; ++step) user.step();
            cancelEverything();
            const Contents before = contentsOf(db);
            const int approvals = db.value<int>(logged);
            user.step();
            bool edited = anythingOpen();
            for (auto steps = dice() % 7; edited && steps > 0; --steps) {
                user.step();
                edited = anythingOpen() && db.value<int>(logged) == approvals;
            }
            if (!edited) continue;
            cancelEverything();
            const Contents after = contentsOf(db);
            ASSERT_EQ(missingIn(after, before) + "---\n" + missingIn(before, after), "---\n") << subject << ", round " << round;
            ++compared;
        }
    }
    EXPECT_GT(compared, 20);
}

TEST_F(RandomWork, LeavesTheStockSound) { work(1800, {"warehouse", "lists"}, {corrections}); }

TEST_F(RandomWork, AmongDeliveriesAndWarehousesLeavesThemSound) { work(1200, {"stores", "orders"}, {corrections}); }

TEST_F(RandomWork, OfInvoicesAndTheirCorrectionsAddsUp)
{
    work(2000, {"invoices", "corrections"}, {{"DOKUMENT_HANDLOWY where DOK_KOREKTY = 1 and FLAGA_STANU <> 1"}});
}

TEST_F(RandomWork, OfAMonthLeavesWhatEachCustomerOwesAfterEveryStep)
{
    work(600, {"money"}, {{"DOKUMENT_FINANSOWY where OPIS like 'Zwrot nadpłaty%'"}}, 1);
}

TEST_F(RandomWork, OfAMonthWithDepositsAndAdvancesOnOrdersDoesSoToo)
{
    work(1200, {"money", "orders", "invoices", "packaging"}, {{"ZAMOWIENIE where ZALICZKA > 0", 0}, deposits}, 8);
}

TEST_F(RandomWork, OfTheCollectorLosesAndDoublesNothing)
{
    work(2000, {"collector", "warehouse", "invoices", "orders"},
         {{"BUFOR where STAN_BUFORA > 0"}, {"KOD_EGZEMPLARZA where FLAGA_STANU = 0"}});
}

TEST_F(RandomWork, AroundOrdersKeepsWhatIsReservedAndAwaited)
{
    work(2400, {"warehouse", "invoices", "orders", "clipboard", "reservations", "generator"},
         {{"ZAMOWIENIE where NR_ZAMOWIENIA_KLIENTA like 'wygenerowane%' and FLAGA_STANU = 0"}});
}

TEST_F(RandomWork, AtTheRetailDeskAddsUp) { work(1000, {"receipts"}, {{"DOKUMENT_FINANSOWY where OPIS like 'Reszta%'"}}); }

TEST_F(RandomWork, WithPackagingChargesItOnce) { work(1200, {"packaging", "warehouse", "invoices"}, {deposits}); }

TEST_F(RandomWork, WithTemplatesMakesSerialDocuments)
{
    work(900, {"serial", "warehouse", "invoices"}, {{"DOKUMENT_HANDLOWY where ID_SZABDOKSER > 0"}});
}

TEST_F(RandomWork, OfAllSubjectsLeavesASoundDatabase) { work(2000, {}); }

TEST(KilledPrograms, LeaveASoundDatabase)
{
    Company company;
    const std::string documents = "select max(ID_POZ_DOK_MAG) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO";
    const int before = company.db.value<int>(documents);
    useDatabase(nullptr);  // a connection must not cross a fork
    std::mt19937 dice;
    for (unsigned round = 0; round < 40; ++round) {
        const std::string settings = drawSettings(*std::make_unique<Server>(company.file()), round);
        const pid_t programs[] = {startProgram(company.file(), administrator, round), startProgram(company.file(), storeman, 1000 + round)};
        for (pid_t program : programs) {
            ASSERT_GT(program, 0);
            std::this_thread::sleep_for(std::chrono::microseconds(dice() % 15'000));
            kill(program, SIGKILL);
            int status = 0;
            waitpid(program, &status, 0);
            EXPECT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL)
                << "a program failed by itself in round " << round << " with " << settings;
        }
        Server db(company.file());
        ASSERT_THAT(inconsistencies(db), testing::IsEmpty()) << "round " << round << " with " << settings;
    }
    EXPECT_GT(Server(company.file()).value<int>(documents), before + 40);
}
