// Which article may stand on a document, when it comes from elsewhere.
#pragma once
#include "platform/procedures/warehouse/documents.hpp"

namespace warehouse {
ref articleIn(Server&, ref warehouse, ref article);  // itself, or the one of its catalogue index there; refuses when there is none
void refuseWrongKind(Server&, const Document&, text articleKind);
void refuseWrongKind(const Document&, bool takesServices, text articleKind);
}
