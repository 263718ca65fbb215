// The Polish collation, and the functions of the dialect that SQLite lacks or answers otherwise.
#include "platform/engine/body.hpp"
#include "platform/values/positionvalue.hpp"
#include <algorithm>
#include <charconv>

namespace engine {
namespace {

using Arguments = std::span<sqlite3_value*>;

constexpr int dayOf1900 = 36163;  // a date with a time counts days from here
constexpr double hundredthsADay = 8'640'000;
constexpr int mostPlaces = 10, longestSpace = 8000;

int compare(void*, int sizeA, const void* a, int sizeB, const void* b)
{
    return compareTexts({static_cast<const char*>(a), std::size_t(sizeA)}, {static_cast<const char*>(b), std::size_t(sizeB)});
}

std::size_t countOf(sqlite3_value* value) { return std::size_t(std::max(0, sqlite3_value_int(value))); }
Calendar calendarAt(sqlite3_value* moment) { return calendarOf(std::floor(sqlite3_value_double(moment)) + dayOf1900); }

Value roundValue(Arguments a)
{
    int places = a.size() > 1 ? sqlite3_value_int(a[1]) : 0;
    double value = sqlite3_value_double(a[0]);
    return places < 0 ? ROUND(value, std::pow(10, -places)) : toPlaces(value, std::min(places, mostPlaces));
}

Value numericOf(Arguments a)
{
    if (sqlite3_value_type(a[0]) != SQLITE_TEXT) return valueOf(a[0]);
    std::string typed = CLIP(textOf(a[0]));
    typed.erase(0, typed.find_first_not_of(' '));
    if (typed.starts_with('+')) typed.erase(0, 1);
    double number = 0;
    auto read = std::from_chars(typed.data(), typed.data() + typed.size(), number, std::chars_format::fixed);
    return read.ec == std::errc() && read.ptr == typed.data() + typed.size() && std::isfinite(number) ? Value(number) : Value();
}

Value rightOf(Arguments a)
{
    text whole = textOf(a[0]);
    auto length = std::size_t(std::ranges::count_if(whole, [](char c) { return (c & 0xC0) != 0x80; }));
    return toValue(whole.substr(cut(whole, length - std::min(length, countOf(a[1]))).size()));
}

PositionValue positionOf(Arguments a)
{
    auto number = [&](std::size_t i) { return i < a.size() ? sqlite3_value_double(a[i]) : 1; };
    return PositionValue({number(0), number(1), number(2), std::clamp(sqlite3_value_int(a[3]), 0, mostPlaces), number(4), number(5)});
}

struct Builtin {
    const char* name;
    int arguments;
    Value (*body)(Arguments);
    bool takesNull = false;  // otherwise NULL gives NULL
};

const Builtin builtins[] = {
    {"round", 1, roundValue},
    {"round", 2, roundValue},
    {"price_after_discounts", 4, [](Arguments a) { return toValue(positionOf(a).price); }},
    {"position_value", 6, [](Arguments a) { return toValue(positionOf(a).value); }},
    {"upper", 1, [](Arguments a) { return toValue(UPPER(textOf(a[0]))); }},
    {"lower", 1, [](Arguments a) { return toValue(LOWER(textOf(a[0]))); }},
    {"len", 1, [](Arguments a) { return toValue(lengthOf(textOf(a[0]))); }},
    {"space", 1, [](Arguments a) { return toValue(std::string(std::min<std::size_t>(countOf(a[0]), longestSpace), ' ')); }},
    {"left_of", 2, [](Arguments a) { return toValue(cut(textOf(a[0]), countOf(a[1]))); }},
    {"right_of", 2, rightOf},
    {"numeric_of", 1, numericOf},
    {"isnumeric", 1, [](Arguments a) { return toValue(numericOf(a).index() != 0); }, true},
    {"getdate", 0, [](Arguments) { return toValue(TODAY() - dayOf1900 + (CLOCK() - 1) / hundredthsADay); }},
    {"year", 1, [](Arguments a) { return toValue(calendarAt(a[0]).year); }},
    {"month", 1, [](Arguments a) { return toValue(calendarAt(a[0]).month); }},
    {"day", 1, [](Arguments a) { return toValue(calendarAt(a[0]).day); }},
};

void callBuiltin(sqlite3_context* context, int count, sqlite3_value** values)
{
    const auto& builtin = *static_cast<const Builtin*>(sqlite3_user_data(context));
    if (count > 0 && !builtin.takesNull && sqlite3_value_type(values[0]) == SQLITE_NULL) return;
    try {
        answer(context, builtin.body({values, std::size_t(count)}));
    } catch (const std::exception& failure) {
        sqlite3_result_error(context, failure.what(), -1);
    }
}

}

text textOf(sqlite3_value* value)
{
    auto* characters = reinterpret_cast<const char*>(sqlite3_value_text(value));
    return characters ? text(characters, std::size_t(sqlite3_value_bytes(value))) : text();
}

Value valueOf(sqlite3_value* value)
{
    switch (sqlite3_value_type(value)) {
    case SQLITE_INTEGER: return std::int64_t(sqlite3_value_int64(value));
    case SQLITE_FLOAT: return sqlite3_value_double(value);
    case SQLITE_TEXT: return std::string(textOf(value));
    case SQLITE_BLOB: {
        auto* bytes = static_cast<const char*>(sqlite3_value_blob(value));
        return Blob{{bytes, bytes + sqlite3_value_bytes(value)}};
    }
    default: return {};
    }
}

void answer(sqlite3_context* context, const Value& value)
{
    if (auto* whole = std::get_if<std::int64_t>(&value)) sqlite3_result_int64(context, *whole);
    else if (auto* number = std::get_if<double>(&value)) sqlite3_result_double(context, *number);
    else if (auto* s = std::get_if<std::string>(&value))
        sqlite3_result_text64(context, s->data(), s->size(), SQLITE_TRANSIENT, SQLITE_UTF8);
    else if (auto* blob = std::get_if<Blob>(&value))
        sqlite3_result_blob64(context, blob->bytes.data(), blob->bytes.size(), SQLITE_TRANSIENT);
    else sqlite3_result_null(context);
}

void addBuiltins(sqlite3* connection)
{
    sqlite3_create_collation(connection, "polish", SQLITE_UTF8, nullptr, compare);
    for (const Builtin& builtin : builtins)
        sqlite3_create_function(connection, builtin.name, builtin.arguments, builtin.arguments > 0 ? pure : SQLITE_UTF8,
                                const_cast<Builtin*>(&builtin), callBuiltin, nullptr, nullptr);
}

}
