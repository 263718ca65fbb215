#include "dokument/warehouse.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"

void ZERUJSTAN()
{
    if (!runSql("call QZ_ZerujStan(1)")) STOP(FILEERRORMSG());
}
