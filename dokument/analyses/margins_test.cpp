#include "dokument/analyses.hpp"
#include "platform/desk/desk.hpp"
#include "platform/sample/company.hpp"
#include "platform/services/vestran/settings.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include <gtest/gtest.h>

namespace {
using namespace sample;

ForecastPosition cementFor(decimal quantity, decimal net)
{
    return {.warehouse = mainWarehouse, .article = cement, .quantity = quantity, .net = net, .gross = net * 1.23, .side = "R"};
}

TEST(Margins, OrderBelowTheLeastMarkupIsRefusedWithFiguresOnlyForThoseWhoMaySeeThem)
{
    Desk desk;
    desk.company.db.execute("update ARTYKUL set MIN_NARZUT = 8 where ID_ARTYKULU = {}", cement);
    bool accepted = false;
    const auto check = [&](decimal net) {
        ForecastPosition position = cementFor(10, net);
        position.ofOrder = 1;
        desk.open([&accepted, position] { accepted = PrognozaMarzyPozycjiFunc(position); });
    };
    check(126);
    EXPECT_TRUE(accepted);
    desk.run([] { USTAWPARAMKONF("s", "MinNarzutZam", "Tak"); });
    check(126);
    desk.answer("wynosi 8,00 % i jest większy niż prognozowany dla zatwierdzanej pozycji 5,00 %.");
    EXPECT_FALSE(accepted);
    check(129.6);
    EXPECT_TRUE(accepted);

    desk.loginAs(storeman);
    check(126);
    desk.answer("25 kg jest większy niż prognozowany dla zatwierdzanej pozycji. Proszę");
    EXPECT_FALSE(accepted);
    desk.open([] { PokazPrognozeMarzyPozycji(cementFor(1, 20)); });
    desk.answer("Brak uprawnień na oglądanie cen zakupu");
    EXPECT_EQ(desk.title(), "");
}

TEST(Margins, ForecastCountsWhatThePositionHoldsThenFreeGoodsThenThePurchasePrice)
{
    Desk desk;
    Clerk clerk(desk.company.db);
    desk.company.db.execute("update ARTYKUL set CENA_ZAKUPU_NETTO = 15 where ID_ARTYKULU = {}", cement);
    ForecastPosition position = cementFor(160, 4100);
    const ref issue = clerk.open(type::WZ);
    position.position = clerk.add(issue, {cement, 100});
    desk.open([&] { PokazPrognozeMarzyPozycji(position); });
    EXPECT_EQ(desk.rows("", {"Wartość n. zakupu", "Marża %", "Narzut %"}), "2 050,00 | 50,00 | 100,00\n");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("margin_forecast");
    desk.key(Key::Esc);
    clerk.cancel(issue);
}

TEST(Margins, DocumentShowsWhatItsPositionsTook)
{
    Desk desk;
    const ref issue = Clerk(desk.company.db).issue({{cement, 110}, {paint, 2}});
    desk.open([&] {
        DOKMAG.read(issue);
        SpecyfikacjaMarzy(Specified::warehouseDocument, issue, 0, "-POZDOKMAGV:NAZWA");
    });
    EXPECT_EQ(desk.rows("", {"Wartość netto", "Wartość n. zakupu", "Marża [%]", "Narzut [%]", "Zysk netto"}),
              "200,00 | 120,00 | 40,00 | 66,67 | 80,00\n2 200,00 | 1 340,00 | 39,09 | 64,18 | 860,00\n");
    EXPECT_EQ(desk.field("Marża [%]") + " " + desk.field("Netto"), "39,17 940,00");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("margin_document");
}

TEST(Margins, DefaultPriceFollowsThePurchaseBeingTyped)
{
    Desk desk;
    ParametryPrognozyNarzutu = {text("EUR"), 4.5, 20};
    const int thread = desk.open([] { DOMYSLNA_CENA_SPRZEDAZY("Netto", paint); });
    EXPECT_EQ(desk.field("Narzut") + " " + desk.field("Marża"), "11,11 10,00");
    ParametryPrognozyNarzutu = {text(""), 0, 80};
    desk.post(Event::Scanned, thread);
    EXPECT_EQ(desk.field("Narzut") + " " + desk.field("Marża"), "25,00 20,00");
    desk.picture("margin_default_price");
    ParametryPrognozyNarzutu.purchasePrice = -1;
    desk.post(Event::Scanned, thread);
    EXPECT_EQ(desk.windows(), 0);
}
}
