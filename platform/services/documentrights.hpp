// What the user may see of documents and of prices.
#pragma once
#include "platform/values/numbers.hpp"

struct DokumentHandlowy;
struct DokumentMagazynowy;

bool maySee(const DokumentMagazynowy&);  // its author always may
// Receipts and issues at purchase prices need the rights to purchase prices, every issue the right to prices of issues.
bool maySeePrices(const DokumentMagazynowy&);
bool maySeeAllPrices(ref warehouse);
// The same as a condition over alias A, for sums; never empty.
std::string pricesVisible();

bool maySee(const DokumentHandlowy&);
bool maySeePrices(const DokumentHandlowy&);  // of its positions

bool maySeeSalePrices(ref warehouse);  // of its articles
