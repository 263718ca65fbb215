#include "platform/testing/fixture.hpp"

using namespace sample;
using Totals = CheckedCompany;

TEST_F(Totals, TwoDiscountsGiveOneValueInHeaderHistoryAndCost)
{
    const ref goods = article("Kołek"), bought = open(type::PZ);
    updatePosition(add(bought, {goods, 1000, 10.05}), "RABAT = -10, RABAT2 = -5");
    approve(bought);
    EXPECT_EQ(header(bought, "WARTOSC_NETTO"), "8590");
    issue({{goods, 1000, 20}});
    EXPECT_EQ(show("select WARTOSC, WARTOSC_ZAKUPU from HISTORIA_MAGAZYNU where ID_ARTYKULU = {} order by ID_HISTORII", goods),
              "8590|8590; 20000|8590");
}
