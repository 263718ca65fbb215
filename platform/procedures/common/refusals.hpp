// Why a procedure refuses, for the windows that then go on in another way. The engine only carries it, and has a few of its own below these.
#pragma once
#include "platform/engine/server.hpp"

namespace refusals {
constexpr Refusal::Kind done{16},  // no refusal: the work stays, and the words tell what became of it
    question{17},                  // the user decides whether it matters
    exists{18},                    // what it would make is there already
    shortage{19},                  // of goods
    descriptive{20},               // for good: only what describes the document can still change
    byZero{21};                    // a formula divides by it
}
