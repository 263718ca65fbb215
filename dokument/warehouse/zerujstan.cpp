#include "dokument/warehouse.hpp"
#include "platform/vestran/messages.hpp"
#include "platform/vestran/sql.hpp"

void ZERUJSTAN()
{
    if (!runSql("call QZ_ZerujStan(1)")) STOP(FILEERRORMSG());
}
