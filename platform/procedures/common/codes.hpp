// Instance codes follow the edit of their position.
#pragma once
#include "platform/engine/server.hpp"

namespace codes {
enum State { added = 1, changed = 2, deleted = 3 };  // FLAGA_STANU

// Makes the edit of the codes that the condition chooses final, or takes it back.
void endEdit(Server&, const std::string& condition, bool approved);

// SQL over a code in row `k` of KOD_EGZEMPLARZA.
std::string notRealized(text k);  // of an order's position: no document has taken it from there yet
// How often an article has been issued with that code ('R') or received ('P').
std::string timesMoved(text k, text article, char direction);
}
