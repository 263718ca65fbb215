#include "platform/procedures/shipping/address.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/sessions/unsaved.hpp"

namespace shipping {
namespace {
constexpr text present = "DOSTAWA", leftBehind = "DOSTAWA_ODLOZONA";

struct Place {
    ref id, way;
};
Place placeIn(Server& db, const std::string& columnsFrom)
{
    for (auto [place, way] : db.select<ref, ref>("select " + columnsFrom + " limit 1")) return {place, way};
    return {};
}
Place usualOf(Server& db, ref contractor)
{
    return placeIn(db, savedColumn("KONTRAHENT", "ID_MIEJSCA_DOSTAWY_DOM")
                           + sqlText(", ID_FORMY_DOSTAWY_DOM from KONTRAHENT where ID_KONTRAHENTA = {}", contractor));
}

std::string from(text table, text owner, ref id)
{
    return " from " + std::string(table) + " where " + std::string(owner) + sqlText(" = {}", id);
}
std::string atPlacesOf(ref contractor)
{
    return sqlText(" and ID_MIEJSCA_DOSTAWY in (select ID_MIEJSCA_DOSTAWY from MIEJSCE_DOSTAWY where ID_KONTRAHENTA = {})", contractor);
}

void copy(Server& db, text into, const std::string& rows)
{
    const std::string columns = columnsOf(present);
    db.execute("insert into " + std::string(into) + " (" + columns + ") select " + columns + rows);
}
}

// A place of somebody else was chosen on purpose, and stays.
void followContractor(Server& db, text owner, ref id, ref former, ref now, UsualPlace usual)
{
    const std::string own = from(present, owner, id), formers = own + atPlacesOf(former),
                      known = from(leftBehind, owner, id) + atPlacesOf(now);
    if (!anyRow(db, formers)) {
        if (!anyRow(db, own)) copy(db, present, known);
        return;
    }
    db.execute("delete" + from(leftBehind, owner, id) + atPlacesOf(former));
    copy(db, leftBehind, formers);
    Place next = placeIn(db, "ID_MIEJSCA_DOSTAWY, ID_FORMY_DOSTAWY" + known);
    if (!next.id && usual == UsualPlace::taken) next = usualOf(db, now);
    if (!next.id) db.execute("delete" + formers);
    else
        db.execute("update DOSTAWA set ID_MIEJSCA_DOSTAWY = {}, ID_FORMY_DOSTAWY = {} where ID_DOSTAWY in (select ID_DOSTAWY" + formers
                       + ")",
                   next.id, next.way);
}

void addUsualPlace(Server& db, text owner, ref id, ref contractor)
{
    const Place usual = usualOf(db, contractor);
    if (!id || !usual.id || anyRow(db, from(present, owner, id))) return;
    db.execute("insert into DOSTAWA (" + std::string(owner) + ", ID_MIEJSCA_DOSTAWY, ID_FORMY_DOSTAWY) values ({}, {}, {})", id, usual.id,
               usual.way);
    const ref added = db.lastId();
    const std::string typed = from(leftBehind, owner, id) + " order by ID_ODLOZONEJ desc limit 1";
    for (auto [planned, day, time] : db.select<date, date, timeOfDay>("select DATA_PLANOWANA, DATA_ODBIORU, GODZINA_ODBIORU" + typed))
        updateRow(db, present, added, {{"DATA_PLANOWANA", planned}, {"DATA_ODBIORU", day}, {"GODZINA_ODBIORU", time}});
}

void endEdit(Server& db, text owner, ref id) { db.execute("delete" + from(leftBehind, owner, id)); }
}
