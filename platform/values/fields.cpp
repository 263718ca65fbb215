#include "platform/values/fields.hpp"
#include <algorithm>
#include <charconv>
#include <cmath>
#include <fmt/format.h>
#include <utility>

constinit thread_local Layout* Group::describing = nullptr;
constinit thread_local const std::byte* Group::origin = nullptr;

std::string textOf(const Value& v)
{
    struct {
        std::string operator()(std::monostate) const { return {}; }
        std::string operator()(std::int64_t n) const { return std::to_string(n); }
        std::string operator()(double d) const
        {
            if (!std::signbit(d) && d < 1e15 && d == std::trunc(d)) return std::to_string(std::int64_t(d));
            // 15 digits hide what a double adds to a decimal.
            std::string shown = fmt::format("{:.15g}", d);
            return shown.find('e') == std::string::npos ? shown : fmt::format("{:.10f}", d);
        }
        std::string operator()(const std::string& s) const { return s; }
        std::string operator()(const Blob& b) const { return b.bytes; }
    } shown;
    return std::visit(shown, v);
}

double numberOf(const Value& v)
{
    if (auto* whole = std::get_if<std::int64_t>(&v)) return double(*whole);
    if (auto* d = std::get_if<double>(&v)) return *d;
    auto* typed = std::get_if<std::string>(&v);
    if (!typed) return 0;
    std::string digits;
    for (char c : *typed)
        if (c != ' ') digits += c == ',' ? '.' : c;
    if (digits.starts_with('+')) digits.erase(0, 1);
    double number = 0;
    std::from_chars(digits.data(), digits.data() + digits.size(), number, std::chars_format::fixed);
    return number;
}

std::string literalOf(const Value& v)
{
    if (std::holds_alternative<std::monostate>(v)) return "null";
    if (auto* blob = std::get_if<Blob>(&v)) {
        std::string hex = "x'";
        for (unsigned char c : blob->bytes) fmt::format_to(std::back_inserter(hex), "{:02x}", c);
        return hex + "'";
    }
    if (auto* s = std::get_if<std::string>(&v)) return "'" + replaced(replaced(*s, text("\0", 1), ""), "'", "''") + "'";
    return textOf(v);
}

Value toValue(const Texts10& texts)
{
    std::string lines = texts[0];
    for (std::size_t i = 1; i < texts.size(); ++i) lines += "\n" + replaced(texts[i], "\n", " ");
    return lines.find_first_not_of('\n') == std::string::npos ? std::string() : lines;
}

Texts10 textsOf(const Value& v)
{
    Texts10 texts;
    auto lines = split(textOf(v), '\n');
    std::move(lines.begin(), lines.begin() + std::ptrdiff_t(std::min(lines.size(), texts.size())), texts.begin());
    return texts;
}

const ColumnInfo* Layout::find(text name) const
{
    for (const ColumnInfo& column : columns)
        if (same(column.name, name)) return &column;
    return nullptr;
}

void Group::addColumn(void* place, const char* name, const Type& type, const char* note)
{
    auto offset = std::size_t(static_cast<const std::byte*>(place) - origin);
    describing->columns.push_back({name, &type, offset, note});
}

void Group::describe(Layout& layout, void* place, void (*construct)(void*))
{
    // Constructing a group may describe another one on the way.
    auto* outerLayout = std::exchange(describing, &layout);
    auto* outerOrigin = std::exchange(origin, static_cast<std::byte*>(place));
    construct(place);
    describing = outerLayout;
    origin = outerOrigin;
}

Field Record::field(std::size_t place) const
{
    const ColumnInfo& column = layout_->columns[place];
    return {base + column.offset, *column.type};
}

Field Record::field(text name) const
{
    const ColumnInfo* column = layout_->find(name);
    return column ? Field(base + column->offset, *column->type) : Field();
}

text Record::nameOf(const Field& field) const
{
    for (const ColumnInfo& column : layout_->columns)
        if (base + column.offset == field.address()) return column.name;
    return {};
}

void Record::clear() const
{
    for (std::size_t i = 0; i < size(); ++i) field(i).clear();
}

void Record::copyFrom(const Record& other) const
{
    for (std::size_t i = 0; i < size(); ++i)
        if (Field source = other.field(layout_->columns[i].name)) field(i).set(source.value());
}

std::vector<Value> Record::values() const
{
    std::vector<Value> all;
    all.reserve(size());
    for (std::size_t i = 0; i < size(); ++i) all.push_back(field(i).value());
    return all;
}

// Place of the next {} that does not stand in a literal: a condition made earlier may hold any text.
static std::size_t nextGap(text pattern, std::size_t at)
{
    bool literal = false;
    for (; at < pattern.size(); ++at) {
        if (pattern[at] == '\'') literal = !literal;
        else if (!literal && pattern[at] == '{' && pattern.substr(at, 2) == "{}") return at;
    }
    return text::npos;
}

std::string fillIn(text pattern, std::initializer_list<Value> values)
{
    std::string result;
    result.reserve(pattern.size() + 8 * values.size());
    auto value = values.begin();
    for (std::size_t at = 0;;) {
        auto place = nextGap(pattern, at);
        if (place == text::npos || value == values.end()) {
            if (place != text::npos || value != values.end())
                throw std::logic_error("Liczba wartości nie pasuje do tekstu: " + std::string(pattern));
            return result.append(pattern.substr(at));
        }
        result.append(pattern.substr(at, place - at)).append(literalOf(*value++));
        at = place + 2;
    }
}
