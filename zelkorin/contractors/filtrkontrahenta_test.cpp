#include "zelkorin/contractors/criteria.hpp"
#include "zelkorin/contractors/kontrahent_brw/fixture.hpp"

namespace {

using testing::HasSubstr;

struct ContractorFilter : ContractorListFixture {
    ContractorFilter()
    {
        browse();
        desk.key(Key::F8);
    }
    static constexpr auto save = "Zapisz lub edytuj ustawienia filtra";
};

TEST_F(ContractorFilter, OnlyConfirmedCriteriaNarrowTheList)
{
    for (text page : {"1) Dane podstawowe", "2) Zakresy, inne", "3) Program lojal., dokumenty", "4) Kontakty, zgody"}) {
        desk.press(page);
        EXPECT_EQ(desk.flaws(), "") << page;
        desk.picture("contractor-filter-" + std::string(page.substr(0, 1)));
    }
    desk.type("Miasto", "opo");
    desk.key(Key::Esc);
    EXPECT_EQ(BUDUJFILTRKONTRAHENTA(), "");

    desk.key(Key::F8);
    desk.key(Key::Alt + 'T');
    desk.key(Key::Right);
    desk.pick("Klasyfikacja", "Producenci");
    desk.fill("Miasto", "opo");
    desk.key(Key::F10);
    EXPECT_EQ(names(), "Cementownia Odra\nZakłady Gipsowe Nida-Bis\n");
    EXPECT_EQ(desk.control("F8 Filtr kontrahenta.").icon, "filtryes");

    desk.key(Key::F8);
    desk.fill("Numer", "1234");
    desk.key(Key::Ctrl + 'K');
    EXPECT_EQ(desk.field("Numer") + desk.field("Miasto") + desk.field("Klasyfikacja"), "wszystkie");
    desk.fill("Numer", "1234");
    desk.key(Key::F10);
    EXPECT_EQ(BUDUJFILTRKONTRAHENTA(), "A.ID_KONTRAHENTA=1234");
    desk.key(Key::Ctrl + Key::F8);
    EXPECT_EQ(BUDUJFILTRKONTRAHENTA(), "");
    EXPECT_THAT(names(), HasSubstr("Budomex"));
}

TEST_F(ContractorFilter, RangesAndPickedRowsFollowTheirBoxes)
{
    desk.press("Termin należności");
    desk.type("Termin należności od", "10");
    desk.type("Termin należności do", "5");
    desk.answer("Niepoprawny zakres terminów należności!");
    desk.type("Termin należności do", "30");
    desk.press("Termin należności");
    EXPECT_FALSE(desk.enabled("Termin należności od"));
    EXPECT_EQ(desk.field("Termin należności do"), "0");

    EXPECT_FALSE(desk.enabled("Wybierz: Handlowiec"));
    desk.press("Handlowiec");
    desk.press("Wybierz: Handlowiec");
    desk.choose("Zieliński");
    desk.key(Key::Enter);
    EXPECT_EQ(desk.field("Wybrano: Handlowiec"), "Zieliński Paweł");
    desk.press("Płatnik");
    desk.press("Wybierz: Płatnik");
    desk.key(Key::Enter);
    desk.picture("contractor-filter-chosen");
    desk.press("Płatnik");

    desk.type("Kraj", "XX");
    desk.key(Key::Esc);
    EXPECT_EQ(desk.focus(), "Kraj");
    desk.type("Kraj", "PL");
    desk.key(Key::F10);
    EXPECT_EQ(BUDUJFILTRKONTRAHENTA(), "A.ID_HANDLOWCA=3 and A.SYM_KRAJU LIKE 'PL%'");
}

TEST_F(ContractorFilter, SavedFilterComesBackInTheWindowAndInTheList)
{
    EXPECT_FALSE(desk.enabled(save));
    desk.type("Nazwa", "bud");
    desk.key(Key::Insert);
    desk.type("Nazwa filtra", "Budowlani");
    desk.key(Key::F10);
    EXPECT_TRUE(desk.has("Filtr Budowlani"));
    desk.key(Key::Insert);
    desk.key(Key::Esc);
    desk.type("Nazwa", "budom");
    desk.key(Key::F2);
    desk.key(Key::F10);
    EXPECT_EQ(db.value<int>("select count(*) from TORVAN_DEFINICJA_FILTRA where NAZWA_KONTEKSTU='KONTR_BRW'"), 1);

    desk.key(Key::Ctrl + 'K');
    EXPECT_TRUE(desk.has("( filtr bez nazwy )"));
    desk.key(Key::F8);
    desk.key(Key::Enter);
    EXPECT_EQ(desk.field("Nazwa"), "budom");
    desk.key(Key::Esc);

    desk.key(Key::Shift + Key::F8);
    desk.key(Key::Enter);
    EXPECT_EQ(names(), "Budomex\n");
}

TEST_F(ContractorFilter, AdditionalFieldsAndTablesJoinTheCondition)
{
    db.execute("insert into KLASYFIKATOR_POLE (KOD_KLAS_GRUPY, NUMER_POLA, NAZWA_POLA, CZY_AKTYWNE) values ('Kontrahent', 9, 'Trasa', 1)");
    db.execute("insert into TABELA_DODATKOWA (ID_TABELI, TABELA, NAZWA, FORMAT) values (77, 'Kontrahent', 'Umowy', '80 left~Umowa~@s50@')");
    db.execute("insert into TABELA_DODATKOWA_WIERSZ (ID_TABELI, ID_NADRZEDNEGO, P1) values (77, '2', 'U'), (77, '3', 'U')");
    db.execute("update KONTRAHENT set POLE9='A2' where ID_KONTRAHENTA in (2, 4)");
    desk.key(Key::Ctrl + 'P');
    desk.type("Trasa", "A2");
    desk.key(Key::F10);
    desk.key(Key::Ctrl + 'T');
    desk.type("Umowa", "U");
    desk.key(Key::F10);
    EXPECT_EQ(desk.field("Pola dodatkowe") + desk.field("Tabele dodatkowe"), "11");
    desk.key(Key::F10);
    EXPECT_EQ(names(), "Budomex\n");
}

}
