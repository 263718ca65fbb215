// Copies an approved commercial document to the day and answers the copy's id. The copy stays open for the user.
// Positions that are refused, for want of goods or by a block, are left out: the rest stays, and the error names them.
#include "platform/procedures/commercial/copies.hpp"
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/common/arrivals.hpp"

namespace {
using namespace invoices;

struct Arguments : Group {
    COLUMN(ref,  warehouse);
    COLUMN(ref,  user);
    COLUMN(ref,  document);
    COLUMN(date, day);
};

Rows duplicate(Server& db, const Arguments& a)
{
    const Invoice copy = readInvoice(db, copyHeader(db, a.document, a.warehouse, a.user, a.day));
    Arrivals positions(db);
    for (auto [position, article] : positionsToCopy(db, a.document))
        positions.take(article, [&] { copyPosition(db, copy, position, warehouse::Copied::anew); });
    if (!positions.leftOut().empty())
        throw Done(positions.leftOut() + "|Pozycja została dodana do kopii tylko wtedy, gdy było to możliwe.");
    return Rows::of(copy.id());
}
const Procedure registered{"HX_PowielDokHandl", duplicate};

}
