#pragma once
#include "platform/engine/server.hpp"
#include <optional>

// True when no key gives the rows of this select in their order, so that it reads them all before it answers the first.
bool sorts(Server&, text select);

// The rows of a select that takes at most about so many of SQLite's steps (a hundred thousand are some 2 ms); none = it was cut short.
std::optional<Rows> runWithin(Server&, int steps, text select);

// Equal as long as nobody has written to the database, this program included. The places of windows and the like (writeWhenFree) don't count.
struct DataState {
    std::int64_t others = -1, own = -1;
    bool operator==(const DataState&) const = default;
};
DataState stateOfData(Server&);
