#include "kontrahent/articles.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/desk/desk.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/settings.hpp"
#include <gmock/gmock.h>

namespace {

using testing::HasSubstr;
using testing::Not;

constexpr auto cementName = "Cement portlandzki 25 kg", paintName = "Farba akrylowa biała 10 l", soldOutName = "Farba lateksowa biała 10 l";

struct ArticleListWindow : testing::Test {
    ~ArticleListWindow() noexcept override {}
    // Shows only the articles with these ids.
    void open(text ids = "")
    {
        desk.open([=] {
            if (!ids.empty()) GLO::KONTEKST = "A.ID_ARTYKULU in (" + std::string(ids) + ")";
            ARTYKUL_BRW();
        });
    }
    void standOn(text name)
    {
        desk.choose(name, "R");
        desk.wait(10);
    }
    std::string names() { return desk.rows("R", {"Nazwa"}); }
    std::string ids() { return replaced(desk.rows("R", {"Nr artykułu"}), "\n", " "); }
    std::string valueOf(text column, ref article)
    {
        return db.value<std::string>("select " + std::string(column) + " from ARTYKUL where ID_ARTYKULU={}", article);
    }
    Desk desk;
    Server& db = desk.company.db;
};

TEST_F(ArticleListWindow, FitsTheScreenAndRemembersHowItWasLeft)
{
    open();
    EXPECT_EQ(desk.title(), "Artykuły - przeglądanie");
    EXPECT_EQ(desk.flaws(), "");
    EXPECT_EQ(desk.focus(), "lista");
    desk.picture("articles");
    desk.pick("Sortuj wg", "numer");
    desk.key(Key::Ctrl + Key::Up);
    desk.key(Key::F7);
    desk.press("1) Kategorie");
    desk.press("Zamienniki");
    desk.key(Key::Esc);

    open("1, 4, 5, 6");
    EXPECT_EQ(ids(), "6 4 1 ");
    EXPECT_TRUE(desk.control("Zamienniki").on);
    EXPECT_TRUE(desk.control("1) Kategorie").on);
}

TEST_F(ArticleListWindow, SalePriceFollowsItsColumnAndThePromotionAsOnADocument)
{
    const struct {
        text column, article, shown;
    } cases[] = {
        {"ID_CENY_ZAL=0", "PROMOCJA_DO=0", "100,00 | 123,00 | 40,00"},
        {"ID_CENY_ZAL=0", "PROMOCJA_DO=99999, PROMOCJA_PROCENT=-10", "90,00 | 110,70 | 33,33"},
        {"ID_CENY_ZAL=0", "PROMOCJA_PROCENT=20, CENA_PROMOCJI_N=1", "120,00 | 147,60 | 50,00"},
        {"ID_CENY_ZAL=0", "PROMOCJA_PROCENT=0, CENA_PROMOCJI_N=80, CENA_PROMOCJI_B=98.4", "80,00 | 98,40 | 25,00"},
        {"ID_CENY_ZAL=2, RODZAJ_ZAL=0, PROCENT_CENY_ZAL=10, ZAOKR_CENY_ZAL=-1", "PROMOCJA_DO=0", "10,00 | 20,00 | -500,00"},
        {"ID_CENY_ZAL=2, RODZAJ_ZAL=1, KWOTA_CENY_ZAL=6.55, ZAOKR_CENY_ZAL=2", "PROMOCJA_DO=0", "130,00 | 159,90 | 53,85"},
        {"ID_CENY_ZAL=2, RODZAJ_ZAL=2", "PROMOCJA_DO=0", "0,00 | 0,00 | 0,00"},
    };
    db.execute("update CENA_ARTYKULU set CENA_NETTO=123.45, CENA_BRUTTO=151.84 where ID_CENY=2");
    db.execute("update CENA_ARTYKULU set PRZELICZNIK_WAL=0");
    open("4");
    for (const auto& [column, article, shown] : cases) {
        db.execute("update CENA set " + std::string(column) + " where ID_CENY=1");
        db.execute("update ARTYKUL set " + std::string(article));
        desk.press("Odswieżenie kartoteki.");
        EXPECT_EQ(desk.rows("R", {"Cena sprzedaży netto", "Cena sprzedaży brutto", "Marża"}), std::string(shown) + "\n") << column;
        auto proposed = db.value<decimal>("select cena_netto from HX_Func_PobierzCeneArtKontr(4, 0, 0, 0, 0, 1, {}, '')", Company::today());
        EXPECT_EQ(proposed, numberOf(std::string(shown.substr(0, shown.find(','))))) << column << ", " << article;
    }
}

TEST_F(ArticleListWindow, SubstituteShowsAComputedDefaultPriceAsItStandsNow)
{
    db.execute("update CENA set ID_CENY_ZAL=2, PROCENT_CENY_ZAL=50, ZAOKR_CENY_ZAL=2 where ID_CENY=1");
    db.execute("update CENA_ARTYKULU set CENA_NETTO=80, CENA_BRUTTO=98.4 where ID_CENY=2");
    open("4");
    EXPECT_EQ(desk.rowsOnTab("Kol.", {"Cena sprzedaży netto", "Cena sprzedaży brutto"}), "40,00 | 49,20\n");
}

TEST_F(ArticleListWindow, ColoursTellTheStateOfAnArticle)
{
    desk.run([] {
        for (int colour = 1; text key : {"k_min_tlo", "k_max_tlo", "k_promo_tlo", "k_blokuj_tlo"})
            ZAPISZPARAMETROKNA("Artykul_Brw", key, colour++);
        ZAPISZPARAMETROKNA("Artykul_Brw", "zablokowane", 2);
    });
    const std::pair<text, int32> steps[] = {{"STAN_MINIMALNY=0", noColour}, {"STAN_MINIMALNY=200", 1},
                                            {"RODZAJ='Usługa'", noColour},  {"RODZAJ='Towar', STAN_MAKSYMALNY=100", 2},
                                            {"PROMOCJA_DO=99999", 3},       {"ZABLOKOWANY=1", 4}};
    open("1");
    for (const auto& [change, background] : steps) {
        db.execute("update ARTYKUL set " + std::string(change) + " where ID_ARTYKULU=1");
        desk.press("Odswieżenie kartoteki.");
        EXPECT_EQ(desk.cell(cementName, "Stan").background, background) << change;
    }
}

TEST_F(ArticleListWindow, WhatTheUserMayNotSeeIsInNoColumnTabOrExport)
{
    db.execute("update ARTYKUL set STAN=7171, CENA_ZAKUPU_NETTO=13.37, CENA_ZAKUPU_BRUTTO=13.37 where ID_ARTYKULU in (2, 5)");
    db.execute("update CENA_ARTYKULU set CENA_NETTO=42.42, CENA_BRUTTO=42.42");
    db.execute("insert into ZAMIENNIK (ID_ARTYKULU, ID_ZAMIENNIKA, KOLEJNOSC) values (2, 5, 1)");
    db.execute("update JEDNOSTKA set PRZELICZNIK=1");
    db.execute("delete from UPRAWNIENIE where KOD in ('ArtykOgladStanow', 'ArtykCenSprzKP')");
    for (text right : {"ArtykStanWMag", "ArtykCenSprz"})
        db.execute("insert or ignore into UPRAWNIENIE (ID_GRUPY, KOD) select distinct ID_GRUPY, {} from UPRAWNIENIE", right);
    desk.loginAs(sample::storeman);
    open("2");
    std::string seen;
    for (text list : {"R", "Wal.", "Firma", "Kol.", "Skrót"}) {
        EXPECT_NE(desk.rowsOnTab(list), "") << list;
        seen += desk.rowsOnTab(list);
    }
    desk.picture("articles_without_rights");
    EXPECT_EQ(desk.rowsOnTab("R", {"Stan", "Cena zakupu netto", "Cena sprzedaży netto", "Marża"}), " |  |  | \n");
    desk.menu("Eksport do Excela", "R");
    desk.key(Key::Plus);
    desk.menu("Wysłanie do kolektora danych", "R");
    ASSERT_EQ(desk.opened.size(), 2u);
    for (const std::string& file : desk.opened) {
        EXPECT_THAT(readFile(file), HasSubstr("4x40"));
        seen += readFile(file);
    }
    desk.menu("Eksport cen do arkusza", "R");
    desk.answer("Brak uprawnień");
    EXPECT_THAT(seen, Not(testing::ContainsRegex("7 ?171|13[,.]37|42[,.]42")));
    EXPECT_THAT(desk.control("Sortuj wg").choices, Not(testing::Contains("cena zakupu")));
}

TEST_F(ArticleListWindow, DetailsFollowTheRowOnWhichTheHighlightRests)
{
    open();
    standOn(paintName);
    EXPECT_THAT(desk.rowsOnTab("Narzut %", {"Cena netto", "Narzut %", "Marża %"}), testing::StartsWith("100,00 | 66,67 | 40,00\n"));
    EXPECT_EQ(desk.rowsOnTab("Kol.", {"Nazwa"}), std::string(soldOutName) + "\n");
    desk.picture("articles_substitutes");
    standOn(cementName);
    EXPECT_EQ(desk.rowsOnTab("Kol."), "");
    EXPECT_THAT(desk.rowsOnTab("Firma", {"Magazyn", "Stan"}), HasSubstr("(MG) | 150,0000\n"));
    desk.picture("articles_stock");
    standOn("Cegła pełna");
    EXPECT_EQ(desk.rowsOnTab("Nazwa art.", {"Nazwa art.", "Ilość"}), "Paleta EUR | 400,0000\n");
    desk.keys("wkręt do drewna 4x40");
    desk.wait(10);
    EXPECT_THAT(desk.rowsOnTab("Skrót", {"Skrót", "Stan"}), HasSubstr("op | 50,0000\n"));
    desk.picture("articles_units");
    desk.press("Opis, zdjęcie");
    desk.picture("articles_description");
}

TEST_F(ArticleListWindow, PricesSortByAHeaderAndReturnToTheirOwnOrder)
{
    open("4");
    desk.clickHeader("Cena netto");
    EXPECT_EQ(desk.rows("Narzut %", {"Nazwa"}), "Specjalna\nHurtowa\nDetaliczna\n");
    desk.clickHeader("Narzut %");
    EXPECT_EQ(desk.rows("Narzut %", {"Nazwa"}), "Detaliczna\nHurtowa\nSpecjalna\n");
}

TEST_F(ArticleListWindow, VariantsAreThoseOfTheProductionArticle)
{
    db.execute("update ARTYKUL set ID_ARTYKULU_PROD=2 where ID_ARTYKULU=1");
    db.execute("insert into PRODUKT_WARIANT (ID_ARTYKULU, NAZWA, DOMYSLNY, ZABLOKOWANY, JEDNOSTKA_PROD, PRZELICZNIK_PROD, ILOSC_PROD)"
               " values (2, 'Zimowy', 1, 0, 'pal', 40, 100), (2, 'Letni', 0, 1, 'szt', 0, 5), (1, 'Cudzy', 0, 0, 'szt', 1, 1)");
    open("1, 4");
    EXPECT_EQ(desk.rowsOnTab("Nazwa wariantu", {"Nazwa wariantu", "Ilość"}), "Letni | 0,0000\nZimowy | 2,5000\n");
    desk.picture("articles_variants");
    standOn(paintName);
    EXPECT_EQ(desk.rowsOnTab("Nazwa wariantu"), "");
}

TEST_F(ArticleListWindow, ViewerWalksTheListAndTakesTheFirstCloseRequest)
{
    const std::string flag = "P3 3 2 255  255 255 255  255 255 255  255 255 255  220 20 60  220 20 60  220 20 60\n";
    db.execute("insert into ARTYKUL_BLOB (INDEKS_KATALOGOWY, DOMYSLNE, ZDJECIE) select INDEKS_KATALOGOWY, DOMYSLNE, ZDJECIE from ARTYKUL,"
               " (select 0 DOMYSLNE, 'inne' ZDJECIE union select 1, {}) where ID_ARTYKULU=4",
               flag);
    open("1, 4");
    desk.press("Opis, zdjęcie");
    EXPECT_EQ(desk.control("Zdjęcie artykułu").caption, "Brak zdjęcia");
    standOn(cementName);
    desk.key(Key::Shift + 'Z');
    desk.key(Key::PageDown);
    desk.wait(10);
    EXPECT_EQ(desk.title(), std::string("Zdjęcia: ") + paintName);
    EXPECT_TRUE(desk.has("Zdjęcie 1 z 2"));
    desk.picture("articles_viewer");

    desk.activate("Artykuły - przeglądanie");
    EXPECT_EQ(desk.selected("Nazwa"), paintName);
    EXPECT_EQ(desk.control("Zdjęcie artykułu").bytes, flag);
    desk.key(Key::Esc);
    EXPECT_EQ(desk.windows(), 1);
    desk.key(Key::Esc);
    EXPECT_EQ(desk.windows(), 0);
}

TEST_F(ArticleListWindow, AdditionalTableShowsTheRowsOfTheArticle)
{
    db.execute("insert into TABELA_DODATKOWA (ID_TABELI, TABELA, NAZWA, FORMAT) values (77, 'Artykul', 'Atesty', '80 left~Atest~@s50@')");
    db.execute("insert into TABELA_DODATKOWA_WIERSZ (ID_TABELI, ID_NADRZEDNEGO, P1) values (77, '1', 'ITB-1'), (77, '4', 'PZH-2')");
    desk.run([] { ZAPISZPARAMETROKNA("Artykul_Brw", "id_tabeli_dodatkowej", 77); });
    open("1, 4");
    EXPECT_EQ(desk.rowsOnTab("Atest"), "ITB-1\n");
    standOn(paintName);
    EXPECT_EQ(desk.rowsOnTab("Atest"), "PZH-2\n");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("articles_table");
    desk.key(Key::Ctrl + 'T');
    EXPECT_EQ(desk.windows(), 2);
}

TEST_F(ArticleListWindow, FiltersAddUpAndClearingLeavesTheKindsAlone)
{
    db.execute("update ARTYKUL set ZABLOKOWANY=1 where ID_ARTYKULU=9");
    db.execute("update ARTYKUL set UWAGI='d''Artagnan' where ID_ARTYKULU in (1, 5)");
    db.execute("update ARTYKUL set PROMOCJA_OD=1, PROMOCJA_DO={} where ID_ARTYKULU=4", Company::today());
    open("1, 4, 5, 6, 9");
    EXPECT_EQ(ids(), "1 4 5 6 ");
    desk.key(Key::F7);
    EXPECT_EQ(ids(), "1 4 6 ");
    desk.key(Key::F10);
    desk.keys("D'ART");
    desk.key(Key::Enter);
    EXPECT_EQ(ids(), "1 ");
    db.execute("update ARTYKUL set OPIS='Jak d''Artagnan' where ID_ARTYKULU=4");
    desk.press("Odswieżenie kartoteki.");
    EXPECT_EQ(ids(), "1 4 ");
    desk.key(Key::Ctrl + Key::F10);
    EXPECT_EQ(ids(), "1 4 5 6 ");

    standOn(paintName);
    desk.key(Key::F4);
    EXPECT_EQ(ids(), "4 5 ");
    desk.press("Pokaż asortyment w cenach promocyjnych.");
    desk.menu("Pokaż promocje kończące się dzisiaj");
    EXPECT_EQ(ids(), "4 ");
    desk.key(Key::Ctrl + Key::F10);
    EXPECT_EQ(ids(), "4 ");
    EXPECT_FALSE(desk.has("Filtr zamienni."));
}

TEST_F(ArticleListWindow, IntuitiveOrderSearchesInsideTheName)
{
    open("1, 2, 4, 5");
    desk.pick("Sortuj wg", "nazwa (intuicja)");
    desk.keys("BIAŁA' 1");
    EXPECT_EQ(ids(), "4 5 ");
    desk.scan(sample::cementBarcode);
    EXPECT_EQ(desk.selected("Nazwa"), cementName);
    desk.scan(sample::screwsBarcode);
    EXPECT_EQ(desk.selected("Nr artykułu"), "2");
    desk.scan("5900000000008");
    desk.answer("Nie znaleziono artykułu!", "Nie");
}

TEST_F(ArticleListWindow, BranchShowsItsSubcategoriesUnlessToldOtherwise)
{
    db.execute("delete from KATEGORIA_ARTYKULU_TREE");
    db.execute("insert into KATEGORIA_ARTYKULU_TREE (ID_KATEGORII_TREE, ID_FIRMY, ID_MAGAZYNU, NAZWA, POZIOM, KOD_TREE, ROZWIN_ZWIN) values"
               " (101, 1, 1, 'Korzeń', 0, '', 1), (102, 1, 1, 'Chemia', 1, '001', 1), (103, 1, 1, 'Lakiery', 2, '001001', 1)");
    db.execute("update ARTYKUL set ID_KATEGORII_TREE=case ID_ARTYKULU when 4 then 102 when 5 then 103 end");
    open("1, 4, 5");
    desk.key(Key::Shift + Key::Tab);
    desk.choose("Chemia");
    EXPECT_EQ(ids(), "4 5 ");
    desk.menu("Tylko z tej kategorii");
    EXPECT_EQ(ids(), "4 ");
    desk.menu("Zwiń wszystko");
    desk.key(Key::Esc);

    open("1, 4, 5");
    EXPECT_EQ(ids(), "4 ");
    desk.key(Key::Shift + Key::Tab);
    EXPECT_EQ(desk.rows(), "Korzeń\nChemia\n");
}

TEST_F(ArticleListWindow, DroppedArticleMovesWhileTheListKeepsItsCategory)
{
    open("1, 4");
    desk.key(Key::Space);
    desk.drop("Budowa", "Drzewo kategorii");
    desk.answer("ma podkategorie. Czy zrezygnować z tej kategorii?", "Nie");
    EXPECT_EQ(db.value<std::string>("select group_concat(a.ID_ARTYKULU) from ARTYKUL a join KATEGORIA_ARTYKULU_TREE k"
                                    " on k.ID_KATEGORII_TREE=a.ID_KATEGORII_TREE where k.NAZWA='Budowa'"),
              "4");
    EXPECT_EQ(GLO::ID_KATEGORII, 0);

    report({.gesture = screen::Gesture::ContextMenu, .window = desk.window().id, .control = desk.control("Pokaż tylko zaznaczone").number});
    settle();
    EXPECT_EQ(desk.control("Pokaż tylko zaznaczone").caption, "Ilość zaznaczonych artykułów: 1 z 2");
}

TEST_F(ArticleListWindow, MarkedArticlesDroppedOnAFlatCategoryMoveTogether)
{
    db.execute("insert into KATEGORIA_ARTYKULU (ID_KATEGORII, ID_MAGAZYNU, NAZWA) values (90, 1, 'Okazje')");
    open("1, 2, 4");
    desk.press("1) Kategorie");
    standOn(cementName);
    desk.key(Key::Space);
    desk.key(Key::Shift + Key::Space);
    desk.drop("Okazje", "Kategorie asortymentu");
    desk.answer("Czy wszystkie zaznaczone artykuły przenieść do kategorii Okazje?", "Tak");
    desk.answer("nadać nowe numery katalogowe i handlowe?", "Nie");
    EXPECT_EQ(db.value<std::string>("select group_concat(ID_ARTYKULU) from ARTYKUL where ID_KATEGORII=90"), "1,4");
    EXPECT_EQ(ids(), "1 4 2 ");
}

TEST_F(ArticleListWindow, ANewArticleGetsTheCategoryOfItsOwnList)
{
    db.execute("insert into KATEGORIA_ARTYKULU (ID_KATEGORII, ID_MAGAZYNU, NAZWA) values (90, 1, 'Okazje')");
    open();
    desk.press("1) Kategorie");
    desk.choose("Okazje", "Kategorie asortymentu");
    // As another list leaves them.
    GLO::ID_KATEGORII = db.value<ref>("select max(ID_KATEGORII_TREE) from KATEGORIA_ARTYKULU_TREE");
    ZAPISZPARAMETROKNA("Artykul_Brw", "kategoria", 2);
    desk.key(Key::Insert);
    EXPECT_EQ(desk.field("Kategoria asortymentowa"), "Okazje");
    EXPECT_EQ(desk.field("Kategoria wielopoziomowa"), "");
    desk.key(Key::Esc);
}

TEST_F(ArticleListWindow, SettingsOfColoursAndOfTheStockFilterWorkAtOnce)
{
    db.execute("update ARTYKUL set STAN_MINIMALNY=200 where ID_ARTYKULU=1");
    open("1, 6");
    desk.menu("Konfiguracja kolorów");
    desk.press("Domyślne");
    desk.press("Przekroczony stan min: tekst");
    desk.answerWith("128");
    desk.picture("articles_colours");
    desk.press("Zatwierdź");
    EXPECT_EQ(std::pair(desk.cell(cementName, "Stan").colour, desk.cell(cementName, "Stan").background), std::pair(128, 65535));
    desk.key(Key::F7);
    desk.key(Key::Ctrl + Key::F7);
    desk.pick("Pokazuj usługi przy ilości dostępnej > 0", "Nie");
    desk.picture("articles_stock_filter");
    desk.press("Zatwierdź");
    EXPECT_EQ(ids(), "1 ");
}

TEST_F(ArticleListWindow, BarcodeIsGeneratedInTheFormatAndFromTheNumberGiven)
{
    desk.company.article("Aaa");
    open();
    desk.menu("Generowanie kodów kreskowych");
    desk.answer("Czy generować kod kreskowy dla artykułu Aaa?", "Tak");
    desk.type("Format kodu kreskowego", "29A");
    desk.answer("można wstawić tylko cyfry");
    desk.type("Format kodu kreskowego", "29#####");
    desk.type("Ustaw ostatni numer", "41");
    EXPECT_EQ(desk.field("Wyświetlany kod kreskowy"), "2900041K");
    desk.picture("articles_barcode_format");
    desk.press("Zatwierdź");
    desk.answer("Generowanie kodu kreskowego zostało zakończone.");
    EXPECT_EQ(desk.selected("Kod kreskowy"), "29000425");
}

TEST_F(ArticleListWindow, VatChangesOnlyAfterBothQuestions)
{
    db.execute("update ARTYKUL set VAT_SPRZEDAZY='22' where ID_ARTYKULU=1");
    open("1");
    desk.menu("Zmiana stawki VAT z 22% na 23%");
    desk.picture("articles_vat");
    desk.key(Key::Enter);
    EXPECT_EQ(desk.selected("Vat sprz."), "22");
    desk.menu("Zmiana stawki VAT z 22% na 23%");
    desk.press("Tak");
    desk.answer("Wybierz które ceny", "Brutto");
    EXPECT_EQ(desk.selected("Vat sprz."), "23");
}

TEST_F(ArticleListWindow, NamedListMarksThisWarehousesTwinsAndShowsOnlyThem)
{
    desk.company.transfer({{sample::paint}});
    db.execute("insert into TORVAN_LISTA_OBIEKTOW (ID_LISTY, NAZWA_LISTY, UZYCIE, ID_FIRMY, ID_MAGAZYNU) values (90, 'Sezon', 102, 1, 0)");
    db.execute("insert into TORVAN_UZYTKOWNIK_LISTY_OBIEKTOW (ID_LISTY, ID_UZYTKOWNIKA) values (90, {})", sample::administrator);
    db.execute("insert into TORVAN_ELEMENTY_LISTY_OBIEKTOW (ID_LISTY, ID_ELEMENTU)"
               " select 90, ID_ARTYKULU from ARTYKUL where ID_MAGAZYNU=2 and NAZWA={}",
               paintName);
    open();
    desk.menu("Zaznaczenie według listy artykułów");
    desk.choose("Sezon");
    desk.key(Key::Enter);
    EXPECT_EQ(ids(), "4 ");
}

TEST_F(ArticleListWindow, DeletesTheMarkedOrElseTheHighlightedArticle)
{
    ref first = desk.company.article("Aaa"), second = desk.company.article("Aab");
    desk.company.article("Aac");
    open();
    desk.key(Key::Space);
    desk.key(Key::Delete);
    desk.answer("Czy usunąć wszystkie zaznaczone artykuły?", "Tak");
    desk.answer("Czy wykonać", "Tak");
    EXPECT_EQ(valueOf("NAZWA", first), "");
    desk.key(Key::Delete);
    desk.answer("Czy usunąć bieżący artykuł?", "Tak");
    EXPECT_EQ(desk.selected("Nazwa"), "Aac");
    EXPECT_EQ(db.value<int>("select count(*) from LOG_ZMIAN where ID_OBIEKTU in ({}, {})", first, second), 1);

    standOn(cementName);
    desk.key(Key::Delete);
    desk.answer("Czy usunąć bieżący artykuł?", "Tak");
    desk.answer("Nie można usunąć artykułu, ponieważ występuje na dokumentach!");
}

TEST_F(ArticleListWindow, ChangeHoldsTheLockOnlyWhileTheFormIsOpenAndACancelledCopyGoes)
{
    int before = db.value<int>("select count(*) from ARTYKUL");
    open("1");
    desk.key(Key::Enter);
    EXPECT_EQ(valueOf("SEMAFOR", sample::cement), std::to_string(sample::administrator));
    desk.key(Key::Esc);
    EXPECT_EQ(valueOf("SEMAFOR", sample::cement), "");

    desk.key(Key::Shift + Key::Insert);
    EXPECT_EQ(db.value<int>("select count(*) from ARTYKUL"), before + 1);
    desk.key(Key::Esc);
    EXPECT_EQ(db.value<int>("select count(*) from ARTYKUL"), before);

    db.execute("update ARTYKUL set SEMAFOR={} where ID_ARTYKULU=1", sample::storeman);
    desk.key(Key::F2);
    desk.answer("(Lock)");
    EXPECT_EQ(valueOf("SEMAFOR", sample::cement), "2");
}

TEST_F(ArticleListWindow, SlotsVetoActionsAndAListOpenedByASlotCannotEdit)
{
    db.execute("insert into GNIAZDO (KOD, AKTYWNE, TRESC) values ('XGALYU1', 1, 'select 0'), ('XGALYA2', 1, {})",
               "select 1, 'zdarzenie ' || $RodzajZdarzenia || ' dodano ' || $CzyDodano KOMUNIKAT");
    desk.loginAs(sample::administrator);
    open("1");
    desk.key(Key::Delete);
    EXPECT_EQ(desk.question(), "");
    desk.key(Key::Insert);
    desk.key(Key::Esc);
    desk.answer("zdarzenie 1 dodano 0");
    desk.key(Key::Esc);

    GLO::KONTEKST_GNIAZDO = 1;
    open("1");
    for (text button : {"Dodaj", "Popraw", "Usuń", "Operacje"}) EXPECT_FALSE(desk.has(button)) << button;
    desk.key(Key::Shift + Key::Insert);
    EXPECT_EQ(desk.question(), "");
    desk.key(Key::Ctrl + Key::Shift + Key::F12);
    desk.answer("Obsługa gniazd rozszerzeń okna jest wyłączona");
}

TEST_F(ArticleListWindow, OperationsAndLabelsWorkOnTheMarkedArticles)
{
    open("1, 2, 4");
    desk.menu("Ceny zakupu z ostatniej dostawy");
    desk.answer("Brak zaznaczonych asortymentów!");
    desk.key(Key::Shift + Key::F5);
    desk.answer("Brak zaznaczonych artykułów.");
    desk.key(Key::Plus);
    standOn(paintName);
    desk.key(Key::Space);
    desk.menu("Kasowanie kodów kreskowych");
    desk.answer("Czy kasować kody kreskowe dla zaznaczonych artykułów?", "Tak");
    desk.answer("Kasowanie kodów kreskowych zostało zakończone.");
    EXPECT_EQ(db.value<std::string>("select group_concat(ID_ARTYKULU) from KOD_KRESKOWY where ID_ARTYKULU in (1, 2, 4)"), "4");

    db.execute("insert into ETYKIETA_DOKUMENTU (RODZAJ, NAZWA, KOLOR_NAPISU, KOLOR_TLA) values ('7', 'Aaa', 5, 6)");
    desk.menu("Przypisz etykietę zaznaczonym");
    desk.choose("Aaa");
    desk.key(Key::Enter);
    EXPECT_EQ(desk.cell(cementName, "Nazwa").background, 6);
    EXPECT_EQ(desk.cell(paintName, "Nazwa").background, noColour);

    desk.menu("Zablokowanie obrotu");
    while (!desk.question().empty()) desk.answer("", desk.question().ends_with('?') ? "Tak" : "");
    EXPECT_EQ(names(), std::string(paintName) + "\n");
}

}
