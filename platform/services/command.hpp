// A command that names in its own line what its user must be allowed. Who runs commands asks it first.
//   {"1111_000_BLOKDOK", "Zablokowanie dokumentu", needs("BlokDok", &W::block)}
#pragma once
#include "platform/procedures/rights/rights.hpp"
#include "platform/runtime/callback.hpp"

enum class ActsOn : byte { marked, highlighted, nothing };  // the first also on the highlighted row, while none is marked
struct Command {
    std::function<bool()> asked;  // a refusal is told; empty = everybody
    Handler run;
    ActsOn rows = ActsOn::marked;
};
inline Command everybody(Handler run) { return {{}, std::move(run)}; }
// The list's marks do not matter to it then, so nobody is asked about hidden ones.
inline Command actingOn(ActsOn rows, Command command)
{
    command.rows = rows;
    return command;
}
// A right that is granted for a warehouse is asked in the present one, or in `place`.
Command needs(text code, Handler run);
Command needs(text code, const std::string& refusal, Handler run);
Command needsIn(std::function<ref()> place, text code, Handler run);
