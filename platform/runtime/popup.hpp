// A menu at the mouse or below a button.
#pragma once
#include "platform/runtime/controls.hpp"
#include <deque>

class POPUPCLASS {
public:
    struct Item {
        std::string shown, name, icon, key;  // "text <Ctrl+K>" is taken apart into shown and key
        int level = 1;                       // 2 = in the sub-menu of the last item of level 1
        bool disabled = false, hidden = false, checked = false;
        Handler chosen;
        Control* mimicked = nullptr;
    };
    explicit POPUPCLASS(Window& window) : owner(window) {}

    Item& add(text shown, Handler chosen, text icon = "", int level = 1);
    Item& add(Control& mimicked, text shown = "", int level = 1);  // its text, icon, key and state, and a press
    void separator(int level = 1);                                 // those at an end or beside another one do not show
    Item& ADDITEM(text shown, text name, int level = 0);           // "-" = separator; level 0 = that of the item before
    Item* find(text name);
    void set(text name, text shown, text icon = "");
    void enable(text name, bool);
    void check(text name, bool);
    void clear() { items.clear(); }
    bool empty() const { return items.empty(); }

    // Shows the menu and runs what the chosen item has: handler or control, else `other` with its name. Answers the
    // name, empty when nothing was chosen.
    std::string ASK(const Control* below = nullptr);
    Handler opening;  // runs first: sets the items' states
    Callback<text> other;
private:
    Window& owner;
    std::deque<Item> items;
};
