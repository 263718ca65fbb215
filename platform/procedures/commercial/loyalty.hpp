// The automatic entry that a sale to a member of the loyalty programme earns; a correction's holds the difference.
#pragma once
#include "platform/procedures/commercial/invoices.hpp"

namespace invoices::loyalty {
void follow(Server&, const Invoice& approved);
void remove(Server&, ref invoice);
}
