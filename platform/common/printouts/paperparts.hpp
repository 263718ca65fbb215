// What the papers of all documents with positions are made of.
#pragma once
#include "platform/common/printouts/contents.hpp"
#include "platform/tables/globals.hpp"

inline constexpr text unapproved = "DOKUMENT NIEZATWIERDZONY";

struct Shown {
    bool prices = true, vat = true, returns = false;
};
void addItems(Paper&, const Items&, const Shown&);
void addVat(Paper&, const std::vector<VatLine>&, text caption = "");
void addTotal(Paper&, text name, decimal amount, text currency = GLO::WAL_BAZOWA);  // also in words
std::string issuerOf(ref employee, ref user);
