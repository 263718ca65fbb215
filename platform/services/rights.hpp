// The rights of procedures/rights, and what tells a refusal or narrows a list.
#pragma once
#include "platform/procedures/rights/rights.hpp"

// These tell a refusal, which names the missing right.
bool mayOrWarned(CompanyRight, text refusal);
bool mayOrWarned(text code, text refusal, ref place, ref documentType = 0);
bool maySomewhereOrWarned(text code, text refusal);
bool mayOrWarned(CompanyRight);
bool mayOrWarned(text code, ref place, ref documentType = 0);
// Condition over alias A for a right that covers only lists of contractors; empty = all. Lists of documents pass 1.
std::string FILTRUPRAWTYLKOWGLISTZAZN(text code, byte documentList = 0);
std::string contractorAccess();  // condition over alias A on the contractors that the user may see; empty = all
// Condition over alias A on the documents that a right covers by warehouse, type and author; empty = all.
std::string documentAccess(text code, text typeColumn = "");

// Asks for the password of "LIMIT_KUPIECKI", "BLOKADA_CENY" or "KDGBR_LKKEKY"; refuses with a message when none is set.
bool HASLOFUNKCJI(text function);
