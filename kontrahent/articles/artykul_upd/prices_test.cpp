#include "kontrahent/articles/artykul_upd/fixture.hpp"
#include "kontrahent/prices.hpp"
#include "platform/procedures/warehouse/documents.hpp"
#include "platform/services/session.hpp"

namespace {

class ArticlePrices : public ArticleFormTest {
protected:
    void setPrice(text column, text field, text value)
    {
        desk.choose(column, "Nazwa ceny");
        desk.key(Key::F2);
        desk.fill(field, value);
        desk.key(Key::F10);
    }
    void buyPaint(decimal price, int update = warehouse::allPrices) { buy(sample::paint, price, update); }
    void buy(ref article, decimal price, int update = warehouse::allPrices)
    {
        const ref id = desk.company.open(sample::type::PZ);
        db.execute("update DOKUMENT_MAGAZYNOWY set MARZOWY=(select MARZOWY from ARTYKUL where ID_ARTYKULU={}) where ID_DOK_MAGAZYNOWEGO={}",
                   article, id);
        desk.company.add(id, {article, 1, price});
        warehouse::approve(db, id, {.prices = update});
    }
    void addCategoryWithoutWholesale()
    {
        db.execute("insert into KATEGORIA_ARTYKULU (ID_KATEGORII, ID_MAGAZYNU, NAZWA, ID_DOMYSLNEJ_CENY) values (90, 1, 'Bez hurtu', 1)");
        db.execute("insert into CENA_KATEGORII (ID_KATEGORII, ID_CENY) values (90, 1)");
    }
    std::string columnName(ref column) { return show("select NAZWA from CENA where ID_CENY={}", column); }
};

TEST_F(ArticlePrices, AgreeWhicheverIsTypedAndSavingMovesNone)
{
    struct Case {
        text mode, field, typed, price;
    };
    // Paint is bought at 60.00 and 73.80.
    for (auto [mode, field, typed, price] :
         {Case{"Netto", "Cena netto", "81,29", "81.29|99.99"}, Case{"Netto", "Cena brutto", "99,97", "81.28|99.97"},
          Case{"Netto", "Cena brutto", "0,03", "0.02|0.03"}, Case{"Netto", "Narzut [%]", "33,33", "80|98.4"},
          Case{"Netto", "Marża [%]", "30", "85.71|105.42"}, Case{"Brutto", "Narzut [%]", "33,33", "80|98.4"},
          Case{"Brutto", "Marża [%]", "30", "85.72|105.43"}}) {
        set("AlgOblCenSprz", mode);
        change(sample::paint);
        setPrice(columnName(sample::retailPrice), field, typed);
        desk.key(Key::F2);
        for (int i = 0; i < 4; ++i) desk.key(Key::Enter);
        desk.key(Key::F10);
        desk.key(Key::F10);
        EXPECT_EQ(pricesOf(sample::paint), std::string(price) + "; 90|110.7; 85|104.55") << mode << " " << field;
        desk.key(Key::Esc);
    }
}

TEST_F(ArticlePrices, FollowThePurchasePriceUnlessTheyAreToStay)
{
    db.execute("update CENA set ID_CENY_ZAL=1, PROCENT_CENY_ZAL=77, ZAOKR_CENY_ZAL=0 where ID_CENY=3");
    change(sample::paint);
    desk.type("Cena zakupu brutto", "81,18");
    EXPECT_EQ(desk.field("Cena zakupu netto"), "66,00");
    EXPECT_EQ(listedPrices(), "110,00 | 135,30 | 66,67\n99,00 | 121,77 | 50,00\n85,00 | 104,00 | 28,79\n");
    desk.pick("Ceny sprzedaży przeliczą się algorytmem", "ceny sprzedaży");
    desk.type("Cena zakupu netto", "55");
    desk.key(Key::F10);
    EXPECT_EQ(pricesOf(sample::paint), "110|135.3; 99|121.77; 85|104");
    EXPECT_EQ(valueOf(sample::paint, "CENA_ZAKUPU_NETTO, CENA_ZAKUPU_BRUTTO"), "55|67.65");
}

// Paint is bought at 60 and sold at 100, 90 and 85. What somebody types on its card, the first sale price among it:
TEST_F(ArticlePrices, FollowAPurchasePriceThatWasMistypedAsIfItHadNotBeen)
{
    const std::string net = "Cena zakupu netto", gross = "Cena zakupu brutto", sale = "Cena netto", markup = "Narzut [%]",
                      vat = "VAT sprzedaży", kept = "Ceny sprzedaży przeliczą się algorytmem";
    const struct {
        std::vector<std::pair<std::string, text>> typed;
        text prices, entered = "Netto";
    } cases[] = {
        {{{gross, "738"}, {net, "6"}, {gross, "81,18"}}, "110|135.3; 99|121.77; 93.5|115.01"},
        {{{net, "600"}, {vat, "8%"}, {net, "66"}}, "110|118.8; 99|106.92; 93.5|100.98"},
        {{{net, "600"}, {vat, "8%"}, {net, "60"}}, "100|108; 90|97.2; 85|91.8", "Brutto"},
        {{{net, "600"}, {kept, "ceny sprzedaży"}, {net, "60"}}, "1000|1230; 900|1107; 850|1045.5"},
        {{{kept, "ceny sprzedaży"}, {net, "75"}, {kept, "narzuty i marże"}, {net, "90"}}, "120|147.6; 108|132.84; 102|125.46"},
        {{{sale, "120"}, {net, "600"}, {net, "66"}}, "132|162.36; 99|121.77; 93.5|115.01"},
        {{{net, "600"}, {sale, "105"}, {net, "66"}}, "105|129.15; 99|121.77; 93.5|115.01"},
        {{{net, "6"}, {sale, "105"}, {net, "60"}}, "105|129.15; 90|110.7; 85|104.55"},
        {{{net, "6"}, {markup, "50"}, {net, "60"}}, "90|110.7; 90|110.7; 85|104.55"},
        {{{net, "66"}, {sale, "132"}, {net, "72"}}, "144|177.12; 108|132.84; 102|125.46"},
    };
    for (const auto& each : cases) {
        std::string story;
        set("AlgOblCenSprz", each.entered);
        change(sample::paint);
        for (const auto& [field, value] : each.typed) {
            story += field + " " + std::string(value) + ", ";
            if (field == sale || field == markup) setPrice(columnName(sample::retailPrice), field, value);
            else if (field == vat || field == kept) desk.pick(field, value);
            else desk.type(field, value);
        }
        EXPECT_EQ(pricesOf(sample::paint), each.prices) << story;
        desk.key(Key::Esc);
        desk.answer("Wprowadzone dane nie zostały zapisane.", "Tak");
        desk.key(Key::Esc);
    }
}

TEST_F(ArticlePrices, FollowAPurchasePriceThatWasEmptiedFirst)
{
    change(sample::paint);
    for (text price : {"0", "66"}) desk.type("Cena zakupu netto", price);
    EXPECT_EQ(pricesOf(sample::paint), "110|135.3; 99|121.77; 93.5|115.01");
    desk.type("Cena zakupu netto", "0");
    setPrice(columnName(sample::retailPrice), "Cena netto", "130");
    desk.type("Cena zakupu netto", "72");
    EXPECT_THAT(pricesOf(sample::paint), testing::StartsWith("130|159.9;")) << "it was set without a purchase price";
    desk.key(Key::F10);
}

TEST_F(ArticlePrices, UnderTheMarginSchemeOnlyTheMarginBearsVat)
{
    db.execute("update ARTYKUL set CENA_ZAKUPU_BRUTTO=100 where ID_ARTYKULU={}", sample::paint);
    change(sample::paint);
    desk.press("Artykuł podlegający VAT-marża");
    desk.answer("zgodnie z zasadami VAT-marża?", "Tak");
    setPrice(columnName(sample::retailPrice), "Cena netto", "150");
    EXPECT_EQ(pricesOf(sample::paint), "150|161.5; 90|90; 85|85");
    desk.pick("VAT sprzedaży", "8%");
    desk.key(Key::F10);
    EXPECT_EQ(pricesOf(sample::paint), "150|154; 90|90; 85|85");
    db.call("HX_GrupowaZmianaCenyArtykulow", "cena", 208, sample::administrator, sample::retailPrice, sample::paint, "Brutto");
    EXPECT_EQ(pricesOf(sample::paint), "200|208; 90|90; 85|85");
}

TEST_F(ArticlePrices, PriceInACurrencyFollowsThePurchaseInIt)
{
    db.execute("insert or replace into KURS_WALUTY (SYM_WALUTY, DATA, ID_BANKU, KURS) values ('EUR', {}, 99, 4)", TODAY());
    db.execute("delete from KURS_WALUTY where SYM_WALUTY='EUR' and ID_BANKU<>99");
    change(sample::paint);
    desk.press("Waluta");
    choose("EUR");
    desk.key(Key::F10);
    desk.answer("Proszę wprowadzić cenę netto zakupu w walucie!");
    desk.type("Netto w walucie", "15");
    desk.choose(columnName(sample::wholesalePrice), "Nazwa ceny");
    desk.key(Key::F2);
    desk.pick("Waluta", "EUR");
    desk.press("Obliczaj od ceny zakupu w walucie");
    desk.type("Narzut [%]", "40");
    looksCaredFor("cenawal_artykulu_upd");
    desk.key(Key::F10);
    for (text price : {"300", "30"}) desk.type("Netto w walucie", price);
    EXPECT_EQ(pricesOf(sample::paint), "100|123; 42|51.66; 85|104.55");
    desk.press("Przelicz");
    desk.answer("po aktualnym kursie?", "Tak");
    looksCaredFor("artykul_upd_waluta");
    EXPECT_EQ(pricesOf(sample::paint), "200|246; 42|51.66; 170|209.1");
    desk.press("Waluta");
    desk.type("Cena zakupu netto", "60");
    desk.key(Key::F10);
    EXPECT_EQ(pricesOf(sample::paint), "100|123; 42|51.66; 85|104.55") << "the price in EUR follows no longer";
}

TEST_F(ArticlePrices, AreNeitherSeenNorChangedWithoutTheRights)
{
    db.execute("delete from UPRAWNIENIE where KOD like 'ArtykCen%'");
    db.execute("insert or ignore into UPRAWNIENIE (ID_GRUPY, KOD) select distinct ID_GRUPY, 'EArtyk' from UPRAWNIENIE");
    desk.loginAs(sample::storeman);
    change(sample::paint);
    desk.key(Key::Alt + '2');
    for (text control : {"Cena zakupu netto", "Netto w walucie", "Ustaw domyślną", "Cena promocyjna"})
        EXPECT_FALSE(desk.has(control)) << control;
    looksCaredFor("artykul_upd_bez_cen");
    for (int key : {Key::F2, Key::F4, Key::Ctrl + 'G', Key::Ctrl + 'K'}) {
        desk.key(key);
        EXPECT_EQ(desk.title(), "Edycja artykułu");
    }
    desk.key(Key::F10);
    EXPECT_EQ(valueOf(sample::paint, "ID_CENY_DOM, FLAGA_STANU"), "1|0");
}

TEST_F(ArticlePrices, FirstArticleIsPricedWhereThereAreNoColumnsAndNoCategoriesYet)
{
    for (std::string table : {"CENA_ARTYKULU", "CENA_KATEGORII", "CENA"}) db.execute("delete from " + table);
    db.execute("delete from KATEGORIA_ARTYKULU where ID_MAGAZYNU={}", sample::thirdWarehouse);
    db.execute(
        "insert into KLASYFIKATOR_POLE (KOD_KLAS_GRUPY, NUMER_POLA, NAZWA_POLA, WYMAGANE, CZY_AKTYWNE) values ('Artykul', 9, 'Sezon', 1, 1)");
    desk.run([] { login(sample::administrator, sample::company, sample::thirdWarehouse); });
    desk.open(editPriceColumns);
    for (text name : {"Cennik", "Rabatowa"}) {
        desk.key(Key::Insert);
        desk.type("Nazwa", name);
        if (name == "Rabatowa") desk.pick("Wyliczana z ceny", "Cennik");
        desk.type("Procent", "90");
        looksCaredFor("cena_upd");
        desk.key(Key::F10);
    }
    desk.key(Key::Esc);
    add("Pierwszy");
    desk.key(Key::F10);
    desk.answer("Proszę wprowadzić kategorię artykułu!");
    desk.key(Key::Enter);
    desk.key(Key::Insert);
    desk.type("Nazwa", "Wszystko");
    desk.pick("Cena domyślna", "Cennik");
    desk.type("Wzór indeksu katalogowego", "W###");
    desk.key(Key::F10);
    desk.press("Wybierz");
    desk.key(Key::Alt + '2');
    setPrice("Cennik", "Cena brutto", "123");
    desk.key(Key::F10);
    desk.answer("Pole dodatkowe \"Sezon\" musi być wypełnione!");
    desk.fill("Sezon", "lato");
    desk.key(Key::F10);
    desk.key(Key::F10);
    EXPECT_EQ(valueOf(named("Pierwszy"), "INDEKS_KATALOGOWY, ID_MAGAZYNU, POLE9"), "W001|3|lato");
    EXPECT_EQ(pricesOf(named("Pierwszy")), "100|123; 90|110.7");
}

// Packaging bears no VAT: the customer leaves as much as somebody has typed.
TEST_F(ArticlePrices, OfNewPackagingIsTheDepositThatWasTypedBeforeOrAfterItsKind)
{
    int crates = 0;
    for (text side : {"Cena brutto", "Cena netto"})
        for (bool kindFirst : {true, false}) {
            const std::string name = "Skrzynka " + std::to_string(++crates);
            add(name);
            if (kindFirst) desk.pick("Rodzaj artykułu", "Opakowanie");
            desk.type("Cena zakupu brutto", "15");
            setPrice(columnName(sample::retailPrice), side, "20");
            if (!kindFirst) {
                for (text kind : {"Opakowanie", "Towar"}) desk.pick("Rodzaj artykułu", kind);
                EXPECT_THAT(pricesOf(named("")), testing::StartsWith(side == "Cena brutto" ? "16.26|20;" : "20|24.6;"));
                desk.pick("Rodzaj artykułu", "Opakowanie");
            }
            desk.key(Key::F10);
            desk.answer("Nie wybrano towaru skojarzonego", "Tak");
            desk.answer("Czy na podstawie definicji Opakowania", "Nie");
            EXPECT_THAT(pricesOf(named(name)), testing::StartsWith("20|20;")) << name;
            EXPECT_EQ(valueOf(named(name), "CENA_ZAKUPU_NETTO, CENA_ZAKUPU_BRUTTO"), "15|15");
            desk.key(Key::Esc);
        }
}

TEST_F(ArticlePrices, NewCategoryPricesItsArticlesByItsOwnMarkups)
{
    add("Łopata");
    desk.type("Cena zakupu netto", "20");
    desk.press("Wybierz: Kategoria asortymentowa");
    desk.key(Key::Insert);
    desk.type("Nazwa", "Zima");
    desk.key(Key::F10);
    looksCaredFor("kategoria_artykulow_brw");
    db.execute("insert into CENA (ID_FIRMY, NAZWA, KOLEJNOSC) values (1, 'Sezonowa', 9)");
    desk.key(Key::Ctrl + 'N');
    desk.key(Key::Insert);
    desk.pick("Cena", "Sezonowa");
    desk.type("Narzut na cenę zakupu [%]", "100");
    desk.key(Key::F10);
    looksCaredFor("cena_kategorii_brw");
    desk.key(Key::Esc);
    desk.press("Wybierz");
    desk.answer("Czy zaproponować nowe indeksy", "Nie");
    desk.key(Key::F10);
    desk.answer("Nie określono domyślnej ceny sprzedaży artykułu!", "Tak");
    EXPECT_EQ(pricesOf(named("Łopata")), "29|35.67; 26|31.98; 24|29.52; 40|49.2");
}

TEST_F(ArticlePrices, NewColumnOfACategoryReachesTheArticlesThatItHas)
{
    db.execute("insert into CENA (ID_FIRMY, NAZWA, KOLEJNOSC) values (1, 'Internetowa', 9)");
    desk.open([] { KATEGORIA_ARTYKULOW_BRW(sample::mainWarehouse); });
    desk.choose("Farby i chemia");
    desk.key(Key::Ctrl + 'N');
    desk.key(Key::Insert);
    desk.pick("Cena", "Internetowa");
    desk.type("Narzut na cenę zakupu [%]", "50");
    desk.key(Key::F10);
    EXPECT_EQ(pricesOf(sample::paint), "100|123; 90|110.7; 85|104.55; 90|110.7");
}

TEST_F(ArticlePrices, AreNotDroppedByEscWithoutAQuestion)
{
    change(sample::paint);
    desk.key(Key::Esc);
    desk.key(Key::F2);
    setPrice(columnName(sample::retailPrice), "Cena netto", "150");
    desk.key(Key::Esc);
    desk.answer("Wprowadzone dane nie zostały zapisane.", "Nie");
    desk.key(Key::F10);
    EXPECT_THAT(pricesOf(sample::paint), testing::StartsWith("150|184.5"));
}

TEST_F(ArticlePrices, CancelledChangeLeavesThePricesThatOthersSetMeanwhile)
{
    auto changeElsewhere = [&](ref column, decimal net) {
        db.execute("update CENA_ARTYKULU set CENA_NETTO={}, CENA_BRUTTO=round({} * 1.23, 2) where ID_ARTYKULU={} and ID_CENY={}", net, net,
                   sample::paint, column);
    };
    change(sample::paint);
    desk.type("Cena zakupu netto", "66");
    changeElsewhere(sample::wholesalePrice, 95);
    desk.type("Cena zakupu netto", "72");
    EXPECT_EQ(pricesOf(sample::paint), "120|147.6; 103.64|127.48; 102|125.46");
    setPrice(columnName(sample::retailPrice), "Cena netto", "130");
    changeElsewhere(3, 77);
    desk.key(Key::Esc);
    desk.answer("Wprowadzone dane nie zostały zapisane.", "Tak");
    EXPECT_EQ(pricesOf(sample::paint), "100|123; 95|116.85; 77|94.71");
}

TEST_F(ArticlePrices, FollowATypedPurchasePriceOnceAfterADeliveryMovedThem)
{
    db.execute("update ARTYKUL set AKT_CEN_PRZY_DOSTAWIE=1 where ID_ARTYKULU={}", sample::paint);
    const struct {
        decimal bought;
        text price, vat, typed;
    } cases[] = {{66, "110|135.3;", "23%", "120|147.6;"}, {60, "100|123;", "8%", "120|129.6;"}};
    for (const auto& [bought, price, vat, typed] : cases) {
        change(sample::paint);
        buyPaint(bought);
        EXPECT_THAT(pricesOf(sample::paint), testing::StartsWith(std::string(price)));
        desk.pick("VAT sprzedaży", vat);
        desk.type("Cena zakupu netto", "72");
        EXPECT_THAT(pricesOf(sample::paint), testing::StartsWith(std::string(typed)));
        desk.key(Key::Esc);
        desk.answer("Wprowadzone dane nie zostały zapisane.", "Tak");
        desk.key(Key::Esc);
    }
}

TEST_F(ArticlePrices, ThatADeliveryHasLeftStayWhenAMistypedPurchasePriceIsMended)
{
    db.execute("update ARTYKUL set AKT_CEN_PRZY_DOSTAWIE=1 where ID_ARTYKULU={}", sample::paint);
    for (text price : {"72", "48"}) {
        buyPaint(numberOf(toValue(price)), warehouse::purchasePrices);
        change(sample::paint);
        for (const std::string& typed : {std::string(price) + "0", std::string(price)}) desk.type("Cena zakupu netto", typed);
        desk.key(Key::F10);
        EXPECT_EQ(pricesOf(sample::paint), "100|123; 90|110.7; 85|104.55");
        desk.key(Key::Esc);
    }
    buyPaint(72, warehouse::purchasePrices);
    change(sample::paint);
    buyPaint(78);
    for (text typed : {"780", "78"}) desk.type("Cena zakupu netto", typed);
    desk.key(Key::F10);
    EXPECT_THAT(pricesOf(sample::paint), testing::StartsWith("108.33|133.25;")) << "as a delivery has moved them meanwhile";
    buyPaint(60);
    EXPECT_EQ(pricesOf(sample::paint), "100|123; 90|110.7; 85|104.55") << "the markups by which they were set are still known";
}

TEST_F(ArticlePrices, TypedButNotSavedAreNotMixedWithThoseOfADelivery)
{
    db.execute("update ARTYKUL set AKT_CEN_PRZY_DOSTAWIE=1 where ID_ARTYKULU={}", sample::paint);
    for (bool saved : {false, true}) {
        const ref id = desk.company.open(sample::type::PZ);
        desk.company.add(id, {sample::paint, 1, 66});
        change(sample::paint);
        setPrice(columnName(sample::retailPrice), "Cena netto", "150");
        warehouse::approve(db, id, {.prices = warehouse::allPrices});
        desk.key(saved ? Key::F10 : Key::Esc);
        desk.answer(saved ? "zmienił w międzyczasie:\nDetaliczna" : "Wprowadzone dane nie zostały zapisane.", "Tak");
        EXPECT_EQ(pricesOf(sample::paint), (saved ? "150|184.5" : "110|135.3") + std::string("; 99|121.77; 93.5|115.01"));
        desk.company.remove(id);
        EXPECT_EQ(pricesOf(sample::paint), (saved ? "150|184.5" : "100|123") + std::string("; 90|110.7; 85|104.55"));
    }
}

TEST_F(ArticlePrices, PromotionNeedsItsDaysInOrderAndAPriceOrAPercentage)
{
    change(sample::paint);
    desk.press("Cena promocyjna");
    desk.fill("Cena netto", "70");
    desk.key(Key::F10);
    desk.answer("do kiedy obowiązuje cena promocyjna!");
    desk.fill("Cena netto", "0");
    desk.type("Data od", "20.06.2024");
    desk.type("Data do", "10.06.2024");
    desk.key(Key::F10);
    desk.answer("Niepoprawny zakres dat");
    desk.type("Data od", "01.06.2024");
    desk.key(Key::F10);
    desk.answer("nie mogą być równe 0!");
    desk.fill("Cena netto", "80");
    desk.key(Key::F10);
    EXPECT_EQ(valueOf(sample::paint, "CENA_PROMOCJI_N, CENA_PROMOCJI_B, PROMOCJA_DO-PROMOCJA_OD"), "80|98.4|9");
}

TEST_F(ArticlePrices, ThatWereOnlyLookedAtOrGivenUpKeepTheMarkupByWhichTheyWereSet)
{
    db.execute("update ARTYKUL set AKT_CEN_PRZY_DOSTAWIE=1 where ID_ARTYKULU={}", sample::paint);
    buyPaint(30, warehouse::purchasePrices);
    change(sample::paint);
    desk.type("Cena zakupu netto", "90");
    EXPECT_THAT(pricesOf(sample::paint), testing::StartsWith("150|184.5;"));
    desk.key(Key::Esc);
    desk.answer("Wprowadzone dane nie zostały zapisane.", "Tak");
    change(sample::paint);
    setPrice(columnName(sample::retailPrice), "Uwagi", "bez zmian");
    desk.key(Key::F10);
    buyPaint(60);
    EXPECT_THAT(pricesOf(sample::paint), testing::StartsWith("100|123;"));
}

// 600 was a slip, whose sale price is mended first.
TEST_F(ArticlePrices, TypedBelowAMistypedPurchaseFollowTheNextOnes)
{
    db.execute("update ARTYKUL set AKT_CEN_PRZY_DOSTAWIE=1 where ID_ARTYKULU={}", sample::paint);
    buyPaint(600);
    change(sample::paint);
    setPrice(columnName(sample::retailPrice), "Cena netto", "100");
    desk.type("Cena zakupu netto", "60");
    EXPECT_EQ(pricesOf(sample::paint), "100|123; 90|110.7; 85|104.55");
    desk.key(Key::Esc);
    desk.answer("Wprowadzone dane nie zostały zapisane.", "Tak");
    change(sample::paint);
    setPrice(columnName(sample::retailPrice), "Cena netto", "100");
    desk.key(Key::F10);
    desk.company.remove(db.value<ref>("select max(ID_DOK_MAGAZYNOWEGO) from DOKUMENT_MAGAZYNOWY"));
    EXPECT_THAT(pricesOf(sample::paint), testing::StartsWith("100|123;"));
    buyPaint(120);
    EXPECT_THAT(pricesOf(sample::paint), testing::StartsWith("200|246;"));
}

TEST_F(ArticlePrices, TypedBeforeThePurchasePriceHaveNoMarkupOfTheirCategory)
{
    add("Wiadro");
    setPrice(columnName(sample::retailPrice), "Cena netto", "18");
    for (text price : {"100", "10"}) desk.type("Cena zakupu netto", price);
    desk.key(Key::F10);
    buy(named("Wiadro"), 12);
    EXPECT_THAT(pricesOf(named("Wiadro")), testing::StartsWith("21.6|26.57;"));
}

TEST_F(ArticlePrices, ThatFollowADeliveryKeepToTheMarginScheme)
{
    db.execute("update ARTYKUL set MARZOWY=1, AKT_CEN_PRZY_DOSTAWIE=1, CENA_ZAKUPU_NETTO=60 where ID_ARTYKULU={}", sample::paint);
    db.execute("update CENA_ARTYKULU set CENA_NETTO=100, AKT_CEN_PRZY_DOSTAWIE=1 where ID_ARTYKULU={}", sample::paint);
    buyPaint(120);
    EXPECT_THAT(pricesOf(sample::paint), testing::StartsWith("227.6|246;")) << "23 % of what exceeds the 147.60 paid";
}

TEST_F(ArticlePrices, SetBeforeThePurchasePriceStay)
{
    db.execute("update CENA_KATEGORII set NARZUT=45");
    db.execute("update ARTYKUL set CENA_ZAKUPU_NETTO=0, CENA_ZAKUPU_BRUTTO=0 where ID_ARTYKULU={}", sample::transport);
    change(sample::transport);
    const std::string before = pricesOf(sample::transport);
    for (text price : {"50", "0,01", "60"}) desk.type("Cena zakupu netto", price);
    desk.key(Key::F10);
    EXPECT_THAT(before, testing::StartsWith("150|184.5;"));
    EXPECT_THAT(pricesOf(sample::transport), testing::StartsWith("150|184.5;"));
}

TEST_F(ArticlePrices, OfAContractorFollowTheMarginScheme)
{
    db.execute("insert into CENNIK_KONTRAHENTA (ID_KONTRAHENTA, ID_ARTYKULU, TRYB, CENA_NETTO, CENA_BRUTTO) values ({}, {}, 2, 90, 110.7)",
               sample::customer, sample::paint);
    db.execute("update ARTYKUL set MARZOWY=1 where ID_ARTYKULU={}", sample::paint);
    EXPECT_EQ(show("select CENA_NETTO, CENA_BRUTTO from CENNIK_KONTRAHENTA where ID_ARTYKULU={}", sample::paint), "90|93.73");
}

TEST_F(ArticlePrices, AreNotLostToACategoryWithoutThemUnasked)
{
    addCategoryWithoutWholesale();
    const std::string before = pricesOf(sample::paint);
    change(sample::paint);
    pick("Kategoria asortymentowa", "Bez hurtu");
    desk.answer("nie ma cen: " + columnName(2), "Nie");
    EXPECT_EQ(pricesOf(sample::paint), before);
    pick("Kategoria asortymentowa", "Bez hurtu");
    desk.answer("nie ma cen: " + columnName(2), "Tak");
    desk.answer("Czy zaproponować nowe indeksy", "Nie");
    EXPECT_EQ(pricesOf(sample::paint), "100|123");
}

TEST_F(ArticlePrices, OfANewCategoryAreThoseThatFollowThePurchasePriceFromThenOn)
{
    addCategoryWithoutWholesale();
    change(sample::paint);
    desk.type("Cena zakupu netto", "72");
    for (text category : {"Bez hurtu", "Farby i chemia"}) {
        pick("Kategoria asortymentowa", category);
        while (!desk.question().empty()) desk.answer("", "Tak");
    }
    EXPECT_EQ(pricesOf(sample::paint), "120|147.6; 93.6|115.13; 86.4|106.27");
    desk.type("Cena zakupu netto", "75");
    EXPECT_EQ(pricesOf(sample::paint), "125|153.75; 97.5|119.93; 90|110.7");
}

}
