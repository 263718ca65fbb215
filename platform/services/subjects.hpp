// What a question is about, by the name that the person knows.
#pragma once
#include "platform/values/fields.hpp"

std::string subjectOf(const Record&);  // number and contractor, or the name
// "Bruk-Pol, Budomex i jeszcze 3". Without a `name` they are called by their numbers, or else by their names.
std::string subjectsOf(text table, text condition, text name = "");
bool confirmedFor(text question, text subject);  // both in one box
