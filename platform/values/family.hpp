// Which kind of document a shared service is asked about.
#pragma once
#include "platform/values/fields.hpp"

// Procedures that only tell a warehouse document from an invoice take any number but 1 for the latter.
enum class DocumentFamily : byte { none = 0, warehouse = 1, order = 2, retail = 3, commercial = 4 };
inline Value toValue(DocumentFamily family) { return std::int64_t(family); }

// For those that know no orders, and so count to two.
enum class WarehouseOrCommercial : byte { warehouse = 1, commercial = 2 };
inline Value toValue(WarehouseOrCommercial which) { return std::int64_t(which); }
