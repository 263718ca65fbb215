#include "dokument/warehouse/fixture.hpp"
#include "platform/services/marks.hpp"

using namespace sample;
using PositionDispatcher = PositionTest;

TEST_F(PositionDispatcher, DocumentDecidesPriceVatAndUnit)
{
    changeArticle(screws, "VAT_ZAKUPU='8', STAN_MAKSYMALNY=0, STAN_MINIMALNY=0,"
                          " ID_JEDNOSTKI_ZAK=(select ID_JEDNOSTKI from JEDNOSTKA where ID_ARTYKULU=2 and SKROT='op')");
    const struct {
        ref type;
        text expected;
    } cases[] = {
        {type::WZ, "2|szt|0.2|23|R"},
        {type::PZ, "200|op|10|8|P"},
        {type::RW, "200|op|10|8|R"},
        {type::MW, "200|op|10|8|R"},
    };
    for (const auto& c : cases) {
        begin(c.type);
        scan(screws, 2);
        EXPECT_EQ(lines("ILOSC, JEDNOSTKA, CENA_NETTO, KOD_VAT, RODZAJ_POZYCJI"), c.expected);
    }
}

// The description also where the server describes what is issued at cost.
TEST_F(PositionDispatcher, ACodeInTheListBringsItsUnitAndDescription)
{
    db.execute("update KOD_KRESKOWY set DOM_ILOSC=3, OPIS='karton' where KOD_KRESKOWY={}", screwsBoxBarcode);
    for (ref type : {type::WZ, type::RW, type::MW}) {
        begin(type);
        dispatch(insertRecord);
        desk.scan(screwsBoxBarcode);
        desk.key(Key::F10);
        EXPECT_EQ(lines("ILOSC, JEDNOSTKA, OPIS"), "300|op|karton") << type;
    }
}

// With a dozen as the usual unit.
TEST_F(PositionDispatcher, PiecesThatFillNoWholePackStayPieces)
{
    db.execute("insert into JEDNOSTKA (ID_FIRMY, ID_ARTYKULU, SKROT, PRZELICZNIK) values ({}, {}, 'tuz', 12)", company, cement);
    const ref dozen = db.lastId();
    changeArticle(cement, sqlText("ID_JEDNOSTKI_SPRZ={}", dozen));
    const std::pair<Quantity, text> cases[] = {
        {Quantity::inStorageUnits(5), "5|szt"},
        {Quantity::inStorageUnits(24), "24|tuz"},
        {Quantity::inUsualUnits(2), "24|tuz"},
        {Quantity(1, dozen), "12|tuz"},
    };
    for (const auto& [quantity, expected] : cases) {
        begin(type::WZ);
        take({.article = cement, .quantity = quantity});
        EXPECT_EQ(lines("ILOSC, JEDNOSTKA"), expected);
    }
}

TEST_F(PositionDispatcher, PackagingComesBackAtItsDeposit)
{
    begin(type::RO);
    scan(pallet, 2);
    EXPECT_EQ(lines("OPAKOWANIA_PRZYJETO, CENA_NETTO"), "2|40");
}

// Also where positions are stored at once, but for what only comes back.
TEST_F(PositionDispatcher, WhoSettlesPackagingSaysWhichWayItGoes)
{
    set("u", "SzybkaSprzedazM", "Tak");
    for (auto [way, expected] : {std::pair{"Wydano", "R|5"}, {"Przyjęto", "P|5"}}) {
        begin(type::RO);
        pick("Paleta EUR");
        desk.type(way, "5");
        desk.key(Key::F10);
        EXPECT_EQ(lines("RODZAJ_POZYCJI, ILOSC"), expected);
    }
    begin(type::RO);
    GLO::KONTEKST = "Zwrot";
    pick("Paleta EUR");
    EXPECT_EQ(lines("RODZAJ_POZYCJI, ILOSC"), "P|1");
    begin(type::RO);
    scan(pallet, 1);
    EXPECT_EQ(lines("RODZAJ_POZYCJI, ILOSC"), "P|1");
    begin(type::WZ);
    pick("Paleta EUR");
    EXPECT_EQ(lines("RODZAJ_POZYCJI, ILOSC"), "R|1");
}

TEST_F(PositionDispatcher, CodeWithoutAQuantityAsksForOne)
{
    begin(type::WZ);
    take({.article = cable, .measured = true});
    desk.keys("7,5");
    desk.key(Key::F10);
    EXPECT_EQ(lines("ILOSC"), "7.5");
}

TEST_F(PositionDispatcher, PriceInACurrencyIsConvertedAndExplained)
{
    db.execute("update CENA_ARTYKULU set SYM_WAL='EUR', CENA_NETTO=20.01, CENA_BRUTTO=24.61 where ID_ARTYKULU={}", paint);
    db.execute("update KURS_WALUTY set KURS=4.5 where SYM_WALUTY='EUR' and DATA<{}", Company::today());
    begin(type::WZ);
    scan(paint, 1);
    EXPECT_EQ(lines("CENA_NETTO, OPIS_CENY"), "90.05|dla EUR wg kursu 4,5000 z dnia 2024-06-13");
}

TEST_F(PositionDispatcher, ArticleThatDoesNotFitIsRefused)
{
    db.execute("delete from CENA_ARTYKULU where ID_ARTYKULU={}", bricks);
    const struct {
        ref type, article;
        text warning;
    } cases[] = {
        {type::WZ, transport, "Usługi można wprowadzać tylko na dokument specyfikacji usług!"},
        {type::SU, cement, "można wprowadzać jedynie usługi!"},
        {type::WZ, bricks, "Nie znaleziono pozycji w cenniku"},
    };
    for (const auto& c : cases) {
        begin(c.type);
        scan(c.article, 1);
        desk.answer(c.warning);
        EXPECT_EQ(lines(), "");
    }
    begin(type::SU);
    scan(transport, 1);
    EXPECT_EQ(lines(), "1|150");
}

TEST_F(PositionDispatcher, RepeatedArticleIsAddedLeftOrChanged)
{
    begin(type::WZ, {{cement, 1}, {cement, 2}, {paint, 1}});
    const auto repeatAndAnswer = [&](text button) {
        scan(cement, 3);
        desk.answer("Towar/Usługa występuje już na dokumencie.", button);
    };
    repeatAndAnswer("Nie");
    repeatAndAnswer("Popraw");
    EXPECT_EQ(desk.field("Ilość"), "1");
    desk.key(Key::Esc);
    EXPECT_EQ(lines("ILOSC"), "1; 2; 1");
    position = clerk.positions(document).at(1);
    pick("Cement portlandzki 25");
    desk.answer("występuje już", "Popraw");
    EXPECT_EQ(desk.field("Ilość"), "2");
    desk.key(Key::Esc);
    repeatAndAnswer("Tak");
    set("u", "OstrzOArtNaDok", "Blokuj");
    scan(cement, 4);
    desk.answer("Artykuł jest już wprowadzony na dokument!");
    scan(cement, 5, ArticleSource::bufferEvenIfRepeated);
    EXPECT_EQ(lines("ILOSC"), "1; 2; 1; 3; 5");
}

TEST_F(PositionDispatcher, MarkedArticlesGoOnAtOnceAndAClosedListAddsNothing)
{
    begin(type::WZ);
    dispatch(insertRecord);
    desk.key(Key::Esc);
    EXPECT_EQ(response, cancelled);
    EXPECT_EQ(GLO::KONTEKST, "");
    byte result = 0;
    call(insertRecord, [&] { result = POZYCJA_DOKUMENTU_MAGAZYNOWEGO_UPD_PRE(mode); });
    for (text article : {"Cement portlandzki 25 kg", "Farba akrylowa biała 10 l"}) {
        desk.choose(article);
        desk.key(Key::Shift + Key::Space);
    }
    desk.key(Key::Enter);
    desk.answer("Czy wprowadzić zaznaczony asortyment na dokument?", "Tak");
    EXPECT_EQ(result, 1);
    EXPECT_EQ(response, cancelled);
    EXPECT_EQ(lines(), "1|20; 1|100");
}

TEST_F(PositionDispatcher, SlotsRunAroundTheFormAndMayRefuse)
{
    for (text code : {"XGMODYP1", "XGMODYA1", "XGMOAYP1", "XGMOPYP1"}) slot(code, sqlText("select 1, {} || $IdArtykulu KOMUNIKAT", code));
    slot("XGMOAYA2", "select 0, 'po ' || $CzyDodano || $CzyPoprawiono || $CzyUsunieto KOMUNIKAT");
    slot("XGMODYU1", "select 0");
    begin(type::WZ, {{paint, 1}});
    mode = FormMode::resume;
    dispatch(changeRecord);
    for (text said : {"XGMODYP14", "XGMODYA14", "XGMOAYP14"}) desk.answer(said);
    desk.key(Key::F10);
    desk.answer("po 010");
    dispatch(deleteRecord);
    EXPECT_EQ(response, cancelled);
    EXPECT_EQ(lines("ILOSC"), "1");
}
