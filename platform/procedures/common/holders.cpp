#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/tables/zaznaczone.hpp"
#include "platform/values/somenames.hpp"
#include <fmt/format.h>

std::string heldElsewhere(text table, text id)
{
    return fmt::format("exists (select 1 from BLOKADA where TABELA = '{}' and BLOKADA.ID = {} and runs_elsewhere(PROGRAM))", table, id);
}

void holdHere(Server& db, text table, ref row)
{
    if (db.value<bool>("select PROGRAM = this_program() from BLOKADA where TABELA = {} and ID = {}", table, row)) return;
    db.run("update " + std::string(table) + " set SEMAFOR = SEMAFOR" + whereId(table, row));
}

void letGo(Server& db, text table, ref row) { db.execute("update BLOKADA set PROGRAM = 0 where TABELA = {} and ID = {}", table, row); }

std::string heldAnywhere(text table, text id)
{
    return fmt::format("exists (select 1 from BLOKADA where TABELA = '{}' and BLOKADA.ID = {}"
                       " and (PROGRAM = this_program() or runs_elsewhere(PROGRAM)))",
                       table, id);
}

std::string heldBy(Server& db, ref holder)
{
    const std::string name = CLIP(db.value<std::string>("select NAZWA from UZYTKOWNIK where ID_UZYTKOWNIKA = {}", holder));
    return name.empty() ? "" : " (" + name + ")";
}

static const ScalarFunction registered{"HX_Func_KtoOtworzyl", heldBy};

std::string isInForm(text article)
{
    return fmt::format("exists (select 1 from BLOKADA join ARTYKUL inForm on inForm.ID_ARTYKULU = BLOKADA.ID"
                       " where TABELA = 'ARTYKUL' and BLOKADA.ID = {} and inForm.FLAGA_STANU <> EditState::atRest)",
                       article);
}

std::string leftOut(Server& db, text why, const std::string& condition, const std::string& name)
{
    std::vector<std::string> names;
    for (auto& [one] : db.select<std::string>("select " + name + " from ARTYKUL where " + condition + " order by 1")) names.push_back(one);
    return names.empty() ? "" : std::string(why) + "|" + someOf(names);
}

std::string leftOutInForms(Server& db, const std::string& articles)
{
    return leftOut(
        db, "Pominięto artykuły, które są właśnie poprawiane:", "ID_ARTYKULU in " + articles + " and " + isInForm("ARTYKUL.ID_ARTYKULU"),
        "rtrim(NAZWA) || HX_Func_KtoOtworzyl(SEMAFOR)");
}

void endWithoutThoseInForms(Server& db, const std::string& articles, int marks, ref user)
{
    const std::string open = leftOutInForms(db, articles);
    if (open.empty()) return;
    db.execute("delete from ZAZNACZONE where UZYCIE = {} and ID_SESJI = {} and not " + isInForm("ZAZNACZONE.ID"), marks, user);
    throw Done(open);
}
