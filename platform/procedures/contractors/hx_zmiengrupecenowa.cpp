// Moves a contractor, or the marked ones, to another price group.
#include "platform/procedures/contractors/contractors.hpp"

namespace {

Rows change(Server& db, const contractors::Move& a) { return contractors::move(db, a, "GRUPA_KONTRAHENTA", "ID_GRUPY"); }
const Procedure registered{"HX_ZmienGrupeCenowa", change};

}
