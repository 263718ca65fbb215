// Where and when the goods of an open document or order are delivered, once it gets another contractor. What was typed stays: the days in any
// case, and a place that was chosen for a former contractor until the edit ends, should the document go back to him.
#pragma once
#include "platform/engine/server.hpp"

namespace shipping {
inline constexpr text ofDocument = "ID_DOK_MAGAZYNOWEGO", ofOrder = "ID_ZAMOWIENIA";

enum class UsualPlace { taken, left };  // of the present contractor
void followContractor(Server&, text owner, ref id, ref former, ref present, UsualPlace);
// When there is none yet.
void addUsualPlace(Server&, text owner, ref id, ref contractor);
void endEdit(Server&, text owner, ref id);
}
