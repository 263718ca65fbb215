// Adds the marked articles that go with a document's new positions, at the contractor's prices. What fits stays, and the rest is named.
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/commercial/intake.hpp"
#include "platform/procedures/common/arrivals.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/packaging/calls.hpp"
#include "platform/procedures/packaging/links.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/warehouse/stock.hpp"

namespace {
using namespace warehouse;
using Arguments = HX_ArtykulyWiazaneNaDokument;

// False = not all that is due. A warehouse document alone takes either goods or services; an invoice has one for each.
bool addLinked(Server& db, const Arguments& a, const packaging::Link& link)
{
    const auto [service, place] =
        db.select<bool, ref>("select RODZAJ like 'U%', ID_MAGAZYNU from ARTYKUL where ID_ARTYKULU = {}", link.article).at(0);
    const decimal due = packaging::wholeQuantity(db, link),
                  quantity = service ? due : std::min(due, sumOf(freeDeliveries(db, link.article)));
    if (quantity <= 0) return due <= 0;
    std::optional<invoices::Invoice> invoice;
    if (a.family != ofWarehouse) invoice = invoices::openInvoice(db, a.invoice, a.user);
    Document d = invoice ? invoices::documentFor(db, *invoice, place, service) : openDocument(db, a.document, a.user);
    if (service != takesServices(db, d) || place != d.ID_MAGAZYNU) return false;
    d.ID_KONTRAHENTA = a.contractor;
    if (invoice) d.BRUTTO_NETTO = invoice->OBLICZANIE_WG_CEN;
    const std::optional<NewPosition> position = prices::atListPrice(db, d, link.article, Quantity::kept(quantity, link.unit));
    if (!position) return false;
    if (invoice) invoices::addPosition(db, *invoice, link.article, [&](const Document&) { return *position; });
    else addPosition(db, d, *position);
    return quantity == due;
}

Rows add(Server& db, const Arguments& a)
{
    std::string leftOut;
    for (const packaging::Link& link : packaging::soldTogether(db, a.family, a.family == ofWarehouse ? a.document : a.invoice))
        if (packaging::isMarked(db, link, a.user)) {
            bool whole = false;
            const std::string refusal = refusalOf(
                db, [&] { whole = addLinked(db, a, link); }, articleName(db, link.article));
            if (whole) continue;
            leftOut += (leftOut.empty() ? "" : ", ") + articleName(db, link.article) + (refusal.empty() ? "" : " (" + refusal + ")");
        }
    if (!leftOut.empty()) throw Done("Sprzedaż wiązana zrealizowana częściowo: " + leftOut);
    return {};
}
const Procedure registered{add};

Rows offer(Server& db, int family, ref document)
{
    Rows rows;
    for (const packaging::Link& link : packaging::soldTogether(db, family, document))
        rows.add(link.article, link.unit, link.factor, link.quantity, link.rounding);
    return rows;
}
const TableFunction registeredOffer{"HX_Func_PodajArtykulyWiazane", "id_art, jednostka_wiaz, przelicznik_wiaz, ilosc_wiaz, zaokraglenie",
                                    offer};
}
