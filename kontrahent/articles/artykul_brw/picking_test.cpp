#include "dokument/frame.hpp"
#include "kontrahent/articles.hpp"
#include "kontrahent/dictionaries/articlecriteria.hpp"
#include "platform/desk/desk.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

constexpr auto cementName = "Cement portlandzki 25 kg", paintName = "Farba akrylowa biała 10 l", soldOutName = "Farba lateksowa biała 10 l";
constexpr auto forDocument = "Artykuły - wybór na dokument";

// A document form that asks for an article at each press of its button and notes the answers.
class Form final : public WINDOWMANAGER {
public:
    struct Answers {
        std::vector<std::int64_t> articles;  // 0 = none
        std::string marked;                  // "3: 2.5 4", with their quantities
        Chosen last;
    };
    Form(Answers& answers, text word, text context, ref contractor)
        : WINDOWMANAGER("Form", "Dokument"), answers(answers), word(word), context(context), contractor(contractor)
    {}
private:
    void add()
    {
        GLO::KONTEKST_ARTYKULU = word;
        GLO::KONTEKST = context;
        PARAMETRYRPORTUG.ID = contractor;
        const MarkSet marks(MarkKind::articles), quantities(MarkKind::articleQuantities);
        answers.last = chooseArticle({}).value_or(Chosen{});
        answers.articles.push_back(answers.last.article);
        answers.marked =
            one<std::string>("select group_concat(ID || ifnull(': ' || Q, ''), ' ') from (select ID, max(ILOSC) as Q from ZAZNACZONE"
                             " where UZYCIE in (102, 106) group by ID order by ID)");
    }
    byte Kill() override
    {
        releaseArticleList();
        return WINDOWMANAGER::Kill();
    }
    Answers& answers;
    std::string word, context;
    ref contractor;
    Button Add{*this, "Pozycja", &Form::add};
};

struct ArticlePicker : testing::Test {
    ~ArticlePicker() noexcept override {}
    void openForm(text word = "Rozchód", text context = "", ref contractor = 0)
    {
        desk.open([=, this] { Form{answers, word, context, contractor}.Run(); });
    }
    void ask(text word = "Rozchód", text context = "", ref contractor = 0)
    {
        openForm(word, context, contractor);
        desk.press("Pozycja");
    }
    // The storeman may enter the second warehouse, but not see its stock.
    void admitToShop()
    {
        db.execute("insert into UPRAWNIENIE (ID_GRUPY, KOD, ID_MIEJSCA) select distinct g.ID_GRUPY, r.KOD, 2 from UPRAWNIENIE g,"
                   " (select 'Mag' KOD union select 'SYS') r where g.KOD='ArtykOgladStanow'");
    }
    void changeWarehouse(text name)
    {
        desk.key(Key::F9);
        desk.choose(name);
        desk.key(Key::Enter);
    }
    void pick(text name)
    {
        desk.choose(name);
        desk.key(Key::Enter);
    }
    Form::Answers answers;
    Desk desk;
    Server& db = desk.company.db;
};

TEST_F(ArticlePicker, UnderRequestFourItStartsOnTheBufferAndLeavesTheChoiceThere)
{
    std::pair<int, std::string> result;
    desk.open([&] {
        ART.read(sample::screws);
        GLOBALREQUEST = selectRecord;
        ARTYKUL_BRW();
        result = {GLOBALRESPONSE, ART.NAZWA};
    });
    EXPECT_EQ(desk.title(), "Artykuły - wybór");
    EXPECT_EQ(desk.selected("Nazwa"), "Wkręt do drewna 4x40");
    desk.keys("cement p");
    desk.key(Key::Enter);
    EXPECT_EQ(result, std::pair(1, std::string(cementName)));
}

TEST_F(ArticlePicker, OneListServesPositionAfterPositionAndShowsTheStockAsItIsNow)
{
    ask();
    EXPECT_EQ(desk.title(), forDocument);
    int32 list = GLO::ARTYKUL_THREAD;
    desk.keys("cement p");
    desk.picture("articles_picker");
    desk.key(Key::Enter);
    EXPECT_EQ(desk.title(), "Dokument");

    desk.company.issue({{sample::cement, 30}});
    desk.press("Pozycja");
    EXPECT_EQ(GLO::ARTYKUL_THREAD, list);
    EXPECT_EQ(desk.selected("Stan"), "120,0000");
    EXPECT_EQ(desk.field("Szukaj"), "");
    pick(paintName);
    desk.wait(10);
    desk.activate(forDocument);
    EXPECT_THAT(desk.rows("Narzut %", {"Cena netto"}), testing::StartsWith("100,00\n")) << "of the article that was chosen";
    desk.activate("Dokument");
    desk.press("Pozycja");
    desk.key(Key::Esc);
    EXPECT_THAT(answers.articles, ElementsAre(sample::cement, sample::paint, 0));
    EXPECT_EQ(GLO::ARTYKUL_THREAD, 0);
}

TEST_F(ArticlePicker, OffersAllWhateverCategoryWasBrowsed)
{
    db.execute("insert into KATEGORIA_ARTYKULU_TREE (ID_KATEGORII_TREE, ID_FIRMY, ID_MAGAZYNU, NAZWA, POZIOM, KOD_TREE, ROZWIN_ZWIN) values"
               " (901, 1, 1, 'Pusta', 1, '901', 1)");
    ZAPISZPARAMETROKNA("Artykul_Brw", "kategoria", 2);
    GLO::ID_KATEGORII = 901;
    ask();
    EXPECT_THAT(desk.rows(), testing::HasSubstr(cementName));
}

TEST_F(ArticlePicker, AFilterLeftFromBrowsingGivesWayToWhatIsSought)
{
    FA = defaultArticleCriteria();
    FA.NAZWA = "Farba";
    ask();
    EXPECT_FALSE(contains(desk.rows(), cementName));
    desk.keys("cement");
    EXPECT_EQ(desk.selected("Nazwa"), cementName);
    FA = {};
}

TEST_F(ArticlePicker, ADeliveryIsOfferedWhatRanOutThoughItWasHiddenForSales)
{
    desk.company.issue({{sample::paint, 40}});
    ZAPISZPARAMETROKNA("Artykul_Brw", "stany_zerowe", 1);
    for (auto [word, offered] : {std::pair("Rozchód", false), {"Przychód", true}, {"Rozchód", false}}) {
        ask(word);
        EXPECT_EQ(contains(desk.rows(), paintName), offered) << word;
        desk.key(Key::Esc);
        desk.key(Key::Esc);
    }
    EXPECT_EQ(POBIERZPARAMETROKNA("Artykul_Brw", "stany_zerowe"), "1");
}

TEST_F(ArticlePicker, ListLeftByItsFormAnswersNobody)
{
    ask();
    pick(cementName);
    desk.key(Key::Esc);
    desk.activate(forDocument);
    pick(paintName);
    EXPECT_EQ(desk.windows(), 0);
    EXPECT_THAT(answers.articles, ElementsAre(sample::cement));
}

TEST_F(ArticlePicker, WithoutAFormThatWaitsItSaysSoAndStays)
{
    const std::pair<text, std::function<void()>> ways[] = {
        {"a row", [&] { pick(paintName); }},
        {"a code", [&] { desk.scan(sample::screwsBoxBarcode); }},
        {"marks",
         [&] {
             desk.choose(cementName);
             desk.key(Key::Space);
             desk.key(Key::Enter);
         }},
    };
    ask();
    for (const auto& [way, choose] : ways) {
        pick(cementName);
        desk.activate(forDocument);
        choose();
        desk.answer("Dokument nie czeka na artykuł. Proszę wrócić do niego i nacisnąć Dodaj.");
        EXPECT_EQ(desk.title(), forDocument) << way;
        desk.activate("Dokument");
        desk.press("Pozycja");
    }
    EXPECT_EQ(answers.articles, std::vector<std::int64_t>(std::size(ways), sample::cement));
    desk.key(Key::Enter);
    desk.answer("Czy wprowadzić zaznaczony asortyment na dokument?", "Tak");
    EXPECT_EQ(answers.marked, "1");
}

TEST_F(ArticlePicker, ListLeftByItsFormSendsToTheOneThatIsOpen)
{
    ask();
    pick(cementName);
    desk.key(Key::Esc);
    openForm();
    desk.activate(forDocument);
    pick(paintName);
    desk.answer("Dokument nie czeka na artykuł.");
    desk.activate("Dokument");
    desk.press("Pozycja");
    pick(paintName);
    EXPECT_THAT(answers.articles, ElementsAre(sample::cement, sample::paint));
}

TEST_F(ArticlePicker, LeavesItsFormsConditionsToNoOtherWindow)
{
    const auto left = [] { return CLIP(GLO::KONTEKST) + CLIP(GLO::KONTEKST_ARTYKULU); };
    ask("Rozchód", "a.rodzaj<>'Usługa'");
    for (text name : {cementName, paintName}) {
        pick(name);
        desk.press("Pozycja");
        EXPECT_EQ(left(), "") << "after " << name;
    }
    EXPECT_FALSE(contains(desk.rows(), "Transport"));
    pick(cementName);
    desk.activate(forDocument);
    desk.press("Popraw");
    desk.activate("Dokument");
    desk.press("Pozycja");
    EXPECT_EQ(left(), "") << "a card is open over the list";
}

// The card takes the form's request for the list below it.
TEST_F(ArticlePicker, AFormThatAsksWhileACardIsOpenGetsItsArticle)
{
    ask();
    pick(cementName);
    desk.activate(forDocument);
    desk.press("Popraw");
    desk.activate("Dokument");
    desk.press("Pozycja");
    desk.key(Key::Esc);
    pick(paintName);
    EXPECT_THAT(answers.articles, ElementsAre(sample::cement, sample::paint));
}

TEST_F(ArticlePicker, ListFromTheMenuGivesWayEvenWithADialogOpen)
{
    desk.open(ARTYKUL_BRW);
    desk.key(Key::F10);
    ask();
    EXPECT_EQ(desk.title(), forDocument);
    pick(cementName);
    EXPECT_THAT(answers.articles, ElementsAre(sample::cement));
}

TEST_F(ArticlePicker, WithoutTheRightTheFormIsNotLeftWaiting)
{
    desk.loginAs(sample::guest);
    ask();
    desk.answer("Brak uprawnień na dostęp do artykułów!");
    EXPECT_THAT(answers.articles, ElementsAre(0));
    EXPECT_EQ(GLO::BRWOPENING, 0);
}

TEST_F(ArticlePicker, MarkedArticlesOutliveTheListThatClosesAfterAnswering)
{
    ask();
    desk.choose(cementName);
    desk.key(Key::Space);
    desk.choose(paintName);
    desk.key(Key::Shift + Key::Space);
    desk.key(Key::Enter);
    desk.answer("Czy wprowadzić zaznaczony asortyment na dokument?", "Tak");
    EXPECT_EQ(GLO::ARTYKUL_THREAD, 0);
    EXPECT_EQ(answers.marked, "1 4");

    desk.press("Pozycja");
    pick(cementName);
    EXPECT_EQ(answers.marked, "");
}

TEST_F(ArticlePicker, RefusesByTheArticleAsItIsAtTheChoice)
{
    const struct {
        text word, change, warning;
    } cases[] = {
        {"Rozchód", "SEMAFOR=2", "Artykuł został usunięty lub zablokowany przez innego użytkownika (Marek Wójcik)!"},
        {"Remanent", "SEMAFOR=2", "Artykuł został zablokowany na arkuszu remanentu/bilansu!"},
        {"MW", "ZABLOKOWANY=1", "Obrót artykułem został zablokowany!"},
        {"Przecena", "ZABLOKOWANY=1", "Proszę zaznaczyć asortymenty, dla których chcesz wykonać przecenę!"},
    };
    for (const auto& [word, change, warning] : cases) {
        db.execute("update ARTYKUL set SEMAFOR=null, ZABLOKOWANY=0");
        ask(word);
        desk.choose(cementName);
        db.execute("update ARTYKUL set " + std::string(change) + " where ID_ARTYKULU={}", sample::cement);
        desk.key(Key::Enter);
        desk.answer(warning);
        desk.key(Key::Esc);
        desk.key(Key::Esc);
    }
    EXPECT_THAT(answers.articles, ElementsAre(0, 0, 0, 0));
}

TEST_F(ArticlePicker, SoldOutArticleOffersItsSubstitutesWithTheirQuantity)
{
    desk.run([] { USTAWPARAMKONF("s", "ObslZam", "Tak"); });
    db.execute("delete from ZAMIENNIK");
    db.execute("insert into ZAMIENNIK (ID_ARTYKULU, ID_ZAMIENNIKA, KOLEJNOSC, ILOSC) values ({}, {}, 1, 2)", sample::soldOut,
               sample::paint);
    ask();
    pick(soldOutName);
    desk.answer("Czy zaproponować zamienniki?", "Tak");
    EXPECT_EQ(desk.rows("", {"Nazwa"}), std::string(paintName) + "\n" + soldOutName + "\n");
    pick(paintName);
    EXPECT_EQ(answers.last.quantity.amount(), 2);
    desk.press("Pozycja");
    EXPECT_FALSE(desk.has("Filtr zamienni."));
}

TEST_F(ArticlePicker, ScannedCodeIsTakenWithItsUnitEvenFromOutsideTheFilter)
{
    ask("Rozchód", "A.RODZAJ='Usługa'");
    desk.scan(sample::screwsBoxBarcode);
    desk.answer("Znaleziono artykuł poza zakresem filtrowania!", "Tak");
    EXPECT_THAT(answers.articles, ElementsAre(sample::screws));
    EXPECT_EQ(db.value<std::string>("select SKROT from JEDNOSTKA where ID_JEDNOSTKI={}", answers.last.quantity.unit()), "op");
}

TEST_F(ArticlePicker, TypedCodeFindsTheFirstBarcodeThatBeginsSo)
{
    ask();
    desk.key(Key::F11);
    desk.keys(sample::cementBarcode.substr(0, 12));
    desk.key(Key::Enter);
    EXPECT_THAT(answers.articles, ElementsAre(sample::cement));
}

TEST_F(ArticlePicker, WholeStockOfTheMarkedGoesOnlyOnAnIssue)
{
    ask();
    desk.choose(cementName);
    desk.key(Key::Space);
    desk.key(Key::Ctrl + 'O');
    desk.choose("Rozchód całego stanu zaznaczonych");
    desk.key(Key::Enter);
    desk.answer("Czy wprowadzić zaznaczony asortyment na dokument?", "Tak");
    EXPECT_EQ(answers.marked, sqlText("{}: 150.0", sample::cement));

    ask("Przychód");
    desk.key(Key::Space);
    desk.menu("Rozchód całego stanu zaznaczonych");
    desk.answer("przy grupowym wprowadzaniu na dokument rozchodu!");
}

TEST_F(ArticlePicker, CodeOfARefusedArticleDoesNotGoWithTheNextOne)
{
    db.execute("update ARTYKUL set SEMAFOR=2 where ID_ARTYKULU={}", sample::screws);
    ask();
    desk.scan(sample::screwsBoxBarcode);
    desk.answer("zablokowany przez innego użytkownika");
    desk.key(Key::Home);
    pick(cementName);
    EXPECT_EQ(answers.last.quantity.unit(), 0);
    EXPECT_EQ(answers.last.quantity.amount(), 0);
}

TEST_F(ArticlePicker, GroupEntryKeepsQuantitiesAndMarksTheirArticles)
{
    ask();
    desk.key(Key::Ctrl + 'X');
    desk.keys("przewód ydy 3x1");
    desk.key(Key::Enter);
    desk.keys("2,5");
    desk.picture("articles_group_entry");
    desk.key(Key::Enter);
    desk.key(Key::Shift + Key::F7);
    EXPECT_EQ(desk.rows("", {"Wpisano", "Nazwa"}), "2,5000 | Przewód YDY 3x1,5\n");
    desk.key(Key::Shift + Key::Enter);
    desk.answer("Czy wprowadzić zaznaczony asortyment na dokument?", "Tak");
    EXPECT_EQ(answers.marked, sqlText("{}: 2.5", sample::cable));
}

TEST_F(ArticlePicker, AQuantityTakenBackLeavesNoMark)
{
    ask();
    desk.key(Key::Ctrl + 'X');
    for (text typed : {"5", "0"}) {
        desk.choose(cementName);
        desk.key(Key::Enter);
        desk.keys(typed);
        desk.key(Key::Enter);
    }
    EXPECT_EQ(db.value<int>("select count(*) from ZAZNACZONE"), 0);
    desk.key(Key::Ctrl + 'X');
}

TEST_F(ArticlePicker, WhoDeclinesTheWholeStockHasNotAskedForIt)
{
    ask();
    desk.choose(cementName);
    desk.key(Key::Space);
    desk.menu("Rozchód całego stanu zaznaczonych");
    desk.answer("Czy wprowadzić zaznaczony asortyment na dokument?", "Nie");
    EXPECT_EQ(db.value<int>("select count(ILOSC) from ZAZNACZONE"), 0);
}

TEST_F(ArticlePicker, ContractorsPricesFollowTheSideOfTheDocument)
{
    db.execute("delete from CENNIK_KONTRAHENTA");
    db.execute("insert into CENNIK_KONTRAHENTA (ID_KONTRAHENTA, ID_ARTYKULU, SPRZEDAZ_ZAKUP, TRYB, CENA_NETTO)"
               " values (2, 1, 0, 2, 18), (2, 1, 1, 2, 11), (2, 4, 1, 2, 50), (4, 3, 0, 2, 3)");
    ask("Rozchód", "", sample::customer);
    desk.key(Key::F3);
    EXPECT_EQ(desk.rowsOnTab("", {"Nazwa"}), std::string(cementName) + "\n");
    desk.wait(10);
    EXPECT_EQ(desk.rowsOnTab("S/Z", {"S/Z", "Tryb", "Cena netto"}), "S | Konkretna | 18,00\n");
}

TEST_F(ArticlePicker, SuppliersPriceIsAPurchasePrice)
{
    db.execute("insert into CENNIK_KONTRAHENTA (ID_KONTRAHENTA, ID_ARTYKULU, SPRZEDAZ_ZAKUP, TRYB, CENA_NETTO) values ({}, 1, 1, 2, 11)",
               sample::customer);
    for (text right : {"ArtykCenSprz", "ArtykCenSprzKP"})
        db.execute("insert or ignore into UPRAWNIENIE (ID_GRUPY, KOD) select distinct ID_GRUPY, {} from UPRAWNIENIE", right);
    desk.loginAs(sample::storeman);
    ask("Przychód", "A.ID_ARTYKULU=1", sample::customer);
    EXPECT_EQ(desk.selected("Cena sprzedaży netto"), "20,00");
    EXPECT_EQ(desk.rowsOnTab("S/Z", {"S/Z", "Cena netto"}), "Z | \n");
}

TEST_F(ArticlePicker, BlindStockTakingLetsNoStockOutByTheFilterOrTheCollector)
{
    db.execute("delete from UPRAWNIENIE where KOD='RemPodgladStanuPrzed'");
    desk.loginAs(sample::storeman);
    FA = defaultArticleCriteria();
    FA.CZY_STAN = 1;
    FA.STAN_ILOSC = "stan";
    FA.STANOD = FA.STANDO = FA.number;
    FA.ODILOSC = 1000;
    FA.DOILOSC = 2000;
    ASSERT_THAT(articleCondition(GLO::ID_MAGAZYNU), HasSubstr("A.STAN"));
    ask("Remanent", "A.ID_ARTYKULU=1");
    EXPECT_EQ(desk.selected("Nazwa"), cementName);
    EXPECT_EQ(desk.selected("Stan"), "");
    desk.key(Key::Space);
    desk.menu("Wysłanie do kolektora danych");
    desk.answer("Brak uprawnień na oglądanie stanów");
    EXPECT_TRUE(desk.opened.empty());
    FA = {};
}

TEST_F(ArticlePicker, TurnoverFiltersShowWhatTheContractorBoughtOrOrdered)
{
    ref buyer = desk.company.contractor("Nowy");
    desk.company.issue({{sample::cement}}, {.contractor = buyer});
    desk.company.receipt({{sample::cable}}, {.contractor = buyer});
    desk.company.order({{sample::paint}}, buyer);
    ask("Rozchód", "", buyer);
    desk.key(Key::Ctrl + Key::Alt + 'H');
    EXPECT_EQ(desk.rows("", {"Nazwa"}), std::string(cementName) + "\n");
    desk.key(Key::Ctrl + Key::Alt + 'G');
    EXPECT_EQ(desk.rows("", {"Nazwa"}), std::string(paintName) + "\n");
    desk.picture("articles_contractor");
    desk.key(Key::Ctrl + Key::Shift + 'H');
    EXPECT_FALSE(desk.has("Filtr obr. zamów."));
}

TEST_F(ArticlePicker, ATransferGetsTheQuantityOfTheCodeToo)
{
    db.execute("update KOD_KRESKOWY set DOM_ILOSC=12 where KOD_KRESKOWY={}", sample::cementBarcode);
    ask("MW");
    desk.scan(sample::cementBarcode);
    EXPECT_EQ(answers.last.quantity.amount(), 12);
}

TEST_F(ArticlePicker, WeighedGoodsBringTheirQuantityAndAChoiceOffTheLocatorIsQuestioned)
{
    desk.run([] {
        USTAWPARAMKONF("s", "FormKodWagowy", "2?PPPPPIIIII?");
        USTAWPARAMKONF("u", "WyszArtWgLok", "dokładnie pasujący");
    });
    ask();
    desk.scan("2700003012500");
    EXPECT_EQ(answers.last.quantity.amount(), 1.25);
    desk.press("Pozycja");
    desk.keys("cemenx");
    desk.key(Key::Enter);
    desk.answer("Wartość wpisana w lokatorze jest inna niż wybranego artykułu.", "Nie");
    EXPECT_THAT(answers.articles, ElementsAre(sample::cable));
}

TEST_F(ArticlePicker, ViewerOfPicturesLeavesNoCommandBehindAndHoldsNoOtherFormUp)
{
    ask();
    desk.key(Key::Shift + 'Z');
    desk.activate(forDocument);
    pick(cementName);
    desk.activate("Dokument");
    ask("Przychód");
    EXPECT_EQ(desk.title(), forDocument);
    EXPECT_NE(desk.rows(), "");
    EXPECT_EQ(GLO::KONTEKST, "");
}

TEST_F(ArticlePicker, AnotherWarehouseIsShownWithItsOwnRights)
{
    admitToShop();
    db.execute("update ARTYKUL set STAN=7");
    desk.loginAs(sample::storeman);
    ask("Rozchód", "ArtykułNaDH");
    EXPECT_NE(desk.selected("Stan"), "0,0000");
    changeWarehouse("SK");
    EXPECT_EQ(desk.selected("Stan"), "");
    desk.key(Key::Enter);
    desk.answer("Użytkownik nie ma uprawnień na dodawanie dokumentów magazynowych w magazynie");
}

TEST_F(ArticlePicker, TheFilterLooksForBarcodesInTheWarehouseShown)
{
    db.execute("insert into KOD_KRESKOWY (ID_MAGAZYNU, ID_ARTYKULU, KOD_KRESKOWY) select ID_MAGAZYNU, ID_ARTYKULU, '777' from ARTYKUL"
               " where ID_ARTYKULU in ({}, (select min(ID_ARTYKULU) from ARTYKUL where ID_MAGAZYNU=2))",
               sample::paint);
    ask("Rozchód", "ArtykułNaDH");
    desk.key(Key::F8);
    desk.fill("Kod kreskowy", "777");
    desk.key(Key::F10);
    EXPECT_EQ(desk.rows("R", {"Nr artykułu"}), "4\n");
    changeWarehouse("SK");
    EXPECT_EQ(desk.rows("R", {"Nr artykułu"}), db.value<std::string>("select min(ID_ARTYKULU) from ARTYKUL where ID_MAGAZYNU=2") + "\n");
}

TEST_F(ArticlePicker, AStockFilterRestsWhereStockIsWithheldAndComesBack)
{
    admitToShop();
    db.execute("update ARTYKUL set STAN=7171 where ID_ARTYKULU={}", sample::paint);
    desk.loginAs(sample::storeman);
    FA = defaultArticleCriteria();
    FA.CZY_STAN = 1;
    FA.STANOD = FA.STANDO = FA.number;
    FA.ODILOSC = FA.DOILOSC = 7171;
    ask("Rozchód", "ArtykułNaDH");
    EXPECT_EQ(desk.rows("R", {"Nr artykułu"}), "4\n");
    changeWarehouse("SK");
    EXPECT_NE(desk.rows("R", {"Nr artykułu"}), "");
    changeWarehouse(GLO::NAZWA_MAGAZYNU);
    EXPECT_EQ(desk.rows("R", {"Nr artykułu"}), "4\n");
}

}
