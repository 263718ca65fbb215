// Brings all stock to 0: orders lose their reservations, and an internal issue of each warehouse takes what is there,
// blocked articles too.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/reservations.hpp"
#include "platform/procedures/warehouse/documents.hpp"

namespace {
using namespace warehouse;

struct Arguments : Group {
    COLUMN(int32, unused);
};

// Goods may be entered ahead of their day, and where the company wants it so are not issued before.
date lastDelivery(Server& db, ref place)
{
    return db.value<date>("select max(DATA) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where POZ_PRZYCHODU_OK and POZ_PRZYCHODU_OK = 1"
                          " and ILOSC > WYDANO and ID_ARTYKULU in (select ID_ARTYKULU from ARTYKUL where ID_MAGAZYNU = {} and STAN > 0)",
                          place);
}

Rows empty(Server& db, const Arguments&)
{
    demandRight("Konfig");
    if (anyRow(db, "from DOKUMENT_MAGAZYNOWY where SEMAFOR is not null"))
        throw Refusal("Nie można wyzerować stanów, dopóki istnieją niezatwierdzone dokumenty magazynowe!");
    for (auto [position, reserved] : db.select<ref, decimal>("select ID_POZYCJI_ZAMOWIENIA, ZAREZERWOWANO from POZYCJA_ZAMOWIENIA"
                                                             " where ZAREZERWOWANO > 0"))
        orders::release(db, position, reserved);
    for (auto [place, company] : db.select<ref, ref>("select ID_MAGAZYNU, ID_FIRMY from MAGAZYN")) {
        auto stock = db.select<ref, decimal>("select ID_ARTYKULU, STAN from ARTYKUL where ID_MAGAZYNU = {} and STAN > 0 order by 1", place);
        if (stock.empty()) continue;
        Document header = headerOfType(db, typeWithSignature(db, company, "RW"));
        header.ID_MAGAZYNU = place;
        header.DATA = std::max(TODAY(), lastDelivery(db, place));
        header.ID_UZYTKOWNIKA = builtInAdministrator;
        const Document issue = readDocument(db, addConsequence(db, header));
        for (auto [article, quantity] : stock) addPosition(db, issue, {.article = article, .quantity = quantity, .passesBlocks = true});
        updateRow(db, "DOKUMENT_MAGAZYNOWY", issue.id(), {{"UWAGI", "Zerowanie stanów magazynowych"}});
        numberDocument(db, issue.id());
        approve(db, issue.id(), {.passesBlocks = true});
    }
    return {};
}
const Procedure registered{"QZ_ZerujStan", empty};
}
