// The rows that a list has described in PARAMETRYRPORTUG for a sum or an export.
#pragma once
#include "platform/tables/record.hpp"

// One condition over alias A, in parentheses and never empty. `buffer` is the list's.
std::string listedCondition(FILEMANAGER& buffer);
