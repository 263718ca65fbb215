// For tests that watch over all procedures.
#pragma once
#include <string>
#include <vector>

struct RegisteredProcedure {
    std::string name, subject;  // the folder of its source
};
std::vector<RegisteredProcedure> registeredProcedures();
