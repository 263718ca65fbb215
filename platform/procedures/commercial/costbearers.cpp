#include "platform/procedures/commercial/costbearers.hpp"
#include "platform/procedures/common/rows.hpp"

namespace invoices::bearers {
void leave(Server& db, ref position)
{
    const std::string ties = sqlText("from INTER_KOSZT_POZ where ID_POZ_DOK_MAG = {}", position);
    if (!anyRow(db, ties)) return;
    db.execute("insert into KOSZT_BEZ_POZYCJI (ID_KOSZTU, ID_ARTYKULU) select ID_KOSZTU, (select p.ID_ARTYKULU"
               " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p where p.ID_POZ_DOK_MAG = {}) "
                   + ties,
               position);
    db.execute("delete " + ties);
}

void standIn(Server& db, ref position, ref article, ref invoice)
{
    const std::string left = " from KOSZT_BEZ_POZYCJI where ID_ARTYKULU = {} and ID_KOSZTU in"
                             " (select ID_KOSZTU from KOSZT_DOK_HANDL where ID_DOKUMENTU_HANDLOWEGO = {}) group by ID_KOSZTU";
    if (db.execute("insert into INTER_KOSZT_POZ (ID_KOSZTU, ID_POZ_DOK_MAG) select ID_KOSZTU, {}" + left, position, article, invoice) > 0)
        db.execute("delete from KOSZT_BEZ_POZYCJI where rowid in (select min(rowid)" + left + ")", article, invoice);
}

void forgetLeft(Server& db, const std::string& whereCosts) { db.execute("delete from KOSZT_BEZ_POZYCJI" + whereCosts); }
}
