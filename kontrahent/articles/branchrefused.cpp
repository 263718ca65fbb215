#include "kontrahent/articles.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"

bool branchRefused(ref branch)
{
    if (runSql(sqlText("call HX_KontrolaKatTree({}, {})", GLO::ID_FIRMY, branch))) return false;
    const std::string objection = FILEERRORMSG();
    if (contains(objection, "?")) return confirmed(objection);
    MSG_OSTRZEZENIE(objection);
    return true;
}
