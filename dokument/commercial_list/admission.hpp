// Showing the commercial document in DOKH.
#pragma once
#include "platform/values/texts.hpp"

// In its form, or in that of a correction. Who may not see it gets `refusal`.
void viewCommercialDocument(text refusal = "Brak uprawnień na podgląd dokumentów handlowych!");
// In this warehouse; a refusal is told. The right to the warehouse document is asked with the first goods: services need none.
bool mayAddCommercialDocument();
