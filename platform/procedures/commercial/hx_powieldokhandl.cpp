// Copies an approved commercial document to the day and answers the copy's id. The copy stays open for the user.
// Positions whose goods are short are left out: the rest stays, and the error names them.
#include "platform/procedures/commercial/copies.hpp"
#include "platform/procedures/commercial/documents.hpp"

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
    std::string leftOut;
    for (ref position : positionsToCopy(db, a.document)) {
        try {
            db.atomic([&] { copyPosition(db, copy, position); });
        } catch (const Refusal& why) {
            leftOut += why.what() + std::string("|");
        }
    }
    if (!leftOut.empty()) throw Done(leftOut + "Pozycja została dodana do kopii tylko wtedy, gdy wystarczyło towaru.");
    return Rows::of(copy.id());
}
const Procedure registered{"HX_PowielDokHandl", duplicate};

}
