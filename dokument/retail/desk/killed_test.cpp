// Programs are killed while their cashier sells; each next one goes on with what the one before has left.
#include "dokument/retail/desk/fixture.hpp"
#include "platform/testing/original.hpp"
#include <csignal>
#include <filesystem>
#include <random>
#include <sys/wait.h>
#include <thread>

namespace {
constexpr char scannedMark = '+', stepMark = '.';

// Counted in the cashier's steps, not by the clock, so that a slow machine is killed at the same places as a fast one.
struct Life {
    unsigned steps;
    double partOfNext;
};

// Tells through `report` the file that it works on, and then each step done; that of an article once the screen has confirmed it.
struct Shift : Cashier {
    Shift(int report, bool lineByLine, bool fiscal) : report(report)
    {
        set("u", "DetalPozPoPoz", lineByLine ? "Tak" : "Nie");
        set("s", "KPDoDetalu", fiscal ? "Zbiorcze" : "Pojedyncze");
        db.execute("update KONTRAHENT set ZBIORCZE_PLATNOSCI=1");
        simulation::connect({.DRUKARKA = fiscal ? Devices::receipts : Devices::noPrinter, .TERMINAL = Devices::accepts});
        tell(desk.company.file() + "\n");
        sitDown();
        tell({&stepMark, 1});
    }
    void tell(text news) const
    {
        if (write(report, news.data(), news.size()) < 0) _exit(1);
    }
    void step(int key)
    {
        desk.key(key);
        tell({&stepMark, 1});
    }
    void finishReceipt()
    {
        step(Key::F10);
        if (desk.title() == "Dodawanie zapłaty") step(Key::Enter);
        step(Key::F10);
        if (desk.question().find("została zwrócona") != std::string::npos) desk.answer("");
    }
    void finishLeftovers()
    {
        if (desk.box()) desk.answer(reminder);
        while (desk.has(reminder)) {
            step(Key::Alt + 'E');
            finishReceipt();
        }
    }
    void sell(bool byCard)
    {
        if (byCard) pick(Key::F6, "karta kredytowa");
        for (int line = 0; line < 2; ++line) {
            desk.scan(sample::screwsBarcode);
            tell({&scannedMark, 1});
        }
        finishReceipt();
    }
    const int report;
};

class KilledDesk : public testing::Test {
protected:
    void TearDown() override
    {
        copyCompaniesFrom("");
        std::filesystem::remove_all(folder);
    }

    // Without a life span the program only finishes what was left, and ends.
    void runProgram(unsigned round, std::optional<Life> life)
    {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        const pid_t program = fork();
        if (program == 0) work(ends[1], round, life.has_value());
        close(ends[1]);
        std::string file;
        char heard = 0;
        while (read(ends[0], &heard, 1) == 1 && heard != '\n') file += heard;
        if (life) {
            const auto start = std::chrono::steady_clock::now();
            for (unsigned step = 0; step < life->steps && read(ends[0], &heard, 1) == 1; ++step) confirmed += heard == scannedMark;
            std::this_thread::sleep_for((std::chrono::steady_clock::now() - start) / life->steps * life->partOfNext);
            kill(program, SIGKILL);
        }
        while (read(ends[0], &heard, 1) == 1) confirmed += heard == scannedMark;
        close(ends[0]);
        int status = 0;
        waitpid(program, &status, 0);
        ASSERT_TRUE(life ? WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL : status == 0) << "the program failed by itself";
        Server(file).copyTo(kept);
        copyCompaniesFrom(kept);
    }

    [[noreturn]] void work(int report, unsigned round, bool sells) const
    {
        try {
            setenv("TMPDIR", folder.c_str(), 1);
            Shift shift(report, round % 3 == 1, round % 3 != 2);
            shift.finishLeftovers();
            for (unsigned sale = round; sells; ++sale) shift.sell(sale % 4 != 0);
            shift.desk.key(Key::Esc);
            _exit(0);
        } catch (const std::exception& failure) {
            std::fprintf(stderr, "%s\n", failure.what());
            _exit(1);
        }
    }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("torvan-killed-" + std::to_string(getpid()));
    const std::string kept = (std::filesystem::create_directories(folder), folder / "kept.db");
    int confirmed = 0;
};

}

TEST_F(KilledDesk, NoReceiptIsLostOrNumberedOrFiscalisedOrPaidTwice)
{
    constexpr unsigned rounds = 30;
    const std::string receipts = " from DOKUMENT_HANDLOWY_V h where SYGNATURA='PR'";
    const auto onRoll = [](WydrukFiskalny::Kind kind) {
        return sqlText("(select round(total(BRUTTO), 2) from WYDRUK_FISKALNY w where w.ID_DOKUMENTU_HANDLOWEGO=h.ID_DOKUMENTU_HANDLOWEGO"
                       " and RODZAJ={} and STAN=0)",
                       byte(kind));
    };
    const std::string slip = onRoll(WydrukFiskalny::sale), card = onRoll(WydrukFiskalny::card);
    std::mt19937 dice;
    for (unsigned round = 0; round <= rounds; ++round) {
        SCOPED_TRACE(round);
        const Life life{.steps = unsigned(1 + dice() % 14), .partOfNext = double(dice() % 100) / 100};
        ASSERT_NO_FATAL_FAILURE(runProgram(round, round < rounds ? std::optional(life) : std::nullopt));
        Server db(kept);
        const auto offenders = [&](const std::string& condition) {
            return shown(db.query("select ID_DOKUMENTU_HANDLOWEGO" + receipts + " and " + condition));
        };
        ASSERT_THAT(inconsistencies(db), testing::IsEmpty());
        ASSERT_EQ(offenders(slip + " <> FISKALNY_OK * WARTOSC_BRUTTO"), "");
        ASSERT_EQ(offenders("FLAGA_STANU=0 and " + card + " not in (0, WARTOSC_BRUTTO)"), "");
        ASSERT_EQ(offenders("FLAGA_STANU=0 and POZOSTALO<>0"), "");
        ASSERT_TRUE(db.value<bool>("select count(*) = ifnull(max(AUTONUMER), 0)" + receipts + " and FLAGA_STANU=0"));
        const int stored = db.value<int>("select total(ILOSC) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO in"
                                         " (select ID_DOKUMENTU_HANDLOWEGO"
                                         + receipts + ")");
        ASSERT_THAT(stored - confirmed, testing::AnyOf(0, 1));
        confirmed = stored;
        if (round < rounds) continue;
        EXPECT_GT(stored, 0);
        EXPECT_EQ(offenders("FLAGA_STANU<>0"), "");
        EXPECT_EQ(offenders("FORMA_PLATNOSCI<>'gotówka' and POZOSTALO=0 and " + card + "=0"), "");
    }
}
