// What the host's menus open.
#pragma once
#include "platform/values/texts.hpp"
#include <span>

struct MenuEntry {
    text shown;                // "-" = separator
    void (*open)() = nullptr;  // none: the title of a menu, or a separator
    text icon = {};
    text windowKey = {};  // in the register of open windows; an open one comes to the front instead
    text key = {};
    bool inToolbar = false;
};

// Each of them runs on a thread of its own.
std::span<const MenuEntry> windowMenus();
