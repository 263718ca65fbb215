#include "platform/services/conditions.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"
#include <algorithm>
#include <fmt/ranges.h>

Conditions& Conditions::append(text condition)
{
    if (CLIP(condition).empty()) return *this;
    if (!all.empty()) all += joint;
    all += condition;
    return *this;
}

Conditions& Conditions::joinedBy(text word)
{
    joint = " " + std::string(word) + " ";
    return *this;
}

Conditions& Conditions::oneOf(int chosen, std::initializer_list<text> conditions)
{
    return chosen >= 1 && chosen <= std::ssize(conditions) ? append(conditions.begin()[chosen - 1]) : *this;
}

namespace {
// Blanks around what somebody typed mean nothing, and only % and _ are wildcards.
std::string soughtText(text typed) { return CLIP(typed.substr(std::min(typed.find_first_not_of(' '), typed.size()))); }
std::string soughtPattern(text typed) { return replaced(soughtText(typed), "[", "[[]"); }
}

Conditions& Conditions::begins(text column, text value)
{
    return when(!soughtText(value).empty(), std::string(column) + " LIKE {}", soughtPattern(value) + "%");
}

Conditions& Conditions::holds(text column, text value)
{
    return when(!soughtText(value).empty(), std::string(column) + " LIKE {}", "%" + soughtPattern(value) + "%");
}

Conditions& Conditions::equals(text column, text value)
{
    return when(!soughtText(value).empty(), std::string(column) + "={}", soughtText(value));
}
Conditions& Conditions::equals(text column, ref id) { return when(id > 0, std::string(column) + "={}", id); }

Conditions& Conditions::among(text column, text select, const Conditions& inner)
{
    return when(!inner.empty(), std::string(column) + " in (" + std::string(select) + " where (" + inner.sql() + "))");
}

namespace {
constexpr text testOpens = "exists (select 1 from (", testCloses = ") found where found.LINK=";

// The joins take what order suits a search by `column`; "inner" tells which had one of their own.
std::string existing(text column, text select, const Conditions& inner)
{
    const std::size_t from = select.find(" from ");
    return testedAmong(column, fmt::format("{} as LINK{} where ({})", select.substr(0, from),
                                           replaced(select.substr(from), "cross join", "inner join"), inner.sql()));
}
}

std::string testedAmong(text column, text links) { return fmt::format("{}{}{}{})", testOpens, links, testCloses, column); }

// Exchanges what stands in quotes for `texts`, which may be none.
static std::string exchangedTexts(text sql, std::vector<std::string>& texts)
{
    std::vector<std::string> parts = split(sql, '\'');
    texts.resize(parts.size());
    for (std::size_t place = 1; place < parts.size(); place += 2) std::swap(parts[place], texts[place]);
    return fmt::format("{}", fmt::join(parts, "'"));
}

std::string readingAll(text condition)
{
    std::vector<std::string> typed;  // may hold the words that are looked for here
    std::string sql = exchangedTexts(condition, typed);
    for (const std::string column : {"A.ID_MAGAZYNU=", "A.ID_FIRMY="})  // only a bare column turns a quoted number into a number
        sql = replaced(replaced(sql, column, "+" + column), "+" + column + "'", column + "'");
    for (std::size_t close = sql.rfind(testCloses); close != text::npos; close = sql.rfind(testCloses, close)) {
        const std::size_t open = sql.rfind(testOpens, close), column = close + testCloses.size(), end = sql.find(')', column);
        const std::size_t select = open + testOpens.size(), where = std::min(sql.find(" where (", select), close);
        const bool negated = text(sql).substr(0, open).ends_with("not ");  // a set with an empty link in it would have no opposite
        if (!negated)
            sql.replace(open, end - open,
                        fmt::format("{} in ({}{}", sql.substr(column, end - column),
                                    replaced(text(sql).substr(select, where - select), "inner join", "cross join"),
                                    text(sql).substr(where, close - where)));
        close = open;
    }
    return exchangedTexts(sql, typed);
}

// A set in "in (…)" is built anew for every statement of a page, while "exists" must pass all rows to find a rare one.
Conditions& Conditions::linked(text column, text select, const Conditions& inner, int few)
{
    if (inner.empty()) return *this;
    const std::size_t from = select.find(" from ");
    const std::string joins(select.substr(from));
    if (one<int>(fmt::format("select count(*) from (select 1{} where ({}) limit {})", joins, inner.sql(), few)) < few)
        return among(column, select, inner);
    return append(existing(column, select, inner));
}

Conditions& Conditions::unlinked(text column, text select, const Conditions& inner)
{
    return inner.empty() ? *this : append("not " + existing(column, select, inner));
}

std::string withinGlobalDates()
{
    return GLO::ZAKRESPOS > 1 ? sqlText("between {} and {}", GLO::DATA_OD, GLO::DATA_DO) : "between 1 and 99999";
}
