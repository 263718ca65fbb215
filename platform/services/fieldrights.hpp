// The columns that need a right of their own beside that for the record. The form that greys a field,
// the group change that writes it and the imports all ask here.
#pragma once
#include "platform/tables/record.hpp"

text rightOfColumn(text table, text column);  // empty = none of its own
bool mayWrite(text table, text column, ref place = 0);
bool mayWrite(const FILEMANAGER&, const Field& column, ref place = 0);
