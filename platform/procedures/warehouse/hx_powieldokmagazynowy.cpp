// Copies an approved document to the day, approves the copy and answers its id, and the positions that were refused, each with the reason.
#include "platform/procedures/common/arrivals.hpp"
#include "platform/procedures/common/copying.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/settlements/settlements.hpp"
#include "platform/procedures/warehouse/copies.hpp"

namespace {
using namespace warehouse;

struct Arguments : Group {
    COLUMN(ref,  company);
    COLUMN(ref,  document);
    COLUMN(date, day);
    COLUMN(ref,  user);
};

// The document's discount is its invoice's, which the copy does not have.
std::string copyPositions(Server& db, const Document& source, const Document& copy)
{
    Arrivals positions(db);
    for (auto [position, article] :
         db.select<ref, ref>("select ID_POZ_DOK_MAG, ID_ARTYKULU from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {}"
                             " and ILOSC > 0 order by 1",
                             source.id()))
        positions.take(article, [&] { copyPosition(db, copy, position, Copied::anew, [](NewPosition& p) { p.documentDiscount = 0; }); });
    positions.refuseNone();
    return positions.leftOut();
}

Rows duplicate(Server& db, const Arguments& a)
{
    const Document source = readDocument(db, a.document);
    if (source.FLAGA_STANU != atRest)
        throw Refusal("Nie można powielić dokumentu, który nie jest zatwierdzony" + heldBy(db, source.SEMAFOR) + "!");
    const Text<3>& kind = source.RODZAJ_DOKUMENTU;
    if (source.DOK_KOREKTY || (kind != "PZ" && kind != "WZ" && kind != "MW" && kind != "RO"))
        throw Refusal("Dokumentu " + CLIP(source.NUMER) + " nie można powielić, ponieważ powstaje on z innego dokumentu!");
    Document header = source;
    header.DATA = a.day;
    header.ID_UZYTKOWNIKA = a.user;
    if (header.TRYBREJESTRACJI != deferred) header.TRYBREJESTRACJI = ordinary;
    const Document copy = readDocument(db, addDocument(db, header));
    copyDetails(db, "DOKUMENT_MAGAZYNOWY", source.id(), "DOKUMENT_MAGAZYNOWY", copy.id());
    copyAddress(db, source.id(), copy);
    const std::string leftOut = copyPositions(db, source, copy);
    numberDocument(db, copy.id());
    approve(db, copy.id(), {.prices = unasked, .deferReceipt = source.ID_MM && readDocument(db, source.ID_MM).TRYBREJESTRACJI == deferred});
    if (kind == "RO") {
        auto terms = db.select<std::string, int>("select FORMA_PLATNOSCI, TERMIN_PLATNOSCI - DATA from ROZRACHUNEK"
                                                 " where TYP_DOK = {} and ID_DOKUMENTU = {}",
                                                 settlements::ofWarehouseDocument, source.id());
        for (auto [form, days] : terms)
            settlements::settlePackaging(db, copy.id(), form, days, {.user = a.user, .employee = source.ID_PRACOWNIKA, .hasCard = false});
    }
    return Rows::of(copy.id(), leftOut);
}
const Procedure registered{"HX_PowielDokMagazynowy", duplicate};
}
