// Instance codes follow the edit of their position.
#pragma once
#include "platform/engine/server.hpp"

namespace codes {
enum State { added = 1, changed = 2, deleted = 3 };  // FLAGA_STANU

// Makes the edit of the codes that the condition chooses final, or takes it back.
void endEdit(Server&, const std::string& condition, bool approved);
// What a pending edit does to the codes of positions TELLER happens to those of positions TOLD. `pairs` stands after "from".
void tell(Server&, const std::string& pairs);

// SQL over a code in row `k` of KOD_EGZEMPLARZA.
std::string notRealized(text k);  // of an order's position: no document has taken it from there yet
// How often an article has been issued with that code, and how often it could be: received, or once before anybody has entered its code.
std::string timesIssued(text k, text article);
std::string timesAvailable(text k, text article);
std::string liveOn(text position);  // how many codes a document's position has
}
