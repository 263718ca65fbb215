// Which article a typed or scanned code stands for, and how much of it.
#pragma once
#include "kontrahent/chosen.hpp"
#include <optional>

struct BARCODE_INFO;

// Whether the beginning of a barcode is enough.
enum class CodeSearch : byte { asUserSet, whole };

// Barcodes, in-store codes with a weight or an amount, and PLU codes. No article = the warehouse has none with that code.
// Nothing = a malformed code or a failure, which the user was told.
std::optional<Chosen> lookUpCode(ref warehouse, text code, CodeSearch = CodeSearch::asUserSet);

bool isBarcode(ref warehouse, text code);  // whole, or a label of the scales; tells nothing

struct CodeMatch {
    Chosen chosen;
    bool describes = false;  // the barcode is to give its description to positions also when it is scanned
};
// The same for a code that is taken apart already. Nothing = FILEERRORMSG tells the failure.
std::optional<CodeMatch> matchCode(ref warehouse, text code, const BARCODE_INFO&, CodeSearch = CodeSearch::asUserSet);

// A label of the scales may hold the amount to pay in place of a quantity. Of goods that are measured it is as much as costs that by the
// net or gross sale price; of others one, at that amount, which counts only where they are sold.
void weighLabel(Chosen&, bool byGross, bool sold);
