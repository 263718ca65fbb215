// Instance codes follow the edit of their position.
#pragma once
#include "platform/engine/server.hpp"
#include "platform/tables/kod_egzemplarza.hpp"

namespace codes {
using enum EditState::State;
using enum KodEgzemplarza::CodeState;

// Makes the edit of the codes that the condition chooses final, or takes it back.
void endEdit(Server&, const std::string& condition, bool approved);
// What a pending edit does to the codes of positions TELLER happens to those of positions TOLD. `pairs` stands after "from".
void tell(Server&, const std::string& pairs);

struct Renamed {
    std::string was, now;
};
std::string tableOf(const std::vector<Renamed>&);  // SQL of a table with columns WAS and NOW
// Renames them among the codes that the condition chooses. A pending edit there keeps what it says itself.
void rename(Server&, const std::string& condition, const std::vector<Renamed>&);

// SQL over a code in row `k` of KOD_EGZEMPLARZA.
std::string notRealized(text k);  // of an order's position: no document has taken it from there yet
// How often an article has been issued with that code, and how often it could be: received, or once before anybody has entered its code.
std::string timesIssued(text k, text article);
std::string timesAvailable(text k, text article);
std::string liveOn(text position);  // how many codes a document's position has
}
