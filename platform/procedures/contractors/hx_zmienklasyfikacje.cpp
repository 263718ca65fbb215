// Moves a contractor, or the marked ones, to another classification.
#include "platform/procedures/contractors/contractors.hpp"

namespace {

Rows change(Server& db, const contractors::Move& a) { return contractors::move(db, a, "KLASYFIKACJA_KONTRAHENTA", "ID_KLASYFIKACJI"); }
const Procedure registered{"HX_ZmienKlasyfikacje", change};

}
