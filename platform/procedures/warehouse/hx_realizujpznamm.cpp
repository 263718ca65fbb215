// A new issue, left open for the user, of all that is still free on the marked receipts; answers its id, and the positions that were
// refused, each with the reason.
#include "platform/procedures/common/arrivals.hpp"
#include "platform/procedures/common/copying.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/warehouse/copies.hpp"
#include <algorithm>

namespace {
using namespace warehouse;

struct Arguments : Group {
    COLUMN(ref,   company);
    COLUMN(ref,   warehouse);
    COLUMN(ref,   type);
    COLUMN(date,  day);
    COLUMN(int32, marks);
    COLUMN(ref,   user);
    COLUMN(ref,   contractor);
};

struct Left {
    ref delivery, article;
    decimal free;
    std::string unit;
};

// The goods stay what they were on the receipt; its prices are not theirs.
void issueFrom(Server& db, const Document& issue, const Left& left)
{
    constexpr text positions = "POZYCJA_DOKUMENTU_MAGAZYNOWEGO";
    NewPosition p =
        prices::atListPrice(db, issue, left.article, Quantity::kept(left.free, left.unit)).value_or(NewPosition{left.article, left.free});
    p.delivery = left.delivery;
    const ref id = addPosition(db, issue, p);
    copyDetails(db, positions, left.delivery, positions, id, receiptPrices);
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO as p set I_MASA_NETTO = (select round(p.I_MASA_NETTO * p.ILOSC / r.ILOSC, 3)"
               " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO r where r.ID_POZ_DOK_MAG = {}) where ID_POZ_DOK_MAG = {} and I_MASA_NETTO <> 0",
               left.delivery, id);
}

Rows realize(Server& db, const Arguments& a)
{
    Document header = headerOfType(db, a.type);
    if (header.PRZYCHOD) throw Refusal("Proszę wybrać typ dokumentu rozchodu!");
    header.ID_MAGAZYNU = a.warehouse;
    header.DATA = a.day;
    header.ID_KONTRAHENTA = a.contractor;
    header.ID_UZYTKOWNIKA = a.user;
    const std::vector<Document> receipts = markedDocuments(db, a.marks, a.user);
    header.MARZOWY = header.RODZAJ_DOKUMENTU == "MW" && std::ranges::all_of(receipts, [](const Document& d) { return d.MARZOWY == 1; });
    const Document issue = readDocument(db, addDocument(db, header));
    if (issue.RODZAJ_DOKUMENTU == "WZ") db.call("HX_DodajDomDostaweDlaDok", issue.id(), +ofWarehouse, issue.ID_KONTRAHENTA);
    Arrivals positions(db);
    bool anything = false;
    for (const Document& receipt : receipts) {
        if (receipt.ROZCHOD || receipt.ID_MAGAZYNU != a.warehouse)
            throw Refusal("Dokument " + CLIP(receipt.NUMER) + " nie jest przychodem bieżącego magazynu!");
        for (const auto& [delivery, article, free, unit] : db.select<ref, ref, decimal, std::string>(
                 "select ID_POZ_DOK_MAG, ID_ARTYKULU, ILOSC - WYDANO - ZAREZERWOWANO, JEDNOSTKA"
                 " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {} and POZ_PRZYCHODU_OK = 1"
                 " and ILOSC > WYDANO + ZAREZERWOWANO order by 1",
                 receipt.isCorrected() ? receipt.ID_OST_KOREKTY : receipt.id())) {
            anything = true;
            positions.take(article, [&] { issueFrom(db, issue, {delivery, article, free, unit}); });
        }
    }
    if (!anything) throw Refusal("Na zaznaczonych dokumentach nie ma towaru do rozdysponowania!");
    positions.refuseNone();
    return Rows::of(issue.id(), positions.leftOut());
}
const Procedure registered{"HX_RealizujPZnaMM", realize};
}
