#include "kontrahent/articles.hpp"
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/dictionaries/articlecriteria.hpp"
#include "platform/desk/desk.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/extensions/tables.hpp"
#include "platform/tables/filtr_f8.hpp"
#include <gmock/gmock.h>

namespace {

using testing::HasSubstr;

constexpr auto basic = "1) Dane podstawowe", ranges = "2) Zakresy, daty", marks = "3) Sklep internetowy, inne systemy, znaczniki",
               prices = "4) Ceny, narzut, fundusze rolne";

struct ArticleFilter : testing::Test {
    ~ArticleFilter() noexcept override {}
    void open()
    {
        desk.open([this] {
            condition = FILTRARTYKULU();
            response = GLOBALRESPONSE;
        });
    }
    void take(text row)
    {
        desk.choose(row);
        desk.key(Key::Enter);
    }
    void saveAs(text name)
    {
        desk.key(Key::Insert);
        desk.fill("Nazwa filtra", name);
        desk.key(Key::F10);
    }
    std::string names() { return desk.rows("R", {"Nazwa"}); }
    std::string condition = "?";
    byte response = 0;
    Desk desk;
    Server& db = desk.company.db;
};

TEST_F(ArticleFilter, FitsTheScreenAndClosingChangesNothing)
{
    open();
    EXPECT_EQ(desk.focus(), "Nazwa");
    EXPECT_TRUE(desk.has("( filtr bez nazwy )"));
    desk.type("Nazwa", "cement");
    for (int page = 0; text caption : {basic, ranges, marks, prices}) {
        desk.press(caption);
        EXPECT_EQ(desk.flaws(), "") << caption;
        desk.picture("articlefilter" + std::to_string(++page));
    }
    desk.key(Key::Esc);
    EXPECT_EQ(condition, "");
    EXPECT_EQ(response, cancelled);
    EXPECT_EQ(Record(FA).values(), Record(static_cast<const ArticleCriteria&>(defaultArticleCriteria())).values());
}

TEST_F(ArticleFilter, ServesTheListOfArticles)
{
    const std::string paints = "Farba akrylowa biała 10 l\nFarba lateksowa biała 10 l\n";
    desk.open(ARTYKUL_BRW);
    const std::string all = names();
    desk.key(Key::F8);
    desk.fill("Nazwa", "farba %owa biała 10");
    saveAs("farby");
    EXPECT_TRUE(desk.has("Filtr farby"));
    desk.key(Key::F10);
    EXPECT_EQ(names(), paints);
    desk.key(Key::Esc);

    desk.open(ARTYKUL_BRW);
    EXPECT_EQ(names(), paints);
    desk.key(Key::Ctrl + Key::F8);
    desk.key(Key::Home);
    EXPECT_EQ(names(), all);
    desk.key(Key::Shift + Key::F8);
    desk.key(Key::Esc);
    EXPECT_EQ(names(), all);
    desk.key(Key::Shift + Key::F8);
    take("farby");
    EXPECT_EQ(names(), paints);
}

TEST_F(ArticleFilter, SavedFilterComesBackWithAllItsFields)
{
    const Record kept(FA);
    ASSERT_EQ(kept.size(), 85u);
    for (std::size_t i = 0; i < kept.size(); ++i) {
        Field field = kept.field(i);
        field.set(field.type().kind == Kind::Text ? Value(" <ż&'" + std::to_string(i))
                                                  : Value(double(i + 1) + (field.type().places ? 0.25 : 0)));
    }
    FA.TAB_USE[9] = "ostatnie";
    FA.CZY_JEDNOSTKA = 1;
    FA.TREE_ID_KATEGORII = 99999;  // one that exists would be read again
    ArticleCriteria saved = FA;
    open();
    saveAs("mój filtr");
    EXPECT_TRUE(desk.has("mój filtr"));
    desk.key(Key::Ctrl + 'K');
    EXPECT_EQ(desk.field("Rodzaj"), "Wszystko");
    desk.key(Key::F10);
    EXPECT_EQ(condition, "");

    open();
    desk.key(Key::F8);
    take("mój filtr");
    desk.key(Key::F10);
    saved.ID_FILTRAF8 = db.value<int32>("select ID_FILTRA from TORVAN_DEFINICJA_FILTRA where NAZWA='mój filtr'");
    EXPECT_EQ(Record(FA).values(), Record(saved).values());
}

TEST_F(ArticleFilter, SavingChangesTheLoadedFilterOrMakesItAnew)
{
    auto saved = [&] {
        return db.value<std::string>("select group_concat(NAZWA) from TORVAN_DEFINICJA_FILTRA where GRUPA like '%cegła%'");
    };
    open();
    EXPECT_FALSE(desk.enabled("Zapisz lub edytuj ustawienia filtra"));
    saveAs("stary");
    desk.key(Key::Insert);
    desk.key(Key::Esc);
    desk.fill("Nazwa", "cegła");
    desk.key(Key::F2);
    EXPECT_EQ(desk.field("Nazwa filtra"), "stary");
    desk.fill("Nazwa filtra", "nowy");
    desk.key(Key::F10);
    EXPECT_TRUE(desk.has("Filtr nowy"));
    EXPECT_EQ(saved(), "nowy");
    EXPECT_EQ(db.value<int>("select count(*) from TORVAN_DEFINICJA_FILTRA where NAZWA='stary'"), 0);

    db.execute("delete from TORVAN_DEFINICJA_FILTRA");
    desk.key(Key::F2);
    desk.fill("Nazwa filtra", "odtworzony");
    desk.key(Key::F10);
    EXPECT_EQ(saved(), "odtworzony");
}

TEST_F(ArticleFilter, AdditionalFieldsAndTablesNarrowTheList)
{
    db.execute("insert into KLASYFIKATOR_POLE (KOD_KLAS_GRUPY, NUMER_POLA, NAZWA_POLA, CZY_AKTYWNE) values ('Artykul', 9, 'Regał', 1)");
    db.execute("insert into TABELA_DODATKOWA (ID_TABELI, TABELA, NAZWA, FORMAT) values (900, 'Artykul', 'Atesty', {})",
               formatOfColumns({"Atest"}));
    db.execute("update ARTYKUL set POLE9='R1' where ID_ARTYKULU in (1, 4)");
    db.execute("insert into TABELA_DODATKOWA_WIERSZ (ID_TABELI, ID_NADRZEDNEGO, P1) values (900, '2', 'A/1'), (900, '4', 'A/1')");
    auto ask = [&](int key, text field, text value) {
        desk.key(key);
        desk.type(field, value);
        desk.key(Key::F10);
    };
    auto ticks = [&] { return desk.field("Pola dodatkowe") + desk.field("Tabele dodatkowe"); };
    desk.open(ARTYKUL_BRW);
    desk.key(Key::F8);
    ask(Key::Ctrl + 'P', "Regał", "R1");
    ask(Key::Ctrl + 'T', "Atest", "A/1");
    desk.key(Key::F10);
    EXPECT_EQ(names(), "Farba akrylowa biała 10 l\n");

    desk.key(Key::F8);
    EXPECT_EQ(ticks(), "11");
    desk.key(Key::Ctrl + 'T');
    desk.key(Key::Esc);
    EXPECT_EQ(ticks(), "10");
    desk.key(Key::F10);
    desk.key(Key::Home);
    EXPECT_EQ(names(), "Cement portlandzki 25 kg\nFarba akrylowa biała 10 l\n");
    desk.key(Key::F8);
    desk.key(Key::Ctrl + 'K');
    EXPECT_EQ(ticks(), "00");
}

TEST_F(ArticleFilter, RefusesWhatIsUnfinished)
{
    open();
    desk.pick("Identyfikator", "handlowy");
    desk.key(Key::Insert);
    desk.answer("Musisz wpisać szukaną wartość!");
    desk.keys("H1");

    desk.press("Cena zakupu");
    desk.type("Cena zakupu od", "10");
    desk.key(Key::F10);
    desk.answer("Niepoprawny zakres cen!");
    desk.press("Cena zakupu");

    desk.press("Stan lub ilość");
    desk.press("Granica od: podana ilość");
    desk.press("Granica do: podana ilość");
    desk.type("Ilość od", "10");
    desk.type("Ilość do", "5");
    desk.answer("Niepoprawny zakres ilości!");
    desk.type("Ilość do", "20");
    desk.type("Ilość od", "30");
    desk.key(Key::F10);
    desk.answer("Niepoprawny zakres ilości!");
    desk.press("Granica do: stan artykułu");

    desk.press("Asortyment na dokumentach kontrahenta");
    desk.key(Key::F10);
    desk.answer("Musisz wybrać kontrahenta!");
    desk.press("Asortyment na dokumentach kontrahenta");
    desk.key(Key::F10);
    EXPECT_EQ(condition, "A.INDEKS_HANDLOWY LIKE 'H1%' and A.STAN between 30 and A.STAN_MINIMALNY");
    EXPECT_EQ(response, completed);
}

TEST_F(ArticleFilter, TakesChoicesAndScans)
{
    GLO::KONTRAHENT_RESPONSE = " in (4)";
    open();
    desk.press("Kategoria");
    desk.press("Wybierz: Kategoria");
    desk.key(Key::Enter);
    desk.press("Wybierz: Producent");
    take("Cementownia Odra");
    EXPECT_TRUE(desk.control("Producent").readOnly);
    desk.press("VAT zakupu");
    desk.pick("Stawka VAT zakupu", "8 (8%)");
    desk.press("Waluta ceny zakupu");
    desk.press("Wybierz walutę");
    take("PLN");
    desk.answer("Waluty bazowej nie można wybrać jako waluty obcej!");
    desk.press("Wybierz walutę");
    take("EUR");
    desk.press("Data certyfikatu od");
    desk.press("Asortyment na dokumentach kontrahenta");
    desk.press("Wybierz kontrahenta");
    take("Budomex");
    desk.press("Rozchód");
    desk.pick("Jednostka wagi", "kg");
    desk.pick("Waga", ">=");
    desk.type("Waga - wartość", "2,5");
    desk.picture("articlefilter_ranges");
    desk.pick("Ma cenę", db.value<std::string>("select NAZWA from CENA where ID_CENY=1"));
    desk.press("bez funduszu");
    desk.scan("5901234000017");
    EXPECT_EQ(desk.focus(), "Kod kreskowy");
    desk.picture("articlefilter_basic");
    desk.key(Key::F10);
    for (const char* part : {"A.ID_KATEGORII=", "A.ID_PRODUCENTA=3", "A.VAT_ZAKUPU='8'", "A.SYM_WAL='EUR'", "A.DATA_CERTYFIKATU between 8",
                             "p.rodzaj_pozycji='R' and d.id_kontrahenta=2", "A.JED_WAGI='kg' and A.WAGA>=2.5", "bb.id_ceny=1",
                             "id_fprom,0) not in", "LIKE '5901234000017%'"})
        EXPECT_THAT(condition, HasSubstr(part));
}

TEST_F(ArticleFilter, PicksFromTheDictionariesOfArticles)
{
    db.execute("insert into LOKALIZACJA (ID_MAGAZYNU, LOKALIZACJA) values (1, 'Strych'), (2, 'Piwnica')");
    db.execute("delete from FUNDUSZ_PROMOCJI_ART_ROLNYCH");
    db.execute("insert into FUNDUSZ_PROMOCJI_ART_ROLNYCH (ID_FPROM, NAZWA, PROCENT_KWOTA, WARTOSC, SKROT_JM)"
               " values (91, 'Ziarno', 1, 0.1, ''), (92, 'Mleko', 0, 0.25, 'kg')");
    open();
    desk.press("Kategoria wielopoziomowa");
    desk.press("Wybierz: Kategoria wielopoziomowa");
    take("Elektryczne");
    desk.press("Jedn. miary");
    desk.press("Wybierz: Jedn. miary");
    take("szt");
    desk.press("Wybierz: Lokalizacja");
    EXPECT_THAT(desk.rows(), testing::Not(HasSubstr("Piwnica")));
    desk.picture("locations");
    take("Strych");
    desk.press("Wybierz: Kod CN");
    take("25232900");
    desk.press("wybrany");
    desk.press("Wybierz fundusz");
    EXPECT_EQ(desk.rows(), "Mleko | 0,250zł za kg\nZiarno | 0,1 %\n");
    desk.picture("funds");
    take("Ziarno");
    desk.key(Key::F10);
    for (const char* part : {"KOD_TREE like '002001%'", "A.ID_JEDNOSTKI=", "LIKE 'Strych%'", "LIKE '25232900%'", "A.id_fprom=91"})
        EXPECT_THAT(condition, HasSubstr(part));

    open();
    EXPECT_EQ(desk.field("Wybrano: Kategoria wielopoziomowa"), "Elektryczne");
    EXPECT_EQ(desk.field("wybrany"), "1");
    EXPECT_EQ(desk.field("Wybrany fundusz"), "Ziarno");
}

TEST_F(ArticleFilter, OffersNoPriceOrStockWithoutTheRight)
{
    USTAWFA("");
    FA.CZY_CENAZ = FA.CZY_STAN = FA.STANOD = 1;
    desk.loginAs(sample::guest);
    open();
    desk.press(ranges);
    EXPECT_FALSE(desk.enabled("Cena zakupu"));
    EXPECT_EQ(desk.field("Cena zakupu"), "0");
    EXPECT_EQ(desk.control("Badana ilość").choices.front(), "zarezerwowano");
    desk.key(Key::F10);
    EXPECT_EQ(condition, "");

    // With the purchase price, a markup would tell the sale price.
    db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD) values ({}, 'ArtykCenOZ')", sample::guest);
    desk.loginAs(sample::guest);
    FA.ID_CENY = 2;
    FA.NARZUT_CENY = 50;
    EXPECT_THAT(BUDUJFILTRARTYKULU(), Not(HasSubstr("round")));
    for (text right : {"ArtykCenSprz", "ArtykCenSprzKP"})
        db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD) values ({}, {})", sample::guest, right);
    desk.loginAs(sample::guest);
    EXPECT_THAT(BUDUJFILTRARTYKULU(), HasSubstr("round"));
}

TEST_F(ArticleFilter, OldFiltersBelongToOneUserAndWindow)
{
    db.execute("insert into FILTR_F8 (ID_UZYTKOWNIKA, ID_OKNA, NAZWA) values (2, 7, 'mój'), (2, 8, 'innego okna'), (3, 7, 'cudzy')");
    std::string picked;
    desk.open([&] {
        GLOBALREQUEST = selectRecord;
        FILTR_BRW(2, 7);
        picked = FIL.NAZWA;
    });
    desk.key(Key::Insert);
    EXPECT_EQ(desk.title(), "Nowy filtr");
    desk.fill("Nazwa", "dodany");
    desk.picture("oldfilters");
    desk.key(Key::F10);
    EXPECT_EQ(desk.shown(), "Lista filtrów\ndodany\nmój\n");
    EXPECT_EQ(desk.flaws(), "");
    take("mój");
    EXPECT_EQ(picked, "mój");

    desk.open([] {
        GLOBALREQUEST = viewRecord;
        FILTR_BRW(2, 7);
    });
    for (text button : {"Dodaj", "Popraw", "Usuń"}) EXPECT_FALSE(desk.enabled(button));
}

}
