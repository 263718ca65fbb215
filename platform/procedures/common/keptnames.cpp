#include "platform/procedures/common/keptnames.hpp"
#include "platform/engine/programs.hpp"
#include "platform/engine/schema.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/tables/zmiana_nazwy.hpp"
#include <fmt/format.h>
#include <limits>

namespace {

constexpr std::size_t rowsOfBatch = 150;

struct Keeper {
    text renamed, table, column;  // the column names the renamed row
    text touched;                 // written to itself, it sets off the table's rule for its names
    text undone = "1 = 1";        // leaves out the rows that an earlier keeper has served
};
// ZMIANA_NAZWY.ETAP counts them: a new one goes last.
constexpr Keeper keepers[] = {
    {"KONTRAHENT", "ZAMOWIENIE", "ID_KONTRAHENTA", "ID_PRACOWNIKA"},
    {"KONTRAHENT", "DOKUMENT_HANDLOWY", "ID_KONTRAHENTA", "ID_PLATNIKA"},
    {"KONTRAHENT", "DOKUMENT_MAGAZYNOWY", "ID_KONTRAHENTA", "ID_KONTRAHENTA2"},
    {"KONTRAHENT", "DOKUMENT_MAGAZYNOWY", "ID_KONTRAHENTA2", "ID_KONTRAHENTA2"},
    {"KONTRAHENT", "DOKUMENT_HANDLOWY", "ID_PLATNIKA", "ID_PLATNIKA", "ID_KONTRAHENTA is not ID_PLATNIKA"},
    {"KONTRAHENT", "PROGRAM_LOJAL", "ID_KONTRAHENTA", "ID_UZYTKOWNIKA"},
    {"MAGAZYN", "DOKUMENT_MAGAZYNOWY", "ID_MAGAZYNU_DOCELOWEGO", "ID_KONTRAHENTA2"},
    {"PRACOWNIK", "ZAMOWIENIE", "ID_PRACOWNIKA", "ID_PRACOWNIKA"},
    {"PRACOWNIK", "DOKUMENT_HANDLOWY", "ID_PRACOWNIKA", "ID_PLATNIKA"},
};

// Answers the rows that were done, the newest first.
std::vector<ref> refresh(Server& db, const Keeper& keeper, const ZmianaNazwy& change, std::size_t most)
{
    const text key = findTable(keeper.table)->id()->name;
    const std::int64_t below = change.OSTATNI ? std::int64_t(change.OSTATNI) : std::numeric_limits<std::int64_t>::max();
    std::vector<ref> rows = readIds(
        db,
        fmt::format("select {0} from {1} where {2} = {{}} and {0} < {{}} order by {0} desc limit {{}}", key, keeper.table, keeper.column),
        change.ID, below, std::int64_t(most));
    const std::string touch =
        fmt::format("update {0} set {1} = {1} where {2} = {{}} and {3}", keeper.table, keeper.touched, key, keeper.undone);
    for (ref row : rows) db.execute(touch, row);
    return rows;
}

void doBatch(Server& db, ZmianaNazwy change)
{
    std::size_t left = rowsOfBatch;
    for (change.ETAP = std::max(change.ETAP, 1); change.ETAP <= std::ssize(keepers); ++change.ETAP, change.OSTATNI = 0) {
        const Keeper& keeper = keepers[change.ETAP - 1];
        if (change.KARTOTEKA != keeper.renamed) continue;
        const std::vector<ref> done = refresh(db, keeper, change, left);
        if ((left -= done.size()) == 0)
            return updateRow(db, "ZMIANA_NAZWY", change.ID_ZMIANY, {{"ETAP", change.ETAP}, {"OSTATNI", done.back()}});
    }
    db.execute("delete from ZMIANA_NAZWY where ID_ZMIANY = {}", change.ID_ZMIANY);
}

void beginChanges(Server& db)
{
    for (const ZmianaNazwy& change : readAll<ZmianaNazwy>(db, "from ZMIANA_NAZWY where ETAP = 0")) doBatch(db, change);
}
const BeforeCommit registered{beginChanges};

}

bool carryNamesOn(Server& db)
{
    if (!anyRow(db, "from ZMIANA_NAZWY")) return false;
    writeIfFree(db, [&] {
        if (const auto oldest = readOne<ZmianaNazwy>(db, "from ZMIANA_NAZWY order by ID_ZMIANY limit 1")) doBatch(db, *oldest);
    });
    return true;
}
