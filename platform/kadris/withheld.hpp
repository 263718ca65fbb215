// Values that the user has no right to see are blank wherever they would stand: a 0 would tell him something that is not so.
#pragma once
#include "platform/runtime/list.hpp"

// For a row handler. The fields, each in a column, become 0 for whatever is computed from them, and their cells stay empty.
void withhold(Row&, std::initializer_list<Field>);
