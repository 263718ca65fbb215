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
    enum { goodsAndServices = 2, packaging = 3 };
    std::string narrowed;
    if (a.positions == goodsAndServices) narrowed = " and p.RODZAJ_ARTYKULU <> 'O'";
    if (a.positions == packaging) narrowed = " and p.RODZAJ_ARTYKULU = 'O'";
    Totals totals = totalsOf(db, a.document, a.mode, narrowed);
    return Rows::of(totals.base.net, totals.base.gross, totals.currency.net, totals.currency.gross);
}
const Procedure registered{"QZ_SumujDokumentMagazynowy", sum};
}
