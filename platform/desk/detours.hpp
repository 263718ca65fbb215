// One piece of work done twice, each time by a process and in a copy of the company of its own: straight, and with a slip that is mended.
// What the company's tables hold in the end must not tell the two apart.
#pragma once
#include "platform/desk/desk.hpp"

namespace detours {

struct Step {
    text name;
    std::function<void(Desk&)> take;
    std::function<void(Desk&)> takeBack = {};  // what it has made is deleted, so that it can be taken anew
    bool anyTime = false;                      // it may also be the last one before saving
};

// From the login to a saved record. The first step opens the form, the last one saves it.
struct Work {
    text name;
    std::vector<Step> steps;
    std::function<void(Server&)> prepare = {};  // the company
    std::function<void(Desk&)> remove = {};     // deletes what was saved
    std::function<void(Desk&)> resume = {};     // opens the form of what a program has left that was cut off, from the login on
};

struct Slip {
    enum Way : byte {
        toggled,    // a check box or radio, and back
        chosen,     // another line of a drop list
        typed,      // another text
        picked,     // another row by the button beside the field
        opened,     // a window or question that a button brings, which is given up
        retaken,    // a step taken back and taken anew
        late,       // a step taken as the last one
        begunAnew,  // the form given up, and the work begun again
        cutOff,     // the program is, and the form resumed
        refused,    // the database refuses the saving, which is then repeated
        deleted     // what was saved is deleted, and the work done anew
    };
    std::size_t after = 0;  // that step, counted from 0
    Way way{};
    int control = 0, choice = 0;
    bool agrees = false;  // answers questions by "Tak", else by "Nie"
    std::string name;
};

struct Outcome {
    std::string failure;             // the work could not be done
    std::vector<std::string> cells;  // of all tables, sorted; of a detour only those that differ, "-" before the straight one's
    std::vector<Slip> slips;         // that the forms on the way offer
};

Outcome straight(const Work&);
Outcome with(const Work&, const std::vector<Slip>&, const Outcome& straight);
std::vector<Outcome> alone(const Work&, const std::vector<Slip>&, const Outcome& straight);  // each by itself, some at a time

}
