#include "platform/server/contractors/contractors.hpp"

namespace contractors {

void requireTable(text table)
{
    if (!same(table, "kontrahent")) throw Refusal("Nieznana kartoteka: " + std::string(table) + "!");
}

void requireFree(Server& db, ref contractor, ref user)
{
    std::vector<ref> holders = readIds(db, "select SEMAFOR from KONTRAHENT where ID_KONTRAHENTA = {}", contractor);
    if (holders.empty()) throw Refusal("Kontrahent został usunięty przez innego użytkownika!");
    if (holders[0] && holders[0] != user) throw Refusal("Kontrahent jest aktualizowany przez innego użytkownika! (Lock)");
}

void move(Server& db, const Move& a, const std::string& dictionary, const std::string& column)
{
    if (!anyRow(db, "from " + dictionary + " where " + column + " = {} and ID_FIRMY = {}", a.target, a.company))
        throw Refusal("Wybrana grupa lub klasyfikacja już nie istnieje!");
    if (!a.marks) requireFree(db, a.contractor, a.user);
    std::string moved = a.marks ? marked(a.marks, a.user) : sqlText("({})", a.contractor);
    db.execute("update KONTRAHENT set " + column + " = {} where ID_FIRMY = {} and (SEMAFOR is null or SEMAFOR = {}) and ID_KONTRAHENTA in "
               + moved, a.target, a.company, a.user);
}

}
