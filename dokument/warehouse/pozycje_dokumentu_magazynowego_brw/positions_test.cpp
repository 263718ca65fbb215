#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/fixture.hpp"

using namespace sample;

TEST_F(WarehouseForm, RowsShowDiscountsReturnsAndNoDeletedPositions)
{
    const ref issue = clerk.issue({{screws, 1}, {cement, 3, 19.99}, {pallet, -2}});
    const auto positions = clerk.positions(issue);
    clerk.change(issue);
    clerk.setQuantity(positions[0], 0);
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set RABAT=-10, RABAT2=-5 where ID_POZ_DOK_MAG={}", positions[1]);
    open(FormMode::change, issue);
    EXPECT_EQ(desk.rows("Lp", {"Lp", "Ilość", "Cena netto", "Wartość netto"}),
              "1 | 3,0000 | 19,99 | 51,27\n2 | -2,0000 | 40,00 | -80,00\n");
    EXPECT_EQ(desk.field("Netto"), "-28,73");
    desk.pick("Pokaż", "Towary i usługi");
    EXPECT_EQ(desk.rows("Lp", {"Wartość brutto"}) + totals(), "63,06\n51,27 + 11,79 = 63,06");
    desk.key(Key::F10);
    desk.answer("Wartość dokumentu musi być dodatnia");
    abandon();
}

TEST_F(WarehouseForm, TotalIsThatOfTheRowAlsoForAPartOfADozen)
{
    openNew("WZ", customer);
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set PRZELICZNIK=12 where ID_POZ_DOK_MAG={}", clerk.add(document, {cement, 100, 600}));
    desk.key(Key::F5);
    EXPECT_EQ(desk.rows("Lp", {"Ilość", "Wartość netto"}) + desk.field("Netto"), "8,3333 | 4 999,98\n4 999,98");
    abandon();
}

TEST_F(WarehouseForm, OrderIsKeptApartForPackagingSettlements)
{
    const ref issue = clerk.issue({{screws, 1}, {cement, 3}, {paint, 1}});
    open(FormMode::view, issue);
    desk.clickHeader("Nazwa artykułu");
    desk.keys("wk");
    EXPECT_EQ(desk.selected("Lp"), "3");
    desk.key(Key::Esc);
    open(FormMode::view, clerk.document(type::RO, {{pallet, 1}}));
    desk.key(Key::Esc);
    open(FormMode::view, issue);
    EXPECT_EQ(desk.rows("Lp", {"Ilość"}), "3,0000\n1,0000\n1,0000\n");
    desk.run([] { EXPECT_NE(POBIERZPARAMETROKNA("Pozycje_Dokumentu_Magazynowego_Opak_Brw", "sortowanie"), "wg nazwy"); });
}

TEST_F(WarehouseForm, PricesAreComparedWithTheContractorsLastOnes)
{
    set("u", "PorOstatCenaDlaKontr", "Tak");
    clerk.issue({{cement, 1, 22}, {cable, 1, 3}, {paint, 1, 100}}, {.day = Company::today() - 1});
    openChange(clerk.issue({{cable, 1, 4}, {paint, 1, 100}}));
    desk.scan(cementBarcode);
    EXPECT_EQ(desk.iconOf("Cement", "") + " " + desk.iconOf("Przewód", "") + " " + desk.iconOf("Farba", ""), "c_c_down c_z_up c_z_poz");
    EXPECT_EQ(desk.cell("Cement", "").tip, "Ostatnia cena netto: 22,00 , brutto: 27,06");
    EXPECT_EQ(desk.iconOf("Cement", "Lp"), "boxoff");
    desk.picture("whform-lastprices");
    abandon();
}

TEST_F(WarehouseForm, DeletingTakesTheMarkedPositionsRatherThanTheHighlightedOne)
{
    openNew("WZ", customer);
    put({{cement, 1}, {cable, 2}, {paint, 3}});
    desk.press("Pokaż tylko zaznaczone");
    desk.answer("Brak zaznaczonych pozycji!");
    desk.key(Key::Space);
    desk.click("Farba", "Lp");
    desk.choose("Przewód");
    desk.key(Key::Delete);
    desk.answer("Czy usunąć zaznaczone pozycje dokumentu?", "Tak");
    EXPECT_EQ(quantities() + totals(), "Przewód YDY 3x1,5 | 2,0000\n7,00 + 1,61 = 8,61");
    EXPECT_EQ(db.value<int>("select count(*) from ZAZNACZONE where UZYCIE=11"), 0);
    abandon();
}

TEST_F(WarehouseForm, MarkedPositionsTakeTheCurrentPrices)
{
    openChange(clerk.issue({{cement, 1, 5}, {paint, 1, 5}}));
    desk.key(Key::Space);
    desk.key(Key::Ctrl + Key::F2);
    desk.answer("na aktualne z cennika?", "Tak");
    EXPECT_EQ(desk.rows("Lp", {"Cena netto"}) + desk.field("Netto"), "20,00\n5,00\n25,00");
    abandon();
}

TEST_F(WarehouseForm, SettlementsOfTheContractorAreAskedOfTheHost)
{
    open(FormMode::view, clerk.issue({{cement, 1}}));
    desk.menu("Rozrachunki płatnika");
    EXPECT_THAT(desk.hostEvents, testing::Contains(Event::OpenSettlements));
}

TEST_F(WarehouseForm, CompanysOperationGetsPositionAndDocumentUnlessItsSlotRefuses)
{
    db.execute("insert into OPERACJA_DODATKOWA (KONTEKST, KOD, NAZWA, KLAWISZ, TRESC) values ('POZ_DOKMAG', 'RABAT', 'Rabat', {}, {})",
               Key::Ctrl + 'J',
               "update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set RABAT=-50 where ID_POZ_DOK_MAG=$IdObiektu and ID_DOK_MAGAZYNOWEGO=$IdObiektu2");
    slot("XGMOPrzedRABAT", "select ID_ARTYKULU = 1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG=$IdObiektu");
    openNew("WZ", customer);
    put({{paint, 1}, {cement, 1}});
    for (text article : {"Farba", "Cement"}) {
        desk.choose(article);
        desk.key(Key::Ctrl + 'J');
    }
    EXPECT_EQ(desk.rows("Lp", {"Wartość netto"}) + desk.field("Netto"), "100,00\n10,00\n110,00");
    abandon();
}

TEST_F(WarehouseForm, BarcodeIsGeneratedForTheHighlightedArticle)
{
    const ref fresh = clerk.article("Nowość");
    openNew("PZ", supplier);
    put({{fresh, 1}});
    desk.menu("Generuj kody kreskowe");
    desk.answer("Czy generować kod kreskowy dla artykułu Nowość z pozycji?", "Tak");
    desk.key(Key::F10);
    desk.answer("Generowanie kodu kreskowego zostało zakończone.");
    EXPECT_THAT(desk.selected("Domyślny kod kres."), testing::MatchesRegex("590[0-9]{10}"));
    abandon();
}

TEST_F(WarehouseForm, ArticlesAreAskedForUntilTheListIsClosed)
{
    set("s", "AutomatArtykMag", "Tak");
    openNew("WZ", customer);
    desk.key(Key::Insert);
    for (text article : {"Cement portlandzki 25 kg", "Przewód YDY 3x1,5"}) {
        desk.keys(article);
        desk.key(Key::Enter);
        desk.fill("Ilość", "2");
        desk.key(Key::F10);
    }
    desk.key(Key::Esc);
    EXPECT_EQ(quantities(), "Cement portlandzki 25 kg | 2,0000\nPrzewód YDY 3x1,5 | 2,0000\n");
    EXPECT_EQ(desk.selected("Lp") + " " + desk.field("Netto"), "2 47,00");
    abandon();
}

TEST_F(WarehouseForm, WhoOnlyLooksAtAPositionOrTheArticlesIsNotAskedWhetherToSave)
{
    openChange(clerk.issue({{screws, 1}, {cement, 3}}));
    const std::string form = desk.title();
    for (int key : {Key::F2, Key::Insert}) {
        desk.key(key);
        EXPECT_NE(desk.title(), form);
        desk.key(Key::Esc);
        EXPECT_EQ(desk.title(), form);
    }
    desk.pick("Sortuj wg", "wg nazwy");
    desk.keys("wkx");
    for (int key : {Key::F2, Key::Delete}) {
        desk.key(key);
        EXPECT_EQ(desk.question() + desk.title(), form) << "no position begins so";
    }
    desk.key(Key::Esc);
    EXPECT_EQ(desk.question() + desk.title(), "");
}
