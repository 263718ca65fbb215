// The rights to the financial documents that a payment makes. A refusal is told to the user.
#pragma once
#include "platform/values/fields.hpp"

ref financialType(text signature);  // the company's KP, KW, IW or IY

bool mayAddCashDocument(ref cashRegister, bool incoming);
bool mayAddOtherFinancialDocument(bool incoming);
