#include "platform/procedures/common/codes.hpp"
#include "platform/procedures/common/rows.hpp"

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
