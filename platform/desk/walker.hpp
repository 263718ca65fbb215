// Walks through every door of a window, the buttons around its lists and the items of their menus, and of the windows behind them.
#pragma once
#include "platform/desk/desk.hpp"
#include <set>

class Walker {
public:
    explicit Walker(Desk& desk) : desk(desk) {}

    std::function<void()> open;                        // the first window
    std::function<void(const std::string& way)> look;  // at the box or the window that is in front, once for each of its tabs
    std::function<void()> use;                         // what else to do in a window behind a door; empty = nothing
    bool agrees = false;                               // answers questions by "Tak"; else as Enter would

    void walk();
    std::set<std::string> seen;  // procedures of windows
private:
    struct Door {
        std::string name;
        std::function<void()> open;
    };
    using Way = std::vector<Door>;

    void answer();
    std::vector<std::string> otherAnswers();
    void answerAndLook(const std::string& way);
    void closeAll();
    bool reach(const Way&);
    bool hasRows() const;
    Way doors();
    void walkFrom(const Way&, const std::string& told);
    Desk& desk;
};
