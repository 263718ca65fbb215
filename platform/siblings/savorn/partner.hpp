// Exchange of files with a trading partner.
#pragma once
#include "platform/values/numbers.hpp"

void IMPORTFCNAPZ();  // the partner's invoice into the positions of the receipt in DOKMAG
