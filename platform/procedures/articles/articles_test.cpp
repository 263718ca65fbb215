#include "platform/engine/programs.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/sessions/unsaved.hpp"
#include "platform/testing/fixture.hpp"
#include <gmock/gmock.h>

namespace {

using namespace sample;
using testing::HasSubstr;

struct ArticleRegister : testing::Test {
    std::string of(const std::string& columns, ref article, const std::string& table = "ARTYKUL")
    {
        std::string shown;
        for (const auto& row : db.query("select " + columns + " from " + table + " where ID_ARTYKULU={}", article).rows)
            for (const Value& value : row) shown += (shown.empty() ? "" : " ") + textOf(value);
        return shown;
    }
    void mark(std::initializer_list<ref> ids, int kind = 102)
    {
        for (ref id : ids) db.execute("insert into ZAZNACZONE (UZYCIE, ID, ID2, ID_SESJI) values ({}, {}, 0, {})", kind, id, administrator);
    }
    template <class... V> std::string refusal(text procedure, const V&... arguments)
    {
        try {
            db.call(procedure, arguments...);
        } catch (const Refusal& refused) {
            return refused.what();
        }
        return "";
    }
    ref copyOf(ref article, bool goods = false) { return db.value<ref>("call HX_PowielArtykul(1, {}, {}, {})", storeman, article, goods); }
    Company firm;
    Server& db = firm.db;
};

TEST_F(ArticleRegister, ALockKeepsOthersFromChangingDeletingAndUnlocking)
{
    ref article = firm.article("Kielnia");
    db.call("HX_KartotekaSemaforUstaw", "artykul", article, storeman, 2);
    EXPECT_THAT(refusal("HX_KartotekaSemaforUstaw", "artykul", article, administrator, 2), HasSubstr("(Lock)"));
    EXPECT_THAT(refusal("HX_KartotekaZapisSkasuj", "artykul", article, administrator), HasSubstr("(Lock)"));
    EXPECT_THAT(refusal("HX_GenerujKodKreskowy", company, mainWarehouse, article, 0, administrator), HasSubstr("(Lock)"));
    EXPECT_THAT(refusal("HX_KasujKodKreskowy", mainWarehouse, article, 0, 0), HasSubstr("(Lock)"));
    db.call("HX_KartotekaSemaforPoloz", "artykul", article, administrator);
    EXPECT_EQ(of("SEMAFOR, FLAGA_STANU", article), "2 2");
    EXPECT_EQ(refusal("HX_KartotekaZapisSkasuj", "artykul", article, storeman), "");
}

TEST_F(ArticleRegister, ATransmissionAsksAgainForAnArticleThatIsGone)
{
    const ref article = firm.article("Kielnia");
    db.execute("insert into BUFOR (ID_BUFORA, ID_FIRMY, STAN_BUFORA) values (90, 1, 2)");
    db.execute("insert into BUFOR_POZYCJA (ID_BUFORA, ID_ARTYKULU, ILOSC, DO_ROZLICZENIA) values (90, {}, 5, 5)", article);
    db.call("HX_KartotekaZapisSkasuj", "artykul", article, administrator);
    EXPECT_THAT(inconsistencies(db), testing::IsEmpty());
    EXPECT_EQ(of("DO_ROZLICZENIA", 0, "BUFOR_POZYCJA"), "5");
}

TEST_F(ArticleRegister, ACopyHasItsOwnUnitsAndPricesAndLeavesNothingWhenDeleted)
{
    auto counts = [&] {
        std::string all;
        for (std::string table : {"ARTYKUL", "JEDNOSTKA", "CENA_ARTYKULU", "ZAMIENNIK", "KOD_KRESKOWY"})
            all += db.value<std::string>("select count(*) from " + table) + " ";
        return all;
    };
    db.execute("update ARTYKUL set ID_JEDNOSTKI_SPRZ=(select ID_JEDNOSTKI from JEDNOSTKA where ID_ARTYKULU=2) where ID_ARTYKULU=2");
    std::string before = counts();
    ref made = copyOf(screws);
    EXPECT_EQ(of("NAZWA, STAN, FLAGA_STANU, KOD_KRESKOWY || INDEKS_KATALOGOWY = ''", made), "Wkręt do drewna 4x40 0 1 1");
    EXPECT_EQ(of("ID_JEDNOSTKI_SPRZ", made), of("ID_JEDNOSTKI", made, "JEDNOSTKA"));
    EXPECT_EQ(of("CENA_NETTO", made, "CENA_ARTYKULU"), of("CENA_NETTO", screws, "CENA_ARTYKULU"));

    db.execute("insert into ZAMIENNIK (ID_ARTYKULU, ID_ZAMIENNIKA) values ({}, {})", cement, made);
    db.call("HX_KartotekaZapisSkasuj", "artykul", made, storeman);
    EXPECT_EQ(counts(), before);
}

TEST_F(ArticleRegister, PackagingIsSoldAsTaxedGoodsAtAPrice)
{
    db.execute("update ARTYKUL set VAT_SPRZEDAZY='ZW', VAT_ZAKUPU='ZW', CENA_ZAKUPU_BRUTTO=CENA_ZAKUPU_NETTO where ID_ARTYKULU={}", pallet);
    db.execute("update CENA_ARTYKULU set CENA_NETTO=0, CENA_BRUTTO=0 where ID_ARTYKULU={}", pallet);
    db.execute("update CENA_KATEGORII set NARZUT=50");
    const ref goods = copyOf(pallet, true);
    EXPECT_EQ(of("VAT_SPRZEDAZY, VAT_ZAKUPU, CENA_ZAKUPU_NETTO, CENA_ZAKUPU_BRUTTO", goods), "23 23 30 36.9");
    EXPECT_THAT(of("CENA_NETTO, CENA_BRUTTO", goods, "CENA_ARTYKULU"), testing::StartsWith("45 55.35"));
}

TEST_F(ArticleRegister, AnOrderedArticleStays)
{
    ref article = firm.article("Kielnia");
    firm.order({{article, 1}}, supplier);
    EXPECT_THAT(refusal("HX_KartotekaZapisSkasuj", "artykul", article, administrator), HasSubstr("występuje na dokumentach"));
}

TEST_F(ArticleRegister, GoodsOfAPackagingAreFreeAndHaveAnIndexOfTheirOwn)
{
    ref goods = copyOf(pallet, true);
    EXPECT_EQ(of("ID_OPAKOWANIA_REF", pallet), std::to_string(goods));
    EXPECT_EQ(of("RODZAJ, FLAGA_STANU, SEMAFOR is null", goods), "Towar 0 1");
    EXPECT_EQ(db.value<int>("select count(*) from ARTYKUL where INDEKS_KATALOGOWY={}", of("INDEKS_KATALOGOWY", goods)), 1);
}

TEST_F(ArticleRegister, ANewCategoryBringsItsPriceColumnsAndIndexes)
{
    db.execute("insert into KATEGORIA_ARTYKULU (ID_KATEGORII, ID_MAGAZYNU, NAZWA, MASKA_I_KATALOG) values (90, 1, 'Nowa', 'N-##')");
    db.execute("insert into CENA_KATEGORII (ID_KATEGORII, ID_CENY, NARZUT) values (90, {}, 50)", wholesalePrice);
    db.execute("delete from CENA_ARTYKULU where ID_ARTYKULU={} and ID_CENY={}", paint, wholesalePrice);
    db.execute("update ARTYKUL set INDEKS_KATALOGOWY='N-01' where ID_ARTYKULU={}", bricks);
    mark({cement, paint});
    db.call("HX_ZmienKategorie", mainWarehouse, screws, 90, administrator, 102, 1, Company::today());
    EXPECT_EQ(of("ID_KATEGORII, INDEKS_KATALOGOWY", cement), "90 N-02");
    EXPECT_EQ(of("INDEKS_KATALOGOWY, ID_CENY_DOM", paint), "N-03 2");
    EXPECT_EQ(of("CENA_NETTO, CENA_BRUTTO", paint, "CENA_ARTYKULU"), "90 110.7");
    EXPECT_NE(of("ID_KATEGORII", screws), "90");
}

TEST_F(ArticleRegister, OnlyABranchWithBranchesBelowIsQuestioned)
{
    auto branch = [&](text name) { return db.value<ref>("select ID_KATEGORII_TREE from KATEGORIA_ARTYKULU_TREE where NAZWA={}", name); };
    EXPECT_THAT(refusal("HX_KontrolaKatTree", company, branch("Budowa")), testing::EndsWith("?"));
    EXPECT_THAT(refusal("HX_KontrolaKatTree", company, 999), testing::EndsWith("!"));
    EXPECT_EQ(refusal("HX_KontrolaKatTree", company, branch("Ocieplenia")), "");
    db.call("HX_TreeZmienKategorie", mainWarehouse, paint, branch("Ocieplenia"), administrator, 0);
    EXPECT_EQ(of("ID_KATEGORII_TREE", paint), std::to_string(branch("Ocieplenia")));
}

TEST_F(ArticleRegister, BarcodesGoOnlyToArticlesWithoutOneAndSkipThoseInUse)
{
    db.execute("delete from NUMERACJA where RODZAJ=8");
    db.execute("insert into KOD_KRESKOWY (KOD_KRESKOWY, ID_MAGAZYNU, ID_ARTYKULU) values ('5900000000015', 1, {})", bricks);
    db.call("HX_KasujKodKreskowy", mainWarehouse, screws, 0, 0);
    mark({cement, screws});
    db.call("HX_GenerujKodKreskowy", company, 0, 0, 102, administrator);
    EXPECT_EQ(of("KOD_KRESKOWY", cement), cementBarcode);
    EXPECT_EQ(of("KOD_KRESKOWY", screws) + " " + of("KOD_KRESKOWY", screws, "KOD_KRESKOWY"), "5900000000022 5900000000022");

    db.call("HX_KasujKodKreskowy", mainWarehouse, cement, 0, 0);
    mark({firm.positions(firm.receipt({{cement}}))[0]}, 11);
    db.call("HX_GenerujKodKreskowy", company, 0, 0, 11, administrator);
    EXPECT_EQ(of("KOD_KRESKOWY", cement), "5900000000039");

    const ref elsewhere = firm.article("Inny", "Towar", secondWarehouse);
    db.call("HX_GenerujKodKreskowy", company, secondWarehouse, elsewhere, 0, administrator);
    mark({cement, elsewhere});
    db.call("HX_KasujKodKreskowy", mainWarehouse, 0, 102, administrator);
    EXPECT_EQ(of("KOD_KRESKOWY", cement) + of("KOD_KRESKOWY", elsewhere), "");
}

TEST_F(ArticleRegister, ChangeOfVatRecomputesTheSideThatWasNamed)
{
    for (auto [side, prices] : {std::pair{"Brutto", "100 123"}, {"Netto", "99.19 122"}}) {
        db.execute("update ARTYKUL set VAT_SPRZEDAZY='22', VAT_ZAKUPU='22' where ID_ARTYKULU={}", paint);
        db.execute("update CENA_ARTYKULU set CENA_NETTO=100, CENA_BRUTTO=122");
        db.call("HX_ZmienVAT", company, "22", "23", side);
        EXPECT_EQ(of("max(CENA_NETTO), max(CENA_BRUTTO)", paint, "CENA_ARTYKULU"), prices);
        EXPECT_EQ(of("VAT_SPRZEDAZY, VAT_ZAKUPU", paint), "23 23");
        EXPECT_EQ(of("max(CENA_NETTO), max(CENA_BRUTTO)", cement, "CENA_ARTYKULU"), "100 122");
    }
}

TEST_F(ArticleRegister, EveryPriceFollowsAChangeOfVat)
{
    constexpr text set = "update ARTYKUL set VAT_SPRZEDAZY = {}, MARZOWY = {}, CENA_ZAKUPU_BRUTTO = 60 where ID_ARTYKULU = {}";
    const auto inLists = [&] {
        std::string prices;
        for (std::string list : {"CENNIK_KONTRAHENTA", "CENNIK_INDYWIDUALNY"}) prices += of("CENA_NETTO, CENA_BRUTTO", paint, list) + " ";
        return prices;
    };
    for (auto [onMargin, before, after, own] :
         {std::tuple{0, 123, "100 108 100 108 ", "100 108"}, {1, 109.2, "100 103.2 100 103.2 ", "100 103.2"}})
        for (bool company : {false, true}) {
            db.execute(set, "23", onMargin, paint);
            db.execute("delete from CENNIK_KONTRAHENTA");
            db.execute("delete from CENNIK_INDYWIDUALNY");
            db.execute(
                "insert into CENNIK_KONTRAHENTA (ID_KONTRAHENTA, ID_ARTYKULU, TRYB, CENA_NETTO, CENA_BRUTTO) values ({}, {}, 2, 100, {})",
                customer, paint, before);
            db.execute("insert into CENNIK_INDYWIDUALNY (ID_GRUPY, ID_ARTYKULU, TRYB, CENA_NETTO, CENA_BRUTTO) values (2, {}, 2, 100, {})",
                       paint, before);
            db.execute("update CENA_ARTYKULU set CENA_NETTO=100, CENA_BRUTTO={}", before);
            if (company) db.call("HX_ZmienVAT", sample::company, "23", "8", "Brutto");
            else db.execute(set, "8", onMargin, paint);
            EXPECT_EQ(inLists(), after) << company;
            if (!company) continue;  // the form changes the article's own prices while it is open
            EXPECT_EQ(of("max(CENA_NETTO), max(CENA_BRUTTO)", paint, "CENA_ARTYKULU"), own);
        }
}

TEST_F(ArticleRegister, PurchasePricesFollowTheLastDeliveryOrTheDefinition)
{
    ref product = firm.article("Zestaw", "Produkt");
    db.execute("insert into PRODUKT_WARIANT (ID_WARIANTU, ID_ARTYKULU, DOMYSLNY, ILOSC_PROD) values (90, {}, 1, 2)", product);
    db.execute("insert into DEFINICJA_PRODUKTU (ID_ARTYKULU, ID_WARIANTU, ID_SKLADNIKA, ILOSC) values ({}, 90, {}, 3), ({}, 90, {}, 1)",
               product, cement, product, paint);
    db.execute("update ARTYKUL set CENA_ZAKUPU_NETTO=1 where ID_ARTYKULU={}", cement);
    mark({cement, soldOut, product});
    db.call("HX_AktualizujCeneZOstatniejDostawy", administrator, 102);
    db.call("HX_PrzeliczCeneProduktu", 102, administrator);
    EXPECT_EQ(of("CENA_ZAKUPU_NETTO", cement) + " " + of("CENA_ZAKUPU_NETTO", soldOut), "14 80");
    EXPECT_EQ(of("CENA_ZAKUPU_NETTO, CENA_ZAKUPU_BRUTTO", product), "51 62.73");

    // The outer one is older than its component, and both are marked.
    const ref inner = firm.article("Podzestaw", "Produkt");
    db.execute("insert into PRODUKT_WARIANT (ID_WARIANTU, ID_ARTYKULU, DOMYSLNY, ILOSC_PROD) values (91, {}, 1, 1)", inner);
    db.execute("insert into DEFINICJA_PRODUKTU (ID_ARTYKULU, ID_WARIANTU, ID_SKLADNIKA, ILOSC) values ({}, 91, {}, 1), ({}, 90, {}, 2)",
               inner, paint, product, inner);
    mark({inner});
    db.call("HX_PrzeliczCeneProduktu", 102, administrator);
    EXPECT_EQ(of("CENA_ZAKUPU_NETTO", inner) + " " + of("CENA_ZAKUPU_NETTO", product), "60 111");
}

TEST_F(ArticleRegister, TwinsShareTheirDescriptionOnlyWhenTheCompanyWantsIt)
{
    firm.transfer({{cement, 5}});
    auto twin =
        db.value<ref>("select ID_ARTYKULU from ARTYKUL where ID_MAGAZYNU=2 and INDEKS_KATALOGOWY={}", of("INDEKS_KATALOGOWY", cement));
    std::string stock = of("STAN", twin);
    db.execute("update ARTYKUL set ZABLOKOWANY=1 where ID_ARTYKULU={}", cement);
    db.execute("update MAGAZYN set WYROZNIK_SYNCHRONIZACJI='A'");
    mark({cement});
    db.call("HX_SynchroArtykuly", company, mainWarehouse, administrator, 102);
    EXPECT_EQ(of("ZABLOKOWANY", twin), "0");
    db.execute("insert or replace into PARAMETR_KONFIGURACJI (ZAKRES, ID_FIRMY, ID_UZYTKOWNIKA, KLUCZ, WARTOSC)"
               " values ('s', 1, 0, 'SynchroArt', 'Wspólne')");
    db.call("HX_SynchroArtykuly", company, mainWarehouse, administrator, 102);
    EXPECT_EQ(of("ZABLOKOWANY, STAN", twin), "1 " + stock);
    db.execute("update ARTYKUL set ZABLOKOWANY=0 where ID_ARTYKULU={}", twin);
    db.execute("update ZAZNACZONE set ID={} where UZYCIE=102", twin);
    db.call("HX_SynchroArtykuly", company, mainWarehouse, administrator, 102);
    EXPECT_EQ(of("ZABLOKOWANY", cement), "0") << "the marks may lie in another warehouse than the user works in";
    db.execute("update ARTYKUL set ZABLOKOWANY=1 where ID_ARTYKULU={}", cement);
    mark({cement});
    db.call("HX_SynchroArtykuly", company, mainWarehouse, administrator, 102);
    EXPECT_EQ(of("ZABLOKOWANY", cement) + of("ZABLOKOWANY", twin), "11") << "that of the user's warehouse counts";
    db.execute("delete from ZAZNACZONE where UZYCIE=102 and ID<>{}", twin);
    db.execute("update ZAZNACZONE set ID={} where UZYCIE=102", cement);

    db.execute("update ARTYKUL set PLU=case ID_ARTYKULU when {} then 7 when {} then 42 end where ID_ARTYKULU in ({}, {})", twin, cement,
               twin, cement);
    db.execute("update ARTYKUL set PLU=42 where ID_ARTYKULU={}", firm.article("Inny", "Towar", secondWarehouse));
    db.call("HX_SynchroArtykuly", company, mainWarehouse, administrator, 102);
    EXPECT_EQ(of("PLU", twin), "7") << "the other's number is taken there";

    // Its own prices come under the VAT that it now shares, unless they agree with that already.
    db.execute("update CENA_ARTYKULU set CENA_NETTO=81.28, CENA_BRUTTO=99.98 where ID_ARTYKULU={}", twin);
    db.execute("update ARTYKUL set VAT_ZAKUPU='8' where ID_ARTYKULU={}", cement);
    db.call("HX_SynchroArtykuly", company, mainWarehouse, administrator, 102);
    EXPECT_THAT(of("CENA_NETTO, CENA_BRUTTO", twin, "CENA_ARTYKULU"), testing::StartsWith("81.28 99.98"));
    db.execute("update ARTYKUL set CENA_ZAKUPU_NETTO=10, CENA_ZAKUPU_BRUTTO=12.3, CENA_PROMOCJI_N=20, CENA_PROMOCJI_B=24.6"
               " where ID_ARTYKULU={}",
               twin);
    db.execute("update ARTYKUL set VAT_SPRZEDAZY='8' where ID_ARTYKULU={}", cement);
    db.call("HX_SynchroArtykuly", company, mainWarehouse, administrator, 102);
    EXPECT_EQ(of("CENA_ZAKUPU_NETTO, CENA_ZAKUPU_BRUTTO, CENA_PROMOCJI_N, CENA_PROMOCJI_B", twin), "10 10.8 20 21.6");
}

TEST_F(ArticleRegister, NewIndexesReachTheTwins)
{
    firm.transfer({{cement, 5}});
    db.execute("update MAGAZYN set WYROZNIK_SYNCHRONIZACJI='A'");
    db.execute("insert or replace into PARAMETR_KONFIGURACJI (ZAKRES, ID_FIRMY, ID_UZYTKOWNIKA, KLUCZ, WARTOSC)"
               " values ('s', 1, 0, 'SynchroArt', 'Wspólne')");
    db.execute("insert into KATEGORIA_ARTYKULU (ID_KATEGORII, ID_MAGAZYNU, NAZWA, MASKA_I_KATALOG) values (90, 1, 'Nowa', 'N-##')");
    db.execute("insert into ARTYKUL_BLOB (INDEKS_KATALOGOWY) values ({})", of("INDEKS_KATALOGOWY", cement));
    db.call("HX_ZmienKategorie", mainWarehouse, cement, 90, administrator, 0, 1, Company::today());
    EXPECT_EQ(db.value<int>("select count(*) from ARTYKUL where INDEKS_KATALOGOWY='N-01'"), 2);
    EXPECT_EQ(db.value<int>("select count(*) from ARTYKUL_BLOB where INDEKS_KATALOGOWY='N-01'"), 1);
}

TEST_F(ArticleRegister, ImportedCategoriesTakeNoArticleOffTheBranchThatSomebodyChose)
{
    db.call("HX_TreeDodajGalaz", company, mainWarehouse, "Własna", "", 0);
    const auto own = db.value<ref>("select ID_KATEGORII_TREE from KATEGORIA_ARTYKULU_TREE where NAZWA='Własna'");
    db.execute("update ARTYKUL set ID_KATEGORII_TREE=iif(ID_ARTYKULU={}, {}, null)", cement, own);
    db.execute("update KATEGORIA_ARTYKULU set NAZWA=NAZWA || ' 2'");
    db.call("HX_TreeImportujKategorie", mainWarehouse, administrator);
    EXPECT_EQ(of("ID_KATEGORII_TREE", cement), std::to_string(own));
    EXPECT_EQ(of("ID_KATEGORII_TREE is null", paint), "0");
}

TEST_F(ArticleRegister, WhatADeadFormHasStoredGoesAndWhatOthersHaveStoredStays)
{
    const auto everything = [&] {
        return of("NAZWA, PRZELICZNIK", paint, "JEDNOSTKA") + "; " + of("KOD_KRESKOWY, ID_JEDNOSTKI, DOM_ILOSC", paint, "KOD_KRESKOWY")
               + "; " + of("NAZWA", paint, "PRODUKT_WARIANT") + "; " + of("ILOSC", paint, "DEFINICJA_PRODUKTU") + "; "
               + of("KOD_KRESKOWY, ID_JEDNOSTKI_SPRZ", paint);
    };
    db.execute("insert into JEDNOSTKA (ID_JEDNOSTKI, ID_ARTYKULU, NAZWA, SKROT, PRZELICZNIK) values (901, {}, '007', 'kr', 12)", paint);
    db.execute("update KOD_KRESKOWY set ID_JEDNOSTKI = 901 where ID_ARTYKULU = {}", paint);
    db.execute("update ARTYKUL set ID_JEDNOSTKI_SPRZ = 901 where ID_ARTYKULU = {}", paint);
    db.execute("insert into PRODUKT_WARIANT (ID_WARIANTU, ID_ARTYKULU, NAZWA) values (902, {}, 'A')", paint);
    db.execute("insert into DEFINICJA_PRODUKTU (ID_ARTYKULU, ID_WARIANTU, ID_SKLADNIKA, ILOSC) values ({}, 902, {}, 1.5)", paint, cement);
    const std::string before = everything();

    db.call("HX_KartotekaSemaforUstaw", "artykul", paint, administrator, 2);
    {
        const UnsavedForm form("ARTYKUL", paint);
        db.execute("update CENA_ARTYKULU set CENA_NETTO = 7 where ID_ARTYKULU = {}", paint);
        db.execute("delete from CENA_ARTYKULU where ID_ARTYKULU = {} and ID_CENY = 3", paint);
        db.execute("delete from JEDNOSTKA where ID_ARTYKULU = {}", paint);
        db.execute("insert into JEDNOSTKA (ID_ARTYKULU, SKROT) values ({}, 'new')", paint);
        db.execute("update KOD_KRESKOWY set KOD_KRESKOWY = '1' where ID_ARTYKULU = {}", paint);
        db.execute("delete from DEFINICJA_PRODUKTU where ID_ARTYKULU = {}", paint);
        db.execute("delete from PRODUKT_WARIANT where ID_ARTYKULU = {}", paint);
    }
    db.execute("update CENA_ARTYKULU set CENA_NETTO = 8 where ID_ARTYKULU = {} and ID_CENY = 2", paint);
    EXPECT_NE(everything(), before);
    db.call("HX_RozpocznijPrace", administrator);
    EXPECT_EQ(everything(), before);
    EXPECT_EQ(of("CENA_NETTO", paint, "CENA_ARTYKULU"), "100 8 85");
    EXPECT_THAT(inconsistencies(db), testing::IsEmpty());
}

TEST_F(ArticleRegister, EverybodyGoesOnByWhatWasSavedWhileItsFormIsOpen)
{
    db.execute("insert into CENNIK_KONTRAHENTA (ID_KONTRAHENTA, ID_ARTYKULU, TRYB, CENA_NETTO) values ({}, {}, 2, 19)", customer, cement);
    const ref issue = firm.open(type::WZ), transfer = firm.open(type::MW, {.target = thirdWarehouse}), order = firm.order({{cement}});
    firm.add(issue, {cement});
    firm.add(transfer, {cement});
    const std::string priced = "select CENA_NETTO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = " + sqlText("{}", issue);
    const auto copy = [&] { return db.value<ref>("call HX_PowielArtykul(1, {}, {}, 0)", storeman, cement); };
    const auto terms = [&](ref article) {
        return of("CENA_NETTO", article, "CENA_ARTYKULU") + "/" + of("SKROT", article, "JEDNOSTKA") + "/"
               + of("KOD_KRESKOWY", article, "KOD_KRESKOWY");
    };
    db.execute("insert into JEDNOSTKA (ID_FIRMY, ID_ARTYKULU, SKROT, PRZELICZNIK) values ({}, {}, 'pal', 40)", company, cement);
    db.execute("update ARTYKUL set ID_JEDNOSTKI_SPRZ = {} where ID_ARTYKULU = {}", db.lastId(), cement);
    const std::string saved = terms(cement);
    {
        const UnsavedForm form("ARTYKUL", cement);
        db.execute("update CENA_ARTYKULU set CENA_NETTO = 2 where ID_ARTYKULU = {}", cement);
        db.execute("delete from JEDNOSTKA where ID_ARTYKULU = {}", cement);
        db.execute("update ARTYKUL set ID_JEDNOSTKI_SPRZ = null where ID_ARTYKULU = {}", cement);
        db.execute("delete from KOD_KRESKOWY where ID_ARTYKULU = {}", cement);
        EXPECT_EQ(db.value<decimal>("select HX_Func_CenaNettoArtykulu({}, {})", cement, retailPrice), 2) << "the form finds its own price";
    }
    {
        const UnsavedForm form("KONTRAHENT", customer);
        db.execute("delete from CENNIK_KONTRAHENTA where ID_KONTRAHENTA = {}", customer);
    }
    db.call("WU_UstawCenyAktualneDM_DH", issue, administrator, 1, 0, customer);
    db.call("WU_UstawCenyAktualne", order, administrator, 233);
    const std::string byCode = "select KOD_KRESKOWY from " + savedRows("KOD_KRESKOWY") + " where ID_MAGAZYNU = 1 order by KOD_KRESKOWY";
    EXPECT_THAT(shown(db.query(byCode)), HasSubstr(std::string(cementBarcode)));
    EXPECT_THAT(shown(db.query("explain query plan " + byCode)), testing::Not(HasSubstr("SCAN"))) << "the index gives the order";
    EXPECT_EQ(shown(db.query(priced)), "19");
    EXPECT_EQ(shown(db.query("select CENA_NETTO from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = {}", order)), "19");
    EXPECT_EQ(prices::portionOf(db, cement, TradeSide::sale, Quantity::inUsualUnits(1), company).storageUnits, 40)
        << "a pallet, as it was saved";
    const ref made = copy();
    EXPECT_EQ(terms(made), saved.substr(0, saved.rfind('/')) + "/");
    EXPECT_EQ(shown(db.query(
                  "select SKROT from JEDNOSTKA where ID_JEDNOSTKI = (select ID_JEDNOSTKI_SPRZ from ARTYKUL where ID_ARTYKULU = {})", made)),
              "pal");
    firm.approve(transfer);
    EXPECT_EQ(terms(db.value<ref>("select max(ID_ARTYKULU) from ARTYKUL where ID_MAGAZYNU = {}", thirdWarehouse)), saved);
    db.call("HX_CofnijNiezapisane", "KONTRAHENT", customer);
    db.call("HX_CofnijNiezapisane", "ARTYKUL", cement);
    EXPECT_EQ(terms(cement), saved);
}

}
