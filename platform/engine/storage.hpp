// How a column is stored.
#pragma once
#include "platform/values/fields.hpp"

// "text", "blob", "real" or "integer". What stands in for a column needs the same type, or its index no longer serves.
text storageOf(const ColumnInfo&);
