// What a question is about, by the name that the person knows.
#pragma once
#include "platform/values/fields.hpp"

std::string subjectOf(const Record&);                                     // number and contractor, or the name
std::string subjectsOf(text table, text condition, text name = "NAZWA");  // "Bruk-Pol, Budomex i jeszcze 3"
bool confirmedFor(text question, text subject);                           // both in one box
