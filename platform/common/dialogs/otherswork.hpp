// Rows that no lock guards: two people may have them in their windows at once.
#pragma once
#include "platform/values/fields.hpp"
#include <optional>
#include <vector>

struct TypedColumn {
    text column, caption;
    Value atOpening, typed;
};
// What stands after "set" to store only what was changed; empty: nothing was. `row` names it: "TABLE where …". Nothing is answered when a
// colleague has changed the same since and the person lets that stand.
std::optional<std::string> changesOver(const std::string& row, const std::vector<TypedColumn>&);
