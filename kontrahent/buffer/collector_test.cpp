// The buffer, the cartons and the instance codes, through their windows.
#include "kontrahent/buffer.hpp"
#include "platform/desk/desk.hpp"
#include "platform/engine/programs.hpp"
#include "platform/procedures/orders/orders.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/marks.hpp"
#include "platform/tables/globals.hpp"
#include "platform/testing/fixture.hpp"
#include <fmt/format.h>
#include <fstream>

using namespace sample;
using testing::HasSubstr;

namespace {
constexpr GoodsFor invoice = GoodsFor::commercial, stocktaking = GoodsFor::stocktaking, warehouseDocument = GoodsFor::warehouse,
                   anOrder = GoodsFor::order;

struct Collector : testing::Test {
    ~Collector() noexcept override { EXPECT_SOUND(); }
    std::string fileOf(const std::string& bytes)
    {
        const std::string path = CLIP(GLO::CUDOCUMENTS) + "/plik";
        std::ofstream(path, std::ios::binary) << bytes;
        return path;
    }
    void openBuffer(GoodsFor kind, ref target, byte verify = 0)
    {
        desk.open([=, this] { result = OKNOBUFORA(kind, target, administratorEmployee, verify); });
    }
    void read(const std::string& lines)
    {
        desk.press("Nowa transm.");
        desk.answerWith(fileOf(lines));
    }
    void openCartons(GoodsFor kind, ref target)
    {
        desk.open([=, this] { result = CROSS_KARTONY_BRW(kind, mainWarehouse, target); });
    }
    void import(const std::string& xml)
    {
        desk.press("Import kartonu");
        desk.answerWith(fileOf(xml));
    }
    void look(text name)
    {
        desk.picture(name);
        EXPECT_EQ(desk.flaws(), "") << name;
    }
    template <class... V> std::string show(text sql, const V&... values) { return shown(db.query(sql, values...)); }
    std::string positionsOf(ref document, const std::string& columns = "ID_ARTYKULU, ILOSC, JEDNOSTKA, CENA_NETTO")
    {
        return show("select " + columns
                        + " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO={} and ILOSC>0 order by ID_POZ_DOK_MAG",
                    document);
    }
    std::string openLines() { return show("select DO_ROZLICZENIA from BUFOR_POZYCJA order by ID_POZYCJI"); }
    static std::string product(text box, text article, text count)
    {
        return fmt::format("<PRODUCT><BOXEAN>{}</BOXEAN><INDEX>{}</INDEX><COUNT>{}</COUNT></PRODUCT>", box, article, count);
    }

    Desk desk;
    Company& clerk = desk.company;
    Server& db = clerk.db;
    ref result;
};

// Of a text whose letters all lie below U+0800.
std::string inUtf16(text utf8)
{
    std::string wide = "\xFF\xFE";
    for (std::size_t i = 0; i < utf8.size(); ++i) {
        int letter = static_cast<unsigned char>(utf8[i]);
        if (letter >= 0xC0) letter = (letter & 0x1F) << 6 | (utf8[++i] & 0x3F);
        wide += {char(letter), char(letter >> 8)};
    }
    return wide;
}

const std::string cementCode(cementBarcode), boxCode(screwsBoxBarcode);
}

TEST_F(Collector, AFileGoesOntoAReceiptWithItsOwnPricesAndUnknownCodesAreResolved)
{
    const ref receipt = clerk.open(type::PZ);
    openBuffer(warehouseDocument, receipt);
    EXPECT_TRUE(desk.has("(netto, w złotych)"));
    for (text option :
         {"Dla transmisji pozostaw ceny wpisane w kolektorze.", "Przy realizacji na dokument pozostaw ceny z pozycji bufora."})
        desk.press(option);
    read(cementCode + ";3;11,50;;D1\r\n" + boxCode + ";2;0.09;;D1\r\n111;1;5;\xAF\xF3\xB3ty;D1\r\n222;4;70;;D1\r\n");
    EXPECT_EQ(
        desk.rows("Kod kreskowy", {"Nazwa", "Ilość", "Cena netto"}),
        "Cement portlandzki 25 kg | 3,0000 | 11,50\nWkręt do drewna 4x40 | 2,0000 | 9,00\nŻółty | 1,0000 | 5,00\nnie znaleziono artykułu | 4,0000 | 70,00\n");
    look("oknobufora");
    desk.key(Key::F10);
    desk.answer("<111>", "Pomiń");
    desk.answer("<222>", "Skojarz");
    desk.keys("Farba lateksowa");
    desk.key(Key::Enter);
    desk.answer("Żółty <111>: Nie znaleziono artykułu!");
    EXPECT_NE(result, 0);
    EXPECT_EQ(positionsOf(receipt), "1|3|szt|11.5; 2|200|op|9; 5|4|szt|70");
    EXPECT_EQ(openLines() + " " + show("select KOD_KRESKOWY from ARTYKUL where ID_ARTYKULU={}", soldOut), "0; 0; 1; 0 222");
}

TEST_F(Collector, LabelsOfTheScalesBoxesAndRepeatedCodesCountAsScannedByHand)
{
    const ref issue = clerk.open(type::WZ);
    openBuffer(warehouseDocument, issue);
    read("2000003025008;1\r\n" + boxCode + ";2\r\n" + std::string(screwsBarcode) + ";7\r\n" + boxCode + ";1\r\n2000003025008;2\r\n");
    EXPECT_EQ(openLines(), "2.5; 200; 7; 100; 5");
    desk.key(Key::F10);
    EXPECT_EQ(positionsOf(issue, "ID_ARTYKULU, ILOSC, JEDNOSTKA"), "3|2.5|m; 2|200|op; 2|7|szt; 2|100|op; 3|5|m");
    {
        const UnsavedForm colleague("ARTYKUL", screws);
        db.execute("update JEDNOSTKA set PRZELICZNIK=1000 where ID_ARTYKULU={}", screws);
    }
    openBuffer(warehouseDocument, issue);
    read(boxCode + ";2\r\n");
    EXPECT_EQ(openLines(), "0; 0; 0; 0; 0; 200") << "as it was saved";
    desk.key(Key::F10);
    EXPECT_EQ(positionsOf(issue, "sum(ILOSC)"), "514.5");
    db.call("HX_CofnijNiezapisane", "ARTYKUL", screws);
}

TEST_F(Collector, AnUnknownCodeIsGivenToTheArticleThatWasMarked)
{
    openBuffer(warehouseDocument, clerk.open(type::PZ));
    read("222;4;70;;D1\r\n");
    desk.key(Key::F10);
    desk.answer("<222>", "Skojarz");
    desk.choose("Farba lateksowa");
    desk.key(Key::Space);
    desk.key(Key::Enter);
    desk.answer("Czy wybrać zaznaczony asortyment?", "Tak");
    EXPECT_EQ(show("select KOD_KRESKOWY from ARTYKUL where ID_ARTYKULU={}", soldOut), "222");
}

TEST_F(Collector, ADamagedFileStoresNothingAndAPartOfAPieceMustBeMended)
{
    const ref issue = clerk.open(type::WZ);
    openBuffer(warehouseDocument, issue);
    read(cementCode + ";1\n" + cementCode + ";dużo\n");
    desk.answer("Wiersz 2: błędna ilość");
    EXPECT_EQ(show("select count(*) from BUFOR"), "0");

    read(cementCode + ";9;;;A\n" + cementCode + ";2,5;;;B\nFA-0004;41;;;B\n");
    EXPECT_EQ(desk.rows("Numer", {"Numer"}), "A\nB\n");
    desk.key(Key::F10);
    desk.answer("Ilość pozycji o błędnych j.m. : 1");
    desk.choose("Cement", "Kod kreskowy");
    desk.key(Key::F2);
    desk.key(Key::F10);
    desk.answer("Nie można wprowadzić 2,5 ilości");
    desk.type("Ilość", "3");
    desk.type("Do rozliczenia", "4");
    desk.key(Key::F10);
    desk.answer("nie może być większa");
    desk.type("Do rozliczenia", "2");
    look("buforpozycja_upd");
    desk.key(Key::F10);
    desk.key(Key::F10);
    desk.answer("Farba akrylowa");
    EXPECT_EQ(positionsOf(issue) + " " + openLines(), "1|2|szt|20 9; 0; 41");
}

TEST_F(Collector, AnotherUnitLeavesSettledWhatWasSettledAndAMistakenOneThePrice)
{
    openBuffer(warehouseDocument, clerk.open(type::WZ));
    read(boxCode + ";1\n");
    db.execute("update BUFOR_POZYCJA set DO_ROZLICZENIA=40, CENA_NETTO=2.45, CENA_BRUTTO=3.01");
    desk.choose("Wkręt", "Kod kreskowy");
    desk.key(Key::F2);
    for (text unit : {"szt", "op"}) {
        desk.press("Wybierz: Jednostka");
        desk.choose(unit);
        desk.key(Key::Enter);
    }
    desk.key(Key::F10);
    EXPECT_EQ(show("select JEDNOSTKA, ILOSC, DO_ROZLICZENIA, CENA_NETTO, CENA_BRUTTO from BUFOR_POZYCJA"), "op|100|40|2.45|3.01");
}

TEST_F(Collector, FilesInOtherProgramsHabitsAreReadAndDamagedOnesAreNot)
{
    const std::string plain = "111;1,5;2.25;Żółć\r\n222;2;3;b\r\n", stored = "111|1.5|2.25|Żółć; 222|2|3|b";
    openBuffer(warehouseDocument, clerk.open(type::PZ));
    for (const std::string& file : std::vector<std::string>{
             "\xEF\xBB\xBF" + plain, inUtf16(plain), replaced(plain, "\n", ""), replaced(plain, ";", "\t") + "\x1a",
             "111;1,5;2,25;\xAF\xF3\xB3\xE6\n\n222;2;3;b", "\"111\";\"1,5\";\"2,25\";\"Żółć\";;\n 222 ; 2 ; 3 ; b\n"}) {
        read(file);
        EXPECT_EQ(show("select KOD_KRESKOWY, ILOSC, CENA_NETTO, NAZWA_ARTYKULU from BUFOR_POZYCJA order by ID_POZYCJI"), stored) << file;
        db.execute("delete from BUFOR");
    }
    const std::pair<std::string, text> damaged[] = {
        {plain + "333;1", "Wiersz 3: plik jest urwany"},       {inUtf16(plain).substr(0, 45), "Wiersz 2: to nie jest tekst"},
        {plain + "\x01\x02", "Wiersz 3: to nie jest tekst"},   {"111;1;2;\"a\n222;1;2;b\n", "Wiersz 1: niezamknięty cudzysłów"},
        {"111;1;2;a;D222;1;2;b;D\n", "Wiersz 1: za dużo pól"}, {"\n111;-1\n", "Wiersz 2: błędna ilość"}};
    for (const auto& [file, told] : damaged) {
        read(file);
        desk.answer(told);
        EXPECT_EQ(show("select count(*) from BUFOR"), "0");
    }
}

TEST_F(Collector, ARefusedLineWaitsAndNoLineGoesTwice)
{
    const ref issue = clerk.open(type::WZ);
    openBuffer(warehouseDocument, issue);
    read(cementCode + ";5\nFA-0004;41\n" + boxCode + ";1\n");
    desk.key(Key::F10);
    desk.answer("Farba akrylowa biała 10 l: Na magazynie nie ma wystarczającej ilości towaru, brakuje 1");
    clerk.receipt({{paint, 1}});
    openBuffer(warehouseDocument, issue);
    desk.key(Key::F7);
    EXPECT_EQ(desk.rows("Kod kreskowy", {"Kod kreskowy"}), "FA-0004\n");
    desk.key(Key::F7);
    desk.key(Key::F10);
    openBuffer(warehouseDocument, issue);
    desk.key(Key::F10);
    desk.answer("Transmisja nie ma pozycji do rozliczenia!");
    EXPECT_EQ(positionsOf(issue, "ID_ARTYKULU, ILOSC") + " " + openLines(), "1|5; 2|100; 4|41 0; 0; 0");
}

TEST_F(Collector, AnOrderThatIsStoppedHalfWayKeepsTheRestInTheBuffer)
{
    const ref id = clerk.order({{paint, 1}});
    db.atomic([&] { orders::beginChange(db, orders::freeOrder(db, id), administrator); });
    db.execute("update ARTYKUL set ZABLOKOWANY=1 where ID_ARTYKULU={}", paint);
    openBuffer(anOrder, id);
    desk.press("Usunięcie pozycji po realizacji.");
    read(cementCode + ";4\nFA-0004;2\n" + boxCode + ";2\n");
    desk.key(Key::F10);
    desk.answer("został zablokowany", "Nie");
    desk.answer("Transmisja zrealizowana częściowo:");
    EXPECT_EQ(show("select ZAMOWIONO from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA={} order by ID_POZYCJI_ZAMOWIENIA", id) + " "
                  + openLines(),
              "1; 4 2; 200");
}

TEST_F(Collector, AStockTakingAddsToItsNewestRowOfAnArticle)
{
    const ref sheet = clerk.open(type::PZ);
    db.execute("update DOKUMENT_MAGAZYNOWY set RODZAJ_DOKUMENTU='RT' where ID_DOK_MAGAZYNOWEGO={}", sheet);
    for (int counted : {10, 20})
        db.execute("insert into REM_ARTYKUL (ID_DOK_MAGAZYNOWEGO, ID_ARTYKULU, ILOSC) values ({},{},{})", sheet, cement, counted);
    openBuffer(stocktaking, sheet);
    read(cementCode + ";4\n" + boxCode + ";2\n" + boxCode + ";1\n");
    desk.key(Key::F10);
    EXPECT_EQ(show("select ID_ARTYKULU, ILOSC, STAN from REM_ARTYKUL order by ID_POZYCJI"), "1|10|0; 1|24|0; 2|300|5000");
}

TEST_F(Collector, AStoremanSeesNoPricesLosesNoneAndChangesOnlyHisOwnQuantities)
{
    const ref receipt = clerk.open(type::PZ, {.user = storeman});
    desk.loginAs(guest);
    openBuffer(warehouseDocument, receipt);
    desk.answer("Brak uprawnień na dostęp do artykułów!");
    desk.loginAs(storeman);
    openBuffer(warehouseDocument, receipt);
    read(cementCode + ";2\n");
    EXPECT_EQ(desk.rows("Kod kreskowy", {"Cena netto"}), "\n");
    desk.key(Key::F2);
    desk.answer("tylko pracownik");
    db.execute("update BUFOR set ID_PRACOWNIKA={}", storemanEmployee);
    desk.key(Key::F2);
    desk.type("Ilość", "3");
    desk.key(Key::F10);
    EXPECT_EQ(show("select ILOSC, CENA_NETTO > 0 from BUFOR_POZYCJA"), "3|1");
}

TEST_F(Collector, MarksOfADeletedTransmissionNoLongerCount)
{
    openBuffer(warehouseDocument, clerk.open(type::PZ));
    read(cementCode + ";1;;;A\n" + cementCode + ";2;;;B\n");
    desk.menu("Zaznacz wszystko", "Kod kreskowy");
    desk.press("Usuń transm.");
    desk.answer("Czy usunąć bieżącą transmisję?", "Tak");
    desk.menu("Usuń pozycję", "Kod kreskowy");
    desk.answer("Czy usunąć bieżącą pozycję transmisji?", "Tak");
    EXPECT_EQ(openLines(), "");
}

TEST_F(Collector, AVerificationDoesNotCountLinesThatWereUsedMeanwhile)
{
    const ref issue = clerk.open(type::WZ), other = clerk.open(type::WZ);
    clerk.add(issue, {cement, 5});
    openBuffer(warehouseDocument, other);
    read(cementCode + ";3\n");
    const auto [buffer, line] = db.select<ref, ref>("select ID_BUFORA, ID_POZYCJI from BUFOR_POZYCJA").at(0);
    db.call("HX_BuforNaDokumentWeryfikacja_Start", buffer, issue, administrator);
    db.call("HX_WeryfikacjaBuforNaDokument_Pozycja", line, issue, administrator);
    desk.key(Key::F10);
    desk.answer("Znaleziono zaznaczone pozycje", "Tak");
    EXPECT_THROW(db.call("HX_BuforNaDokumentWeryfikacja_Koniec", issue, buffer, administrator, 0), Refusal);
    EXPECT_EQ(positionsOf(issue, "ILOSC"), "5");
}

TEST_F(Collector, LinesGoOntoAnInvoiceInItsCurrencyWithItsDiscount)
{
    InvoiceClerk biller(db);
    const ref id = biller.open({.discount = -10, .currency = "EUR", .rate = 4});
    db.execute("update DOKUMENT_HANDLOWY set DOK_WAL_KRAJOWY=1, NARZUT_RABAT=-10 where ID_DOKUMENTU_HANDLOWEGO={}", id);
    db.execute("update ARTYKUL set INDEKS_KATALOGOWY='TR' where ID_ARTYKULU={}", transport);
    openBuffer(invoice, id);
    read(cementCode + ";4\nTR\n");
    desk.key(Key::F10);
    biller.approve(id);
    EXPECT_EQ(show("select WARTOSC_NETTO_WAL, WARTOSC_BRUTTO_WAL from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", id),
              "51.75|63.65");
    EXPECT_EQ(biller.documents(id).size(), 2u);
}

TEST_F(Collector, LinesGoOntoAnOrderAndReserve)
{
    const ref id = clerk.order({{paint, 1}});
    db.atomic([&] { orders::beginChange(db, orders::freeOrder(db, id), administrator); });
    openBuffer(anOrder, id);
    read(cementCode + ";4\n" + boxCode + ";2\n");
    desk.key(Key::F10);
    db.atomic([&] { orders::approve(db, id); });
    EXPECT_EQ(show("select ID_ARTYKULU, ZAMOWIONO, ZAREZERWOWANO, PRZELICZNIK from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA={}"
                   " order by ID_POZYCJI_ZAMOWIENIA",
                   id),
              "4|1|1|1; 1|4|4|1; 2|200|200|100");
    EXPECT_EQ(desk.question(), "");
}

TEST_F(Collector, VerificationLowersAndDeletesButNeverRaises)
{
    const ref issue = clerk.open(type::WZ);
    for (const Line& line : {Line{cement, 5}, {paint, 2}, {cement, 4}, {screws, 100}}) clerk.add(issue, line);
    openBuffer(warehouseDocument, issue, true);
    read(cementCode + ";3\n" + cementCode + ";4\n" + boxCode + ";3\n");
    desk.key(Key::F10);
    desk.answer("Weryfikacja spowoduje", "Nie");
    EXPECT_EQ(openLines(), "3; 4; 300");
    desk.key(Key::F10);
    desk.answer("Weryfikacja spowoduje", "Tak");
    EXPECT_EQ(positionsOf(issue, "ID_ARTYKULU, ILOSC") + " " + openLines(), "1|5; 1|2; 2|100 0; 0; 200");
    EXPECT_EQ(desk.windows(), 0);
}

// Two pieces of cement were delivered too few; the paint came, but its line is left for later.
TEST_F(Collector, AVerificationLeavesTheGoodsOfOtherLinesAlone)
{
    const ref receipt = clerk.open(type::PZ);
    for (const Line& line : {Line{cement, 5}, {paint, 2}, {bricks, 1}}) clerk.add(receipt, line);
    openBuffer(warehouseDocument, receipt, true);
    read(cementCode + ";3\nFA-0004;2\n");
    desk.choose("Cement", "Kod kreskowy");
    desk.key(Key::Space);
    desk.key(Key::F10);
    desk.answer("Znaleziono zaznaczone pozycje", "Tak");
    desk.answer("Weryfikacja spowoduje", "Tak");
    EXPECT_EQ(positionsOf(receipt, "ID_ARTYKULU, ILOSC") + " " + openLines(), "1|3; 4|2 0; 2");
}

TEST_F(Collector, AnUnknownCodeIsAskedAboutOnceAndAPartlySentTransmissionStaysPartly)
{
    const ref receipt = clerk.open(type::PZ);
    openBuffer(warehouseDocument, receipt);
    desk.press("Usunięcie pozycji po realizacji.");
    read("222;4;70\n222;3;70\n" + cementCode + ";2\n");
    desk.choose(cementCode, "Kod kreskowy");
    desk.key(Key::Space);
    desk.key(Key::F10);
    desk.answer("Znaleziono zaznaczone pozycje", "Tak");
    EXPECT_EQ(show("select STAN_BUFORA from BUFOR"), "1");
    openBuffer(warehouseDocument, receipt);
    desk.key(Key::F10);
    desk.answer("<222>", "Skojarz");
    desk.keys("Farba lateksowa");
    desk.key(Key::Enter);
    EXPECT_EQ(desk.question(), "");
    EXPECT_EQ(positionsOf(receipt, "ID_ARTYKULU, ILOSC"), "1|2; 5|4; 5|3");
}

TEST_F(Collector, CartonsSurviveExportAndImportAndTheScannedOnesAreSent)
{
    const ref issue = clerk.open(type::WZ);
    openCartons(warehouseDocument, issue);
    import("<BOX>" + product("K1", cementCode, "2") + "<PRODUCT>");
    desk.answer("Nie mogę wczytać pliku XML.");
    import("<?xml version='1.0'?><box>" + product("K2", "FA-0004", "41") + product("K/1", cementCode, "2")
           + product("K3", "żuraw &amp; co", "1,5") + product("K/1", "MB-0001", "3") + product("K4", "Farba akrylowa biała 10 l", "1")
           + "</box>");
    desk.answer("Import wykonany poprawnie!");
    desk.answer("którego nie ma w kartotece");
    EXPECT_EQ(desk.iconOf("K/1", "Stan") + " " + desk.iconOf("K2", "Stan") + " " + desk.iconOf("K3", "Stan"), "s_zielone s_czerwone zakaz");
    desk.press("Suma");
    desk.answer("Suma ilości towarów w kartonach: 48,5");
    look("kartony");

    const std::string before = show("select INDEKS_KATALOGOWY, ILOSC from TORVAN_KARTON_TOWAR order by 1, 2"), path = fileOf("");
    desk.choose("K3", "Data importu");
    desk.press("Eksport kartonu");
    desk.answerWith(path);
    desk.answer("Eksport wykonany poprawnie");
    desk.press("Import kartonu");
    desk.answerWith(path);
    desk.answer("Import wykonany poprawnie!");
    desk.answer("którego nie ma w kartotece");
    EXPECT_EQ(show("select INDEKS_KATALOGOWY, ILOSC from TORVAN_KARTON_TOWAR order by 1, 2"), before);

    desk.menu("Odznacz wszystko", "Data importu");
    desk.scan("K2");
    desk.answer("Brak na magazynie towaru");
    for (text code : {"K/1", "K4"}) desk.scan(code);
    desk.key(Key::F10);
    desk.answer("Czy przenieść na dokument zaznaczone kartony?", "Tak");
    EXPECT_EQ(positionsOf(issue) + " " + show("select count(*) from BUFOR"), "1|5|szt|20; 4|1|szt|100 0");
    EXPECT_NE(result, 0);
}

// An article without an index goes by its barcode unless that counts packs, else by its name.
TEST_F(Collector, ACartonNamesItsGoodsSoThatTheyComeBackInTheSameNumber)
{
    db.execute("update ARTYKUL set INDEKS_KATALOGOWY='', NAZWA2='ocynkowany' where ID_ARTYKULU={}", screws);
    const auto carried = [&] {
        const auto carton =
            db.value<ref>("call WU_Karton_ZapiszTowar({},{},{},'K1','Wkręt do drewna 4x40',7,1)", company, mainWarehouse, administrator);
        return show("call WU_Karton_PobierzTowar({})", carton);
    };
    EXPECT_EQ(carried(), "K1|5901234000024|7");
    db.execute("update KOD_KRESKOWY set ID_JEDNOSTKI=(select ID_JEDNOSTKI from JEDNOSTKA where ID_ARTYKULU={} and PRZELICZNIK=100)"
               " where ID_ARTYKULU={}",
               screws, screws);
    EXPECT_EQ(carried(), "K1|Wkręt do drewna 4x40|7");
}

TEST_F(Collector, CartonFilesInOtherProgramsHabitsAreReadAndDamagedOnesAreNot)
{
    const std::string rows =
        "<BOX>\r\n" + product("k1", "Wkręt do drewna 4x40", "1 000") + product(" K1 ", "<![CDATA[Żółć]]>", "2,5") + "</BOX>";
    const std::string central = replaced(replaced(rows, "Żółć", "\xAF\xF3\xB3\xE6"), "ę", "\xEA");
    openCartons(warehouseDocument, 0);
    for (const std::string& file :
         {"\xEF\xBB\xBF" + rows, inUtf16(rows), inUtf16(rows).substr(2), "<?xml version='1.0' encoding='windows-1250'?>" + central}) {
        import(file);
        desk.answer("Import wykonany poprawnie!");
        desk.answer("którego nie ma w kartotece");
        EXPECT_EQ(show("select coalesce(ID_ARTYKULU, INDEKS_KATALOGOWY), ILOSC from TORVAN_KARTON_TOWAR order by 2"), "Żółć|2.5; 2|1000");
    }
    db.execute("delete from TORVAN_KARTON");
    for (const std::string& file : {rows.substr(0, rows.size() - 6), replaced(rows, "2,5", "2,5,"), replaced(rows, "PRODUCT", "TOWAR"),
                                    replaced(rows, " K1 ", ""), std::string("\x01\xFE<")}) {
        import(file);
        desk.answer("Nie mogę wczytać pliku XML.");
        EXPECT_EQ(show("select count(*) from TORVAN_KARTON"), "0");
    }
}

TEST_F(Collector, InstanceCodesComeBackWhenTheirCorrectionIsCancelledOrDeleted)
{
    const ref issue = clerk.open(type::WZ), position = clerk.add(issue, {paint, 2});
    db.call("HX_PowiazKodEgzRozch", 1, position, "A1, A2");
    clerk.approve(issue);
    const auto last = [&](text column, text table, text key, ref id) {
        return db.value<ref>(fmt::format("select {} from {} where {}={{}}", column, table, key), id);
    };
    const auto current = [&] { return last("ID_OST_KOREKTY", "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", "ID_POZ_DOK_MAG", position); };
    const auto codes = [&] {
        return show("select KOD_EGZEMPLARZA from KOD_EGZEMPLARZA where ID_POZYCJI_DOK_MAG={} order by 1", current());
    };
    for (const bool approved : {false, true}) {
        db.call("HX_DodajKorekteDokMag", issue, TODAY(), administrator, 0);
        const ref correction = last("ID_OST_KOREKTY", "DOKUMENT_MAGAZYNOWY", "ID_DOK_MAGAZYNOWEGO", issue), corrected = current();
        clerk.setQuantity(corrected, 1);
        desk.open([=] { KODY_EGZEMPLARZOWE_BRW(corrected, CodesOf::warehousePosition, 1); });
        desk.press("Usuń");
        desk.answer("Czy usunąć kod", "Tak");
        desk.key(Key::Esc);
        if (approved) {
            db.call("HX_ZatwierdzKorekteDokMag", correction, TODAY(), "", "", administrator);
            EXPECT_EQ(codes(), "A2");
        }
        db.call(approved ? "HX_UsunKorekteDokMag" : "HX_AnulujKorekteDokMag", correction, administrator);
        EXPECT_EQ(codes(), "A1; A2");
    }
    desk.open([=] { KODY_EGZEMPLARZOWE_BRW(position, CodesOf::commercialPosition, 1); });
    EXPECT_FALSE(desk.enabled("Usuń")) << "no cancel could bring a code of a document at rest back";
    desk.key(Key::Esc);
    clerk.remove(issue);
    EXPECT_EQ(show("select count(*) from KOD_EGZEMPLARZA"), "0");
}

TEST_F(Collector, InstanceCodesFollowTheEditOfTheirDocument)
{
    const ref receipt = clerk.open(type::PZ), position = clerk.add(receipt, {paint, 4});
    auto codes = [&] { return show("select KOD_EGZEMPLARZA from KOD_EGZEMPLARZA where FLAGA_STANU<>3 order by ID_KODU"); };
    desk.open([=] { KODY_EGZEMPLARZOWE_BRW(position, CodesOf::warehousePosition, 1); });
    desk.scan("A1");
    desk.scan("A1");
    desk.answer("już istnieje");
    desk.fill("Kod egzemplarzowy", "00000000000000000000098");
    desk.press("Grupowe wprowadzanie kodów egzemplarzowych");
    look("kody_upd");
    desk.key(Key::F10);
    desk.keys("B2");
    desk.key(Key::Enter);
    desk.answer("niż 4 jest niemożliwe");
    look("kody_brw");
    desk.key(Key::Esc);
    clerk.approve(receipt);
    const std::string approved = codes();
    EXPECT_EQ(approved, "A1; 00000000000000000000098; 00000000000000000000099; 00000000000000000000100");

    clerk.change(receipt);
    desk.open([=] { KODY_EGZEMPLARZOWE_BRW(position, CodesOf::warehousePosition, 2); });
    desk.choose("99");
    desk.key(Key::F2);
    desk.fill("Kod egzemplarzowy", "X");
    desk.key(Key::F10);
    desk.key(Key::F6);
    desk.scan("A1");
    desk.answer("Czy usunąć kod", "Tak");
    desk.scan("A1");
    desk.answer("nie został znaleziony");
    desk.key(Key::Esc);
    desk.answer("nie jest zgodna");
    EXPECT_THAT(codes(), HasSubstr("098; X; "));
    clerk.cancel(receipt);
    EXPECT_EQ(codes(), approved);

    desk.open([&] { KODY_EGZEMPLARZOWE_BRW(clerk.positions(clerk.receipt({{cable, 1}}))[0], CodesOf::warehousePosition, 1); });
    desk.answer("podzielną jednostkę magazynowania m!");
}

TEST_F(Collector, CodesToRealizeAreMarkedUpToTheirCount)
{
    const ref position =
        db.value<ref>("select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA={}", clerk.order({{paint, 3}}));
    for (text code : {"a", "b", "c"})
        db.execute("insert into KOD_EGZEMPLARZA (KOD_EGZEMPLARZA, ID_POZYCJI_ZAMOWIENIA) values ({}, {})", code, position);
    desk.open([=] { KODY_EGZEMPLARZOWE_BRW(position, CodesOf::orderPosition, 4, 2); });
    for (int marked = 0; marked < 3; ++marked) desk.key(Key::Space);
    desk.answer("równa 2");
    desk.key(Key::F10);
    EXPECT_EQ(show("select count(*) from ZAZNACZONE where UZYCIE={} and ID2={}", MarkKind::orderCodes, position), "2");
}
