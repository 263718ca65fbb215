#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/fixture.hpp"

using namespace sample;

TEST_F(WarehouseForm, ReaderAddsSubtractsSearchesOverwritesAndAddsAnew)
{
    openNew("WZ", customer);
    put({{cement, 5}, {cable, 9}});
    const std::pair<text, text> steps[] = {{"Tryb dodawania", "6,0000\n9,0000\n"},
                                           {"Tryb odejmowania", "5,0000\n9,0000\n"},
                                           {"Tryb szukania", "5,0000\n9,0000\n"},
                                           {"Tryb nadpisywania", "1,0000\n9,0000\n"},
                                           {"Tryb nowych poz.", "1,0000\n9,0000\n1,0000\n"}};
    for (auto [mode, after] : steps) {
        desk.choose("Przewód");
        desk.scan(cementBarcode);
        EXPECT_EQ(desk.rows("Lp", {"Ilość"}), after) << mode;
        EXPECT_EQ(desk.selected("Nazwa artykułu"), "Cement portlandzki 25 kg") << mode;
        desk.press(mode);
    }
    desk.scan(screwsBarcode);
    EXPECT_EQ(desk.selected("Nazwa artykułu"), "Wkręt do drewna 4x40");
    desk.key(Key::F9);
    desk.scan(screwsBoxBarcode);
    desk.scan(screwsBarcode);
    desk.answer("Nie znaleziono pozycji z artykułem o podanym kodzie kreskowym");
    EXPECT_EQ(clerk.available(screws), 5000);
    abandon();
}

TEST_F(WarehouseForm, ScansAskOnceAsTheyCrossTheLeastStock)
{
    openNew("WZ", customer);
    put({{cement, 9}});
    db.execute("update ARTYKUL set STAN_MINIMALNY=140 where ID_ARTYKULU={}", cement);
    desk.scan(cementBarcode);
    desk.scan(cementBarcode);
    desk.answer("przekroczenie stanu minimalnego o 1 szt.", "Nie");
    desk.scan(cementBarcode);
    desk.answer("przekroczenie stanu minimalnego o 1 szt.", "Tak");
    desk.scan(cementBarcode);
    EXPECT_EQ(desk.selected("Ilość"), "12,0000");
    abandon();
}

TEST_F(WarehouseForm, ScanChangesItsOwnPositionEvenWhenTheListHidesIt)
{
    openChange(clerk.issue({{cement, 5}, {pallet, 1}}));
    desk.pick("Pokaż", "Opakowania");
    desk.scan(cementBarcode);
    EXPECT_EQ(clerk.available(cement), 144);
    desk.key(Key::Shift + Key::Plus);
    desk.answer("Aby zmodyfikować ilość na opakowaniu");
    abandon();
}

TEST_F(WarehouseForm, UnknownCodeIsOfferedForCorrection)
{
    openChange(clerk.issue({{cement, 5}}));
    desk.scan("5901234999991");
    desk.fill("Kod kreskowy", cementBarcode);
    desk.key(Key::Enter);
    EXPECT_EQ(desk.selected("Ilość"), "6,0000");
    desk.key(Key::F11);
    desk.fill("Kod kreskowy", "123");
    desk.key(Key::Enter);
    desk.answer("Artykuł o wprowadzonym kodzie kreskowym 123 nie został znaleziony!");
    abandon();
}

TEST_F(WarehouseForm, StepsByOneStopAtTheStockAndAskBeforeDeleting)
{
    openNew("WZ", customer);
    put({{paint, 40}, {cement, 1}});
    desk.key(Key::Shift + Key::Plus);
    desk.answer("Na magazynie nie ma wystarczającej ilości towaru");
    desk.choose("Cement");
    desk.key(Key::Shift + Key::Minus);
    desk.answer("Czy usunąć podświetloną pozycję z dokumentu?", "Nie");
    EXPECT_EQ(desk.selected("Ilość"), "1,0000");
    desk.key(Key::Shift + Key::Minus);
    desk.answer("Czy usunąć podświetloną pozycję z dokumentu?", "Tak");
    EXPECT_EQ(quantities(), "Farba akrylowa biała 10 l | 40,0000\n");
    abandon();
}

TEST_F(WarehouseForm, LoweringAPositionByKeyOrScanAsksWhichInstancesLeftIt)
{
    const ref issue = clerk.issue({{cement, 3}});
    const ref position = clerk.positions(issue).at(0);
    openChange(issue);
    const auto codes = [&] {
        return db.value<std::string>("select group_concat(KOD_EGZEMPLARZA) from KOD_EGZEMPLARZA where FLAGA_STANU<>3");
    };
    for (text code : {"E1", "E2"})
        db.execute("insert into KOD_EGZEMPLARZA (ID_POZYCJI_DOK_MAG, KOD_EGZEMPLARZA) values ({}, {})", position, code);
    desk.key(Key::Shift + Key::Minus);  // both are still there
    EXPECT_EQ(desk.selected("Ilość"), "2,0000");
    desk.key(Key::Shift + Key::Minus);
    EXPECT_EQ(desk.title(), "Kody egzemplarzowe");
    desk.press("Usuń");
    desk.answer("Czy usunąć kod egzemplarzowy?", "Tak");
    desk.key(Key::Esc);
    EXPECT_EQ(desk.selected("Ilość"), "1,0000");
    EXPECT_EQ(codes(), "E2");
    abandon();
}

TEST_F(WarehouseForm, ScansEnterADeferredReceiptAndLaterOnlyLowerIt)
{
    set("u", "OdlozonyMP", "1");
    openNew("PZ", supplier);
    put({{cement, 4}});
    desk.scan(cementBarcode);
    EXPECT_EQ(desk.selected("Ilość"), "5,0000");
    desk.key(Key::F10);
    desk.answer("Tego towaru nie ma jeszcze na stanie");

    openChange(document);
    desk.scan(cementBarcode);
    desk.answer("może być tylko zmniejszana!");
    desk.key(Key::F9);
    desk.scan(cementBarcode);
    EXPECT_EQ(desk.selected("Ilość"), "4,0000");
    abandon();
}

TEST_F(WarehouseForm, QuickIssueTakesCodeAfterCode)
{
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set NR_SERII='S-' || ID_ARTYKULU where ID_ARTYKULU in ({}, {})", paint, bricks);
    openNew("WZ", customer);
    for (int presses = 0; presses < 3; ++presses) desk.key(Key::F4);
    for (text code : {"S-4", "S-9"}) {
        desk.keys(code);
        desk.key(Key::Enter);
    }
    EXPECT_EQ(quantities(), "Farba akrylowa biała 10 l | 1,0000\nCegła pełna | 1,0000\n");
    abandon();
    openNew("WZ", customer);
    EXPECT_EQ(desk.field("Szybki rozchód"), "Nr serii");
    desk.key(Key::Esc);
}

TEST_F(WarehouseForm, ABarcodeIsAScanAlsoWhereAnIndexIsAwaited)
{
    set("s", "FormKodWagowy", "2?PPPPPIIIII?");
    db.execute("update ARTYKUL set PLU=7043 where ID_ARTYKULU={}", cable);
    db.execute("update ARTYKUL set INDEKS_KATALOGOWY={} where ID_ARTYKULU={}", screwsBarcode, bricks);
    openNew("WZ", customer);
    desk.pick("Szybki rozchód", "Indeks katalogowy");
    const std::tuple<text, int, text> codes[] = {
        {cementBarcode, Key::Enter, "Cement portlandzki 25 kg | 1,0000\n"},
        {cementBarcode, Key::Tab, "Cement portlandzki 25 kg | 2,0000\n"},
        {screwsBoxBarcode, Key::Enter, "Wkręt do drewna 4x40 | 1,0000\n"},
        {"2007043025007", Key::Enter, "Przewód YDY 3x1,5 | 2,5000\n"},
        {screwsBarcode, Key::Enter, "Cegła pełna | 1,0000\n"},  // which is the index of other goods
    };
    for (const auto& [code, end, added] : codes) {
        desk.keys(code);
        desk.key(end);
        EXPECT_THAT(quantities(), testing::EndsWith(added)) << code;
        EXPECT_EQ(desk.focus() + desk.field("Wpisz szukany kod."), "Wpisz szukany kod.") << "it waits for the next";
    }
    desk.keys("590");
    desk.key(Key::Enter);
    desk.answer("Nie znaleziono dostawy o podanym kodzie (Indeks katalogowy)!");
    desk.pick("Szybki rozchód", "Nr serii");
    desk.keys(cementBarcode);
    desk.key(Key::Enter);
    desk.answer("Nie znaleziono dostawy o podanym kodzie (Nr serii)!");
    abandon();
}

TEST_F(WarehouseForm, GoodsTypedByTheirIndexComeFromEveryDelivery)
{
    openNew("WZ", customer);
    desk.pick("Szybki rozchód", "Indeks katalogowy");
    desk.keys("MB-0001");
    desk.key(Key::Enter);
    desk.press("Popraw");
    desk.type("Ilość", "120");
    desk.key(Key::F10);
    EXPECT_EQ(quantities(), "Cement portlandzki 25 kg | 120,0000\n");
    abandon();
}

TEST_F(WarehouseForm, AnIndexFindsReservedGoodsAndTheirPositionNamesTheOrder)
{
    desk.company.order({{cement, 150}});
    openNew("WZ", customer);
    desk.fill("Wpisz szukany kod.", "MB-0001");
    desk.key(Key::Enter);
    desk.answer("zarezerwowano na zamówienie ZO 0005/24/MG: 150");
    desk.key(Key::Esc);
    EXPECT_EQ(quantities() + desk.field("Wpisz szukany kod."), "MB-0001") << "it stays to be corrected";
    desk.keys("brak");
    desk.key(Key::Insert);
    desk.answer("Nie znaleziono dostawy o podanym kodzie");
    EXPECT_EQ(desk.title(), "Artykuły - wybór na dokument") << "only a save stops";
    desk.key(Key::Esc);
    desk.key(Key::Esc);
}

TEST_F(WarehouseForm, CodeWithoutAQuantityOnlyFindsThePosition)
{
    db.execute("insert into KOD_KRESKOWY (ID_MAGAZYNU, ID_ARTYKULU, KOD_KRESKOWY, DOM_ILOSC) values ({}, {}, 'KABEL', 0)", mainWarehouse,
               cable);
    openChange(clerk.issue({{cement, 1}, {cable, 9}}));
    desk.scan("KABEL");
    EXPECT_EQ(desk.selected("Ilość"), "9,0000");
    desk.key(Key::Esc);
}

TEST_F(WarehouseForm, DescriptionOfARefusedCodeReachesNoOtherPosition)
{
    db.execute("insert into KOD_KRESKOWY (ID_MAGAZYNU, KOD_KRESKOWY, ID_ARTYKULU, DOM_ILOSC, OPIS, PRZENOS_OPIS)"
               " values ({}, 'T1', {}, 1, 'dowóz', 1)",
               mainWarehouse, transport);
    openNew("WZ", customer);
    desk.scan(cementBarcode);
    desk.scan("T1");
    desk.answer("Usługi można wprowadzać tylko");
    EXPECT_EQ(desk.rows("Lp", {"Lp", "Opis"}), "1 | \n");
    abandon();
}

TEST_F(WarehouseForm, PieceScannedAfterItsBoxIsAWholePiece)
{
    db.execute("update JEDNOSTKA set PRZELICZNIK=12 where ID_ARTYKULU={} and SKROT='op'", screws);
    openNew("WZ", customer);
    desk.scan(screwsBoxBarcode);
    desk.scan(screwsBarcode);
    EXPECT_EQ(clerk.available(screws), 5000 - 13);
    abandon();
}
