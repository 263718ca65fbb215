// Random work, alone and in programs that are killed in the middle of it.
#include "platform/testing/fixture.hpp"
#include <csignal>
#include <random>
#include <sys/wait.h>
#include <thread>

using namespace sample;

namespace {
// Does whatever a user could, on few articles so that documents get in each other's way. Resumes what he left open.
class RandomUser {
public:
    RandomUser(Server& db, ref user, unsigned seed) : db(db), clerk(db), user(user), dice(seed) {}
    // Cancelling and approving a new issue or receipt are never refused, so their refusals are thrown on.
    void step()
    {
        ref id = any("select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where SEMAFOR = {}", user);
        std::size_t choice = roll(10);
        const bool corrects = isCorrection(id);
        if (id && choice == 0) return corrects ? void(db.call("HX_AnulujKorekteDokMag", id, user)) : clerk.cancel(id);
        try {
            if (!id || (choice == 1 && roll(3) == 0)) begin();
            else if (choice <= 3 && corrects) db.call("HX_ZatwierdzKorekteDokMag", id, TODAY(), "", "", user);
            else if (choice <= 3) clerk.approve(id, roll(4) == 0);
            else if (choice == 4 && corrects) chooseReturn(id);
            else if (choice <= 6 && !corrects) clerk.add(id, {someArticle(id), someQuantity(), decimal(1 + roll(20))});
            else edit(any("select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {}", id));
            ++accepted;
        } catch (const Refusal&) {}
    }
    int accepted = 0;
private:
    std::size_t roll(std::size_t sides) { return dice() % sides; }
    decimal someQuantity() { return decimal(roll(400)) / 10; }
    template <class... V> ref any(text sql, const V&... values)
    {
        auto found = db.select<ref>(sql, values...);
        return found.empty() ? ref() : std::get<0>(found[roll(found.size())]);
    }
    bool isCorrection(ref id) { return db.value<bool>("select DOK_KOREKTY from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {}", id); }
    ref someArticle(ref document)
    {
        return any("select a.ID_ARTYKULU from ARTYKUL a, DOKUMENT_MAGAZYNOWY d where d.ID_DOK_MAGAZYNOWEGO = {}"
                   " and a.ID_MAGAZYNU = d.ID_MAGAZYNU and a.PLU in ({}, {}, {}) union all select {}",
                   document, cement, paint, soldOut, paint);
    }
    void begin()
    {
        constexpr ref types[] = {type::PZ, type::PZ, type::WZ, type::WZ, type::MW, type::RW};
        ref approved = any("select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where DATA = {}", TODAY());
        std::size_t choice = roll(15);
        if (choice < std::size(types)) clerk.open(types[choice], {.user = user});
        else if (choice >= 12) db.call("HX_DodajKorekteDokMag", approved, TODAY(), user, 0);
        else if (choice <= 10 && isCorrection(approved))
            db.call(choice < 9 ? "HX_PoprawKorekteDokMag" : "HX_UsunKorekteDokMag", approved, user);
        else if (choice < 10) clerk.change(approved, user);
        else if (choice == 10) clerk.remove(approved, user);
        else clerk.order({{paint, decimal(1 + roll(3))}});
    }
    void chooseReturn(ref correction)
    {
        ref position = any("select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {}", correction);
        ref row = any("select ID_ZWROTU from ZWROT_DO_DOSTAWY where ID_POZ_ROZCH_KOR = {}", position);
        if (!row) return;
        db.execute("update ZWROT_DO_DOSTAWY set ILOSC_ZWRACANA = min(ILOSC, {}) where ID_ZWROTU = {}", someQuantity(), row);
        clerk.setQuantity(position, db.value<decimal>("select round(total(ILOSC - ILOSC_ZWRACANA), 6) from ZWROT_DO_DOSTAWY"
                                                      " where ID_POZ_ROZCH_KOR = {}",
                                                      position));
    }
    void edit(ref position)
    {
        decimal quantity = roll(4) ? someQuantity() : 0;
        if (position && roll(2)) clerk.setQuantity(position, quantity);
        else db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ILOSC = {} where ID_POZ_DOK_MAG = {}", quantity, position);
    }

    Server& db;
    Clerk clerk;
    ref user;
    std::mt19937 dice;
};

// Answers once the program is at work.
pid_t startProgram(const std::string& file, ref user, unsigned seed)
{
    int working[2];
    if (pipe(working) != 0) return -1;
    pid_t child = fork();
    if (child == 0) {
        try {
            Server db(file);
            RandomUser someone(db, user, seed);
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

using Stock = CheckedCompany;
}

TEST_F(Stock, StaysSoundWhateverTwoUsersDo)
{
    RandomUser users[] = {{db, administrator, 1}, {db, storeman, 2}};
    for (int step = 0; step < 1500; ++step) {
        users[step % 2].step();
        if (step % 10 != 0) continue;
        ASSERT_THAT(inconsistencies(db), testing::IsEmpty()) << "after step " << step;
    }
    EXPECT_GT(users[0].accepted, 300);
    EXPECT_GT(db.value<int>(approvedCorrections), 3);
}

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
