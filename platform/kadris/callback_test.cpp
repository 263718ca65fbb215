#include "platform/kadris/window.hpp"
#include <gtest/gtest.h>

namespace {

struct Counter {
    byte add(int step) { return (count += step) > 2 ? notifyLevel : goOn; }
    int count = 0;
};

struct First : Window {
    First() : Window("First", "") {}
    void act() {}
};

struct Second : Window {
    Second() : Window("Second", "") {}
    using Window::arrange;
    Button Copied{*this, "Skopiowany", &First::act};
};

}

TEST(Callback, CallsTheMemberOfAComponentAndRefusesThatOfAnotherWindow)
{
    Second window;
    Counter counter;
    const Callback<int> add{&counter, &Counter::add};
    EXPECT_EQ(add(window, 2), goOn);
    EXPECT_EQ(add(window, 1), notifyLevel);
    EXPECT_THROW(window.arrange(), std::logic_error);
    EXPECT_THROW(window.Copied.accepted(window), std::logic_error);
}
