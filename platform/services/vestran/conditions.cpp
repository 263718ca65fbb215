#include "platform/services/vestran/conditions.hpp"
#include "platform/tables/globals.hpp"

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

Conditions& Conditions::begins(text column, text value)
{
    return when(!CLIP(value).empty(), std::string(column) + " LIKE {}", CLIP(value) + "%");
}

Conditions& Conditions::holds(text column, text value)
{
    return when(!CLIP(value).empty(), std::string(column) + " LIKE {}", "%" + CLIP(value) + "%");
}

Conditions& Conditions::equals(text column, text value) { return when(!CLIP(value).empty(), std::string(column) + "={}", CLIP(value)); }
Conditions& Conditions::equals(text column, ref id) { return when(id > 0, std::string(column) + "={}", id); }

Conditions& Conditions::among(text column, text select, const Conditions& inner)
{
    return when(!inner.empty(), std::string(column) + " in (" + std::string(select) + " where (" + inner.sql() + "))");
}

std::string withinGlobalDates()
{
    return GLO::ZAKRESPOS > 1 ? sqlText("between {} and {}", GLO::DATA_OD, GLO::DATA_DO) : "between 1 and 99999";
}
