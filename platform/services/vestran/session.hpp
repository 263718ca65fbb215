// Who works, in which company and warehouse.
#pragma once
#include "platform/values/numbers.hpp"

// Fills the session values and queues and empties all that was remembered of the session before. Called again when
// the company or the warehouse changes. Throws DatabaseError with a text for the user when one of the three is unknown.
void login(ref user, ref company, ref warehouse);

// Fills Q_STATUSY and GLO::KOLEJKASTATUSOWZAMOWIEN; 1 = there are states.
byte INICJUJKOLEJKESTATUSOW(byte = 0);
