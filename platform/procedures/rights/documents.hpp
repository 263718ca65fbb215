// What the user may do to documents and orders. Each procedure that adds, changes or removes one demands it, so that no window can forget.
#pragma once
#include "platform/engine/server.hpp"
#include "platform/procedures/rights/rights.hpp"
#include "platform/values/family.hpp"

// The one question about a document or an order, for whatever is done to it: by its form, by a list, on marked rows. It knows the
// record's warehouse, type and author, and whether it is blocked, posted or closed.
enum class Action : byte {
    see,   // also in print: its author always may
    view,  // in its form
    add,   // one of its type in its warehouse
    change,
    remove,
    handle  // by an operation with a right of its own, as closing an order: "only own" and blocks hold as for a change
};
struct Governed {  // what the answer depends on
    DocumentFamily family;
    ref id;
    std::string number;
    ref warehouse, type, author;
    bool blocked = false, posted = false, closed = false;
    bool beingAdded = false;  // by the user, who finishes it with the right to add, also after his program was cut off
};
text rightTo(Action, DocumentFamily);
std::string objection(Action, const Governed&);  // what to tell the user; empty = he may
inline bool may(Action action, const Governed& record) { return objection(action, record).empty(); }

// These read the rows as the database has them. One that is gone is left to what follows.
std::vector<Governed> governed(Server&, DocumentFamily, const std::string& condition);  // over alias A
std::string keyOf(DocumentFamily);                                                      // "A.ID_ZAMOWIENIA"
std::string objection(Server&, Action, DocumentFamily, ref id);

// A right that is missing concerns the whole work: who leaves out a refused position and goes on lets this through.
struct MissingRight : Refusal {
    using Refusal::Refusal;
};
// These throw one, with the objection.
void demand(Action, const Governed&);
void demand(Server&, Action, DocumentFamily, ref id);
void demandRight(CompanyRight, text refusal = "Brak uprawnień!");
void demandRight(text code, text refusal, ref place, ref documentType = 0);
// To add a KP or a KW, which is the type, to a cash desk.
void demandCash(ref till, ref type);
