#include "platform/display/screenroom.hpp"
#include "platform/values/texts.hpp"
#include <gtest/gtest.h>

TEST(ScreenRoom, AWindowStaysWithinReachWhenTheScreenChanges)
{
    const QRect large(0, 0, 1920, 1080), small(0, 0, 1366, 768);
    const struct {
        text name;
        QRect now, before, frame, place;
    } cases[] = {
        {"a full one follows", small, large, large, small},
        {"also to a larger screen", large, small, small, large},
        {"one that the manager has fitted stays", small, large, small, small},
        {"one beyond the edge is moved", small, large, {1000, 500, 800, 600}, {566, 168, 800, 600}},
        {"a larger one shrinks", small, large, {100, 100, 1500, 700}, {0, 68, 1366, 700}},
        {"one in reach stays", small, large, {100, 50, 800, 600}, {100, 50, 800, 600}},
    };
    for (const auto& one : cases) EXPECT_EQ(qt::placeIn(one.now, one.before, one.frame), one.place) << one.name;
}
