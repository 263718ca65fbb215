// Exchange of files with a trading partner.
#pragma once
#include "platform/values/numbers.hpp"

void IMPORTFCNAPZ();  // the partner's invoice into the positions of the receipt in DOKMAG

// Both files have a line for each position: number of the order;catalogue index;quantity;unit;name.
void ORDERCE();     // writes the marked orders, which then lose their marks
void FEEDBACKCE();  // reads the quantities that the partner confirms into the history of each order's statuses
