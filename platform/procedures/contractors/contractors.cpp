#include "platform/procedures/contractors/contractors.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/locks.hpp"
#include "platform/procedures/sessions/unsaved.hpp"

namespace contractors {

Rows move(Server& db, const Move& a, const std::string& dictionary, const std::string& column)
{
    if (!anyRow(db, "from " + dictionary + " where " + column + " = {} and ID_FIRMY = {}", a.target, a.company))
        throw Refusal("Wybrana grupa lub klasyfikacja już nie istnieje!");
    if (!a.marks) contractorLocks.requireFree(db, a.contractor, a.user);
    const std::string moved =
        (a.marks ? marked(a.marks, a.user) : sqlText("({})", a.contractor)) + sqlText(" and ID_FIRMY = {}", a.company);
    // A form that the same user has open in another program would store the former group again.
    const std::string held =
        sqlText("(coalesce(SEMAFOR, {}) <> {} or ", a.user, a.user) + heldElsewhere("KONTRAHENT", "ID_KONTRAHENTA") + ")";
    db.execute("update KONTRAHENT set " + column + " = {} where ID_KONTRAHENTA in " + moved + " and not " + held, a.target);
    return db.query("select rtrim(NAZWA) || HX_Func_KtoOtworzyl(SEMAFOR) from KONTRAHENT where ID_KONTRAHENTA in " + moved + " and " + held
                        + " and " + column + " is not {} order by NAZWA",
                    a.target);
}

std::string usualReceiver(Server& db, ref contractor)
{
    return CLIP(db.value<std::string>(
        "select NAZWA from " + savedRows("OSOBA_POWIAZANA")
            + " a where ID_KONTRAHENTA = {} and FUNKCJA = 'Odbiorca' and DOKUMENT = MarkKind::commercialDocuments and CZY_DOMYSLNY = 1",
        contractor));
}

}
