// A document or order without a delivery address gets the contractor's default one, when there is one.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/warehouse/documents.hpp"

namespace {

struct Parent : Group {
    COLUMN(ref,   id);
    COLUMN(int32, family);  // an order unless a warehouse document
    COLUMN(ref,   contractor);
};

Rows addDefaultDelivery(Server& db, const Parent& a)
{
    std::string link = a.family == warehouse::ofWarehouse ? "ID_DOK_MAGAZYNOWEGO" : "ID_ZAMOWIENIA";
    if (a.id == 0 || anyRow(db, "from DOSTAWA where " + link + " = {}", a.id)) return {};
    db.execute("insert into DOSTAWA (" + link
                   + ", ID_MIEJSCA_DOSTAWY, ID_FORMY_DOSTAWY) select {}, ID_MIEJSCA_DOSTAWY_DOM, "
                     "ID_FORMY_DOSTAWY_DOM from KONTRAHENT where ID_KONTRAHENTA = {} and ID_MIEJSCA_DOSTAWY_DOM is not null",
               a.id, a.contractor);
    return {};
}
const Procedure registered{"HX_DodajDomDostaweDlaDok", addDefaultDelivery};

}
