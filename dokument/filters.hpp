// The filters of the two document lists.
#pragma once
#include "platform/values/fields.hpp"

// Both answer an SQL condition over alias A, empty = all. With `silent` 1 it is built from the criteria kept, without
// a window; else it counts when the response is 1.
std::string FiltrDokMag(byte silent);
std::string FiltrDokHandl(byte silent);
std::string filterOfCommercialTotals();  // the same window for totals that no list shows; its criteria are their own

// The criteria that each keeps: all emptied, or (true) replaced by a saved filter that the user chose.
void clearWarehouseCriteria();
bool chooseSavedWarehouseCriteria();
void clearCommercialCriteria();
bool chooseSavedCommercialCriteria();
