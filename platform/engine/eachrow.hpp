// For sums over more rows than anybody wants in memory at once. Windows call it through services/eachrow.hpp.
#pragma once
#include "platform/engine/server.hpp"

// Hands over the rows of the select one by one, as numbers: NULL is 0. `take` must leave the database alone.
void eachRow(Server&, text select, const std::function<void(std::span<const decimal>)>& take);
