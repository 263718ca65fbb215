// Fills the VAT tables of a commercial document from its positions.
#include "platform/procedures/commercial/invoices.hpp"

namespace {
struct Arguments : Group {
    COLUMN(ref,     invoice);
    COLUMN(ref,     document);
    COLUMN(Text<6>, mode);
};

Rows compute(Server& db, const Arguments& a)
{
    invoices::computeVat(db, a.invoice, a.mode, a.document);
    return {};
}
const Procedure registered{"QZ_ObliczVATDokumentuHandlowego", compute};
}
