// A result in one line, for tests to compare: "1|karton; 2|null".
#pragma once
#include "platform/engine/server.hpp"

inline std::string shown(const Rows& result)
{
    std::string line;
    for (const std::vector<Value>& row : result.rows) {
        if (&row != result.rows.data()) line += "; ";
        for (const Value& value : row) line += (&value == row.data() ? "" : "|") + (value.index() == 0 ? "null" : textOf(value));
    }
    return line;
}
