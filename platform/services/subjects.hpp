// What a question is about, by the name that the person knows.
#pragma once
#include "platform/values/fields.hpp"

std::string subjectOf(const Record&);  // number and contractor, or the name
// "Bruk-Pol, Budomex i jeszcze 3". Without a `name`, SQL over a row, they are called as `namesOf` says.
std::string subjectsOf(text table, text condition, text name = "");
std::string namesOf(text table);  // by their numbers; a document without one by its kind, contractor and day; others by their names
bool confirmedFor(text question, text subject);  // both in one box
