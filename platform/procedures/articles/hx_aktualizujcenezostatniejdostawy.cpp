// The purchase price of each marked article becomes that of its last delivery, after discounts.
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/deliveries.hpp"

namespace {

struct Marked : Group {
    COLUMN(ref,   user);
    COLUMN(int32, kind);
};

Rows followDeliveries(Server& db, const Marked& a)
{
    const std::string chosen = marked(a.kind, a.user);
    for (ref article :
         readIds(db, "select ID_ARTYKULU from ARTYKUL where ID_ARTYKULU in " + chosen + " and not " + isInForm("ARTYKUL.ID_ARTYKULU")))
        prices::followLastDelivery(db, article);
    endWithoutThoseInForms(db, chosen, a.kind, a.user);
    return {};
}
const Procedure registered{"HX_AktualizujCeneZOstatniejDostawy", followDeliveries};

}
