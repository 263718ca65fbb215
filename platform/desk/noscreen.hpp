// A display without a person: for tests of what happens without one, or of a window that is gone before a `Desk` could look at it.
#pragma once
#include "platform/runtime/display.hpp"

struct NoScreen : screen::Display {
    void show(std::shared_ptr<const screen::WindowState>) override {}
    void close(int) override {}
    void ask(std::shared_ptr<const screen::Question>) override {}
    void waits(int, std::int64_t) override {}
    void host(std::shared_ptr<const screen::HostState>) override {}
    void beep(int, int) override {}
    void openOutside(text) override {}
    void copy(text) override {}
    std::string pasted() override { return ""; }
};
