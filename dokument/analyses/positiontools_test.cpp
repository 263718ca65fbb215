#include "dokument/analyses.hpp"
#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/fixture.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/marks.hpp"
#include "platform/values/dbase.hpp"
#include <filesystem>
#include <unistd.h>

namespace {
using namespace sample;

class PositionAnalyses : public WarehouseForm {
protected:
    void TearDown() override
    {
        GLOFP = GLOFPZ = {};
        std::filesystem::remove(file);
        WarehouseForm::TearDown();
    }
    void exchange(void (*window)(), ref id)
    {
        desk.open([=] {
            DOKMAG.read(id);
            window();
        });
        desk.fill("Plik z pozycjami", file);
        desk.key(Key::F10);
    }
    void exportOf(ref id)
    {
        exchange(EksportDoPeltraDos, id);
        desk.answer("Pozycje zostały wyeksportowane do pliku " + file + ".");
    }
    ref importInto(ref kind, ref warehouse, text prices)
    {
        const ref id = clerk.open(kind, {.warehouse = warehouse});
        GLO::ID_MAGAZYNU = warehouse;
        exchange(ImportZPeltraDos, id);
        desk.answer("Czy aktualizować ceny sprzedaży?", prices);
        return id;
    }
    std::string positionsOf(ref id)
    {
        return shown(db.query("select a.NAZWA, p.JEDNOSTKA, p.ILOSC, p.CENA_NETTO, p.KOD_VAT from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
                              " join ARTYKUL a on a.ID_ARTYKULU = p.ID_ARTYKULU where p.ID_DOK_MAGAZYNOWEGO = {} order by p.ID_POZ_DOK_MAG",
                              id));
    }
    void countInBoxes(ref position)
    {
        db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set JEDNOSTKA = 'op', PRZELICZNIK = 100, CENA_NETTO = CENA_NETTO * 100,"
                   " CENA_BRUTTO = CENA_BRUTTO * 100 where ID_POZ_DOK_MAG = {}",
                   position);
    }
    const std::string file = (std::filesystem::temp_directory_path() / ("positions" + std::to_string(getpid()) + ".dbf")).string();
};

TEST_F(PositionAnalyses, ExportedPositionsBringTheirArticlesToAnotherWarehouse)
{
    const ref source = clerk.open(type::PZ);
    clerk.add(source, {cement, 3, 12.5});
    countInBoxes(clerk.add(source, {screws, 200, 0.1}));
    clerk.approve(source);
    db.execute("update ARTYKUL set VAT_ZAKUPU = 'ZW', CERTYFIKAT = 1 where ID_ARTYKULU = {}", screws);
    db.execute("update ARTYKUL set NAZWA2 = '½ m² przy 20°C ± 5' where ID_ARTYKULU = {}", screws);
    db.execute("update KATEGORIA_ARTYKULU set NAZWA = 'Śrubki żółte', KOD_VAT = 'NP' where ID_KATEGORII ="
               " (select ID_KATEGORII from ARTYKUL where ID_ARTYKULU = {})",
               screws);
    exportOf(source);
    EXPECT_EQ(DbaseTable::parse(readFile(file)).columns.size(), 63u);

    const ref first = importInto(type::PZ, thirdWarehouse, "Tak");
    EXPECT_EQ(desk.windows(), 0);
    EXPECT_EQ(positionsOf(first), "Cement portlandzki 25 kg|szt|3|12.5|23; Wkręt do drewna 4x40|szt|200|0.1|23");
    const auto made = [&] {
        return shown(
            db.query("select a.NAZWA2, a.VAT_ZAKUPU, a.CERTYFIKAT, b.KOD_KRESKOWY, k.NAZWA, k.MASKA_I_KATALOG, k.KOD_VAT, c.CENA_NETTO"
                     " from ARTYKUL a join KATEGORIA_ARTYKULU k on k.ID_KATEGORII = a.ID_KATEGORII"
                     " join KOD_KRESKOWY b on b.ID_ARTYKULU = a.ID_ARTYKULU and b.ID_MAGAZYNU = a.ID_MAGAZYNU"
                     " join CENA_ARTYKULU c on c.ID_ARTYKULU = a.ID_ARTYKULU and c.ID_CENY = a.ID_CENY_DOM"
                     " where a.ID_MAGAZYNU = {} and a.NAZWA like 'Wkręt%'",
                     thirdWarehouse));
    };
    const std::string expected = "½ m² przy 20°C ± 5|ZW|1|5901234000024|Śrubki żółte|Śrubk#####|NP|0.2";
    EXPECT_EQ(made(), expected);
    clerk.approve(first);

    db.execute("update CENA_ARTYKULU set CENA_NETTO = 9 where ID_ARTYKULU = {}", screws);
    exportOf(source);
    const ref second = importInto(type::PZ, thirdWarehouse, "Nie");
    EXPECT_EQ(positionsOf(second), positionsOf(first));
    EXPECT_EQ(made(), expected);
    clerk.cancel(second);
}

TEST_F(PositionAnalyses, ImportLeavesOutWhatTheDocumentCannotTakeAndRefusesACutFile)
{
    exportOf(clerk.receipt({{soldOut, 2}, {cement, 1}}));
    const ref services = importInto(type::SU, mainWarehouse, "Nie");
    desk.answer("Opuszczam pozycje z towarami.");
    EXPECT_EQ(positionsOf(services), "");
    clerk.cancel(services);

    clerk.issue({{soldOut, 2}});
    const ref issue = importInto(type::WZ, mainWarehouse, "Nie");
    desk.answer("Farba lateksowa");
    EXPECT_EQ(clerk.positions(issue).size(), 1u);
    clerk.cancel(issue);

    std::filesystem::resize_file(file, std::filesystem::file_size(file) - 100);
    const ref receipt = importInto(type::PZ, mainWarehouse, "Nie");
    desk.answer("dBase");
    desk.picture("exchange");
    desk.fill("Plik z pozycjami", "");
    desk.key(Key::F10);
    desk.answer("Proszę wprowadzić ścieżkę");
    desk.key(Key::Esc);
    EXPECT_EQ(positionsOf(receipt), "");
    clerk.cancel(receipt);
}

TEST_F(PositionAnalyses, APriceFinerThanAGroszKeepsItsValueInTheFile)
{
    const ref source = clerk.open(type::PZ);
    countInBoxes(clerk.add(source, {screws, 250, 0.0899}));
    countInBoxes(clerk.add(source, {cable, 12.5, 2.0125}));
    clerk.approve(source);
    exchange(EksportDoPeltraDos, source);
    desk.answer("z ułamkiem grosza (2)");
    const ref copy = importInto(type::PZ, mainWarehouse, "Nie");
    clerk.approve(copy);
    const std::string sums = "select total(ILOSC), total(WARTOSC) from HISTORIA_MAGAZYNU where ID_DOKUMENTU = {} group by ID_ARTYKULU";
    EXPECT_EQ(shown(db.query(sums, copy)), "250|22.48; 12.5|25.16");
    EXPECT_EQ(shown(db.query(sums, copy)), shown(db.query(sums, source)));
}

// Another program names the unit of the position, whose price the file holds, but counts in storage units.
TEST_F(PositionAnalyses, AForeignFileMayPriceTheBox)
{
    exportOf(clerk.receipt({{screws, 200, 0.1}}));
    DbaseTable foreign = DbaseTable::parse(readFile(file));
    const auto field = [&](text name) -> Value& { return foreign.lines.at(0).at(std::size_t(foreign.find(name))); };
    field("JEDN_M") = std::string("op");
    field("CENA") = 20.0;
    field("CENAX") = 24.6;
    writeFile(file, foreign.bytes(DbaseTable::Letters::Mazovia));
    const ref id = importInto(type::PZ, mainWarehouse, "Nie");
    clerk.approve(id);
    EXPECT_EQ(shown(db.query("select ILOSC, PRZELICZNIK, CENA_NETTO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO={}", id)),
              "200|100|20");
    EXPECT_EQ(shown(db.query("select WARTOSC_NETTO from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", id)), "40");
}

TEST_F(PositionAnalyses, ImportedPricesAgreeWithTheVatThatIsInForceHere)
{
    const ref source = clerk.receipt({{cement, 1}, {screws, 5}});
    db.execute("update ARTYKUL set VAT_SPRZEDAZY = '17' where ID_ARTYKULU = {}", screws);
    exportOf(source);
    db.execute("update ARTYKUL set VAT_SPRZEDAZY = '8' where ID_ARTYKULU = {}", cement);
    importInto(type::PZ, mainWarehouse, "Tak");
    EXPECT_EQ(
        shown(db.query("select CENA_NETTO, CENA_BRUTTO from CENA_ARTYKULU where ID_ARTYKULU = {} and ID_CENY = {}", cement, retailPrice)),
        "20|21.6");
    const ref elsewhere = importInto(type::PZ, thirdWarehouse, "Tak");
    desk.answer("Nieznana stawka VAT: 17!");
    EXPECT_EQ(clerk.positions(elsewhere).size(), 1u);
}

TEST_F(PositionAnalyses, TheFileHoldsNoPricesThatItsAuthorMayNotSee)
{
    const ref receipt = clerk.receipt({{cement, 1}}), issue = clerk.issue({{cement, 1}});
    desk.loginAs(storeman);
    exchange(EksportDoPeltraDos, receipt);
    desk.answer("Brak uprawnień");
    desk.key(Key::Esc);
    EXPECT_FALSE(std::filesystem::exists(file));
    exportOf(issue);
    const DbaseTable written = DbaseTable::parse(readFile(file));
    EXPECT_EQ(numberOf(written.value(written.lines.at(0), "CENA")), 20);
    EXPECT_EQ(numberOf(written.value(written.lines.at(0), "CENAWE")), 0);
}

TEST_F(PositionAnalyses, TheFileHoldsComputedPricesAsTheyStandNow)
{
    db.execute("update CENA set ID_CENY_ZAL = {}, PROCENT_CENY_ZAL = 50, ZAOKR_CENY_ZAL = 2 where ID_CENY = {}", retailPrice,
               wholesalePrice);
    exportOf(clerk.receipt({{cement, 1}}));
    const DbaseTable written = DbaseTable::parse(readFile(file));
    EXPECT_EQ(numberOf(written.value(written.lines.at(0), "CENA_A")), 20);
    EXPECT_EQ(numberOf(written.value(written.lines.at(0), "CENA_B")), 10);
}

TEST_F(PositionAnalyses, UnitsAndCategoriesAreKnownAgainByTheBeginningsThatFitTheFile)
{
    db.execute("update JEDNOSTKA set SKROT = 'opakowanie' where SKROT = 'szt'");
    db.execute("update KATEGORIA_ARTYKULU set NAZWA = 'Materiały budowlane oraz wykończeniowe' where ID_KATEGORII ="
               " (select ID_KATEGORII from ARTYKUL where ID_ARTYKULU = {})",
               cement);
    const auto known = [&] { return shown(db.query("select (select count(*) from JEDNOSTKA), count(*) from KATEGORIA_ARTYKULU")); };
    const std::string before = known();
    exportOf(clerk.receipt({{cement, 1, 12}}));
    db.execute("update ARTYKUL set INDEKS_KATALOGOWY = 'inny' where ID_ARTYKULU = {}", cement);
    const ref copy = importInto(type::PZ, mainWarehouse, "Nie");
    desk.answer("Pominięto kody kreskowe");
    EXPECT_EQ(positionsOf(copy), "Cement portlandzki 25 kg|opakowanie|1|12|23");
    EXPECT_EQ(known(), before);
    clerk.cancel(copy);
}

TEST_F(PositionAnalyses, APriceInACurrencyTravelsInTheBaseOne)
{
    const std::string row = sqlText(" where ID_ARTYKULU = {} and ID_CENY = {}", cement, retailPrice);
    db.execute("update CENA_ARTYKULU set SYM_WAL = 'EUR', PRZELICZNIK_WAL = 4, CENA_NETTO = 5, CENA_BRUTTO = 6.15" + row);
    exportOf(clerk.receipt({{cement, 1}}));
    const DbaseTable written = DbaseTable::parse(readFile(file));
    EXPECT_EQ(numberOf(written.value(written.lines.at(0), "CENA_A")), 20);
    db.execute("update CENA_ARTYKULU set CENA_NETTO = 7" + row);
    clerk.cancel(importInto(type::PZ, mainWarehouse, "Tak"));
    EXPECT_EQ(shown(db.query("select SYM_WAL, CENA_NETTO, CENA_BRUTTO from CENA_ARTYKULU" + row)), "EUR|5|6.15");

    db.call("HX_KartotekaSemaforUstaw", "ARTYKUL", cement, storeman, 2);
    db.execute("update CENA_ARTYKULU set CENA_NETTO = 8" + row);
    const ref last = importInto(type::PZ, mainWarehouse, "Tak");
    desk.answer("właśnie poprawiane:\nCement");
    EXPECT_EQ(shown(db.query("select CENA_NETTO from CENA_ARTYKULU" + row)), "8") << "the open form shows it";
    clerk.cancel(last);
    db.call("HX_KartotekaSemaforPoloz", "ARTYKUL", cement, storeman);
}

TEST_F(PositionAnalyses, AnotherProgramsFileIsReadByTheNamesOfItsFields)
{
    constexpr auto C = DbaseTable::Characters, N = DbaseTable::Number;
    const DbaseTable foreign{{{"ilosc", N, 9, 2},
                              {"CENAX", N, 9, 2},
                              {"CENA", N, 9, 2},
                              {"STAWKAVATP", N, 5, 2},
                              {"NR_KATAL", C, 20},
                              {"NAZWA_ART", C, 35},
                              {"JEDN_M", C, 7},
                              {"JM_PODZIEL", DbaseTable::Logical},
                              {"TOW_USL", N, 1},
                              {"NAZWA_KAT", C, 25},
                              {"BARKOD", C, 20},
                              {"STAN", N, 9, 2}},
                             {{2.0, 1.23, 0.0, 23.0, "Ż'1", "Żółta gąbka", "wór", "F", 1.0, "Różne", std::string(cementBarcode), 777.77},
                              {3.0, 1.0, 1.0, -1.0, "", "Ściśle bez indeksu", "szt", "T", 1.0, "Różne", "", 0.0},
                              {1.0, 1.0, 1.0, 17.0, "X1", "Obca stawka", "szt", "T", 1.0, "Różne", "", 0.0},
                              {1.0, 1.0, -1.0, 23.0, "X2", "Dopłata", "szt", "T", 1.0, "Różne", "", 0.0},
                              {1.0, 1.0, 1.0, 23.0, "X3", "", "szt", "T", 1.0, "Różne", "", 0.0},
                              {1.0, 61.5, 50.0, 23.0, "U1", "Montaż", "szt", "T", 2.0, "Różne", "", 0.0}}};
    std::string bytes = replaced(foreign.bytes(DbaseTable::Letters::Latin2), "777.77", "******");
    constexpr std::size_t markOfCodePage = 29;
    bytes[markOfCodePage] = 0;
    bytes.pop_back();  // the mark of the end
    writeFile(file, bytes);

    const ref receipt = importInto(type::PZ, mainWarehouse, "Tak");
    desk.answer("Nie dodano pozycji: 3.");
    desk.answer("Opuszczam pozycje z usługami.");
    desk.answer("Pominięto kody kreskowe");
    EXPECT_EQ(positionsOf(receipt), "Żółta gąbka|wór|2|1|23; Ściśle bez indeksu|szt|3|1|ZW");
    EXPECT_EQ(shown(db.query("select PODZIELNA from JEDNOSTKA where SKROT = 'wór'")), "0");
    EXPECT_EQ(shown(db.query("select INDEKS_KATALOGOWY from ARTYKUL where NAZWA like 'Ściśle%'")), "Różne00001");
    clerk.approve(receipt);

    db.execute("update CENA_ARTYKULU set CENA_NETTO = 5");
    const ref again = importInto(type::PZ, mainWarehouse, "Tak");
    desk.answer("Nie dodano pozycji: 3.");
    desk.answer("Opuszczam pozycje z usługami.");
    EXPECT_EQ(shown(db.query("select min(CENA_NETTO) from CENA_ARTYKULU join ARTYKUL using (ID_ARTYKULU) where NAZWA = 'Żółta gąbka'")),
              "5");
    clerk.cancel(again);

    const ref services = importInto(type::SU, mainWarehouse, "Nie");
    desk.answer("Opuszczam pozycje z towarami.");
    EXPECT_EQ(positionsOf(services), "Montaż|szt|1|50|23");
    clerk.approve(services);
}

// A file without indexes names its goods by their barcode or name, and one without a price leaves that of the article.
TEST_F(PositionAnalyses, AFileThatLacksIndexesAndPricesWipesAndDoublesNothing)
{
    constexpr auto C = DbaseTable::Characters, N = DbaseTable::Number;
    const DbaseTable foreign{{{"TOW_USL", N, 1},
                              {"NAZWA_ART", C, 35},
                              {"NR_KATAL", C, 20},
                              {"BARKOD", C, 20},
                              {"JEDN_M", C, 7},
                              {"ILOSC", N, 9, 2},
                              {"CENA", N, 9, 2},
                              {"CENAX", N, 9, 2},
                              {"STAWKAVATP", N, 5, 2},
                              {"NAZWA_KAT", C, 25},
                              {"CENA_A", N, 9, 2}},
                             {{1.0, "Cement", "", std::string(cementBarcode), "szt", 2.0, 12.0, 0.0, 23.0, "Różne", 21.0},
                              {1.0, "Nowość", "", "", "szt", 1.0, 5.0, 0.0, 23.0, "Różne", 9.0}}};
    writeFile(file, foreign.bytes(DbaseTable::Letters::Mazovia));
    db.execute("update ARTYKUL set AKCYZA = 1, KOD_CN = '2523' where ID_ARTYKULU = {}", cement);
    const auto price = [&](ref column) {
        return shown(db.query("select CENA_NETTO, CENA_BRUTTO from CENA_ARTYKULU where ID_ARTYKULU = {} and ID_CENY = {}", cement, column));
    };
    const auto count = [&] { return db.value<int>("select count(*) from ARTYKUL"); };
    const std::string wholesale = price(wholesalePrice);
    const int before = count();
    for (int time = 0; time < 2; ++time) {
        const ref receipt = importInto(type::PZ, mainWarehouse, "Tak");
        EXPECT_EQ(shown(db.query("select ID_ARTYKULU = {}, I_KOD_CN from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {}"
                                 " order by ID_POZ_DOK_MAG limit 1",
                                 cement, receipt)),
                  "1|2523");
        clerk.approve(receipt);
        EXPECT_EQ(count(), before + 1);
    }
    EXPECT_EQ(price(retailPrice), "21|25.83");
    EXPECT_EQ(price(wholesalePrice), wholesale);
}

TEST_F(PositionAnalyses, TheFormExportsImportsAndOpensItsShipping)
{
    openNew("WZ", customer);
    put({{cable, 2.5}});
    desk.key(Key::Ctrl + Key::F6);
    desk.press("Wybierz plik");
    desk.answerWith(file.substr(0, file.size() - 4));
    desk.key(Key::F10);
    desk.answer("do pliku " + file);
    desk.key(Key::Ctrl + Key::F5);
    desk.key(Key::F10);
    desk.answer("Czy aktualizować ceny sprzedaży?");
    EXPECT_EQ(desk.field("Netto"), "17,50");
    desk.key(Key::Ctrl + Key::Shift + 'D');
    EXPECT_EQ(desk.title(), "Dodawanie adresu dostawy");
    desk.key(Key::Esc);
    abandon();
}

TEST_F(PositionAnalyses, QuantitiesAreSummedInTheUnitsOfThePositions)
{
    const ref id = clerk.open(type::PZ);
    clerk.add(id, {cement, 10});
    clerk.add(id, {bricks, 2});
    countInBoxes(clerk.add(id, {screws, 250}));
    desk.open([&] { SpecyfikacjaJednostek(Specified::warehouseDocument, id); });
    EXPECT_EQ(desk.rows(), "op | 2,5000\nszt | 12,0000\n");
    desk.picture("units");
    desk.key(Key::Esc);
    clerk.cancel(id);

    const ref order = clerk.order({{cable, 7.5}});
    desk.open([&] { SpecyfikacjaJednostek(Specified::order, order); });
    EXPECT_EQ(desk.rows(), "m | 7,5000\n");
}

TEST_F(PositionAnalyses, TheFilterNarrowsTheFormAndIsKeptOnlyWhenConfirmed)
{
    const ref id = clerk.receipt({{cement, 1}, {cable, 2}});
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set OPIS = {} where ID_POZ_DOK_MAG = {}", "od O'Hary {}", clerk.positions(id)[1]);
    openChange(id);
    desk.key(Key::F8);
    desk.type("Opis pozycji", "O'Hary {}");
    desk.pick("Stawka VAT", "23  (23,00%)");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("positionfilter");
    desk.key(Key::F10);
    EXPECT_EQ(desk.rows("Lp", {"Nazwa artykułu"}), "Przewód YDY 3x1,5\n");

    desk.key(Key::F8);
    desk.type("Opis pozycji", "inny");
    desk.key(Key::Esc);
    EXPECT_EQ(GLOFP.UWAGI_POZYCJI, "O'Hary {}");
    EXPECT_EQ(GLOFPZ.UWAGI_POZYCJI, "");

    desk.key(Key::F8);
    desk.press("Czyść ustawienia");
    desk.press("wybrany artykuł");
    desk.type("Nazwa asortymentu", "Cement portlandzki 25 kg");
    desk.key(Key::F10);
    EXPECT_EQ(desk.rows("Lp", {"Nazwa artykułu"}), "Cement portlandzki 25 kg\n");
    desk.key(Key::Esc);
}

TEST_F(PositionAnalyses, EveryCriterionFindsItsPositionInDocumentsAndOrders)
{
    const ref position = clerk.positions(clerk.receipt({{cement, 1}}))[0];
    const ref ordered =
        db.value<ref>("select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = {}", clerk.order({{cement, 1}}));
    db.execute("update ARTYKUL set ID_PRODUCENTA = {} where ID_ARTYKULU = {}", supplier, cement);
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set NR_SERII = 'AS12', DATA_WAZNOSCI = 90000 where ID_POZ_DOK_MAG = {}", position);
    db.execute(
        "insert into KOD_EGZEMPLARZA (KOD_EGZEMPLARZA, ID_POZYCJI_DOK_MAG, ID_POZYCJI_ZAMOWIENIA) values ('XK1', {}, null), ('XK2', null, {})",
        position, ordered);
    GLOFP.KATEGORIA = db.value<ref>("select ID_KATEGORII from ARTYKUL where ID_ARTYKULU = {}", cement);
    GLOFP.KOD_EGZEMPLARZOWY = "XK";
    GLOFP.NR_SERII = "S1";
    GLOFP.DATA_WAZNOSCI = 90000;
    GLOFP.ID_PRODUCENTA = supplier;
    GLOFP.KOD_VAT = "23";
    GLOFP.VAT_ODWROTNY = 3;
    GLOFPZ = GLOFP;
    std::string ofDocuments, ofOrders;
    desk.run([&] { ofDocuments = FILTRPOZDOK(PositionsOf::documents, 1), ofOrders = FILTRPOZDOK(PositionsOf::orders, 1); });
    EXPECT_EQ(shown(db.run("select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO_V A where " + ofDocuments)),
              std::to_string(position));
    EXPECT_EQ(shown(db.run("select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA_V A where " + ofOrders)), std::to_string(ordered));
}

TEST_F(PositionAnalyses, IntrastatChangesTheTickedColumnsOfTheMarkedPositions)
{
    const ref id = clerk.receipt({{cement, 1}, {cable, 2}});
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set I_KOD_CN = '25', I_KOD_DOSTAWY = 'EXW' where ID_DOK_MAGAZYNOWEGO = {}", id);
    const ref marked = clerk.positions(id)[1];
    desk.open([&] {
        ZAZNACZSQL(MarkKind::warehousePositions, marked);
        GRUPOWAZMIANAINTRASTAT(id, MarkKind::warehousePositions, 1, IntrastatOf::warehouseDocument);
    });
    desk.key(Key::F10);
    desk.answer("Proszę zaznaczyć pola do aktualizacji!");
    desk.press("Podlega deklaracji intrastat");
    desk.press("Tak");
    desk.press("Kod CN (14)");
    desk.key(Key::Tab);
    desk.keys("85'44");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("intrastat");
    desk.key(Key::F10);
    EXPECT_EQ(shown(db.query("select I_PODLEGA_DEKLARACJI, I_KOD_CN, I_KOD_DOSTAWY from POZYCJA_DOKUMENTU_MAGAZYNOWEGO"
                             " where ID_DOK_MAGAZYNOWEGO = {} order by ID_POZ_DOK_MAG",
                             id)),
              "0|25|EXW; 1|85'44|EXW");
}

TEST_F(PositionAnalyses, IntrastatTakesCodesFromItsDictionariesForADeclarationAndAnInvoice)
{
    const auto pickCn = [&](ref id, IntrastatOf kind) {
        desk.open([=] { GRUPOWAZMIANAINTRASTAT(id, 0, 0, kind); });
        EXPECT_EQ(desk.has("Podlega deklaracji intrastat"), kind != IntrastatOf::declaration);
        desk.press("Kod CN (14)");
        desk.key(Key::Tab);
        desk.key(Key::Ctrl + Key::Down);
        desk.key(Key::Enter);
        EXPECT_NE(desk.focus().find("(15)"), std::string::npos) << desk.focus();
        desk.key(Key::F10);
    };
    db.execute("insert into INTRA_POZ (ID_INTRASTATU) values (1), (1), (2)");
    pickCn(1, IntrastatOf::declaration);
    EXPECT_EQ(shown(db.query("select KOD_CN in (select KOD_CN from INTRA_K_CN) from INTRA_POZ")), "1; 1; 0");
    const ref invoice = InvoiceClerk(db).invoice({{cement}, {transport}});
    pickCn(invoice, IntrastatOf::invoice);
    EXPECT_EQ(shown(db.query("select I_KOD_CN <> '' from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO = {}", invoice)), "1; 1");
}

TEST_F(PositionAnalyses, ADocumentGetsOneShippingRecordWithAFormAndAPlace)
{
    const ref id = clerk.issue({{cement, 1}});
    const auto openList = [&](FormMode mode) { desk.open([=] { DOSTAWA_BRW(id, DocumentFamily::warehouse, regularCustomer, mode); }); };
    openList(FormMode::change);
    EXPECT_EQ(desk.title(), "Dodawanie adresu dostawy");
    desk.press("Anuluj");
    EXPECT_EQ(desk.windows(), 0);

    openList(FormMode::change);
    desk.key(Key::F10);
    desk.answer("Proszę wybrać formę dostawy!");
    desk.press("Wybierz formę dostawy");
    desk.key(Key::Enter);
    desk.key(Key::F10);
    desk.answer("Proszę wybrać adres dostawy!");
    desk.key(Key::Enter);
    desk.press("Odebrano");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("shippingform");
    desk.key(Key::F10);
    EXPECT_EQ(desk.rows("", {"Typ adresu"}), "adres wysyłki\n");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("shippinglist");
    EXPECT_EQ(shown(db.query("select ODEBRANO, DATA_ODBIORU - DATA_PLANOWANA from DOSTAWA where ID_DOK_MAGAZYNOWEGO = {}", id)), "1|1");
    desk.key(Key::Insert);
    desk.answer("Dokument może mieć tylko jeden adres dostawy!");

    desk.key(Key::F2);
    desk.press("Zmień kontrahenta, dla którego wybierzesz adres dostawy");
    desk.choose("Budomex");
    desk.key(Key::Enter);
    desk.key(Key::F10);
    desk.answer("Proszę wybrać adres dostawy!");
    desk.key(Key::Esc);
    desk.press("Anuluj");
    desk.key(Key::Esc);

    openList(FormMode::view);
    EXPECT_EQ(enabledOf({"Dodaj", "Popraw", "Usuń", "Pokaż"}), "Pokaż");
    desk.key(Key::Esc);
    openList(FormMode::change);
    desk.key(Key::Delete);
    desk.answer("Czy na pewno usunąć", "Tak");
    EXPECT_EQ(desk.rows(), "");
}

}
