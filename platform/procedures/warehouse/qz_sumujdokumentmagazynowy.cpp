// Net, gross, and both in the currency, of the positions of a warehouse document; of a correction their change.
#include "platform/procedures/warehouse/documents.hpp"
#include "platform/procedures/warehouse/totals.hpp"

namespace {
using namespace warehouse;

struct Arguments : Group {
    COLUMN(ref,     document);
    COLUMN(Text<5>, kind);
    COLUMN(int32,   positions);
    COLUMN(Text<6>, mode);
};

Rows sum(Server& db, const Arguments& a)
{
    Totals totals = totalsOf(db, a.document, a.mode, narrowedTo(a.positions));
    return Rows::of(totals.base.net, totals.base.gross, totals.currency.net, totals.currency.gross);
}
const Procedure registered{"QZ_SumujDokumentMagazynowy", sum};
}
