#include "dokument/warehouse.hpp"
#include "platform/services/vestran/messages.hpp"
#include "platform/services/vestran/sql.hpp"

void ZERUJSTAN()
{
    if (!runSql("call QZ_ZerujStan(1)")) STOP(FILEERRORMSG());
}
