// Copies an approved commercial document to the day and answers the copy's id. The copy stays open for the user.
// Positions that are refused, for want of goods or by a block, are left out: the rest stays, and the error names them.
#include "platform/procedures/commercial/copies.hpp"
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/commercial/header.hpp"
#include "platform/procedures/common/arrivals.hpp"

namespace {
using namespace invoices;

struct Arguments : Group {
    COLUMN(ref,  warehouse);
    COLUMN(ref,  user);
    COLUMN(ref,  document);
    COLUMN(date, day);
};

// Copied positions have the discount of the document that they come from.
void followDiscount(Server& db, const Invoice& copy, ref source)
{
    const auto discountOf = [&](ref id) {
        return db.value<decimal>("select NARZUT_RABAT from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO = {}", id);
    };
    const decimal own = discountOf(copy.id());
    if (own != discountOf(source)) giveDiscount(db, copy.ID_FIRMY, sqlText("p.ID_DOK_HANDLOWEGO = {}", copy.id()), own);
}

Rows duplicate(Server& db, const Arguments& a)
{
    const bool ofTemplate = readInvoice(db, a.document).TRYBREJESTRACJI == pattern;  // whose terms were meant for such documents
    const ref id = copyHeader(db, a.document, a.warehouse, a.user, a.day);
    if (!ofTemplate) bringWithinRights(db, id);
    const Invoice copy = readInvoice(db, id);
    Arrivals positions(db);
    for (auto [position, article] : positionsToCopy(db, a.document))
        positions.take(article,
                       [&] { copyPosition(db, copy, position, ofTemplate ? warehouse::Copied::ofTemplate : warehouse::Copied::anew); });
    followDiscount(db, copy, a.document);
    if (!positions.leftOut().empty())
        throw Done(positions.leftOut() + "|Pozycja została dodana do kopii tylko wtedy, gdy było to możliwe.");
    return Rows::of(copy.id());
}
const Procedure registered{"HX_PowielDokHandl", duplicate};

}
