#include "host/core/host.hpp"
#include "platform/desk/desk.hpp"
#include "platform/desk/noscreen.hpp"
#include "platform/testing/shown.hpp"
#include <filesystem>
#include <future>
#include <gmock/gmock.h>

namespace {

struct NewCompany : testing::Test {
    ~NewCompany() noexcept override {}
    void startOnMissingFile(text button)
    {
        desk.restart([this] {
            if (openCompany(file, false)) runHost();
        });
        desk.answer("Czy założyć w nim nową, pustą firmę?", button);
    }
    // In a list of the host's menu: opens a form by `key`, fills and saves it.
    void enter(text list, int key, std::vector<std::pair<text, text>> fields, std::vector<text> ticked = {})
    {
        desk.hostMenu(list);
        desk.key(key);
        for (auto [field, value] : fields) desk.type(field, value);
        for (text box : ticked) desk.press(box);
        desk.key(Key::F10);
        ASSERT_EQ(desk.question(), "") << list;
        desk.key(Key::Esc);
        ASSERT_EQ(desk.windows(), 0) << list << ": " << desk.title();
    }
    void trade(text type, text quantity, text price)
    {
        desk.key(Key::Insert);
        desk.pick("Typ dokumentu", type);
        desk.fill("Kontrahent", "Sad");
        desk.key(Key::Enter);
        if (desk.title().starts_with("Kontrahenci")) desk.key(Key::Enter);
        desk.key(Key::Insert);
        for (text typed : {text("Jabłka"), quantity, price}) {
            desk.keys(typed);
            desk.key(Key::Enter);
        }
        desk.key(Key::F10);
        desk.key(Key::F10);
        if (desk.title().starts_with("Wydruk")) desk.key(Key::Esc);
        ASSERT_EQ(desk.question() + desk.title(), "Dokumenty magazynowe");
    }

    Desk desk{Company::Empty};
    const std::string file = desk.company.file() + ".d/nowa.db";
};

}

TEST_F(NewCompany, IsNotMadeAgainstTheUsersWill)
{
    startOnMissingFile("Zakończ");
    EXPECT_EQ(desk.windows(), 0);
    EXPECT_FALSE(std::filesystem::exists(file));

    const std::string moved = desk.company.file() + ".link";
    std::filesystem::create_symlink(file, moved);
    EXPECT_THROW(openCompany(moved, false), DatabaseError) << "nor in place of one whose disk is missing";
    EXPECT_TRUE(std::filesystem::is_symlink(moved));
}

TEST_F(NewCompany, IsWorkedToAPrintedDocumentWithItsOwnData)
{
    startOnMissingFile("Załóż firmę");
    desk.key(Key::F10);
    enter("Dane firmy", Key::F2, {{"Nazwa", "Owocarnia"}, {"NIP", "123-456-32-18"}, {"Miejscowość", "Grójec"}});
    enter("Rachunki bankowe firmy", Key::Insert, {{"Numer rachunku", "61109010140000071219812874"}, {"Bank", "Bank Sadowników"}});
    enter("Artykuły", Key::Insert, {{"Nazwa artykułu", "Jabłka"}, {"Indeks handlowy", "JAB"}});
    enter("Kontrahenci", Key::Insert, {{"Nazwa", "Sad Nowaka"}, {"NIP", "526-000-12-46"}}, {"Dostawca", "Odbiorca"});

    desk.hostMenu("Numeracja dokumentów");
    desk.choose("WZ");
    desk.key(Key::F2);
    desk.type("Format", "WZ ###/MAG");
    desk.key(Key::F10);
    desk.answer("musi mieć w formacie rok");
    desk.type("Format", "WZ ###/RRRR/MAG");
    desk.type("Następny numer", "120");
    desk.key(Key::F10);
    desk.key(Key::Esc);

    desk.hostMenu("Dokumenty magazynowe");
    trade("PZ", "10", "2,50");
    trade("WZ", "4,00", "3.20");
    EXPECT_EQ(desk.selected("Numer"), "WZ 120/2024/MG");
    desk.key(Key::Ctrl + 'D');
    desk.answer("", "Dokument");
    ASSERT_EQ(desk.opened.size(), 1u);
    EXPECT_GT(std::filesystem::file_size(desk.opened[0]), 1000u);
    EXPECT_EQ(shown(database().run("select STAN, (select sum(WARTOSC_NETTO) from DOKUMENT_MAGAZYNOWY) from ARTYKUL")), "6|37.8");
    EXPECT_THAT(inconsistencies(database()), testing::IsEmpty());
}

TEST(OlderCompany, IsBroughtUpToDateBehindAWindowThatOffersNoWayToStopIt)
{
    struct : NoScreen {
        void show(std::shared_ptr<const screen::WindowState> window) override
        {
            for (const auto& control : window->controls)
                if (!control->hidden) shown += control->caption + "|";
            takesEsc = std::ranges::count(window->alerts, int(Key::Esc)) > 0;
        }
        std::string shown;
        bool takesEsc = false;
    } person;
    const Company made;
    const std::string file = made.file() + ".starsza";
    made.db.copyTo(file);
    Server(file).run("pragma application_id=0x54525641");  // the first edition
    useDisplay(&person);
    std::promise<void> opened;
    start([&] {
        openCompany(file, false);
        opened.set_value();
    });
    EXPECT_EQ(opened.get_future().wait_for(std::chrono::seconds(60)), std::future_status::ready);
    endThreads(0);
    useDisplay(nullptr);
    useDatabase(nullptr);
    EXPECT_THAT(person.shown, testing::HasSubstr("Przygotowuję firmę do pracy z nową wersją programu."));
    EXPECT_THAT(person.shown, testing::Not(testing::HasSubstr("Przerwij")));
    EXPECT_TRUE(person.takesEsc) << "it would end the program at the login";
}
