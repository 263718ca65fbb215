// Frees a contractor that the user holds; another user's lock stays.
#include "platform/server/contractors/contractors.hpp"

namespace {

struct Unlock : Group {
    COLUMN(std::string, table);
    COLUMN(ref,         contractor);
    COLUMN(ref,         user);
};

Rows unlock(Server& db, const Unlock& a)
{
    contractors::requireTable(a.table);
    db.execute("update KONTRAHENT set SEMAFOR = null, FLAGA_STANU = 0 where ID_KONTRAHENTA = {} and (SEMAFOR is null or SEMAFOR = {})",
               a.contractor, a.user);
    return {};
}
const Procedure registered{"HXW_KartotekaSemaforPoloz", unlock};

}
