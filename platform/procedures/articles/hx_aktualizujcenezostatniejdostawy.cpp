// The purchase price of each marked article becomes that of its last delivery, after discounts.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/deliveries.hpp"

namespace {

struct Marked : Group {
    COLUMN(ref,   user);
    COLUMN(int32, kind);
};

Rows followDeliveries(Server& db, const Marked& a)
{
    for (ref article : readIds(db, "select ID_ARTYKULU from ARTYKUL where ID_ARTYKULU in " + marked(a.kind, a.user)))
        prices::followLastDelivery(db, article);
    return {};
}
const Procedure registered{"HX_AktualizujCeneZOstatniejDostawy", followDeliveries};

}
