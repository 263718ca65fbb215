// The extension slots of a window: publish its variables, run the slot, read back, clear.
#pragma once
#include "platform/runtime/controls.hpp"

class SlotVariables {
public:
    void give(text name, text sqlType, const Literal& value);
    void share(text name, text sqlType, Field);  // the slot may change it
private:
    friend class Hooks;
    explicit SlotVariables(text slot) : slot(slot) {}
    std::string slot;
    std::vector<std::pair<std::string, Field>> shared;
};

class Hooks {
public:
    using Variables = Callback<SlotVariables&>;  // called only for a slot that exists
    Hooks(Window& window, text prefix, int32 context, Variables variables = {})
        : prefix(prefix), context(context), owner(window), variables(std::move(variables))
    {}
    // The slot prefix + action + event, then prefix + "A" + event. False = one refused. `more` adds to the variables.
    bool run(char action, text event, ref id, ref id2 = 0, const Variables& more = {});
    bool runSlot(text code, ref id, ref id2 = 0, const Variables& more = {});  // by its whole code
    // The slots "2" of a list, which learn whether its insert, change or delete was done.
    void afterRequest(byte request, byte response, ref id);
    static char actionOf(byte request);  // D insert, P change, U delete, else A
    std::string prefix;
    int32 context;
private:
    Window& owner;
    Variables variables;
};
