// Other companies than the sample one, for benchmarks.
#pragma once
#include "platform/engine/server.hpp"

// The path of a file of that name in the temporary folder. When it is missing, `grow` makes it out of the sample company.
std::string keptCompany(const std::string& name, const std::function<void(Server&)>& grow);
// From now on every Company, and so every Desk, works on a copy of this file. Empty: on the sample company again.
void copyCompaniesFrom(std::string file);
