// A trial shows only that a benchmark still works: TORVAN_TRIAL=1 runs each once, on a small company.
#pragma once
#include <cstdlib>

inline bool isTrial()
{
    static const bool trial = std::getenv("TORVAN_TRIAL") != nullptr;
    return trial;
}
template <class Number> Number unlessTrial(Number full, Number trial = 1) { return isTrial() ? trial : full; }
