// Deletes all barcodes of an article, or of the marked ones in whichever warehouse.
#include "platform/procedures/articles/articles.hpp"
#include "platform/procedures/common/locks.hpp"

namespace {

struct Deletion : Group {
    COLUMN(ref,   unused);
    COLUMN(ref,   article);
    COLUMN(int32, kind);
    COLUMN(ref,   user);
};

Rows removeCodes(Server& db, const Deletion& a)
{
    const std::string chosen = articles::chosen(a.article, a.kind, a.user);
    // An open form would write its barcode back.
    for (ref open : readIds(db, "select ID_ARTYKULU from ARTYKUL where SEMAFOR is not null and ID_ARTYKULU in " + chosen))
        articleLocks.requireNoForm(db, open, a.user);
    const std::string where = " where ID_ARTYKULU in " + chosen;
    db.run("delete from KOD_KRESKOWY" + where);
    db.run("update ARTYKUL set KOD_KRESKOWY = ''" + where);
    return {};
}
const Procedure registered{"HX_KasujKodKreskowy", removeCodes};

}
