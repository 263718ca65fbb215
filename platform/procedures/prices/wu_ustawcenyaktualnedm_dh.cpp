// Gives positions of an open document the present prices and discounts. Prices typed by hand change only when they are marked.
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/prices.hpp"

namespace {
using namespace warehouse;

struct Arguments : Group {
    COLUMN(ref,   document);
    COLUMN(ref,   user);
    COLUMN(int32, family);
    COLUMN(int32, marks);  // 0 all positions
    COLUMN(ref,   contractor, "optional");
};

Rows update(Server& db, const Arguments& a)
{
    if (a.family == ofWarehouse) openDocument(db, a.document, a.user);
    else invoices::openForPricing(db, a.document, a.user);
    const std::string chosen = a.marks ? "p.ID_POZ_DOK_MAG in " + marked(a.marks, a.user) : "p.ZNACZNIK_CENY <> 'm'";
    prices::takePresent(db, positionsOf(a.family, a.document) + " and " + chosen, a.contractor, a.user);
    return {};
}
const Procedure registered{"WU_UstawCenyAktualneDM_DH", update};
}
