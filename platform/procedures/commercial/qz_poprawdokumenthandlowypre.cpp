// Opens a change of a commercial document and of its warehouse documents. Those that were corrected stay shut.
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/common/refusals.hpp"
#include "platform/procedures/common/rows.hpp"

namespace {
struct Arguments : Group {
    COLUMN(ref,   invoice);
    COLUMN(int32, registration);
    COLUMN(ref,   user);
};

Rows begin(Server& db, const Arguments& a)
{
    if (anyRow(db, "from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO = {} and DOK_ZAKSIEGOWANY = 1", a.invoice))
        throw Refusal(refusals::descriptive, "Dokument przeniesiono do programu księgowego!");
    invoices::lock(db, a.invoice, a.user);
    invoices::openWithDocuments(db, a.invoice, a.user);
    return {};
}
const Procedure registered{"QZ_PoprawDokumentHandlowyPre", begin};
}
