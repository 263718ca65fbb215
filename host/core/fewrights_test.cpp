// Articles, contractors, prices and dictionaries in the hands of users of few rights: right by right, and by every road to a field.
#include "kontrahent/articles.hpp"
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/prices.hpp"
#include "platform/common/dialogs/editors.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/desk/fixture.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/operations.hpp"
#include "platform/services/pictures.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/session.hpp"
#include "platform/services/sql.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/contractors/contractor.hpp"
#include <fmt/format.h>
#include <gtest/gtest.h>

using namespace sample;

namespace {

struct FewRights : AtDesk, testing::Test {
    // In the second warehouse alone, and at work in the main one.
    void loginWithElsewhere(const std::vector<text>& rights)
    {
        loginWithOnly({});
        for (text right : rights)
            db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD, ID_MIEJSCA) values ({}, {}, {})", guest, right, secondWarehouse);
        desk.loginAs(guest);
    }
    std::string state(const std::string& query) { return db.value<std::string>(query); }
};

TEST_F(FewRights, ADictionaryIsChangedOnlyByTheRightsThatItNames)
{
    struct Case {
        std::function<void()> open;
        text row;  // adds one, where the sample company has none
        text add, change, remove;
    };
    const Case cases[] = {
        {[] { LOKALIZACJA_BRW(mainWarehouse); }, "insert into LOKALIZACJA (ID_MAGAZYNU, LOKALIZACJA) values (1, 'A1')", "EArtyk", "EArtyk",
         "Konfig"},
        {[] { INTRA_K_CN_BRW(""); }, "insert into INTRA_K_CN (KOD_CN, NAZWA) values ('99', 'X')", "EArtyk", "EArtyk", "Konfig"},
        {[] { INTRA_K_DOSTAWY_BRW(""); }, "insert into INTRA_K_DOSTAWY (KOD_DOSTAWY, NAZWA) values ('X', 'X')", "Konfig", "Konfig",
         "Konfig"},
        {[] { INTRA_K_TRANSAKCJI_BRW(""); }, "insert into INTRA_K_TRANSAKCJI (KOD_TRANSAKCJI, NAZWA) values ('X', 'X')", "Konfig", "Konfig",
         "Konfig"},
        {[] { INTRA_K_TRANSPORTU_BRW(""); }, "insert into INTRA_K_TRANSPORTU (KOD_TRANSPORTU, NAZWA) values ('X', 'X')", "Konfig", "Konfig",
         "Konfig"},
        {STANOWISKO_BRW, "insert into STANOWISKO (NAZWA) values ('X')", "EKontr", "EKontr", "Konfig"},
        {WYROZNIK_KONTRAHENTA_BRW, "insert into WYROZNIK_KONTRAHENTA (NAZWA) values ('X')", "EKontr", "EKontr", "Konfig"},
        {[] { TYP_DOKUMENTU_MAGAZYNOWEGO_BRW(); }, "", "DTypDokMag", "Konfig", "UTypDokMag"},
        {[] { TYP_DOKUMENTU_HANDLOWEGO_BRW(); }, "", "Konfig", "Konfig", "UTypDokHandl"},
        {[] { MAGAZYN_BRW(company); }, "", "Konfig", "Konfig", "Konfig"},
        {KRAJ_BRW, "", "Konfig", "Konfig", "Konfig"},
        {PRACOWNIK_BRW, "", "Konfig", "Konfig", "Konfig"},
    };
    constexpr text looking[] = {"OTypDokMag", "OTypDokHandl"};
    for (const Case& one : cases) {
        if (!one.row.empty()) db.execute(one.row);
        for (const text held : {text("SYS"), one.add, one.change, one.remove}) {
            loginWithOnly({"SYS", looking[0], looking[1], held});
            desk.open(one.open);
            SCOPED_TRACE(desk.title() + " with " + std::string(held));
            EXPECT_EQ(desk.enabled("Dodaj"), held == one.add);
            EXPECT_EQ(desk.enabled("Popraw"), held == one.change);
            EXPECT_EQ(desk.enabled("Usuń"), held == one.remove);
            desk.press("Zamknij");
        }
    }
    loginWithOnly({"Konfig"});
    desk.open([] { TYP_DOKUMENTU_MAGAZYNOWEGO_BRW(); });
    EXPECT_FALSE(desk.enabled("Popraw")) << "its form may not even be looked at";
}

TEST_F(FewRights, AGroupChangeOffersOnlyTheFieldsThatTheFormWouldLetHimType)
{
    struct Case {
        text field, right;
    };
    const auto check = [&](const std::function<void()>& open, std::vector<text> common, const std::vector<Case>& cases) {
        for (const auto& [field, right] : cases)
            for (const bool held : {false, true}) {
                auto rights = common;
                if (held) rights.push_back(right);
                loginWithOnly(rights);
                desk.open(open);
                EXPECT_EQ(desk.enabled(field), held) << field << ", " << right;
                desk.press("Rezygnuj");
            }
    };
    check(
        [] {
            ZAZNACZSQL(MarkKind::articles, cement);
            GrupowaZmianaArt(MarkKind::articles);
        },
        {"EArtyk"},
        {{"Blokowanie obrotu magazyn.", "BlokArt"},
         {"Metoda zdejmowania ze stanu", "ArtykFIFOLIFO"},
         {"Min narzut", "ArtykMinNarzut"},
         {"Aktualizuj przy dostawie", "ArtykCenEZ"}});
    check(
        [] {
            ZAZNACZSQL(MarkKind::contractors, customer);
            GrupowaZmianaKontr(MarkKind::contractors);
        },
        {"EKontr", "EKontrHan"},
        {{"Blokowanie sprzedaży", "EKontrHanBlok"},
         {"Blokowanie obrotu magazyn.", "EKontrHanBlok"},
         {"Forma płatności", "EKontrDomDok"},
         {"Domyślny rabat/narzut [-/+]", "EKontrDomDok"}});
}

TEST_F(FewRights, RightsToOneWarehouseChangeNoMarkedArticlesOfAnother)
{
    constexpr text everyColumn = "select group_concat(ID_ARTYKULU || ZABLOKOWANY || STAN_MINIMALNY || CENA_ZAKUPU_NETTO) from ARTYKUL";
    const std::string before = state(std::string(everyColumn));
    loginWithElsewhere({"Artyk", "OArtyk", "EArtyk", "UArtyk", "BlokArt", "ArtykCenES", "ArtykCenEZ", "ArtykStanMinMaxRez"});
    desk.run([] { ZAZNACZSQL(MarkKind::articles, cement); });
    const std::pair<text, std::function<void()>> roads[] = {
        {"trade data", [] { GrupowaZmianaArt(MarkKind::articles); }},
        {"prices", [] { GRUPOWAZMIANACENY(MarkKind::articles, 0, "Netto"); }},
        {"blocking", [] { WYKONAJOPERACJE("ART_BRW", "1111_000_BLOKART", MarkKind::articles, cement); }},
        {"levels", [] { STANYMINMAXREZGRUPOWAZMIANA(MarkKind::articles); }},
    };
    for (const auto& [name, road] : roads) {
        SCOPED_TRACE(name);
        desk.open(road);
        desk.answer("Brak uprawnień");
        EXPECT_EQ(desk.windows(), 0);
    }
    EXPECT_EQ(state(std::string(everyColumn)), before);
}

TEST_F(FewRights, TheListDeletesNoMarkedArticlesOfAWarehouseWhereHeMayNot)
{
    const std::string articles = state("select count(*) from ARTYKUL");
    loginWithElsewhere({"SYS", "Artyk", "UArtyk"});
    login(guest, company, secondWarehouse);
    desk.open([] { ARTYKUL_BRW(); });
    desk.run([] { ZAZNACZSQL(MarkKind::articles, soldOut); });
    desk.press("Usuń");
    desk.answer("Brak uprawnień na usuwanie artykułów!");
    EXPECT_EQ(state("select count(*) from ARTYKUL"), articles);
}

TEST_F(FewRights, ACopyTakesOverNoPricesAndTermsThatItsAuthorMayNotType)
{
    constexpr text article =
        "select a.CENA_ZAKUPU_NETTO || '|' || (select total(CENA_NETTO) from CENA_ARTYKULU c where c.ID_ARTYKULU=a.ID_ARTYKULU)"
        " from ARTYKUL a order by ID_ARTYKULU desc limit 1";
    constexpr text contractor = "select LIMIT_KUPIECKI || '|' || DOMYSLNY_RABAT from KONTRAHENT order by ID_KONTRAHENTA desc limit 1";
    db.execute("update KONTRAHENT set LIMIT_KUPIECKI=50000, DOMYSLNY_RABAT=-20, NIP='' where ID_KONTRAHENTA={}", customer);
    const std::string name = state("select rtrim(NAZWA) from KONTRAHENT where ID_KONTRAHENTA=" + std::to_string(customer));
    const auto copied = [&](const std::function<void()>& list, text row, text made) {
        desk.open(list);
        desk.choose(row);
        desk.key(Key::Shift + Key::Insert);
        desk.key(Key::F10);
        while (desk.box()) desk.answer("");
        const std::string result = state(std::string(made));
        while (desk.windows()) desk.key(Key::Esc);
        return result;
    };
    loginWithOnly({"SYS", "Artyk", "OArtyk", "DArtyk", "Kontr", "OKontr", "OKontrD", "OKontrO", "DKontr"});
    EXPECT_EQ(copied([] { ARTYKUL_BRW(); }, "Cement portlandzki 25 kg", article), "0.0|0.0");
    EXPECT_EQ(copied([] { KONTRAHENT_BRW(); }, name, contractor), "0.0|0.0");
    loginWith({"ArtykCenES", "ArtykCenEZ", "EKontrHan", "EKontrDomDok"});
    EXPECT_NE(copied([] { ARTYKUL_BRW(); }, "Cement portlandzki 25 kg", article), "0.0|0.0");
    EXPECT_EQ(copied([] { KONTRAHENT_BRW(); }, name, contractor), "50000.0|-20.0");
}

TEST_F(FewRights, AnImportWritesNoPricesThatItsUserMayNotType)
{
    const std::string file = testing::TempDir() + "/few_rights.csv";
    BLOBTOPLIK({"Nazwa;Indeks katalogowy;VAT;Cena zakupu;Cena sprzedaży\nA;N-1;23;1;\nB;N-2;23;;2\nC;N-3;23;;\n"}, file);
    loginWithOnly({"DArtyk"});
    desk.open(IMPORTCSV_BRW);
    desk.press("Wybierz plik");
    desk.answerWith(file);
    EXPECT_EQ(desk.rows("", {"Nazwa", "Powód pominięcia"}),
              "A | brak uprawnień do cen zakupu\nB | brak uprawnień do cen sprzedaży\nC | \n");
}

TEST_F(FewRights, WhatHeMayNotSeeIsBlankAndNotNothing)
{
    loginWithOnly({"SYS", "Artyk", "ArtykStanWMag"});
    desk.open([] { ARTYKUL_BRW(); });
    desk.choose("Cement portlandzki 25 kg");
    for (text column : {"Ilość dostępna", "Stan", "Cena zakupu netto", "Cena sprzedaży netto"})
        EXPECT_EQ(desk.selected(column), "") << column;
}

TEST_F(FewRights, ARefusalNamesTheMissingRight)
{
    loginWithOnly({});
    desk.open([] { ARTYKUL_BRW(); });
    EXPECT_NE(desk.question().find("Artykuły: Otwieranie listy"), std::string::npos) << desk.question();
    desk.answer("Brak uprawnień na dostęp do artykułów!");
}

TEST_F(FewRights, AClickOnItsBoxGrantsARight)
{
    desk.open(editUsers);
    desk.choose("Gość");
    desk.press("Uprawnienia");
    desk.click("Poprawianie", "Nadane");
    EXPECT_EQ(desk.selected("Nadane"), "tak");
    desk.click("Poprawianie", "Nadane");
    EXPECT_EQ(desk.selected("Nadane"), "");
}

}
