// What the user may see of one warehouse document.
#pragma once

struct DokumentMagazynowy;

bool maySee(const DokumentMagazynowy&);              // its author always may
// Receipts and issues at purchase prices need the rights to purchase prices, every issue the right to prices of issues.
bool maySeePrices(const DokumentMagazynowy&);
