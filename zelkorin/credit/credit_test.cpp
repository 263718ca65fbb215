#include "platform/common/printouts/files.hpp"
#include "platform/procedures/outside/fixture.hpp"
#include "platform/services/settings.hpp"
#include "zelkorin/contractors/kontrahent_brw/fixture.hpp"
#include <filesystem>
#include <gmock/gmock.h>

namespace {
using testing::HasSubstr;

struct Credit : ContractorListFixture {
    void open()
    {
        desk.open([] { COFACETEASER(sample::customer); });
    }
    void order()
    {
        desk.press("Zamów raport");
        desk.key(Key::F10);
    }
    void checkOrders()
    {
        desk.key(Key::F5);
        desk.answer("Czy wykonać sprawdzenie", "Tak");
        desk.answer("Wykonano sprawdzenie");
    }
};

TEST_F(Credit, WithoutAProviderNobodyIsRatedOrSaidToBeUnknown)
{
    EXPECT_THROW(db.call("HX_Coface_Weryfikuj", sample::administrator, sample::customer, "1"), Refusal);
    EXPECT_THROW(db.call("HX_Coface_ZamowRaport", sample::customer, "", "", "text/html", "Normalny", sample::administrator), Refusal);

    struct Silent : ScriptedProvider {
        std::vector<outside::Firm> candidates(text, text) override { throw Refusal("Kontrahent nie został sprawdzony."); }
    } provider;
    open();
    desk.answer("Kontrahent nie został sprawdzony.");
    EXPECT_TRUE(desk.has("Kontrahent nie został sprawdzony."));
    EXPECT_FALSE(desk.enabled("Weryfikuj"));
    desk.press("Zamów raport");
    EXPECT_FALSE(desk.enabled("natychmiastowy"));
}

TEST_F(Credit, EachRiskHasItsPlaceAndIsKept)
{
    const std::tuple<int32, text, int32> cases[] = {
        {3, "Ocena: Wysoki poziom ryzyka", 3},
        {4, "Ocena: Średni poziom ryzyka", 4},
        {5, "Ocena: Średni poziom ryzyka", 5},
        {6, "Ocena: Niski poziom ryzyka", 6},
        {10, "Ocena: Niski poziom ryzyka", 10},
        {11, "Ocena: Proces upadłościowy w toku", 100},
        {98, "Opinia kredytowa dostępna po pobraniu pełnej wersji raportu.", 99},
        {0, "Ocena: Proces upadłościowy w toku", 100},
    };
    ScriptedProvider provider;
    open();
    for (const auto& [risk, shown, level] : cases) {
        provider.risk = risk;
        desk.press("Weryfikuj");
        EXPECT_TRUE(desk.has(shown)) << risk;
        EXPECT_EQ(db.value<int32>("select POZIOM from OCENA_WIARYGODNOSCI"), level);
    }
    desk.press("3) Zamówione raporty");
    EXPECT_EQ(provider.ratings, std::ssize(cases));
}

TEST_F(Credit, PracticeWalksAllStatesAndStoresNoRating)
{
    USTAWPARAMKONF("s", "UslugiZewnetrzne", "Próba");
    open();
    desk.key(Key::F10);
    EXPECT_THAT(desk.field("Dane z oceny"), HasSubstr("Nazwa firmy: PRÓBA"));
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("credit-rating");
    EXPECT_EQ(count("OCENA_WIARYGODNOSCI"), 0);

    order();
    desk.key(Key::Ctrl + 'P');
    desk.answer("nie jest jeszcze gotowy");
    order();
    desk.answer("Zamówiono już raport o trybie realizacji Normalny.", "Nie");
    desk.picture("credit-order");
    desk.press("Rezygnuj");
    checkOrders();
    desk.picture("credit-reports");
    EXPECT_EQ(desk.rows("Status", {"Nr zewnętrzny", "Status"}), "PROBA-1 | Gotowy\n");
    desk.key(Key::Ctrl + 'Z');
    desk.answer("Czy chcesz zobaczyć raport?", "Tak");
    EXPECT_THAT(readFile(desk.opened.at(0)), HasSubstr("To nie jest raport."));
    desk.key(Key::Ctrl + 'P');
    desk.answer("PRÓBA", "e-Dokumenty");
    EXPECT_EQ(desk.selected("Status") + " " + desk.iconOf("PROBA-1", "Nr zewnętrzny"), "Pobrany zalaczniki");
    EXPECT_FALSE(std::filesystem::exists(desk.opened[0]));
}

TEST_F(Credit, TheProvidersNumberCannotLeadOutOfTheFolder)
{
    ScriptedProvider provider;
    provider.reportNumber = "../../7/24";
    open();
    order();
    checkOrders();
    desk.key(Key::Ctrl + 'Z');
    desk.answer("Czy chcesz zobaczyć raport?", "Tak");
    EXPECT_THAT(desk.opened.at(0), testing::EndsWith("/______7_24.html"));
    const std::string chosen = desk.opened[0] + ".kopia";
    desk.key(Key::Ctrl + 'S');
    EXPECT_THAT(desk.box()->value, testing::EndsWith("/coface_Zagiel_Sp._z_o.o._.._.._7_24.html"));
    desk.answerWith(chosen);
    EXPECT_TRUE(std::filesystem::remove(chosen));
    std::filesystem::remove(desk.opened[0]);
}

}
