// What the form does with the row in KON apart from showing it.
#pragma once
#include "platform/kadris/hooks.hpp"

namespace contractor_form {

void primeContractor();  // KON, with the company's defaults
// Adds a row with the company's defaults and leaves it locked, so that its lists can be filled. false = failed, and the user was told.
bool addContractor();
void publish(SlotVariables&, Texts10& additional, bool readBack);
void renameProducer(text before);

}
