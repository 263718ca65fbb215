#include "kontrahent/articles.hpp"
#include "platform/procedures/common/refusals.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"

bool branchRefused(ref branch)
{
    if (runSql(sqlText("call HX_KontrolaKatTree({}, {})", GLO::ID_FIRMY, branch))) return false;
    if (refusalKind() == refusals::question) return confirmed(FILEERRORMSG());
    MSG_OSTRZEZENIE(FILEERRORMSG());
    return true;
}
