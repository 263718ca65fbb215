// What the cashier may finish a sale with.
#pragma once
#include "platform/values/texts.hpp"

namespace retail_desk {

bool mayAddIssue(text signature, text refusal);  // "WZ" of goods, "SU" of services; a refusal is told
bool mayFinish(bool asInvoice);                  // a refusal is told
// Asked when the desk opens, and not when the goods are packed. False = he could finish no sale at all, and was told.
bool maySell();
std::string withheldDocuments();  // those that he may not issue, for the window to say; empty = he may issue all

}
