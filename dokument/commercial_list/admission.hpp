// Showing the commercial document in DOKH.
#pragma once
#include "platform/values/texts.hpp"

// In its form, or in that of a correction. Who may not see it gets `refusal`.
void viewCommercialDocument(text refusal = "Brak uprawnień na podgląd dokumentów handlowych!");
// In this warehouse, goods and all; a refusal is told.
bool mayAddCommercialDocument(bool withGoods = true);
