// Two programs on one file, each with several windows open.
#include "host/core/host.hpp"
#include "platform/desk/desk.hpp"
#include <filesystem>
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

constexpr int documentsEach = 15;

void issueOneBag(Desk& desk)
{
    desk.hostMenu("Dokumenty magazynowe");
    desk.key(Key::Insert);
    desk.pick("Typ dokumentu", "WZ");
    desk.fill("Kontrahent", "budomex");
    desk.key(Key::Enter);
    if (desk.title().starts_with("Kontrahenci")) desk.key(Key::Enter);
    desk.key(Key::Insert);
    desk.keys("cement");
    desk.key(Key::Enter);
    desk.keys("1");
    desk.key(Key::F10);
    desk.key(Key::F10);
    if (desk.title().starts_with("Wydruk")) desk.key(Key::Esc);
}

void addCountry(Desk& desk, text code)
{
    desk.hostMenu("Kraje");
    desk.key(Key::Insert);
    desk.type("Symbol", code);
    desk.type("Nazwa", fmt::format("Kraj {}", code));
    desk.key(Key::F10);
}

// Any box that it does not expect stops it. It starts when the other one has closed its end of `gate` too.
int program(const std::string& file, char letter, int (&gate)[2])
try {
    Desk desk;
    desk.restart([&] {
        openCompany(file, false);
        runHost();
    });
    desk.key(Key::F10);
    desk.hostMenu("Kontrahenci");
    close(gate[1]);
    if (char none; read(gate[0], &none, 1) != 0) return 1;
    for (int round = 0; round < documentsEach; ++round) {
        issueOneBag(desk);
        addCountry(desk, std::string{letter, char('A' + round)});
    }
    desk.hostMenu("Koniec pracy");
    return desk.windows();
} catch (const std::exception& failure) {
    fmt::print(stderr, "{}\n", failure.what());
    return 1;
}

}

TEST(Programs, TwoIssueTheSameGoodsAtOnceAndLoseNothing)
{
    const std::string file = fmt::format("{}torvan-{}/firma.db", testing::TempDir(), getpid());
    std::filesystem::create_directories(std::filesystem::path(file).parent_path());
    Company().db.copyTo(file);
    int gate[2];
    ASSERT_EQ(pipe(gate), 0);
    std::vector<pid_t> children;
    for (char letter : {'X', 'Q'}) {
        children.push_back(fork());
        if (children.back() == 0) _exit(program(file, letter, gate));
    }
    for (int end : gate) close(end);
    for (int status = -1; pid_t child : children) {
        waitpid(child, &status, 0);
        EXPECT_EQ(status, 0);
    }
    {
        Server db(file);
        EXPECT_EQ(db.value<int>("select STAN from ARTYKUL where ID_ARTYKULU={}", sample::cement), 150 - 2 * documentsEach);
        EXPECT_EQ(db.value<int>("select count(*) - count(distinct NUMER) from DOKUMENT_MAGAZYNOWY"), 0);
        EXPECT_EQ(db.value<int>("select count(*) from KRAJE where NAZWA like 'Kraj %'"), 2 * documentsEach);
        EXPECT_EQ(inconsistencies(db), std::vector<std::string>());
    }
    std::filesystem::remove_all(std::filesystem::path(file).parent_path());
}
