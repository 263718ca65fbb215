// For sums that SQL would need a function call and a condition a figure for: the rows of a select one by one, as numbers (NULL is 0), which
// takes no memory. `take` must leave the database alone. false = failed, and FILEERRORMSG says why.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"
#include <functional>
#include <span>

bool eachRow(text select, const std::function<void(std::span<const decimal>)>& take);
