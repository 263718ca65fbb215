#include "kontrahent/articlecriterion.hpp"
#include "kontrahent/articles.hpp"
#include "kontrahent/dictionaries/articlecriteria.hpp"
#include "kontrahent/dictionaries/tradedwith.hpp"
#include "platform/desk/desk.hpp"
#include "platform/services/marks.hpp"
#include "platform/tables/globals.hpp"
#include "platform/testing/random/work.hpp"
#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {

struct Case {
    std::string criteria;  // "FIELD=value;FIELD=value"
    std::string found;     // among the articles 1 to 9
};
constexpr auto everyArticle = "123456789";

struct ArticleCondition : testing::Test {
    ~ArticleCondition() noexcept override {}
    static void set(text criteria)
    {
        USTAWFA("");
        for (const std::string& pair : split(criteria, ';')) {
            Field field = Record(FA).field(pair.substr(0, pair.find('=')));
            ASSERT_TRUE(field) << pair;
            field.set(pair.substr(pair.find('=') + 1));
        }
    }
    std::string found()
    {
        std::string condition = BUDUJFILTRARTYKULU(), ids;
        for (auto [id] : db.select<std::string>("select ID_ARTYKULU from ARTYKUL A where ID_ARTYKULU<10"
                                                + (condition.empty() ? "" : " and " + condition) + " order by 1"))
            ids += id;
        return ids;
    }
    void expect(const std::vector<Case>& cases)
    {
        for (const Case& c : cases) {
            set(c.criteria);
            EXPECT_EQ(found(), c.found) << c.criteria << "\n" << BUDUJFILTRARTYKULU();
        }
    }
    void give(text ids, text values) { db.execute(fmt::format("update ARTYKUL set {} where ID_ARTYKULU in ({})", values, ids)); }
    void giveAll(text values) { give("1,2,3,4,5,6,7,8,9", values); }
    Desk desk;
    Server& db = desk.company.db;
};

TEST_F(ArticleCondition, IsEmptyWithoutCriteriaAndJoinsThemByAnd)
{
    EXPECT_TRUE(FA.RODZAJ.blank());
    EXPECT_EQ(BUDUJFILTRARTYKULU(), "");
    USTAWFA("");
    EXPECT_EQ(BUDUJFILTRARTYKULU(), "");
    set("NAZWA=AB;RODZAJ=Towar");
    EXPECT_EQ(BUDUJFILTRARTYKULU(), "A.NAZWA LIKE 'AB%' and A.RODZAJ='Towar'");
}

TEST_F(ArticleCondition, MeansInAnotherWarehouseWhatHasTheSameIndexOrNameThere)
{
    constexpr ref other = sample::secondWarehouse;
    db.execute("insert into KATEGORIA_ARTYKULU (ID_KATEGORII, ID_MAGAZYNU, NAZWA) values (911, 1, 'Liny'), (912, {}, 'Liny')", other);
    db.execute("insert into KATEGORIA_ARTYKULU_TREE (ID_KATEGORII_TREE, ID_MAGAZYNU, POZIOM, KOD_TREE, NAZWA)"
               " values (921, 1, 1, '900', 'Liny'), (922, {}, 1, '901', 'Liny'), (923, {}, 1, '900', 'Taśmy'), (924, 1, 1, '901', 'Farby')",
               other, other);
    db.execute("insert into ARTYKUL (ID_ARTYKULU, ID_MAGAZYNU, INDEKS_KATALOGOWY) values (931, 1, 'L-1'), (932, {}, 'L-1'), (933, 1, '')",
               other);
    EXPECT_EQ(categoryThere(911, other), 912);
    EXPECT_EQ(branchThere(921, other), 922);
    EXPECT_EQ(articleThere(931, other), 932);
    EXPECT_EQ(categoryThere(911, 1) + branchThere(921, 1) + articleThere(931, 1), 911 + 921 + 931);
    EXPECT_EQ(articleThere(933, other), 933);

    // A name may stand on several branches.
    db.execute("insert into KATEGORIA_ARTYKULU_TREE (ID_KATEGORII_TREE, ID_MAGAZYNU, POZIOM, KOD_TREE, NAZWA)"
               " values (941, 1, 2, '900001', 'Inne'), (942, {}, 2, '900001', 'Inne'), (943, {}, 2, '901001', 'Inne')",
               other, other);
    EXPECT_EQ(branchThere(941, other), 943);

    // Another branch has the code there.
    db.execute("update ARTYKUL set ID_KATEGORII_TREE = 922 where ID_ARTYKULU = 932");
    set("TREE_ID_KATEGORII=924;TREE_POZIOM=1;TREE_KOD=901");
    EXPECT_EQ(db.value<int>("select count(*) from ARTYKUL A where " + articleCondition(other)), 0);
}

TEST_F(ArticleCondition, NamesCodesAndClasses)
{
    giveAll("PKWIU='', KOD_CN='', LOKALIZACJA='', PRODUCENT='', ID_PRODUCENTA=null, KRAJ_POCHODZENIA='', ID_DOSTAWCY_PREFEROWANEGO=null,"
            " ID_KATEGORII=null, ID_KATEGORII_TREE=null");
    db.execute("insert into KATEGORIA_ARTYKULU_TREE (ID_KATEGORII_TREE, ID_MAGAZYNU, POZIOM, KOD_TREE)"
               " values (901, 1, 1, '900000'), (902, 1, 2, '900001'), (903, 1, 2, '900002')");
    give("1", "NAZWA2='O''Neil {}', INDEKS_KATALOGOWY='KAT-1', SWWKU='1234-5', ID_KATEGORII=1, ID_KATEGORII_TREE=901, PRODUCENT='Odra'");
    give("2", "NAZWA_ORYG='Schraube', INDEKS_HANDLOWY='HAN-2', KOD_CN='7318 12', ID_KATEGORII_TREE=902, PRODUCENT='Odra', ID_PRODUCENTA=3");
    give("3", "PKWIU='27.32.13', LOKALIZACJA='R1-P2', WYROZNIK='miedź', KRAJ_POCHODZENIA='DE', ID_KATEGORII_TREE=903");
    give("4", "ID_DOSTAWCY_PREFEROWANEGO=3, VAT_ZAKUPU='8', ODWROTNY=1");
    give("5", "VAT_SPRZEDAZY='8', ODWROTNY=2");
    expect({{"NAZWA=farba", "45"},
            {"NAZWA=%biała", "45"},
            {"NAZWA=biała", ""},
            {"NAZWA=' or 1=1 --", ""},
            {"NAZWACD=O'Neil {}", "1"},
            {"NAZWAORYG=schr", "2"},
            {"TYP_INDEKSU=katalogowy;POLE_INDEKSU=KAT", "1"},
            {"TYP_INDEKSU=handlowy;POLE_INDEKSU=HAN", "2"},
            {"TYP_INDEKSU=kod kreskowy;POLE_INDEKSU=590123400001", "1"},
            {"POLE_INDEKSU=KAT", everyArticle},
            {"RODZAJ=Usługa", "6"},
            {"RODZAJ=Opakowanie", "7"},
            {"KATEGORIAID=1;KATEGORIANAZ=x", "1"},
            {"KATEGORIAID=1", everyArticle},
            {"TREE_ID_KATEGORII=901;TREE_POZIOM=1;TREE_KOD=900000", "123"},
            {"TREE_ID_KATEGORII=902;TREE_POZIOM=2;TREE_KOD=900001", "2"},
            {"TREE_ID_KATEGORII=903;TREE_POZIOM=1;TREE_KOD=777", "3"},  // moved since the filter was saved
            {"CZY_VATZ=1;VATZ=8", "4"},
            {"CZY_VATS=1;VATS=8", "5"},
            {"VATS=8", everyArticle},
            {"CZY_VATS=1;CZY_VATZ=1;VATZ=", everyArticle},
            {"ODWROTNY=1", "4"},
            {"ODWROTNY=2", "5"},
            {"ODWROTNY=3", "1236789"},
            {"JEDNOSTKAID=" + db.value<std::string>("select ID_JEDNOSTKI from ARTYKUL where ID_ARTYKULU=3"), "3"},
            {"SWWKW=123", "1"},
            {"KODCN=7318", "2"},
            {"KOD_KRESKOWY=59012341", "2"},
            {"KOD_KRESKOWY=[0-9]", ""},
            {"PKWIU=27.32.13", "3"},
            {"PKWIU=27.32", ""},
            {"PKWIU=brak", everyArticle},
            {"LOKALIZACJA=R1", "3"},
            {"WYROZNIK=MIEDŹ", "3"},
            {"KRAJ_POCHODZENIA=DE", "3"},
            {"PRODUCENT=Od", "12"},
            {"PRODUCENT=inna nazwa;ID_PRODUCENTA=3", "2"},
            {"ID_PRODUCENTA=3", everyArticle},
            {"ID_DOSTAWCY_PREFEROWANEGO=3", "4"}});
}

TEST_F(ArticleCondition, MarksMeasuresAndFunds)
{
    giveAll("AKTYWNY_DLA_SYS_ZEW=0, DOSTEPNY_W_SKLEPIE_INTER=0, JEST_ZDJECIE=0, JED_WAGI='', JED_WYMIARU='', POLE2=''");
    db.execute("insert into FUNDUSZ_PROMOCJI_ART_ROLNYCH (ID_FPROM, NAZWA) values (91, 'Zboża'), (92, 'Mleko')");
    give("1", "PRG_LOJAL=1, DOSTEPNY_W_SKLEPIE_INTER=1, ZABLOKOWANY=1, JED_WAGI='kg', WAGA=25, ID_FPROM=91");
    give("2", "AKTYWNY_DLA_SYS_ZEW=1, DOSTEPNY_W_SKLEPIE_INTER=2, JEST_ZDJECIE=1, JED_WAGI='kg', WAGA=0.125, ID_FPROM=92");
    give("3", "DOSTEPNY_W_AUKCJACH=1, DOSTEPNY_W_SKLEPIE_INTER=3, AKCYZA=1, JED_WAGI='g', WAGA=25, POLE2='zielony'");
    give("4", "JED_WYMIARU='cm', WYMIAR_W=30, WYMIAR_S=20, WYMIAR_G=10");
    give("5", "JED_WYMIARU='cm', WYMIAR_W=10, WYMIAR_S=20, WYMIAR_G=30");
    expect({{"PRG_LOJAL=1", "1"},
            {"AKTYWNY_DLA_SYS_ZEW=1", "2"},
            {"AKTYWNY_DLA_SYS_ZEW=2", "13456789"},
            {"DOSTEPNY_W_AUKCJACH=1", "3"},
            {"DOSTEPNY_W_AUKCJACH=2", "12456789"},
            {"SKLEPINTERNETOWY=1", "456789"},
            {"SKLEPINTERNETOWY=2", "1"},
            {"SKLEPINTERNETOWY=3", "2"},
            {"SKLEPINTERNETOWY=4", "3"},
            {"SKLEPINTERNETOWY=5", "123"},
            {"ZABLOKOWANY=1", "1"},
            {"ZABLOKOWANY=2", "23456789"},
            {"ZDJECIE=1", "2"},
            {"ZDJECIE=2", "13456789"},
            {"AKCYZA=1", "3"},
            {"AKCYZA=2", "12456789"},
            {"JED_WAGI=kg", "12"},
            {"WAGA=25", everyArticle},
            {"JED_WAGI=kg;WAGA=0.125", "2"},
            {"JED_WAGI=kg;WAGA=25;WAGA_ZNAK=1", "2"},
            {"JED_WAGI=kg;WAGA=25;WAGA_ZNAK=2", "12"},
            {"JED_WAGI=kg;WAGA=0.125;WAGA_ZNAK=3", "1"},
            {"JED_WAGI=kg;WAGA=0.125;WAGA_ZNAK=9", "12"},
            {"JED_WYMIARU=cm;WYMIAR_S=20", "45"},
            {"JED_WYMIARU=cm;WYMIAR_W=20;WYMIAR_W_ZNAK=3", "4"},
            {"JED_WYMIARU=cm;WYMIAR_S=20;WYMIAR_S_ZNAK=1", ""},
            {"JED_WYMIARU=cm;WYMIAR_G=30;WYMIAR_G_ZNAK=4", "5"},
            {"ID_FPROM=-1", "3456789"},
            {"ID_FPROM=-2", "12"},
            {"ID_FPROM=92", "2"},
            {"TAB_USE=\nelon;TAB_OPER=\nzawiera", "3"},
            {"ID_TABELI=1;FILTRTABELI=A.ID_ARTYKULU=7", "7"},
            {"FILTRTABELI=A.ID_ARTYKULU=7", everyArticle}});
}

TEST_F(ArticleCondition, PricesAndDates)
{
    giveAll("PROMOCJA_OD=0, PROMOCJA_DO=0");
    give("1", "DATA_CERTYFIKATU=80000, PROMOCJA_OD=80000, PROMOCJA_DO=80010");
    give("3", "SYM_WAL='EUR', C_ZAKUPU_NETTO_WAL=0.5, C_ZAKUPU_BRUTTO_WAL=0.62");
    db.execute("delete from CENA_ARTYKULU where ID_CENY=2 and ID_ARTYKULU not in (3, 4, 6)");
    db.execute("update CENA_ARTYKULU set SYM_WAL='EUR', CENA_NETTO=0.6 where ID_CENY=2 and ID_ARTYKULU=3");
    db.execute("update CENA_ARTYKULU set CENA_NETTO=90 where ID_CENY=2 and ID_ARTYKULU=4");
    give("6", "CENA_ZAKUPU_NETTO=0");
    expect({{"CZY_CERTYFIKAT=1;DATACERTYFIKATUOD=79999;DATACERTYFIKATUDO=80000", "1"},
            {"DATACERTYFIKATUOD=80000", everyArticle},
            {"DATA_PROMOCJI=80010", "1"},
            {"DATA_PROMOCJI=80011", ""},
            {"CZY_WALUTA=1;SYM_WAL=EUR", "3"},
            {"CZY_CENAZ=1;CENAZOD=60;CENAZDO=80", "45"},
            {"CZY_CENAZ=1;CENA_NB=brutto;CENAZOD=60;CENAZDO=80", "4"},
            {"CZY_CENAZ=1;CZY_WALUTA=1;SYM_WAL=EUR;CENAZOD=0.5;CENAZDO=0.5", "3"},
            {"CZY_CENAZ=1;CZY_WALUTA=1;SYM_WAL=EUR;CENA_NB=brutto;CENAZOD=0.6;CENAZDO=0.7", "3"},
            {"ID_CENY=2", "346"},
            {"ID_CENY=2;NARZUT_CENY=50", "3"},
            {"ID_CENY=2;NARZUT_CENY=50;ZNAK_CENY=1", "4"},
            {"ID_CENY=2;NARZUT_CENY=20;ZNAK_CENY=1", "3"},
            {"ID_CENY=2;NARZUT_CENY=-5;ZNAK_CENY=2", "34"}});
}

TEST_F(ArticleCondition, StockRanges)
{
    giveAll("STAN=1000, ZAREZERWOWANO=0, STAN_MINIMALNY=0, STAN_MAKSYMALNY=0, DO_ODBIORCOW=0, OD_DOSTAWCOW=0");
    give("1", "STAN=15, STAN_MINIMALNY=10, STAN_MAKSYMALNY=20, DO_ODBIORCOW=7");
    give("2", "STAN=5, STAN_MINIMALNY=10, OD_DOSTAWCOW=7");
    give("3", "STAN=0.3, ZAREZERWOWANO=0.1, STAN_MAKSYMALNY=20");
    give("4", "STAN=25, STAN_MINIMALNY=10, STAN_MAKSYMALNY=20");
    give("5", "STAN=0");
    const std::string numbers = "CZY_STAN=1;STANOD=1;STANDO=1;";
    expect({{"MIN_MAX_0=1", "1234"},
            {"CZY_STAN=1", everyArticle},
            {"CZY_STAN=1;ODMINMAX=max", everyArticle},
            {"CZY_STAN=1;DOMINMAX=max", "135"},
            {"CZY_STAN=1;DOMINMAX=max;MIN_MAX_0=1", "1"},
            {"CZY_STAN=1;STANDO=1;DOILOSC=20", "135"},
            {"CZY_STAN=1;STANDO=1;DOILOSC=20;MIN_MAX_0=1", "1"},
            {"CZY_STAN=1;ODMINMAX=max;STANDO=1;DOILOSC=30", "245"},
            {"CZY_STAN=1;ODMINMAX=max;STANDO=1;DOILOSC=30;MIN_MAX_0=1", "4"},
            {"CZY_STAN=1;STANOD=1", "25"},
            {"CZY_STAN=1;STANOD=1;MIN_MAX_0=1", "2"},
            {"CZY_STAN=1;STANOD=1;DOMINMAX=max", "135"},
            {"CZY_STAN=1;STANOD=1;DOMINMAX=max;MIN_MAX_0=1", "13"},
            {numbers + "ODILOSC=-1;DOILOSC=5;MIN_MAX_0=1", "235"},
            {numbers + "STAN_ILOSC=ilość dostępna;ODILOSC=0.2;DOILOSC=0.2", "3"},
            {numbers + "STAN_ILOSC=zarezerwowano;ODILOSC=0.1;DOILOSC=9", "3"},
            {numbers + "STAN_ILOSC=odbiorcy odbiorą;ODILOSC=1;DOILOSC=9", "1"},
            {numbers + "STAN_ILOSC=dostawcy dostarczą;ODILOSC=1;DOILOSC=9", "2"}});
}

TEST_F(ArticleCondition, Documents)
{
    Company& company = desk.company;
    ref partner = company.contractor("Partner"), other = company.contractor("Inny");
    ref receipt = company.receipt({{sample::soldOut}}, {.contractor = partner});
    ref issue = company.issue({{sample::cable}}, {.contractor = partner});
    company.issue({{sample::paint}}, {.contractor = other});
    company.order({{sample::screws}});
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set NR_SERII='AB-77-C', DATA_WAZNOSCI=70000 where ID_DOK_MAGAZYNOWEGO={}", receipt);
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ID_DOK_HANDLOWEGO=1 where ID_DOK_MAGAZYNOWEGO={}", issue);
    ZAZNACZSQL(MarkKind::contractors, other);
    const std::string one = fmt::format("NAZWA_KONTRAHENTA=Partner;ID_KONTRAHENTA={}", std::int64_t(partner));
    expect({{one, "35"},
            {one + ";PRZY_ROZ_KONTRAHENTA=Przychód", "5"},
            {one + ";PRZY_ROZ_KONTRAHENTA=Rozchód", "3"},
            {"NAZWA_KONTRAHENTA=Zaznaczeni kontrahenci;KONTRAHENT_RESPONSE= in (" + markedSelect(MarkKind::contractors) + ")", "4"},
            {"NR_SERII=77-c", "5"},
            {"DATA_WAZNOSCI=70001", "5"},
            {"DATA_WAZNOSCI=70000", ""},
            {"BEZ_DOKUMENTOW=1", "68"}});
    GLO::ZAKRESPOS = 2;
    GLO::DATA_OD = GLO::DATA_DO = TODAY();
    expect({{"BEZ_DOKUMENTOW=1", "126789"}, {"BEZ_DOKUMENTOW=2", "13456789"}, {"BEZ_DOKUMENTOW=3", "12456789"}});
}

// Whatever was done to them: documents in an edit, in the buffer or corrected are as good as approved ones.
TEST_F(ArticleCondition, TradedAndUntouchedArticlesAreThoseThatAllDocumentsTell)
{
    random_work::User user(db, sample::administrator, 7, {"warehouse", "corrections", "orders", "invoices"});
    for (int step = 0; step < 400; ++step) user.step();
    db.execute("update DOKUMENT_MAGAZYNOWY set TRYBREJESTRACJI=10 where ID_DOK_MAGAZYNOWEGO in (select ID_DOK_MAGAZYNOWEGO"
               " from DOKUMENT_MAGAZYNOWY where FLAGA_STANU<>0 limit 1)");
    const auto idsWhere = [&](const std::string& condition) {
        return db.value<std::string>("select group_concat(ID_ARTYKULU) from (select ID_ARTYKULU from ARTYKUL A where " + condition
                                     + " order by 1)");
    };
    const std::string documents =
        "DOKUMENT_MAGAZYNOWY m join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_DOK_MAGAZYNOWEGO=m.ID_DOK_MAGAZYNOWEGO";
    int traded = 0;
    for (auto [contractor] : db.select<ref>("select ID_KONTRAHENTA from KONTRAHENT"))
        for (std::string side : {"", "P", "R"}) {
            const std::string own = sqlText("={}", contractor), direction = side.empty() ? "" : " and p.RODZAJ_POZYCJI='" + side + "'";
            const std::string all =
                idsWhere("ID_ARTYKULU in (select p.ID_ARTYKULU from " + documents + " where m.ID_KONTRAHENTA" + own + direction + ")");
            traded += !all.empty();
            EXPECT_EQ(idsWhere(tradedWith(own, side)), all) << own << side;
            EXPECT_EQ(idsWhere(tradedWith(" in (select ID_KONTRAHENTA from KONTRAHENT where ID_KONTRAHENTA" + own + ")", side)), all);
        }
    EXPECT_GT(traded, 5);
    for (const auto& [choice, source] : {std::pair{"1", "POZYCJA_DOKUMENTU_MAGAZYNOWEGO p where p.DATA>0"},
                                         {"2", "POZYCJA_ZAMOWIENIA p join ZAMOWIENIE z on z.ID_ZAMOWIENIA=p.ID_ZAMOWIENIA where z.DATA>0"},
                                         {"3", "POZYCJA_DOKUMENTU_MAGAZYNOWEGO p where p.ID_DOK_HANDLOWEGO>0 and p.DATA>0"}}) {
        set("BEZ_DOKUMENTOW=" + std::string(choice));
        EXPECT_EQ(idsWhere(BUDUJFILTRARTYKULU()),
                  idsWhere("ID_ARTYKULU not in (select ifnull(p.ID_ARTYKULU,0) from " + std::string(source) + ")"));
    }
}

TEST_F(ArticleCondition, TellsNoPriceOrStockThatTheUserMayNotSee)
{
    desk.loginAs(sample::guest);
    expect({{"CZY_CENAZ=1;CENAZOD=60;CENAZDO=80", everyArticle},
            {"ID_CENY=1;NARZUT_CENY=100;ZNAK_CENY=1", everyArticle},
            {"CZY_STAN=1;STANOD=1;STANDO=1;ODILOSC=40;DOILOSC=40;MIN_MAX_0=1", everyArticle},
            {"NAZWA=farba", "45"}});
}

TEST_F(ArticleCondition, TravelsAsXml)
{
    const std::string defaults = POBIERZFA();
    EXPECT_NE(defaults.find("<RODZAJ>Wszystko</RODZAJ>"), std::string::npos);
    set("NAZWA=<a&b>;CENAZDO=1.25;ID_FPROM=-2");
    const std::string own = POBIERZFA();
    USTAWFA("  ");
    EXPECT_EQ(POBIERZFA(), defaults);
    USTAWFA(own);
    EXPECT_EQ(FA.NAZWA, "<a&b>");
    EXPECT_EQ(POBIERZFA(), own);
}

}
