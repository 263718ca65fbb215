// Opens a change of an approved document and of its invoice, so that it can be cancelled. What the user left open passes unchanged.
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/procedures/warehouse/transfers.hpp"

namespace {
using namespace warehouse;

struct Arguments : Group {
    COLUMN(ref, document);
    COLUMN(ref, invoice);
    COLUMN(ref, user);
};

Rows begin(Server& db, const Arguments& a)
{
    Document d = readDocument(db, a.document);
    beginChange(db, d, a.user);
    if (!d.isOpen()) demandOtherHalf(db, d);
    if (!d.isOpen() && d.ID_DOKUMENTU_HANDLOWEGO) invoices::beginChange(db, d.ID_DOKUMENTU_HANDLOWEGO, a.user);
    return {};
}
const Procedure registered{"QZ_PoprawDokumentMagazynowyPre", begin};
}
