#include "platform/testing/company.hpp"
#include <gtest/gtest.h>

using namespace sample;

TEST(OrderingPerson, IsNamedOnlyWhileTheOrdersAgree)
{
    Company company;
    const ref issue = company.open(type::WZ);
    auto realize = [&](text person) {
        const ref order = company.order({{cement, 1}});
        company.db.execute("update ZAMOWIENIE set OSOBA_ZAMAWIAJACA={} where ID_ZAMOWIENIA={}", person, order);
        company.db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ID_POZ_ZAM=(select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA"
                           " where ID_ZAMOWIENIA={}) where ID_POZ_DOK_MAG={}",
                           order, company.add(issue, {cement, 1}));
        return company.db.value<std::string>("call WU_PobierzOsobeOdbierajacazZamowien({}, 1)", issue);
    };
    EXPECT_EQ(realize("Jan Nowak"), "Jan Nowak");
    EXPECT_EQ(realize(""), "Jan Nowak");
    EXPECT_EQ(realize("Ewa Lis"), "");
}
