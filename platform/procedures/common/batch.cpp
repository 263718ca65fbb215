#include "platform/procedures/common/batch.hpp"
#include "platform/engine/server.hpp"
#include <fmt/format.h>

namespace {
void appendJson(std::string& json, const Value& value)
{
    const auto* characters = std::get_if<std::string>(&value);
    if (!characters) {
        json += std::holds_alternative<std::monostate>(value) ? "null" : literalOf(value);
        return;
    }
    json += '"';
    for (const char c : *characters)
        if (c == '"' || c == '\\' || static_cast<unsigned char>(c) < ' ') json += fmt::format("\\u{:04x}", int(c));
        else json += c;
    json += '"';
}
}

void Batch::addRow(std::initializer_list<Value> values)
{
    rows += rows.empty() ? "[" : ",[";
    for (const Value& value : values) {
        appendJson(rows, value);
        rows += ',';
    }
    rows.back() = ']';
}

std::string Batch::sourceOf(text packed) const
{
    std::string list;
    for (std::size_t i = 0; i < columns.size(); ++i)
        list += fmt::format("{}json_extract(value, '$[{}]') as {}", i ? ", " : "", i, columns[i]);
    return "(select " + list + sqlText(" from json_each({}))", packed);
}
