// Which kind of document a shared service is asked about.
#pragma once
#include "platform/values/fields.hpp"

// Procedures that count 1 and 2 instead take any number but 1 for a commercial document.
enum class DocumentFamily : byte { none = 0, warehouse = 1, order = 2, retail = 3, commercial = 4 };
inline Value toValue(DocumentFamily family) { return std::int64_t(family); }
