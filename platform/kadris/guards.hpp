// The fields of a form whose columns need a right of their own (procedures/rights/fields.hpp): grey for whoever lacks it, with the right in
// their tip. The form does nothing for it; a control whose variable is the window's own names its column (`Setup::column`).
#pragma once
#include "platform/procedures/rights/fields.hpp"
#include "platform/runtime/controls.hpp"

class FieldGuards {
public:
    void find(const std::vector<Control*>&);  // and asks
    void ask();                               // again: the record may have moved to another warehouse, or have been saved
private:
    std::vector<std::pair<Control*, GuardedField>> all;
};
