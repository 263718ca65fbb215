#include "platform/procedures/common/codes.hpp"
#include "platform/procedures/common/rows.hpp"

std::string codes::notRealized(text k)
{
    return replaced(
        "not exists (select 1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO w join KOD_EGZEMPLARZA g on g.ID_POZYCJI_DOK_MAG ="
        " w.ID_POZ_DOK_MAG where w.ID_POZ_ZAM = {k}.ID_POZYCJI_ZAMOWIENIA and w.ILOSC > 0 and g.FLAGA_STANU <> KodEgzemplarza::deleted"
        " and g.KOD_EGZEMPLARZA = {k}.KOD_EGZEMPLARZA)",
        "{k}", k);
}

// Only goods that moved count, so no advance invoice and no receipt that waits. A correction repeats the codes of what it corrects; while it
// has more of them than pieces left, nobody has told which have come back: the next issue of one does.
static std::string ofMoves(const std::string& figure, text k, text article)
{
    return "(select " + figure
           + " from KOD_EGZEMPLARZA g cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO w on w.ID_POZ_DOK_MAG = g.ID_POZYCJI_DOK_MAG"
             " where g.KOD_EGZEMPLARZA = "
           + std::string(k)
           + ".KOD_EGZEMPLARZA and g.FLAGA_STANU <> KodEgzemplarza::deleted and w.ILOSC > 0 and w.TRYBREJESTRACJI = Registration::ordinary"
             " and w.ID_ARTYKULU = "
           + std::string(article)
           + " and coalesce(w.ID_OST_KOREKTY, w.ID_POZ_DOK_MAG) = w.ID_POZ_DOK_MAG and (w.POZ_KOREKTY is not 1 or w.RODZAJ_POZYCJI = 'P'"
             " or w.ILOSC >= "
           + codes::liveOn("w.ID_POZ_DOK_MAG") + "))";
}

std::string codes::timesIssued(text k, text article) { return ofMoves("total(w.RODZAJ_POZYCJI = 'R')", k, article); }

std::string codes::timesAvailable(text k, text article)
{
    const auto first = [](const std::string& direction) {
        return "min(iif(w.RODZAJ_POZYCJI = '" + direction + "', coalesce(w.ID_POZ_ORYGINALNEJ, w.ID_POZ_DOK_MAG), 1e18))";
    };
    return ofMoves("total(w.RODZAJ_POZYCJI = 'P') + (" + first("R") + " < " + first("P") + ")", k, article);
}

std::string codes::liveOn(text position)
{
    return "(select count(*) from KOD_EGZEMPLARZA where ID_POZYCJI_DOK_MAG = " + std::string(position)
           + " and FLAGA_STANU <> KodEgzemplarza::deleted)";
}

void codes::tell(Server& db, const std::string& pairs)
{
    const std::string told = " from " + pairs + " pair cross join KOD_EGZEMPLARZA k on k.ID_POZYCJI_DOK_MAG = pair.TELLER",
                      was = "coalesce(nullif(k.KOD_POPRZEDNI, ''), k.KOD_EGZEMPLARZA)";
    db.execute("delete from KOD_EGZEMPLARZA where (ID_POZYCJI_DOK_MAG, KOD_EGZEMPLARZA) in (select pair.TOLD, " + was + told
                   + " and k.FLAGA_STANU = {})",
               +deleted);
    db.execute("update KOD_EGZEMPLARZA set KOD_EGZEMPLARZA = c.NOW from (select pair.TOLD, " + was + " as WAS, k.KOD_EGZEMPLARZA as NOW"
                   + told + " and k.FLAGA_STANU = {}) c where ID_POZYCJI_DOK_MAG = c.TOLD and KOD_EGZEMPLARZA = c.WAS",
               +changed);
    db.execute("insert into KOD_EGZEMPLARZA (ID_POZYCJI_DOK_MAG, KOD_EGZEMPLARZA) select pair.TOLD, k.KOD_EGZEMPLARZA" + told
                   + " and k.FLAGA_STANU = {} where not exists (select 1 from KOD_EGZEMPLARZA g where g.ID_POZYCJI_DOK_MAG = pair.TOLD"
                     " and g.KOD_EGZEMPLARZA = k.KOD_EGZEMPLARZA)",
               +added);
    // Those may have had one of the new names already.
    db.execute("delete from KOD_EGZEMPLARZA where ID_KODU in (select twice.ID_KODU from " + pairs
               + " pair cross join KOD_EGZEMPLARZA twice on twice.ID_POZYCJI_DOK_MAG = pair.TOLD cross join KOD_EGZEMPLARZA first"
                 " on first.ID_POZYCJI_DOK_MAG = pair.TOLD and first.KOD_EGZEMPLARZA = twice.KOD_EGZEMPLARZA"
                 " and first.ID_KODU < twice.ID_KODU)");
}

std::string codes::tableOf(const std::vector<Renamed>& names)
{
    std::string rows;
    for (const Renamed& name : names) rows += (rows.empty() ? "" : ", ") + sqlText("({}, {})", name.was, name.now);
    return "(select column1 as WAS, column2 as NOW from (values " + rows + "))";
}

// All at once, so that two may swap their names.
void codes::rename(Server& db, const std::string& condition, const std::vector<Renamed>& names)
{
    db.execute("update KOD_EGZEMPLARZA set KOD_EGZEMPLARZA = iif(KOD_POPRZEDNI = '', m.NOW, KOD_EGZEMPLARZA),"
               " KOD_POPRZEDNI = iif(KOD_POPRZEDNI = '', '', m.NOW) from "
               + tableOf(names) + " m where m.WAS = coalesce(nullif(KOD_POPRZEDNI, ''), KOD_EGZEMPLARZA) and " + condition);
}

void codes::endEdit(Server& db, const std::string& condition, bool approved)
{
    const std::string chosen = " where " + condition;
    if (!anyRow(db, "from KOD_EGZEMPLARZA" + chosen)) return;
    db.execute("delete from KOD_EGZEMPLARZA" + chosen + " and FLAGA_STANU = {}", approved ? +deleted : +added);
    if (!approved)
        db.execute("update KOD_EGZEMPLARZA set KOD_EGZEMPLARZA = KOD_POPRZEDNI" + chosen
                       + " and FLAGA_STANU in ({}, {}) and KOD_POPRZEDNI <> ''",
                   +changed, +deleted);
    db.execute("update KOD_EGZEMPLARZA set FLAGA_STANU = EditState::atRest, KOD_POPRZEDNI = ''" + chosen);
}
