// For tests that watch over all procedures.
#pragma once
#include <string>
#include <vector>

std::vector<std::string> registeredProcedures();
