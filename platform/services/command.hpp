// A command that names in its own line what its user must be allowed. Who runs commands asks it first.
//   {"1111_000_BLOKDOK", "Zablokowanie dokumentu", needs("BlokDok", &W::block)}
#pragma once
#include "platform/procedures/rights/rights.hpp"
#include "platform/runtime/callback.hpp"

struct Command {
    std::function<bool()> asked;  // a refusal is told; empty = everybody
    Handler run;
};
inline Command everybody(Handler run) { return {{}, std::move(run)}; }
// A right that is granted for a warehouse is asked in the present one, or in `place`.
Command needs(text code, Handler run);
Command needs(text code, const std::string& refusal, Handler run);
Command needsIn(std::function<ref()> place, text code, Handler run);
