// Adds the marked articles that go with a document's new positions, at the contractor's prices. What fits stays, and the rest is named.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/packaging/links.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/warehouse/stock.hpp"

namespace {
using namespace warehouse;

struct Arguments : Group {
    COLUMN(ref,   company);
    COLUMN(ref,   warehouse);
    COLUMN(int32, family);
    COLUMN(ref,   invoice);
    COLUMN(ref,   document);
    COLUMN(ref,   contractor);
    COLUMN(date,  day);
    COLUMN(ref,   user);
};

Rows add(Server& db, const Arguments& a)
{
    std::string positions = positionsOf(a.family, a.family == ofWarehouse ? a.document : a.invoice), leftOut;
    for (const packaging::Link& link : packaging::linksOf(db, sqlText("w.RODZAJ <> 'O' and p.FLAGA_STANU = {} and ", +added) + positions)) {
        if (!packaging::isMarked(db, link, a.user, 0)) continue;
        Document d = openDocument(db, link.document, a.user);
        d.ID_KONTRAHENTA = a.contractor;
        bool service = anyRow(db, "from ARTYKUL where ID_ARTYKULU = {} and RODZAJ like 'U%'", link.article);
        decimal due = packaging::wholeQuantity(db, link);
        decimal quantity = service != takesServices(db, d) ? 0 : service ? due : std::min(due, sumOf(freeDeliveries(db, link.article)));
        std::optional<NewPosition> position = prices::atListPrice(db, d, link.article, quantity, link.unit);
        if (position && quantity > 0) addPosition(db, d, *position);
        if (!position || quantity < due) leftOut += (leftOut.empty() ? "" : ", ") + articleName(db, link.article);
    }
    if (!leftOut.empty()) throw Done("Sprzedaż wiązana zrealizowana częściowo: " + leftOut);
    return {};
}
const Procedure registered{"HX_ArtykulyWiazaneNaDokument", add};
}
