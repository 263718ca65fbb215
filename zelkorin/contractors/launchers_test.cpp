#include "platform/desk/desk.hpp"
#include "platform/services/settings.hpp"
#include "platform/tables/globals.hpp"
#include "zelkorin/contractors.hpp"
#include <filesystem>
#include <gmock/gmock.h>

namespace {

TEST(Launchers, OnlyWebAddressesReachTheHost)
{
    Desk desk;
    const std::pair<text, text> cases[] = {{"firma.example", "http://firma.example"},
                                           {" HTTPS://firma.example", "HTTPS://firma.example"},
                                           {"/bin/sh#http://", "http:///bin/sh#http://"}};
    for (auto [given, opened] : cases) {
        desk.run([address = given] { OTWORZSTRONEWWW(address); });
        EXPECT_EQ(std::string(GLO::LASTURL), opened);
    }
    EXPECT_EQ(std::ranges::count(desk.hostEvents, Event::OpenAddress), 3);
}

TEST(Launchers, MapAddressFollowsTheCompanysPattern)
{
    Desk desk;
    auto locate = [] { LOKALIZUJNAMAPIE("Długa 1&2", "", "Opole", "", "PL"); };
    desk.run(locate);
    EXPECT_TRUE(desk.hostEvents.empty());
    USTAWPARAMKONF("s", "URLLokNaMapie", "https://mapa.example/?m={miasto}&u={ulica}");
    desk.run(locate);
    EXPECT_EQ(std::string(GLO::LASTURL), "https://mapa.example/?m=Opole&u=D%C5%82uga%201%262");
    USTAWPARAMKONF("s", "URLLokNaMapie", "https://mapa.example/?q=");
    desk.run(locate);
    EXPECT_EQ(std::string(GLO::LASTURL), "https://mapa.example/?q=D%C5%82uga%201%262,Opole,PL");
    desk.open([] { LOKALIZUJNAMAPIE(" ", "45-005", "", "", "PL"); });
    desk.answer("Brak danych adresowych do lokalizacji na mapie!");
}

TEST(Launchers, StoredTextsAddNothingToALink)
{
    Desk desk;
    const std::string folder = desk.company.file() + ".programs", path = std::getenv("PATH");
    std::filesystem::create_directory(folder);
    std::filesystem::create_symlink("/bin/true", folder + "/skype");
    setenv("PATH", folder.c_str(), 1);
    desk.run([] { WYSLIJEMAIL(" a@b.example?attach=/etc/passwd", "KONTAKT", 1); });
    desk.run([] { SKYPE_RUN("jan?call", 0); });
    desk.open([] { GG_RUN("123"); });
    setenv("PATH", path.c_str(), 1);
    std::filesystem::remove_all(folder);
    desk.answer("Nie można znaleźć zainstalowanego GG.");
    EXPECT_THAT(desk.opened, testing::ElementsAre("mailto:a@b.example%3Fattach%3D%2Fetc%2Fpasswd", "skype:jan%3Fcall?chat"));
}

}
