// Random work of all subjects, alone and in programs that are killed in the middle of it.
#include "platform/testing/fixture.hpp"
#include "platform/testing/random/work.hpp"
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

const std::string approvedCorrections = "select count(*) from DOKUMENT_MAGAZYNOWY where DOK_KOREKTY = 1 and FLAGA_STANU <> 1";

class RandomWork : public CheckedCompany {
protected:
    void work(int steps, const std::vector<text>& subjects, int checkedEvery = 20)
    {
        const char* chosen = std::getenv("TORVAN_SEED");  // for other work than the usual
        const auto seed = unsigned(chosen ? std::atoi(chosen) : 0);
        random_work::User users[] = {{db, administrator, 2 * seed + 1, subjects}, {db, storeman, 2 * seed + 2, subjects}};
        for (int step = 0; step < steps; ++step) {
            users[step % 2].step();
            if (step % checkedEvery != 0) continue;
            ASSERT_THAT(inconsistencies(db), testing::IsEmpty()) << "after step " << step;
        }
        const int turns = steps / 2 / int(users[0].accepted.size());
        for (auto [subject, accepted] : users[0].accepted) EXPECT_GT(accepted, turns / 4) << subject;
    }
};
}

TEST_F(RandomWork, LeavesTheStockSound)
{
    work(1500, {"warehouse"});
    EXPECT_GT(db.value<int>(approvedCorrections), 3);
}

TEST_F(RandomWork, OfInvoicesAndTheirCorrectionsAddsUp)
{
    work(2000, {"invoices", "corrections"});
    EXPECT_GT(db.value<int>("select count(*) from DOKUMENT_HANDLOWY where DOK_KOREKTY = 1 and FLAGA_STANU <> 1"), 3);
}

TEST_F(RandomWork, OfAMonthLeavesWhatEachCustomerOwesAfterEveryStep)
{
    work(600, {"money"}, 1);
    EXPECT_GT(db.value<int>("select count(*) from DOKUMENT_FINANSOWY where OPIS like 'Zwrot nadpłaty%'"), 3);
}

TEST_F(RandomWork, OfTheCollectorLosesAndDoublesNothing)
{
    work(2000, {"collector", "warehouse", "invoices", "orders"});
    EXPECT_GT(db.value<int>("select count(*) from BUFOR where STAN_BUFORA > 0"), 3);
    EXPECT_GT(db.value<int>("select count(*) from KOD_EGZEMPLARZA where FLAGA_STANU = 0"), 3);
}

TEST_F(RandomWork, AroundOrdersKeepsWhatIsReservedAndAwaited)
{
    work(2400, {"warehouse", "invoices", "orders", "clipboard", "reservations", "generator"});
    EXPECT_GT(db.value<int>("select count(*) from ZAMOWIENIE where NR_ZAMOWIENIA_KLIENTA like 'wygenerowane%' and FLAGA_STANU = 0"), 3);
}

TEST_F(RandomWork, AtTheRetailDeskAddsUp)
{
    work(1000, {"receipts"});
    EXPECT_GT(db.value<int>("select count(*) from DOKUMENT_FINANSOWY where OPIS like 'Reszta%'"), 3);
}

TEST_F(RandomWork, WithPackagingChargesItOnce)
{
    work(1200, {"packaging", "warehouse", "invoices"});
    EXPECT_GT(db.value<int>("select count(*) from ROZRACHUNEK where TYP_DOK = 'm' and DO_ZAPLATY = 0"), 3);
}

TEST_F(RandomWork, WithTemplatesMakesSerialDocuments)
{
    work(900, {"serial", "warehouse", "invoices"});
    EXPECT_GT(db.value<int>("select count(*) from DOKUMENT_HANDLOWY where ID_SZABDOKSER > 0"), 3);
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
        const pid_t programs[] = {startProgram(company.file(), administrator, round), startProgram(company.file(), storeman, 1000 + round)};
        for (pid_t program : programs) {
            ASSERT_GT(program, 0);
            std::this_thread::sleep_for(std::chrono::microseconds(dice() % 15'000));
            kill(program, SIGKILL);
            int status = 0;
            waitpid(program, &status, 0);
            EXPECT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL) << "a program failed by itself in round " << round;
        }
        Server db(company.file());
        ASSERT_THAT(inconsistencies(db), testing::IsEmpty()) << "round " << round;
    }
    EXPECT_GT(Server(company.file()).value<int>(documents), before + 40);
}
