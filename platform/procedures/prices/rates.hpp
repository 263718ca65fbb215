// Rates of currencies that documents have brought, for days of which the company has none. `prices.hpp` reads and keeps rates.
#pragma once
#include "platform/engine/server.hpp"

namespace prices {
// SQL from "from": the rates known on that day of a currency, which is SQL too. One that a document has brought holds only until the
// next working day.
std::string ratesKnownOn(const std::string& currency, date day);
void forgetTypedRate(Server&, text currency, date, decimal rate);  // its document was changed or deleted
}
