#include "dokument/warehouse/pozycja_dokumentu_magazynowego_upd/amounts.hpp"
#include "platform/procedures/warehouse/presets.hpp"
#include "platform/testing/company.hpp"
#include <fmt/format.h>
#include <gtest/gtest.h>

using namespace position_form;

namespace {

class PositionAmounts : public testing::Test {
protected:
    void enter(PriceTerms terms, decimal quantity, decimal price, decimal discount = 0, decimal factor = 1, text vat = "23")
    {
        row.RABAT = discount;
        row.KOD_VAT = vat;
        a.terms = terms;
        a.PoprzedniPrzelicznik = row.PRZELICZNIK = factor;
        a.ILOSC = quantity;
        a.CENANB = price;
        a.compute();
    }
    Company company;
    PozycjaDokumentuMagazynowego row;
    Amounts a{row};
};

}

TEST_F(PositionAmounts, PricesAndValuesFollowFromWhatWasTyped)
{
    const PriceTerms net, gross{.gross = true}, export_{.foreign = true, .rate = 4.3211};
    const PriceTerms import{.foreign = true, .rate = 4.3211, .step = finePrice};
    // after discount; values; values in the base currency; stored prices; stored prices in the currency
    const struct {
        PriceTerms terms;
        decimal quantity, price, discount;
        text vat, expected;
    } cases[] = {
        {net, 3, 10, -10, "23", "9; 27 33.21; 27 33.21; 10 12.3; 0 0"},
        {net, 2, 10, 5, "8", "10.5; 21 22.68; 21 22.68; 10 10.8; 0 0"},
        {net, 1000, 0.15, -10, "23", "0.14; 140 172.2; 140 172.2; 0.15 0.18; 0 0"},
        {net, 2.5, 1.005, 0, "ZW", "1.01; 2.53 2.53; 2.53 2.53; 1.01 1.01; 0 0"},
        {gross, 3, 10, -10, "23", "9; 21.95 27; 21.95 27; 8.13 10; 0 0"},
        {export_, 7, 1.2345, 0, "23", "1.23; 8.61 10.59; 37.2 45.76; 5.31 6.53; 1.23 1.51"},
        {import, 7, 1.2345, -10, "23", "1.1111; 7.78 9.57; 33.61 41.34; 5.33 6.56; 1.2345 1.5184"},
        {import, 0, 1.2345, 0, "23", "1.2345; 0 0; 0 0; 5.33 6.56; 1.2345 1.5184"},
        {{.gross = true, .foreign = true, .rate = 4}, 0.3, 9.99, -50, "23", "5; 1.22 1.5; 4.88 6; 32.52 40; 8.12 9.99"},
    };
    for (const auto& c : cases) {
        enter(c.terms, c.quantity, c.price, c.discount, 1, c.vat);
        EXPECT_EQ(fmt::format("{:g}; {:g} {:g}; {:g} {:g}; {:g} {:g}; {:g} {:g}", +a.CENAZRABATEM, +a.WAR_NETTO, +a.WAR_BRUTTO,
                              +a.WartoscNettoPLN, +a.WartoscBruttoPLN, +row.CENA_NETTO, +row.CENA_BRUTTO, +row.CENA_NETTO_WAL,
                              +row.CENA_BRUTTO_WAL),
                  c.expected);
    }
}

TEST_F(PositionAmounts, AnotherUnitRescalesThePrice)
{
    enter({}, 30, 2.5);
    row.PRZELICZNIK = 10;
    a.ILOSC = 3;
    a.compute();
    EXPECT_EQ(a.CENANB, 25);
    EXPECT_EQ(a.WAR_NETTO, 75);
    EXPECT_EQ(row.ILOSC, 30);
    row.PRZELICZNIK = 0;
    a.compute();
    EXPECT_EQ(row.ILOSC, 3);
}

TEST_F(PositionAmounts, TypedStorageQuantitySurvivesLaterComputations)
{
    enter({}, 1, 24, 0, 12);
    row.ILOSC = 100;
    a.compute(Entered::storageQuantity);
    a.compute();
    EXPECT_EQ(a.ILOSC, 8.3333);
    EXPECT_EQ(row.ILOSC, 100);
    EXPECT_EQ(a.CENANBMAG, 2);
}

TEST_F(PositionAmounts, AQuantityAsNearAsItsPlacesAllowMeansWholeStorageUnits)
{
    const struct {
        decimal typed, factor, stored;
    } cases[] = {{8.3333, 12, 100}, {8.333, 12, 99.996}, {0.3333, 3, 1}, {3, 1.0 / 3, 1},
                 {500, 0.001, 0.5}, {0.0005, 1000, 0.5}, {2.5, 1, 2.5}};
    for (const auto& c : cases) {
        enter({}, c.typed, 24, 0, c.factor);
        EXPECT_EQ(row.ILOSC, c.stored) << c.typed << " of " << c.factor;
        EXPECT_EQ(a.ILOSC, c.typed);
    }
}

TEST_F(PositionAmounts, PriceOfTheOtherBasisIsReachedOrTheNearestTaken)
{
    const struct {
        bool gross;
        decimal typed, price, other;
    } cases[] = {
        {false, 12.3, 10, 12.3},
        {false, 9.99, 8.12, 9.99},
        {false, 0.03, 0.02, 0.02},
        {true, 8.13, 10, 8.13},
    };
    for (const auto& c : cases) {
        enter({.gross = c.gross}, 1, 1);
        a.CENANB2 = c.typed;
        EXPECT_EQ(a.takeOtherPrice(), c.typed == c.other) << c.typed;
        a.compute();
        EXPECT_EQ(a.CENANB, c.price);
        EXPECT_EQ(a.CENANB2, c.other);
    }
}

TEST_F(PositionAmounts, GrossValueGivesTheQuantity)
{
    for (auto [divisible, quantity] : {std::pair{true, 9.0334}, {false, 9.0}}) {
        enter({}, 1, 10, -10);
        a.WAR_BRUTTO = 100;
        EXPECT_TRUE(a.takeGrossValue(divisible));
        EXPECT_EQ(a.ILOSC, quantity);
    }
    enter({}, 1, 0);
    EXPECT_FALSE(a.takeGrossValue(true));
}

TEST_F(PositionAmounts, MarginSaleTaxesOnlyTheMargin)
{
    row.CZB_MARZA = 1000;
    enter({.gross = true, .margin = true}, 2, 1123);
    EXPECT_EQ(a.MARZAZ_VAT, 246);
    EXPECT_EQ(row.CENA_NETTO, 1100);
}

TEST_F(PositionAmounts, ASackWasBoughtForMoreThanItsKilogram)
{
    row.CZB_MARZA = 3.33;
    enter({.gross = true, .margin = true}, 1, 4.56);
    row.PRZELICZNIK = 25;
    a.compute();
    EXPECT_EQ(row.CZB_MARZA, 83.25);
    EXPECT_EQ(row.CENA_NETTO, 108.25);  // of 114.00
    row.PRZELICZNIK = 1;
    a.compute();
    EXPECT_EQ(row.CZB_MARZA, 3.33);
}

TEST(PositionMass, IsInKilogramsWhateverTheArticleIsWeighedIn)
{
    for (auto [unit, mass] : {std::pair{"G", 1.0}, {"dkg", 10.0}, {"kg", 1000.0}, {"t", 1'000'000.0}})
        EXPECT_EQ(warehouse::presets::netMassInKilograms(250, unit, 4), mass) << unit;
}
