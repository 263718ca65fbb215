// What the parts of the form ask of the document in DOKMAG.
#pragma once
#include "dokument/warehouse/documentstate.hpp"
#include "dokument/warehouse/positioncalls.hpp"

namespace warehouse_form {
using namespace position_calls;

constexpr auto money = "@n-17_`2";

inline ref documentId() { return DOKMAG.ID_DOK_MAGAZYNOWEGO; }
inline bool isTransfer() { return documentIs("MW") || documentIs("MP"); }
inline bool isDeferred() { return DOKMAG.TRYBREJESTRACJI == Registration::deferred; }
void addRemark(text remark);
void repricePositions();  // also stores the calculation mode in the header
// Reads the limit anew for the whole document, whatever part of it the list shows.
bool creditAllows(byte& limitLifted);

}
