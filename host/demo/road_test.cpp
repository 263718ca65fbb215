#include "host/demo/road.hpp"
#include <gtest/gtest.h>

TEST(Road, FromTheListToApprovedChangedAndResumedDocuments)
{
    int steps = 0;
    EXPECT_NO_THROW(walkWarehouseRoad("", [&](const std::string&) { ++steps; })) << "after step " << steps;
}

TEST(Road, FromAnEmptyCompanyThroughADayOfTrade)
{
    int steps = 0;
    EXPECT_NO_THROW(walkFirmsDay("", [&](const std::string&) { ++steps; })) << "after step " << steps;
}
