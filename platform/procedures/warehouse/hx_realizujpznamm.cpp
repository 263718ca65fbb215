// A new issue, left open for the user, of all that is still free on the marked receipts; answers its id.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/warehouse/documents.hpp"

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

Rows realize(Server& db, const Arguments& a)
{
    Document header = headerOfType(db, a.type);
    if (header.PRZYCHOD) throw Refusal("Proszę wybrać typ dokumentu rozchodu!");
    header.ID_MAGAZYNU = a.warehouse;
    header.DATA = a.day;
    header.ID_KONTRAHENTA = a.contractor;
    header.ID_UZYTKOWNIKA = a.user;
    const Document issue = readDocument(db, addDocument(db, header));
    int positions = 0;
    for (const Document& receipt : markedDocuments(db, a.marks, a.user)) {
        if (receipt.ROZCHOD || receipt.ID_MAGAZYNU != a.warehouse)
            throw Refusal("Dokument " + CLIP(receipt.NUMER) + " nie jest przychodem bieżącego magazynu!");
        for (auto [delivery, article, free, unit, factor] : db.select<ref, ref, decimal, std::string, decimal>(
                 "select ID_POZ_DOK_MAG, ID_ARTYKULU, ILOSC - WYDANO - ZAREZERWOWANO, JEDNOSTKA, PRZELICZNIK"
                 " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {} and POZ_PRZYCHODU_OK = 1"
                 " and ILOSC > WYDANO + ZAREZERWOWANO order by 1",
                 receipt.isCorrected() ? receipt.ID_OST_KOREKTY : receipt.id())) {
            // What is left may no longer fill whole units of the receipt.
            bool whole = quantityOf(free / factor) == std::round(free / factor);
            NewPosition p = prices::atListPrice(db, issue, article, free, whole ? unit : "").value_or(NewPosition{article, free});
            p.delivery = delivery;
            addPosition(db, issue, p);
            ++positions;
        }
    }
    if (positions == 0) throw Refusal("Na zaznaczonych dokumentach nie ma towaru do rozdysponowania!");
    return Rows::of(issue.id());
}
const Procedure registered{"HX_RealizujPZnaMM", realize};
}
