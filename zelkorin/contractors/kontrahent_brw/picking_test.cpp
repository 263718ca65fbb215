#include "platform/services/settings.hpp"
#include "platform/testing/shown.hpp"
#include "zelkorin/contractors/kontrahent_brw/fixture.hpp"

namespace {

using testing::HasSubstr;
using testing::Not;
using ContractorPicking = ContractorListFixture;

TEST_F(ContractorPicking, PurchaseStartsOnSuppliersAndTypingFindsOne)
{
    pick("Zakup");
    EXPECT_EQ(desk.title(), "Kontrahenci - wybór");
    EXPECT_EQ(desk.flaws(), "");
    EXPECT_FALSE(desk.enabled("Wydruki"));
    EXPECT_THAT(names(), Not(HasSubstr("Budomex")));
    desk.keys("cem");
    desk.wait(10);
    desk.picture("contractors-picking");
    desk.key(Key::Enter);
    EXPECT_EQ(answer, "Cementownia Odra");

    pick("Sprzedaż");
    EXPECT_THAT(names(), Not(HasSubstr("Cementownia")));
    desk.key(Key::Esc);
    EXPECT_EQ(answer, "anulowano");
}

TEST_F(ContractorPicking, ANewOneHasTheRoleThatIsSoughtAndShowsWhenItHasAName)
{
    for (auto [purpose, roles] : {std::pair{"Zakup", "1|0"}, {"Sprzedaż", "0|1"}}) {
        pick(purpose);
        const std::string before = names();
        desk.key(Key::Insert);
        EXPECT_EQ(shown(db.query("select DOSTAWCA, ODBIORCA from KONTRAHENT where NAZWA=''")), roles);
        desk.key(Key::Esc);
        EXPECT_EQ(names(), before);
        desk.key(Key::Esc);
    }
    db.execute("insert into KONTRAHENT (ID_FIRMY, SEMAFOR, FLAGA_STANU) values ({}, {}, 1)", sample::company, sample::storeman);
    browse();
    EXPECT_THAT(names(), Not(testing::StartsWith("\n")));
}

TEST_F(ContractorPicking, CallersTextIsSoughtOnlyUnderSortTwelve)
{
    pick("", "5", "ogród");
    EXPECT_EQ(desk.selected(name), "Adamczyk Usługi Remontowe");
    desk.key(Key::Esc);

    pick("", "12", "I OGRÓD");
    EXPECT_EQ(names(), "Dom i Ogród\n");
    desk.key(Key::Ctrl + Key::F10);
    EXPECT_THAT(names(), HasSubstr("Budomex"));
    desk.key(Key::Esc);
    EXPECT_EQ(POBIERZPARAMETROKNA("Kontrahent_Brw", "sortowanie"), "nazwa") << "the caller's order is not the user's";

    pick("", "12", "x' or '1'='1");
    EXPECT_EQ(names(), "");
    desk.key(Key::Enter);
    EXPECT_EQ(answer, "");
}

TEST_F(ContractorPicking, AFilterLeftFromBrowsingGivesWayToTheNameTypedOnADocument)
{
    USTAWFK("<GRUPA><NAZWA>Budomex</NAZWA></GRUPA>");
    for (auto [sought, found] : {std::pair("udo", "Budomex\n"), {"I OGRÓD", "Dom i Ogród\n"}}) {
        pick("Sprzedaż", "12", sought);
        EXPECT_EQ(names(), found);
        desk.key(Key::Esc);
    }
    browse();
    EXPECT_EQ(names(), "Budomex\n");
}

TEST_F(ContractorPicking, LockedBlockedAndUnwantedOnesAreRefused)
{
    pick("Sprzedaż");
    standOn("Budomex");
    change(sample::customer, "SEMAFOR=2");  // after the list was read
    desk.key(Key::Enter);
    desk.answer("Kontrahent został usunięty lub zablokowany przez innego użytkownika (Marek Wójcik)!");
    change(sample::customer, "SEMAFOR=null, POKAZUJ_OSTRZEZENIE=1, OSTRZEZENIE='Tylko gotówka'");
    desk.key(Key::Enter);
    desk.key(Key::Esc);
    EXPECT_EQ(desk.title(), "Kontrahenci - wybór");

    desk.choose("Zablokowani", roles);
    standOn("Rembud");
    desk.key(Key::Enter);
    desk.answer("Obrót magazynowy z kontrahentem został zablokowany!");
    desk.choose("Wszystko", roles);
    standOn("Budomex");
    desk.key(Key::Enter);
    desk.press("Wybierz");
    EXPECT_EQ(answer, "Budomex");
}

TEST_F(ContractorPicking, MarkedOnesComeBackAsACondition)
{
    pick();
    mark("Budomex");
    mark("Dom i Ogród");
    desk.key(Key::Enter);
    EXPECT_EQ(db.value<int>("select sum(ID_KONTRAHENTA) from KONTRAHENT where ID_KONTRAHENTA" + answer),
              sample::customer + sample::regularCustomer);

    pick();
    desk.key(Key::Enter);
    EXPECT_EQ(answer, "Adamczyk Usługi Remontowe");

    pick();
    mark("Budomex");
    browse();  // another list has marks of its own
    mark("Dom i Ogród");
    desk.key(Key::Esc);
    desk.key(Key::Enter);
    EXPECT_EQ(db.value<int>("select sum(ID_KONTRAHENTA) from KONTRAHENT where ID_KONTRAHENTA" + answer), sample::customer);
}

TEST_F(ContractorPicking, ACallerWithRoomForOneGetsTheMarkedOne)
{
    desk.open([this] { answer = pickOneContractor() ? CLIP(KON.NAZWA) : "anulowano"; });
    standOn("Budomex");
    desk.key(Key::Space);  // marks him and moves on
    desk.key(Key::Down);
    desk.key(Key::Space);
    desk.key(Key::Enter);
    desk.answer("Proszę wybrać jednego kontrahenta!");
    desk.key(Key::Minus);
    standOn("Budomex");
    desk.key(Key::Space);
    const std::string highlighted = desk.selected(name);
    EXPECT_NE(highlighted, "Budomex");
    desk.key(Key::Enter);
    desk.answer("Zaznaczony: Budomex\nPodświetlony: " + highlighted, "Zaznaczony");
    EXPECT_EQ(answer, "Budomex");
}

TEST_F(ContractorPicking, ANewOneIsChosenAlsoWhereAFilterHidesHim)
{
    pick();
    desk.key(Key::F8);
    desk.fill("Miasto", "opo");
    desk.key(Key::F10);
    const std::string neighbour = desk.selected(name);
    desk.key(Key::Insert);
    desk.type("Nazwa", "Nowy z Gdyni");
    desk.press("Odbiorca");
    desk.type("NIP", "5260250274");
    desk.key(Key::F10);
    while (desk.box()) desk.answer("");
    EXPECT_EQ(desk.selected(name), "Nowy z Gdyni");
    desk.key(Key::Enter);
    EXPECT_EQ(answer, "Nowy z Gdyni");
    EXPECT_NE(neighbour, answer);
}

TEST_F(ContractorPicking, SettingsDecideTheStartAndTheCheckOfTheLocator)
{
    USTAWPARAMKONF("u", "WyszKonWgLok", "dokładnie pasujący");
    pick();
    desk.keys("budz");
    desk.key(Key::Enter);
    desk.answer("Wartość wpisana w lokatorze jest inna");
    EXPECT_EQ(answer, "");
    desk.key(Key::Ctrl + Key::Back);
    desk.keys("dom i");
    desk.key(Key::Enter);
    EXPECT_EQ(answer, "Dom i Ogród");

    USTAWPARAMKONF("u", "NaOstatKontr", "Ostatnio wybrany");
    pick();
    EXPECT_EQ(desk.selected(name), "Dom i Ogród");
}

TEST_F(ContractorPicking, OfTwoPickersEachAnswersWithItsOwnChoice)
{
    pick();
    standOn("Budomex");
    desk.open([] {
        GLOBALREQUEST = selectRecord;
        KONTRAHENT_BRW();
    });
    mark("Dom i Ogród");
    desk.key(Key::Enter);
    desk.key(Key::Enter);
    EXPECT_EQ(answer, "Budomex");
}

TEST_F(ContractorPicking, BarcodeFindsAContractorThatTheFiltersHide)
{
    change(sample::supplier, "KOD_KRESKOWY='777'");
    change(sample::customer, "KOD_KRESKOWY='888'");
    pick("Sprzedaż");
    desk.scan("888");
    EXPECT_EQ(desk.selected(name), "Budomex");
    desk.key(Key::F11);
    desk.keys("999");
    desk.key(Key::Enter);
    desk.answer("Kontrahent o wprowadzonym kodzie kreskowym 999 nie został znaleziony!");
    desk.key(Key::F11);
    desk.keys("777");
    desk.key(Key::Enter);
    EXPECT_EQ(answer, "Cementownia Odra");
}

}
