#include "platform/procedures/contractors/contractors.hpp"
#include "platform/procedures/common/locks.hpp"

namespace contractors {

Rows move(Server& db, const Move& a, const std::string& dictionary, const std::string& column)
{
    if (!anyRow(db, "from " + dictionary + " where " + column + " = {} and ID_FIRMY = {}", a.target, a.company))
        throw Refusal("Wybrana grupa lub klasyfikacja już nie istnieje!");
    if (!a.marks) contractorLocks.requireFree(db, a.contractor, a.user);
    std::string moved = a.marks ? marked(a.marks, a.user) : sqlText("({})", a.contractor);
    db.execute("update KONTRAHENT set " + column + " = {} where ID_FIRMY = {} and (SEMAFOR is null or SEMAFOR = {}) and ID_KONTRAHENTA in "
                   + moved,
               a.target, a.company, a.user);
    return db.query("select rtrim(NAZWA) from KONTRAHENT where ID_FIRMY = {} and SEMAFOR <> {} and " + column
                        + " is not {} and ID_KONTRAHENTA in " + moved + " order by NAZWA",
                    a.company, a.user, a.target);
}

}
