// Letters that are typed into a list one after another are one word; after a pause the next begins another.
#pragma once
#include "platform/runtime/threads.hpp"

inline bool goesOnAfter(std::int64_t lastTyped)  // as clockNow tells it
{
    constexpr std::int64_t pause = 100;
    return clockNow() - lastTyped < pause;
}
