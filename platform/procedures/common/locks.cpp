#include "platform/procedures/common/locks.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/rows.hpp"

namespace {

struct LockCall : RowCall {
    COLUMN(byte, state);
};

void requireNamed(const LockedTable& table, const RowCall& call)
{
    if (!same(call.table, table.name)) throw Refusal("Nieznana kartoteka: " + call.table + "!");
}

template <const LockedTable& table> Rows lock(Server& db, const LockCall& call)
{
    table.requireFree(db, call);
    updateRow(db, table.name, call.row, {{"SEMAFOR", call.user}, {"FLAGA_STANU", call.state}});
    return {};
}

// Another user's lock stays.
template <const LockedTable& table> Rows unlock(Server& db, const RowCall& call)
{
    requireNamed(table, call);
    db.execute("update " + std::string(table.name) + " set SEMAFOR = null, FLAGA_STANU = EditState::atRest where "
                   + std::string(table.keyColumn) + " = {} and (SEMAFOR is null or SEMAFOR = {})",
               call.row, call.user);
    return {};
}

const Procedure registered[] = {
    {"HX_KartotekaSemaforUstaw", lock<articleLocks>},
    {"HX_KartotekaSemaforPoloz", unlock<articleLocks>},
    {"HXW_KartotekaSemaforUstaw", lock<contractorLocks>},
    {"HXW_KartotekaSemaforPoloz", unlock<contractorLocks>},
};

}

void LockedTable::requireFree(Server& db, ref row, ref user) const
{
    const auto found =
        db.select<ref, std::string>("select SEMAFOR, NAZWA from " + std::string(name) + " where " + std::string(keyColumn) + " = {}", row);
    if (found.empty()) throw Refusal(std::string(noun) + " został usunięty przez innego użytkownika!");
    const auto& [holder, named] = found[0];
    if (holder && holder != user)
        throw Refusal(Refusal::held, std::string(noun) + " " + CLIP(named) + " jest aktualizowany przez innego użytkownika"
                                         + heldBy(db, holder) + "! (Lock)");
}

void LockedTable::requireFree(Server& db, const RowCall& call) const
{
    requireNamed(*this, call);
    requireFree(db, call.row, call.user);
    if (db.value<bool>("select " + heldElsewhere(name, sqlText("{}", call.row))))
        throw Refusal(Refusal::held, std::string(noun) + " jest aktualizowany w innym uruchomionym programie! (Lock)");
}

void LockedTable::requireNoForm(Server& db, ref row, ref user) const
{
    requireFree(db, row, user);
    const auto named = db.select<std::string>("select NAZWA from " + std::string(name) + " where " + std::string(keyColumn)
                                                  + " = {} and FLAGA_STANU <> EditState::atRest and " + heldAnywhere(name, keyColumn),
                                              row);
    if (!named.empty())
        throw Refusal(Refusal::held,
                      std::string(noun) + " " + CLIP(std::get<0>(named[0])) + " jest właśnie poprawiany w innym oknie! (Lock)");
}
