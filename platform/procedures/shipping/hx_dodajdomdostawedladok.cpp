// A document or order without a delivery address gets the contractor's default one, when there is one.
#include "platform/procedures/shipping/address.hpp"
#include "platform/procedures/warehouse/documents.hpp"

namespace {

struct Parent : Group {
    COLUMN(ref,   id);
    COLUMN(int32, family);  // an order unless a warehouse document
    COLUMN(ref,   contractor);
};

Rows addDefaultDelivery(Server& db, const Parent& a)
{
    shipping::addUsualPlace(db, a.family == warehouse::ofWarehouse ? shipping::ofDocument : shipping::ofOrder, a.id, a.contractor);
    return {};
}
const Procedure registered{"HX_DodajDomDostaweDlaDok", addDefaultDelivery};

}
