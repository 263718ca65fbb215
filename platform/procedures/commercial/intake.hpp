// New positions of an open invoice, on the warehouse document that takes them.
#pragma once
#include "platform/procedures/commercial/invoices.hpp"

namespace invoices {
// The position in the base currency. A currency price that it has stands.
using Pricing = std::function<warehouse::NewPosition(const warehouse::Document&)>;
ref addPosition(Server&, const Invoice& open, ref article, const Pricing&);
}
