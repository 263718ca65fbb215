#include "kontrahent/articles/artykul_upd/fixture.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/pictures.hpp"
#include "platform/tables/artykul.hpp"
#include <filesystem>

namespace {

class ArticleForm : public ArticleFormTest {
protected:
    void addWithChildren()
    {
        add("Tynk mozaikowy");
        pick("Kategoria asortymentowa", "Farby i chemia");
        desk.answer("Czy zaproponować nowe indeksy", "Tak");
        desk.press("Kody kreskowe");
        desk.scan("5900000000011");
        desk.key(Key::F10);
        desk.key(Key::Esc);
        desk.type("Cena zakupu netto", "10");
        desk.key(Key::Ctrl + 'J');
        desk.key(Key::Insert);
        desk.type("Nazwa jednostki", "karton");
        desk.type("Skrót", "kart");
        desk.type("Przelicznik", "6");
        desk.key(Key::F10);
        desk.key(Key::Ctrl + 'S');
        desk.key(Key::Esc);
        desk.press("Lista zamienników");
        desk.key(Key::Insert);
        chooseArticle("Cegła pełna");
        desk.key(Key::F10);
        desk.answer("Czy sprawdzić istnienie zamienników", "Nie");
        desk.key(Key::Esc);
        desk.press("Powiązane opakowania");
        desk.press("Dodaj");
        choose("Paleta EUR");
        desk.key(Key::F10);
    }
    void openForm(byte request, ref article)
    {
        desk.open([=] {
            ART.read(article);
            GLOBALREQUEST = request;
            ARTYKUL_UPD();
        });
    }
    void addPhoto(const std::string& name)
    {
        std::filesystem::create_directories(folder);
        BLOBTOPLIK({"\x89PNG" + name}, folder + "/" + name);
        desk.press("Dodaj");
        desk.answerWith(folder + "/" + name);
    }
    std::string photos()
    {
        return show("select INDEKS_KATALOGOWY, NAZWA_PLIKU, DOMYSLNE from ARTYKUL_BLOB where NAZWA_PLIKU like 'test%'");
    }
    ~ArticleForm() noexcept override { std::filesystem::remove_all(folder); }
    const std::string folder = desk.company.file() + ".files";

    void cancel() { desk.press("Anuluj"); }
};

TEST_F(ArticleForm, NewArticleIsSavedWithAllItsChildrenAndCanBeSoldAndCopied)
{
    addWithChildren();
    for (char page = '1'; page <= '7'; ++page) {
        desk.key(Key::Alt + page);
        looksCaredFor(std::string("artykul_upd_") + page);
    }
    desk.key(Key::F10);
    const ref made = named("Tynk mozaikowy");
    EXPECT_EQ(valueOf(made, "INDEKS_KATALOGOWY, KOD_KRESKOWY, IND_KAT_TOWAR_ZAST, NAZWA_ORYG, CENA_ZAKUPU_BRUTTO, FLAGA_STANU"),
              "FA-0001|5900000000011|MB-0009|Tynk mozaikowy|12.3|0");
    EXPECT_EQ(pricesOf(made), "14.5|17.84; 13|15.99; 12|14.76");
    EXPECT_EQ(valueOf(sample::bricks, "IND_KAT_TOWAR_ZAST"), "FA-0001");
    EXPECT_EQ(show("select SKROT from JEDNOSTKA j join ARTYKUL a on a.ID_JEDNOSTKI_SPRZ=j.ID_JEDNOSTKI where a.ID_ARTYKULU={}", made),
              "kart");
    EXPECT_EQ(show("select ID_TYPU, NUMER from NUMERACJA where RODZAJ=5 and NUMER>0"), "5|1") << "the first category's number came back";

    desk.company.receipt({{made, 6}});
    desk.company.issue({{made, 2}});
    EXPECT_EQ(desk.company.stock(made), 4);

    desk.key(Key::Shift + Key::Insert);
    EXPECT_EQ(desk.title(), "Dodawanie artykułu");
    desk.type("Indeks handlowy", "T2");
    desk.key(Key::F10);
    desk.answer("Istnieje już artykuł o podanej nazwie.", "Tak");
    EXPECT_EQ(show("select INDEKS_KATALOGOWY, STAN from ARTYKUL where NAZWA='Tynk mozaikowy' order by 1"), "FA-0001|4; FA-0002|0");
}

TEST_F(ArticleForm, StoredPackagingThatBecomesGoodsIsTaxedAgain)
{
    db.execute("update ARTYKUL set RODZAJ='Opakowanie', VAT_SPRZEDAZY='ZW', VAT_ZAKUPU='ZW' where ID_ARTYKULU={}", sample::soldOut);
    change(sample::soldOut);
    desk.pick("Rodzaj artykułu", "Towar");
    EXPECT_EQ(desk.field("VAT sprzedaży") + " " + desk.field("VAT zakupu"), "23% 23%");
    cancel();
}

TEST_F(ArticleForm, CancelledNewArticleCopyAndChangeLeaveNothingBehind)
{
    set("NumKodKres", "automatyczna");
    db.execute("delete from CENA_KATEGORII where ID_KATEGORII=1 and ID_CENY=3");
    db.execute("update CENA_ARTYKULU set PRZELICZNIK_WAL=4.12345678, UWAGI='moja' where ID_ARTYKULU={} and ID_CENY=3", sample::cement);
    const std::string before = everything();
    addWithChildren();
    cancel();
    EXPECT_TRUE(everything() == before) << "new";

    desk.key(Key::Shift + Key::Insert);
    cancel();
    EXPECT_TRUE(everything() == before) << "copy";

    desk.key(Key::Esc);
    change(sample::cement);
    pick("Kategoria asortymentowa", "Ogólna");
    desk.answer("nie ma cen: Specjalna.", "Tak");
    desk.answer("Czy zaproponować nowe indeksy", "Tak");
    desk.pick("VAT sprzedaży", "8%");
    desk.type("Cena zakupu netto", "28");
    EXPECT_EQ(pricesOf(sample::cement), "40|43.2; 36|38.88");
    cancel();
    EXPECT_TRUE(everything() == before) << "change";
    EXPECT_EQ(GLO::FORMARTOPENED, 0);
}

TEST_F(ArticleForm, BrokenRuleKeepsWhatWasTypedAndPointsAtIt)
{
    struct Case {
        text field, typed, told;
    };
    change(sample::cement);
    for (auto [field, typed, told] :
         {Case{"Nazwa artykułu", "", "Proszę wprowadzić nazwę artykułu!"},
          Case{"Indeks katalogowy", "", "Proszę wprowadzić indeks katalogowy!"},
          Case{"Indeks katalogowy", "ez-0002", "Istnieje już artykuł o podanym indeksie katalogowym!"},
          Case{"PLU", "2", "o podanym numerze PLU!"}, Case{"Indeks handlowy", "H10014", "o podanym indeksie handlowym."},
          Case{"Nazwa artykułu", "Transport", "o podanej nazwie."}}) {
        const std::string good = desk.field(field);
        desk.fill(field, typed);
        desk.key(Key::F10);
        desk.answer(told, told.ends_with('.') ? "Nie" : "");
        EXPECT_EQ(desk.focus(), field);
        EXPECT_EQ(desk.field(field), typed);
        desk.type(field, good);
    }
    desk.fill("Uwagi (1000 znaków)", std::string(1001, 'x'));
    desk.key(Key::F10);
    desk.answer("Uwagi nie mogą być dłuższe", "Tak");
    EXPECT_EQ(valueOf(sample::cement, "NAZWA, len(UWAGI)"), "Cement portlandzki 25 kg|1000");
}

TEST_F(ArticleForm, UsedArticleKeepsItsWayOfBeingStockedAlsoAgainstASlot)
{
    db.execute("insert into GNIAZDO (KOD, AKTYWNE, TRESC) values ('XGAOPZ1', 1, {}), ('XGAOPA1', 1, 'select 0'), ('XGAOAZ2', 1, {})",
               "select 1, 'Usługa' RodzajArtykulu, $NazwaKategoriiArtykulu ArtykulPole02",
               "select 1, 'poprawiono ' || $CzyPoprawiono KOMUNIKAT");
    desk.loginAs(sample::administrator);
    change(sample::cement);
    EXPECT_THAT(desk.control("Rodzaj artykułu").choices, testing::ElementsAre("Towar", "Produkt", "Materiał"));
    desk.key(Key::Esc);
    EXPECT_EQ(desk.title(), "Edycja artykułu");
    desk.key(Key::F10);
    desk.answer("Nieprawidłowy rodzaj artykułu \"Usługa\" !");
    desk.answer("poprawiono 1");
    EXPECT_EQ(valueOf(sample::cement, "RODZAJ, POLE2"), "Towar|Materiały budowlane");
}

TEST_F(ArticleForm, NewIndexReachesTwinsPhotosAndPriceListsOrNoneOfThem)
{
    set("SynchroArt", "Wspólne");
    const ref twin = desk.company.article("Bliźniak", "Towar", sample::thirdWarehouse),
              rival = desk.company.article("Inny", "Towar", sample::thirdWarehouse);
    db.execute("update MAGAZYN set WYROZNIK_SYNCHRONIZACJI=(select WYROZNIK_SYNCHRONIZACJI from MAGAZYN where ID_MAGAZYNU=1)");
    db.execute(
        "update ARTYKUL set INDEKS_KATALOGOWY=case ID_ARTYKULU when {} then 'FA-0004' else 'ZAJETY' end where ID_ARTYKULU in ({}, {})",
        twin, twin, rival);
    db.execute("insert into ARTYKUL_BLOB (INDEKS_KATALOGOWY, NAZWA_PLIKU) values ('FA-0004', 'a.png')");
    db.execute("insert into CENNIK_KONTRAHENTA (ID_KONTRAHENTA, ID_ARTYKULU) values ({}, {})", sample::customer, sample::paint);
    change(sample::paint);
    desk.pick("VAT sprzedaży", "8%");
    desk.pick("Rodzaj artykułu", "Materiał");
    desk.fill("Indeks katalogowy", "ZAJETY");
    desk.key(Key::F10);
    desk.answer("W innym magazynie");
    EXPECT_EQ(valueOf(sample::paint, "INDEKS_KATALOGOWY, VAT_SPRZEDAZY"), "FA-0004|23");
    desk.fill("Indeks katalogowy", "NOWY");
    desk.key(Key::F10);
    desk.answer("Czy zaktualizować nazwę i indeks w cenniku indywidualnym?", "Tak");
    EXPECT_EQ(valueOf(twin, "NAZWA, INDEKS_KATALOGOWY, VAT_SPRZEDAZY, JEST_ZDJECIE, RODZAJ"),
              "Farba akrylowa biała 10 l|NOWY|8|1|Materiał");
    EXPECT_THAT(pricesOf(twin), testing::StartsWith("15|16.2"));
    EXPECT_EQ(show("select INDEKS_KATALOGOWY from ARTYKUL_BLOB where NAZWA_PLIKU='a.png'"), "NOWY");
    EXPECT_EQ(valueOf(sample::soldOut, "IND_KAT_TOWAR_ZAST"), "NOWY");
    EXPECT_EQ(show("select INDEKS from CENNIK_KONTRAHENTA where ID_ARTYKULU={}", sample::paint), "NOWY");
}

TEST_F(ArticleForm, NewPackagingIsOfferedItsGoodsByTheList)
{
    add("Beczka");
    desk.pick("Rodzaj artykułu", "Opakowanie");
    desk.key(Key::F10);
    desk.answer("Nie wybrano towaru skojarzonego", "Tak");
    desk.answer("Czy na podstawie definicji Opakowania", "Tak");
    EXPECT_EQ(show("select RODZAJ, VAT_SPRZEDAZY, ID_OPAKOWANIA_REF is null from ARTYKUL where NAZWA='Beczka' order by ID_ARTYKULU"),
              "Opakowanie|ZW|0; Towar|23|1");
    EXPECT_EQ(show("select count(*) from LOG_ZMIAN where NAZWA='Beczka-Beczka'"), "1");
}

TEST_F(ArticleForm, PickedFieldsBringWhatGoesWithThemAndDelEmptiesThem)
{
    db.execute("update KONTRAHENT set SYM_KRAJU='DE' where ID_KONTRAHENTA={}", sample::customer);
    db.execute("insert into INTRA_K_CN (KOD_CN, NAZWA) values ('00000001', 'Spoiwa')");
    change(sample::cement);
    pick("Producent", "Budomex");
    desk.answer("Czy zmienić kraj pochodzenia na DE?", "Tak");
    pick("Kod CN", "00000001");
    pick("Kategoria wielopoziomowa", "Instalacje");
    desk.answer("ma podkategorie", "Tak");
    EXPECT_EQ(desk.field("Kategoria wielopoziomowa"), "Ściany i stropy");
    EXPECT_EQ(desk.control("Kategoria wielopoziomowa").tip, "Budowa\\Ściany i stropy");
    desk.key(Key::Shift + Key::Tab);
    desk.key(Key::Delete);
    pick("Nazwa funduszu promocji produktów rolnych", "Fundusz Promocji Mleka");
    desk.answer("musi mieć jednostkę kg!");
    pick("Nazwa funduszu promocji produktów rolnych", "Fundusz Promocji Owoców i Warzyw");
    desk.key(Key::Ctrl + 'Z');
    desk.key(Key::Esc);
    desk.key(Key::F10);
    EXPECT_EQ(valueOf(sample::cement, "ID_PRODUCENTA, KRAJ_POCHODZENIA, KOD_CN, NAZWA_INTRASTAT, ID_KATEGORII_TREE is null, ID_FPROM"),
              "2|DE|00000001|Spoiwa|1|2");
}

TEST_F(ArticleForm, CoalByTheKilogramGetsItsDuty)
{
    add("Węgiel");
    desk.type("Kod CN", "27011210");
    pick("Jedn. magazynowania", "kg");
    desk.press("Artykuł akcyzowy");
    EXPECT_EQ(desk.field("Wartość opałowa za jednostkę magazynowania"), "0,023800");
    EXPECT_EQ(desk.field("Kwota akcyzy"), "30,46");
    looksCaredFor("artykul_upd_akcyza");
    desk.key(Key::Alt + '1');
    desk.type("Kod CN", "27040010");
    desk.key(Key::F10);
    EXPECT_EQ(valueOf(named("Węgiel"), "KOD_CN, AKCYZA_PRZELICZNIK"), "27040010|0.0275") << "the code was changed on another tab";
}

TEST_F(ArticleForm, ViewingAndRestrictedChangeLockTheirFields)
{
    const std::string before = everything();
    openForm(6, sample::screws);
    for (text control :
         {"Zapisz", "Nadaj kolejny PLU", "Ustaw domyślną", "Waluta", "Cena promocyjna", "Dodaj", "Wybierz: Jedn. magazynowania"})
        EXPECT_FALSE(desk.enabled(control)) << control;
    desk.press("Inne jednostki");
    for (text control : {"Dodaj", "Usuń", "Dom. jedn. zak."}) EXPECT_FALSE(desk.enabled(control)) << control;
    desk.key(Key::Esc);
    desk.press("Zamknij");
    EXPECT_TRUE(everything() == before);

    openForm(12, sample::screws);
    for (text control : {"Indeks katalogowy", "Wybierz: Kategoria asortymentowa", "Inne jednostki", "Cena zakupu netto"})
        EXPECT_FALSE(desk.enabled(control)) << control;
    EXPECT_TRUE(desk.enabled("Nazwa artykułu"));
}

TEST_F(ArticleForm, PhotosOfANewArticleFollowItsIndexAndGoWithItsCancel)
{
    add("Tynk");
    desk.type("Indeks katalogowy", "FA-0004");
    desk.press("Zdjęcia");
    desk.answer("Istnieje już artykuł o podanym indeksie katalogowym!");
    desk.type("Indeks katalogowy", "PIERWSZY");
    desk.press("Zdjęcia");
    for (std::string name : {"test1.png", "test2.png", "test3.png"}) addPhoto(name);
    desk.press("Usuń");
    desk.answer("Czy usunąć to zdjęcie?", "Tak");
    desk.press("Kolejne zdjęcie");
    desk.press("Ustaw domyślne");
    EXPECT_EQ(desk.flaws(), "");
    desk.key(Key::Esc);
    desk.type("Indeks katalogowy", "DRUGI");
    desk.key(Key::F10);
    const std::string saved = "DRUGI|test1.png|0; DRUGI|test2.png|1";
    EXPECT_EQ(photos(), saved);
    EXPECT_EQ(valueOf(named("Tynk"), "JEST_ZDJECIE"), "1");

    desk.key(Key::Insert);
    desk.press("Zdjęcia");
    addPhoto("test4.png");
    desk.key(Key::Esc);
    cancel();
    EXPECT_EQ(photos(), saved);

    openForm(viewRecord, named("Tynk"));
    desk.press("Zdjęcia");
    EXPECT_FALSE(desk.has("Usuń"));
}

TEST_F(ArticleForm, FolderOfPhotosIsRenamedWithTheIndex)
{
    set("LokalSiecZdjecArt", folder);
    change(sample::paint);
    desk.press("Zdjęcia");
    addPhoto("test.png");
    desk.key(Key::Esc);
    desk.type("Indeks katalogowy", "A/1");
    desk.key(Key::F10);
    desk.answer("Czy zmienić nazwę folderu sieciowego", "Tak");
    EXPECT_TRUE(std::filesystem::exists(folder + "/A_1/test.png"));
    EXPECT_FALSE(std::filesystem::exists(folder + "/FA-0004"));
}

TEST_F(ArticleForm, PhotosOfTheMarkedAreReadFromAFolderByTheListsMenu)
{
    std::filesystem::create_directories(folder);
    BLOBTOPLIK({"\x89PNG"}, folder + "/FA-0004.png");
    standOn(sample::paint);
    desk.key(Key::Shift + Key::Space);
    desk.menu("Wczytaj zdjęcia zaznaczonych z folderu");
    desk.answerWith(folder);
    desk.answer("Wczytano zdjęć: 1.");
}

TEST_F(ArticleForm, SlotThatRefusesTheOpeningLeavesNoRowAndNoLock)
{
    const std::string before = everything();
    for (text code : {"XGAOAO1", "XGAOAO2"}) {
        db.execute("delete from GNIAZDO");
        db.execute("insert into GNIAZDO (KOD, AKTYWNE, TRESC) values ({}, 1, 'select 0')", code);
        desk.loginAs(sample::administrator);
        standOn(sample::paint);
        for (int key : {int(Key::Insert), int(Key::F2), Key::Shift + Key::Insert}) {
            desk.key(key);
            EXPECT_EQ(desk.title(), "Artykuły - przeglądanie") << code;
        }
        desk.key(Key::Esc);
        EXPECT_TRUE(everything() == before) << code;
    }
}

TEST_F(ArticleForm, CopyWithDefaultsTakesTheUsualKindAndVatAndCanBeDeleted)
{
    constexpr byte copyWithDefaults = 11;
    db.execute("update ARTYKUL set RODZAJ='Materiał', VAT_ZAKUPU='8', VAT_SPRZEDAZY='8', CENA_ZAKUPU_BRUTTO=86.4, NAZWA_ORYG=NAZWA,"
               " NAZWA_INTRASTAT='Paint' where ID_ARTYKULU={}",
               sample::soldOut);
    const ref copy = db.value<ref>("call HX_PowielArtykul({}, {}, {}, 0)", sample::company, sample::administrator, sample::soldOut);
    GLO::WARIANTDEDYKOWANY = 1;
    openForm(copyWithDefaults, copy);
    GLO::WARIANTDEDYKOWANY = 0;
    desk.type("Nazwa artykułu", "Kopia");
    desk.type("Indeks handlowy", "KOPIA");
    desk.type("Taryfa ex.", "T-1");
    desk.key(Key::F10);
    EXPECT_EQ(valueOf(copy, "INDEKS_KATALOGOWY, RODZAJ, VAT_ZAKUPU, VAT_SPRZEDAZY, CENA_ZAKUPU_BRUTTO, TARYFA_EX"),
              "FA-0001|Towar|23|23|98.4|T-1");
    EXPECT_EQ(valueOf(copy, "NAZWA_ORYG, NAZWA_INTRASTAT"), "Kopia|Paint") << "what was typed for the original stays";
    openForm(deleteRecord, copy);
    desk.answer("Czy na pewno usunąć", "Tak");
    EXPECT_EQ(valueOf(copy, "NAZWA"), "");
}

}
