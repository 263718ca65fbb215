// Which article a typed or scanned code stands for.
#pragma once
#include "platform/values/fields.hpp"
#include <optional>

struct BARCODE_INFO;

struct CodeMatch {
    ref article;  // 0 = the warehouse has none with that code
    ref unit;     // 0 = the code names none
    Decimal<4> quantity;
    bool described = false;  // the barcode carries a description
    Text<20> barcode;        // as it is stored
    std::string note;        // which the barcode gives to the position
    decimal amount = 0;      // to pay, on a label of the scales that holds it in place of the weight
};

// Whether the beginning of a barcode is enough.
enum class CodeSearch : byte { asUserSet, whole };

// Barcodes, in-store codes with a weight, and PLU codes. Nothing = a malformed code or a failure, which the user was told.
std::optional<CodeMatch> lookUpCode(ref warehouse, text code, CodeSearch = CodeSearch::asUserSet);

enum class UsualUnit : byte { ofStorage, ofSale, ofPurchase };  // that of goods found by their PLU
// The same for a code that is taken apart already, with the quantity of the barcode alone. Nothing = FILEERRORMSG tells the failure.
std::optional<CodeMatch> matchCode(ref warehouse, text code, const BARCODE_INFO&, UsualUnit, CodeSearch = CodeSearch::asUserSet);
// A label of the scales may hold the amount to pay: gives it the quantity in `unit` that costs as much by the net or gross sale price.
// Of goods that are not divisible it is one at that price, which stays in NAMOUNT.
void weighByAmount(BARCODE_INFO&, ref article, ref unit, bool byGross = true);
