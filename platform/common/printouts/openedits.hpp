// A document or an order that a colleague has open goes onto paper as it was last saved. Its form stores positions at once, so only those
// that it has changed make a printout wait.
#pragma once
#include "platform/engine/server.hpp"

// The form of another program has it open, or has left it so.
bool isOpenElsewhere(text table, ref document);
// Fills the header as it was saved. Throws a Refusal that names who has changed the positions.
void takeSaved(text table, ref document, const Record& header);
