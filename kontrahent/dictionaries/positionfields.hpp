// The additional fields of documents' positions, as columns of a list that reads them from elsewhere than their table.
#pragma once
#include "platform/kadris/browse.hpp"

// The last ten columns stand for POLE1 to POLE10: those in use get their caption and picture, the others are forbidden.
void namePositionFields(std::vector<Column>&);
