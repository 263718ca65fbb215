// A command that names in its own line what its user must be allowed. Who runs commands asks it first.
//   {"1111_000_BLOKDOK", "Zablokowanie dokumentu", needs("BlokDok", &W::block)}
#pragma once
#include "platform/runtime/callback.hpp"
#include "platform/values/texts.hpp"

struct Command {
    std::function<bool()> asked;  // a refusal is told; empty = everybody
    Handler run;
};
inline Command everybody(Handler run) { return {{}, std::move(run)}; }
// A right that is granted for a warehouse is asked in the present one, or in `place`.
Command needs(text code, Handler run);
Command needs(text code, const std::string& refusal, Handler run);
Command needsIn(std::function<ref()> place, text code, Handler run);

std::string withMissingRight(text refusal, text code);  // for a refusal that is told elsewhere
std::string missingRight(text code);                    // in few words, for the tip of what is greyed
