// Apart from plans.hpp, which every list includes.
#pragma once
#include "platform/values/texts.hpp"

// The select with tables in place of the views that only join columns to them, where it names none of those columns: SQLite would look up
// each joined row for nothing. The select must name its columns ("A.*" has fewer in a table).
std::string withoutViews(text select);
