// Files attached to a record.
#pragma once
#include "platform/values/numbers.hpp"

void EDOKVIEW(int32 kind, ref id);  // 1 warehouse document, 4 commercial, 102 article, 120 contractor, 202 order
