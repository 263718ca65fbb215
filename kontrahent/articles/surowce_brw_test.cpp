#include "kontrahent/articles.hpp"
#include "platform/desk/desk.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/tables/artykul.hpp"
#include <fstream>
#include <gmock/gmock.h>

namespace {

using testing::HasSubstr;
using testing::Not;

constexpr auto cementName = "Cement portlandzki 25 kg", paintName = "Farba akrylowa biała 10 l", locked = "zablokowany przez innego";

struct ArticleSelection : testing::Test {
    ~ArticleSelection() noexcept override {}
    void open(text context = "", text priceList = "", ref warehouse = 0, ref entry = 0)
    {
        desk.open([=, this] {
            GLO::KONTEKST = context;
            GLO::KONTEKST_ARTYKULU = priceList;
            ART.NAZWA = "nietknięty";
            ART2.ID_ARTYKULU = entry;
            GLOBALREQUEST = selectRecord;
            const MarkSet answer(MarkKind::selectedArticles);
            SUROWCE_BRW(warehouse);
            response = GLOBALRESPONSE;
            answered = marked();
            chosen = ART2;
            EXPECT_EQ(ART.NAZWA, "nietknięty");
        });
    }
    // Leaves the articles 1 to 9, listed by number.
    void few()
    {
        db.execute("update ARTYKUL set FLAGA_STANU=1 where ID_ARTYKULU>9 and ID_MAGAZYNU=1");
        ZAPISZPARAMETROKNA("Artykul_Brw", "sortowanie", "numer");
    }
    std::string ids() { return replaced(desk.rows("R", {"Nr artykułu"}), "\n", ""); }
    std::string marked()
    {
        return db.value<std::string>("select group_concat(ID, '') from (select ID from ZAZNACZONE where UZYCIE=104 order by ID)");
    }
    byte response = 0;
    std::string answered;  // the marked ones
    Artykul chosen;
    Desk desk;
    Server& db = desk.company.db;
};

TEST_F(ArticleSelection, OpensOnTheCallersArticleAndAnswersWithTheChosenOne)
{
    GLO::ARTYKUL_RESPONSE = "wołającego";
    open("", "", 0, sample::paint);
    EXPECT_EQ(desk.flaws(), "");
    EXPECT_EQ(desk.selected("Nazwa"), paintName);
    desk.picture("selection");
    desk.keys("cement portlandzki 25");
    desk.key(Key::Enter);
    EXPECT_EQ(response, completed);
    EXPECT_EQ(chosen.NAZWA, cementName);
    EXPECT_EQ(chosen.STAN, 150);
    EXPECT_EQ(GLO::ARTYKUL_RESPONSE, "wołającego");

    open("", "", 0, sample::paint);
    desk.key(Key::Space);
    EXPECT_NE(desk.selected("Nazwa"), paintName);
    EXPECT_EQ(marked(), "");
    desk.key(Key::Esc);
    EXPECT_EQ(response, cancelled);
    EXPECT_EQ(chosen.ID_ARTYKULU, sample::paint);
}

TEST_F(ArticleSelection, ModeGivesKindsTitleAndWarehouse)
{
    few();
    db.execute("update ARTYKUL set RODZAJ='Produkt' where ID_ARTYKULU=9");
    const std::string in = " w magazynie " + GLO::NAZWA_MAGAZYNU;
    const struct {
        text context;
        std::string title;
        text ids;
        bool warehouseShown, warehouseFree;
    } cases[] = {
        {"", "Surowce", "123456789", true, true},
        {"Produkcja", "Surowce", "123456789", true, true},
        {"Produkt", "Produkty", "9", true, false},
        {"Artykuł", "Artykuły" + in, "123456789", false, false},
        {"Opakowanie", "Opakowania referencyjne" + in, "7", false, false},
        {"Wiazana sprzedaż", "Asortyment powiązany" + in, "12345689", false, false},
        {"Skojarzony", "Towary skojarzone" + in, "123458", false, false},
        {"Serwis", "Urządzenia" + in, "123456789", false, false},
        {"Inny", "Surowce" + in, "123456789", false, false},
    };
    for (const auto& c : cases) {
        open(c.context);
        EXPECT_EQ(desk.title(), c.title);
        EXPECT_EQ(ids(), c.ids) << c.context;
        EXPECT_EQ(desk.has("Wybór magazynu."), c.warehouseShown) << c.context;
        EXPECT_EQ(c.warehouseShown && desk.enabled("Wybór magazynu."), c.warehouseFree) << c.context;
        EXPECT_EQ(GLO::KONTEKST, "");
        desk.key(Key::Esc);
    }
    open("", "", sample::thirdWarehouse);
    EXPECT_EQ(ids(), "");
    desk.picture("selection_empty");
    desk.press("Wybór magazynu.");
    desk.choose(GLO::NAZWA_MAGAZYNU);
    desk.key(Key::Enter);
    EXPECT_EQ(ids(), "123456789");
}

TEST_F(ArticleSelection, NarrowsByCategoryStockAndFilter)
{
    few();
    db.execute("insert into KATEGORIA_ARTYKULU (ID_KATEGORII, ID_MAGAZYNU, NAZWA) values (900, 1, 'Wybrane')");
    db.execute("update ARTYKUL set ID_KATEGORII=900, ZABLOKOWANY=(ID_ARTYKULU=2) where ID_ARTYKULU in (1, 2, 4, 5)");
    open();
    EXPECT_EQ(ids(), "13456789");
    desk.press("1) Kategorie");
    desk.choose("Zablokowane", "Kategorie asortymentu");
    EXPECT_EQ(ids(), "2");
    desk.choose("Wybrane", "Kategorie asortymentu");
    desk.key(Key::Esc);

    open();
    EXPECT_EQ(ids(), "145");
    desk.key(Key::F8);
    desk.fill("Nazwa", "farba");
    desk.key(Key::F10);
    EXPECT_EQ(ids(), "45");
    desk.picture("selection_filtered");
    desk.key(Key::F7);
    EXPECT_EQ(ids(), "4");
    desk.key(Key::Ctrl + Key::F8);
    EXPECT_EQ(ids(), "14");
    desk.key(Key::Ctrl + Key::F10);
    EXPECT_EQ(ids(), "145");
}

TEST_F(ArticleSelection, MarksArticlesThatThePriceListLacks)
{
    few();
    db.execute("delete from CENNIK_KONTRAHENTA");
    db.execute("insert into CENNIK_KONTRAHENTA (ID_KONTRAHENTA, ID_ARTYKULU, SPRZEDAZ_ZAKUP) values (2, 1, 0), (2, 2, 1), (4, 3, 0)");
    db.execute("insert into CENNIK_INDYWIDUALNY (ID_GRUPY, ID_ARTYKULU, SPRZEDAZ_ZAKUP) values (1, 9, 1)");
    db.execute("update ARTYKUL set SEMAFOR={} where ID_ARTYKULU=3", sample::storeman);
    open("Artykuł dla grupy", "1 and 1");
    EXPECT_EQ(ids(), "12345678");
    desk.key(Key::Enter);
    EXPECT_EQ(GLO::ARTYKUL_RESPONSE, "");

    ZAZNACZSQL(MarkKind::selectedArticles, sample::cement);
    open("Artykuł dla kontrahenta", "2 and 0");
    EXPECT_EQ(ids(), "23456789");
    desk.key(Key::Space);
    desk.key(Key::Space);
    desk.answer(locked);
    EXPECT_EQ(marked(), "2");
    desk.key(Key::Multiply);
    desk.answer(locked);
    EXPECT_EQ(marked(), "456789");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("selection_marks");
    desk.key(Key::Enter);
    EXPECT_EQ(response, completed);
    EXPECT_EQ(GLO::ARTYKUL_RESPONSE, "Artykuły zaznaczone");
    EXPECT_EQ(answered, "456789");
}

TEST_F(ArticleSelection, ChecksTheArticleBeforeAnswering)
{
    db.execute("update ARTYKUL set RODZAJ='Produkt', ID_ARTYKULU_PROD=ID_ARTYKULU where ID_ARTYKULU=4");
    USTAWPARAMKONF("u", "WyszArtWgLok", "dokładnie pasujący");
    open("Produkt");
    db.execute("update ARTYKUL set SEMAFOR={} where ID_ARTYKULU=4", sample::storeman);
    desk.choose(paintName, "R");
    desk.key(Key::Enter);
    desk.answer(locked);
    db.execute("update ARTYKUL set SEMAFOR={} where ID_ARTYKULU=4", sample::administrator);
    desk.keys("fa0");
    desk.key(Key::Enter);
    desk.answer("Wartość wpisana w lokatorze jest inna", "Tak");
    desk.answer("Brak domyślnego wariantu produktu!");
    db.execute("insert into PRODUKT_WARIANT (ID_WARIANTU, ID_ARTYKULU, DOMYSLNY, ZABLOKOWANY) values (76, 4, 1, 1), (77, 4, 1, 0)");
    desk.key(Key::Ctrl + Key::F10);
    desk.key(Key::Enter);
    EXPECT_EQ(chosen.ID_ARTYKULU, sample::paint);
    EXPECT_EQ(GLO::ARTYKUL_RESPONSE, "77");
}

TEST_F(ArticleSelection, ShowsTheArticlesWarningAndTheOrdersOfASpecialEdition)
{
    db.execute("update ARTYKUL set POKAZUJ_OSTRZEZENIE=1, OSTRZEZENIE='Łatwopalna' where ID_ARTYKULU=4");
    GLO::WARIANTDEDYKOWANY = 1;
    open("", "", 0, sample::paint);
    EXPECT_THAT(desk.control("Sortuj wg").choices,
                testing::ElementsAre("nazwa", "nr katalogowy", "nr handlowy", "nr PLU", "kod kreskowy", "nazwa oryg."));
    desk.key(Key::Enter);
    EXPECT_EQ(desk.windows(), 2);
    desk.key(Key::Esc);
    EXPECT_EQ(desk.title(), "Surowce");
}

TEST_F(ArticleSelection, FindsScannedAndTypedCodes)
{
    open("Skojarzony");
    desk.scan(sample::screwsBoxBarcode);
    EXPECT_EQ(desk.selected("Nr artykułu"), "2");
    desk.scan("590123400001");
    desk.keys(sample::cementBarcode);
    desk.key(Key::Enter);
    EXPECT_EQ(desk.selected("Nazwa"), cementName);
    desk.key(Key::F11);
    desk.keys("5900000000008");
    desk.key(Key::Enter);
    desk.answer("Artykuł o wprowadzonym kodzie kreskowym 5900000000008 nie został znaleziony!");
    db.execute("update ARTYKUL set RODZAJ='Materiał' where ID_ARTYKULU=2");
    desk.scan(sample::screwsBarcode);
    desk.answer("poza zakresem filtrowania");
}

TEST_F(ArticleSelection, ShowsAndExportsOnlyWhatTheUserMaySeeInThatWarehouse)
{
    desk.loginAs(sample::guest);
    open();
    desk.answer("Brak uprawnień na dostęp do artykułów!");
    EXPECT_EQ(response, cancelled);

    few();
    desk.loginAs(sample::storeman);
    auto exported = [&] {
        desk.menu("Eksport do Excela");
        std::ifstream file(desk.opened.back());
        return std::string(std::istreambuf_iterator<char>(file), {});
    };
    open();
    EXPECT_THAT(exported(), HasSubstr("25 kg\";\"T\";150,0000;150,0000;\"szt\";;;"));
    EXPECT_THAT(desk.control("Sortuj wg").choices, Not(testing::Contains("cena zakupu")));
    desk.key(Key::Esc);
    ASSERT_FALSE(may("ArtykOgladStanow", sample::secondWarehouse));
    desk.company.db.execute("update ARTYKUL set STAN=7171");
    open("", "", sample::secondWarehouse);
    EXPECT_THAT(exported(), testing::AllOf(HasSubstr("Folia malarska"), Not(HasSubstr("7171"))));
}

}
