// The totals of an article's orders.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"

// Of the rows of POZYCJE_ZAMOWIEN_ARTYKULU_V that meet the condition, or of the marked ones.
void SumaHistoriiZamowienAsort(ref article, text condition, bool marked);
