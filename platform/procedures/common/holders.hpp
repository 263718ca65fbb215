// Locks as running programs hold them (tables/blokada.hpp).
#pragma once
#include "platform/engine/server.hpp"

// A condition: another program that runs holds the row whose id the expression gives.
std::string heldElsewhere(text table, text id);
// Makes a row that is locked this program's. Refuses while another program that runs holds it.
void holdHere(Server&, text table, ref row);
