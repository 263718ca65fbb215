// Copies an approved document to the day, approves the copy and answers its id.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/settlements/settlements.hpp"
#include "platform/procedures/warehouse/documents.hpp"
#include "platform/procedures/warehouse/stock.hpp"

namespace {
using namespace warehouse;

struct Arguments : Group {
    COLUMN(ref,  company);
    COLUMN(ref,  document);
    COLUMN(date, day);
    COLUMN(ref,  user);
};

// Batches and expiry dates are those of one delivery, and the document's discount is its invoice's: they are not copied.
void copyPositions(Server& db, const Document& source, const Document& copy)
{
    for (auto [id, article, quantity, direction] : db.select<ref, ref, decimal, std::string>(
             "select ID_POZ_DOK_MAG, ID_ARTYKULU, ILOSC, RODZAJ_POZYCJI from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {}"
             " and ILOSC > 0 order by 1",
             source.id())) {
        ref position = addPosition(db, copy, {.article = article, .quantity = quantity, .direction = direction});
        copyColumns(db, "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", "ID_POZ_DOK_MAG", id, position,
                    "JEDNOSTKA, PRZELICZNIK, KOD_VAT, CENA_NETTO, CENA_BRUTTO, RABAT, CZB_MARZA, ZNACZNIK_CENY, OPAKOWANIA_WYDANO,"
                    " OPAKOWANIA_PRZYJETO, OPIS, AKCYZA, I_KOD_CN, "
                        + additionalFieldColumns);
        if (copy.WYCENA == "Z") valueAtPurchasePrice(db, position);
    }
}

Rows duplicate(Server& db, const Arguments& a)
{
    const Document source = readDocument(db, a.document);
    if (source.FLAGA_STANU != atRest) throw Refusal("Nie można powielić dokumentu, który nie jest zatwierdzony!");
    const Text<3>& kind = source.RODZAJ_DOKUMENTU;
    if (source.DOK_KOREKTY || (kind != "PZ" && kind != "WZ" && kind != "MW" && kind != "RO"))
        throw Refusal("Dokumentu " + CLIP(source.NUMER) + " nie można powielić, ponieważ powstaje on z innego dokumentu!");
    Document header = source;
    header.DATA = a.day;
    header.ID_UZYTKOWNIKA = a.user;
    if (header.TRYBREJESTRACJI != deferred) header.TRYBREJESTRACJI = ordinary;
    const Document copy = readDocument(db, addDocument(db, header));
    copyColumns(db, "DOKUMENT_MAGAZYNOWY", "ID_DOK_MAGAZYNOWEGO", source.id(), copy.id(), "UWAGI, ODEBRAL, " + additionalFieldColumns);
    copyPositions(db, source, copy);
    numberDocument(db, copy.id());
    approve(db, copy.id(), {.deferReceipt = source.ID_MM && readDocument(db, source.ID_MM).TRYBREJESTRACJI == deferred});
    if (kind == "RO") {
        auto terms = db.select<std::string, int>("select FORMA_PLATNOSCI, TERMIN_PLATNOSCI - DATA from ROZRACHUNEK"
                                                 " where TYP_DOK = {} and ID_DOKUMENTU = {}",
                                                 settlements::ofWarehouseDocument, source.id());
        for (auto [form, days] : terms)
            settlements::settlePackaging(db, copy.id(), form, days, {.user = a.user, .employee = source.ID_PRACOWNIKA, .hasCard = false});
    }
    return Rows::of(copy.id());
}
const Procedure registered{"HX_PowielDokMagazynowy", duplicate};
}
