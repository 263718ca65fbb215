// Which article a typed or scanned code stands for.
#pragma once
#include "platform/values/fields.hpp"
#include <optional>

struct CodeMatch {
    ref article;  // 0 = the warehouse has none with that code
    ref unit;     // 0 = the code names none
    Decimal<4> quantity;
    bool described = false;  // the barcode carries a description
    Text<20> barcode;        // as it is stored
};

// Whether the beginning of a barcode is enough.
enum class CodeSearch : byte { asUserSet, whole };

// Barcodes, in-store codes with a weight, and PLU codes. Nothing = a malformed code or a failure, which the user was told.
std::optional<CodeMatch> lookUpCode(ref warehouse, text code, CodeSearch = CodeSearch::asUserSet);
