// Puts the marked packaging on an RO for each warehouse document, a new one or the one it has, and leaves them open.
// A row each: the RO, 1 new or 2 changed, and what could not be issued.
#include "platform/procedures/common/arrivals.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/packaging/links.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/warehouse/stock.hpp"
#include <map>

namespace {
using namespace warehouse;

struct Arguments : Group {
    COLUMN(ref,   company);
    COLUMN(int32, family);
    COLUMN(ref,   document);  // 0 all marked ones
    COLUMN(date,  day);
    COLUMN(ref,   user);
};

Document openReturn(Server& db, const Document& goods, const Arguments& a)
{
    if (ref known = packaging::returnOf(db, goods.id())) {
        beginChange(db, readDocument(db, known), a.user);
        return readDocument(db, known);
    }
    Document header = headerOfType(db, typeWithSignature(db, goods.ID_FIRMY, "RO"));
    header.ID_MAGAZYNU = goods.ID_MAGAZYNU;
    header.ID_KONTRAHENTA = goods.ID_KONTRAHENTA;
    header.ID_PRACOWNIKA = goods.ID_PRACOWNIKA;
    header.DATA = a.day;
    header.ID_UZYTKOWNIKA = a.user;
    ref id = addDocument(db, header);
    updateRow(db, "DOKUMENT_MAGAZYNOWY", id, {{"ID_RO", goods.id()}});
    return readDocument(db, id);
}

// What the RO says came back stays. False when the stock gave less than was due.
bool issue(Server& db, const Document& ro, const packaging::Link& link)
{
    auto present = db.select<ref, bool, decimal, decimal>(
        "select ID_POZ_DOK_MAG, RODZAJ_POZYCJI = 'R', OPAKOWANIA_WYDANO, OPAKOWANIA_PRZYJETO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO"
        " where ID_DOK_MAGAZYNOWEGO = {} and +ID_ARTYKULU = {} and ILOSC > 0",
        ro.id(), link.article);
    auto [position, wasIssue, before, received] = present.empty() ? decltype(present)::value_type() : present[0];
    decimal due = packaging::wholeQuantity(db, link);
    decimal issued = std::min(due, std::max(before, received) + sumOf(freeDeliveries(db, link.article)));
    decimal quantity = quantityOf(std::fabs(issued - received));
    if (position && quantity > 0 && wasIssue == (issued > received)) {
        updateRow(db, "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", position, {{"ILOSC", quantity}, {"OPAKOWANIA_WYDANO", issued}});
        followPosition(db, position);
        return issued == due;
    }
    if (position) removePosition(db, position);
    if (quantity == 0) return issued == due;
    NewPosition p =
        prices::atListPrice(db, ro, link.article, Quantity::kept(quantity, link.unit)).value_or(NewPosition{link.article, quantity});
    p.direction = issued > received ? "R" : "P";
    p.packagingIssued = issued;
    p.packagingReceived = received;
    addPosition(db, ro, p);
    return issued == due;
}

Rows put(Server& db, const Arguments& a)
{
    std::map<ref, std::vector<packaging::Link>> byDocument;
    for (const packaging::Link& link : packaging::packagingOf(db, a.family, a.document, a.user))
        if (packaging::isMarked(db, link, a.user)) byDocument[link.document].push_back(link);
    Rows rows;
    for (const auto& [document, links] : byDocument) {
        Document ro = openReturn(db, readDocument(db, document), a);
        std::string message;
        for (const packaging::Link& link : links) {
            bool whole = false;
            const std::string refusal = refusalOf(
                db, [&] { whole = issue(db, ro, link); }, articleName(db, link.article));
            if (!whole)
                message += (message.empty() ? "Brak wystarczającej ilości opakowań: " : ", ") + articleName(db, link.article)
                           + (refusal.empty() ? "" : " (" + refusal + ")");
        }
        rows.add(ro.id(), ro.FLAGA_STANU, Text<999>(message));
    }
    return rows;
}
const Procedure registered{"HX_OpakowaniaNaDokumenty", put};
}
