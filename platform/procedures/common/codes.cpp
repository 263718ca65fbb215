#include "platform/procedures/common/codes.hpp"
#include "platform/procedures/common/rows.hpp"

std::string codes::notRealized(text k)
{
    return replaced("not exists (select 1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO w join KOD_EGZEMPLARZA g on g.ID_POZYCJI_DOK_MAG ="
                    " w.ID_POZ_DOK_MAG where w.ID_POZ_ZAM = {k}.ID_POZYCJI_ZAMOWIENIA and w.ILOSC > 0 and g.FLAGA_STANU <> 3"
                    " and g.KOD_EGZEMPLARZA = {k}.KOD_EGZEMPLARZA)",
                    "{k}", k);
}

// A correction repeats the codes of what it corrects.
std::string codes::timesMoved(text k, text article, char direction)
{
    return "(select count(*) from KOD_EGZEMPLARZA g cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO w on w.ID_POZ_DOK_MAG = g.ID_POZYCJI_DOK_MAG"
           " where g.KOD_EGZEMPLARZA = "
           + std::string(k) + ".KOD_EGZEMPLARZA and g.FLAGA_STANU <> 3 and w.ILOSC > 0 and w.ID_ARTYKULU = " + std::string(article)
           + " and w.RODZAJ_POZYCJI = '" + direction + "' and coalesce(w.ID_OST_KOREKTY, w.ID_POZ_DOK_MAG) = w.ID_POZ_DOK_MAG)";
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
    db.execute("update KOD_EGZEMPLARZA set FLAGA_STANU = 0, KOD_POPRZEDNI = ''" + chosen);
}
