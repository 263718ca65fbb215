// Net, gross, and both in the currency, of the positions of a warehouse document.
#include "platform/server/warehouse/documents.hpp"
#include "platform/server/warehouse/totals.hpp"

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
    std::string condition = sqlText("p.ID_DOK_MAGAZYNOWEGO = {}", a.document);
    if (a.positions == goodsAndServices) condition += " and p.RODZAJ_ARTYKULU <> 'O'";
    if (a.positions == packaging) condition += " and p.RODZAJ_ARTYKULU = 'O'";
    Totals totals = totalsOf(db, condition, a.mode);
    return Rows::of(totals.base.net, totals.base.gross, totals.currency.net, totals.currency.gross);
}
const Procedure registered{"QZ_SumujDokumentMagazynowy", sum};
}
