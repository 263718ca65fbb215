// The automatic entry that a sale to a member of the loyalty programme earns; a correction's holds the difference.
#pragma once
#include "platform/procedures/commercial/invoices.hpp"

namespace invoices::loyalty {
void noteTerms(Server&, const Invoice&);  // when a change of it begins: whether its points are those of today's terms
void follow(Server&, const Invoice& approved);
void remove(Server&, ref invoice);
}
