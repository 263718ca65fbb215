// Moves a contractor, or the marked ones, to another price group.
#include "platform/procedures/contractors/contractors.hpp"

namespace {

Rows change(Server& db, const contractors::Move& a)
{
    contractors::move(db, a, "GRUPA_KONTRAHENTA", "ID_GRUPY");
    return {};
}
const Procedure registered{"HX_ZmienGrupeCenowa", change};

}
