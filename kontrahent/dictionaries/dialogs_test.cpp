#include "kontrahent/dictionaries.hpp"
#include "platform/desk/desk.hpp"
#include "platform/services/settings.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/kontrahent.hpp"
#include <gtest/gtest.h>

TEST(SmallDialogs, WarningIsShownAndTheDecisionAnswered)
{
    Desk desk;
    ref order = desk.company.order({{sample::cement}});
    desk.company.db.execute("update ARTYKUL set OSTRZEZENIE='Tylko z paletą' where ID_ARTYKULU={}", sample::cement);
    desk.company.db.execute("update ZAMOWIENIE set UWAGI='Dzwonić' where ID_ZAMOWIENIA={}", order);
    struct {
        byte kind;
        ref id;
        text shown;
        int key, answer;
    } cases[] = {
        {1, sample::cement, "Tylko z paletą", Key::Enter, 1},
        {1, sample::cement, "Tylko z paletą", Key::Esc, 0},
        {3, order, "Dzwonić", Key::F10, 2},
    };
    for (auto c : cases) {
        int answer = -1;
        desk.open([&] { answer = OSTRZEZENIE(c.kind, c.id); });
        EXPECT_EQ(desk.field("Treść ostrzeżenia"), c.shown);
        desk.picture("ostrzezenie");
        desk.key(c.key);
        EXPECT_EQ(answer, c.answer);
    }
}

TEST(SmallDialogs, RemarksTakeAThousandCharacters)
{
    Desk desk;
    ref issue = desk.company.issue({{sample::cement}});
    std::string longest = "ż'" + std::string(998, 'x');
    int saved = -1;
    desk.open([&] { saved = UWAGIDOKUMENTU(1, sample::type::WZ, issue); });
    desk.picture("uwagidokumentu");
    desk.fill("Uwagi", longest + "!");
    desk.key(Key::F10);
    desk.answer("więcej niż 1000 znaków");
    desk.fill("Uwagi", longest);
    desk.key(Key::F10);
    EXPECT_EQ(saved, 1);
    EXPECT_EQ(desk.company.db.value<std::string>("select UWAGI from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", issue), longest);
}

TEST(SmallDialogs, SearchTextIsConfirmedByLeavingTheField)
{
    Desk desk;
    for (auto [key, left] : {std::pair(Key::Tab, "klej"), {Key::Enter, "klej"}, {Key::Esc, ""}}) {
        std::string sought = "farba";
        desk.open([&] { SZUKAJGDZIEKOLWIEK(sought); });
        desk.fill("Szukana wartość", "klej");
        desk.picture("szukajgdziekolwiek");
        desk.key(key);
        EXPECT_EQ(sought, left);
    }
}

TEST(SmallDialogs, ContractorPickerFollowsTheMainListAndTheRights)
{
    Desk desk;
    ref picked;
    auto pick = [&] {
        GLOBALREQUEST = 4;
        KONTRAHENT1_BRW(sample::supplier);
        picked = KON1.ID_KONTRAHENTA;
    };
    desk.run([] { ZAPISZPARAMETROKNA("Kontrahent_Brw", "sortowanie", "nazwa (intuicja)"); });
    desk.open(pick);
    EXPECT_EQ(desk.selected("Nazwa kontrahenta"), "Cementownia Odra");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("kontrahent1_brw");
    desk.keys("udomex");
    desk.key(Key::Enter);
    EXPECT_EQ(picked, sample::customer);

    desk.run([] { USTAWPARAMKONF("s", "MaskaWyrKontr", "##-##"); });
    desk.company.db.execute("update KONTRAHENT set WYROZNIK = iif(ID_KONTRAHENTA = {}, '12-34', '12-33')", sample::customer);
    desk.open(pick);
    desk.pick("Sortuj wg", "wyróżnik");
    desk.keys("1234");
    EXPECT_EQ(desk.selected("Nazwa kontrahenta"), "Budomex");
    desk.key(Key::Enter);

    desk.company.db.execute("insert into UPRAWNIENIE(ID_UZYTKOWNIKA, KOD) values ({}, 'OKontr'), ({}, 'OKontrO')", sample::guest,
                            sample::guest);
    desk.loginAs(sample::guest);
    desk.open(pick);
    EXPECT_TRUE(contains(desk.rows(), "Budomex"));
    EXPECT_FALSE(contains(desk.rows(), "Cementownia Odra"));
}
