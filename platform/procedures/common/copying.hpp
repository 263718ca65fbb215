// What every copy of a document or of a position takes over, on whichever road: one list of columns for positions and one for headers.
// A copy names only those that it leaves out, "A, B", and why.
#pragma once
#include "platform/procedures/common/rows.hpp"

// Those that both tables have. The clipboard and the views count as tables of positions.
std::string detailsOf(text from, text into, text leftOut = {});
void copyDetails(Server&, text from, ref original, text into, ref copy, text leftOut = {});
void copyThese(Server&, text from, ref original, text into, ref copy, const std::string& columns);
