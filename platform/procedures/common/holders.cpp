#include "platform/procedures/common/holders.hpp"
#include "platform/engine/schema.hpp"
#include <fmt/format.h>

std::string heldElsewhere(text table, text id)
{
    return fmt::format("exists (select 1 from BLOKADA where TABELA = '{}' and BLOKADA.ID = {} and runs_elsewhere(PROGRAM))", table, id);
}

void holdHere(Server& db, text table, ref row)
{
    if (db.value<bool>("select PROGRAM = this_program() from BLOKADA where TABELA = {} and ID = {}", table, row)) return;
    db.execute(fmt::format("update {} set SEMAFOR = SEMAFOR where {} = {{}}", table, findTable(table)->id()->name), row);
}

void letGo(Server& db, text table, ref row) { db.execute("update BLOKADA set PROGRAM = 0 where TABELA = {} and ID = {}", table, row); }

std::string heldAnywhere(text table, text id)
{
    return fmt::format("exists (select 1 from BLOKADA where TABELA = '{}' and BLOKADA.ID = {}"
                       " and (PROGRAM = this_program() or runs_elsewhere(PROGRAM)))",
                       table, id);
}

std::string isInForm(text article)
{
    return fmt::format("exists (select 1 from BLOKADA join ARTYKUL inForm on inForm.ID_ARTYKULU = BLOKADA.ID"
                       " where TABELA = 'ARTYKUL' and BLOKADA.ID = {} and inForm.FLAGA_STANU <> 0)",
                       article);
}
