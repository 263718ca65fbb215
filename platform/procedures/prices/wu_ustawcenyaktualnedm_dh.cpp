// Gives positions of an open document the present price and discount. Left alone: positions from orders, issues at purchase
// prices, articles without a price and, unless they are marked, prices typed by hand.
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/values/positionvalue.hpp"

namespace {
using namespace warehouse;

struct Arguments : Group {
    COLUMN(ref,   document);
    COLUMN(ref,   user);
    COLUMN(int32, family);
    COLUMN(int32, marks);  // 0 all positions
    COLUMN(ref,   contractor, "optional");
};

decimal homeVat(Server& db, const Document& d, ref article)
{
    return vatRate(db, db.value<std::string>("select iif({}, VAT_SPRZEDAZY, VAT_ZAKUPU) from ARTYKUL where ID_ARTYKULU = {}",
                                             int(d.sells()), article));
}

Rows update(Server& db, const Arguments& a)
{
    if (a.family != ofWarehouse) invoices::openForPricing(db, a.document, a.user);
    std::string chosen = a.marks ? "p.ID_POZ_DOK_MAG in " + marked(a.marks, a.user) : "p.ZNACZNIK_CENY <> 'm'";
    for (
        auto [position, document, article, factor, code, rate] : db.select<ref, ref, ref, decimal, std::string, decimal>(
            "select p.ID_POZ_DOK_MAG, p.ID_DOK_MAGAZYNOWEGO, p.ID_ARTYKULU, p.PRZELICZNIK, p.KOD_VAT, h.DOK_WAL * iif(h.PRZELICZNIK_WAL_PZ > 0,"
            " h.PRZELICZNIK_WAL_PZ, h.PRZELICZNIK_WAL)"
            " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p left join DOKUMENT_HANDLOWY h on h.ID_DOKUMENTU_HANDLOWEGO = p.ID_DOK_HANDLOWEGO"
            " where +p.ID_POZ_ZAM is null and p.ILOSC > 0 and "
            + positionsOf(a.family, a.document) + " and " + chosen)) {
        Document d = a.family == ofWarehouse ? openDocument(db, document, a.user) : readDocument(db, document);
        if (d.ROZCHOD && d.WYCENA == "Z") continue;
        if (a.contractor) d.ID_KONTRAHENTA = a.contractor;
        std::optional<prices::Offer> offer = prices::offerOn(db, d, article);
        if (!offer || offer->price.net == 0) continue;
        const decimal vat = vatRate(db, code);
        Amount listed = offer->price * factor;
        if (vat == 0) {  // goods sold abroad cost what they do at home without VAT
            listed = bothSides({money(listed.net), money(listed.gross)}, d.BRUTTO_NETTO, homeVat(db, d, article));
            listed.gross = listed.net;
            offer->invoiced.gross = offer->invoiced.net;
        }
        const auto priced = [&](const Amount& price, decimal times, int places) {
            return bothSides({toPlaces(toPlaces(price.net * times, 8), places), toPlaces(toPlaces(price.gross * times, 8), places)},
                             d.BRUTTO_NETTO, vat);
        };
        const int places = PositionValue::placesFor(rate > 0 && !d.sells());
        const bool agreed = offer->invoiced.net != 0;
        const Amount currency = rate <= 0 ? Amount() : agreed ? priced(offer->invoiced, factor, places) : priced(listed, 1 / rate, places);
        const Amount base = rate > 0 ? priced(currency, rate, places) : priced(listed, 1, 2);
        updateRow(db, "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", position,
                  {
                      {"CENA_NETTO", base.net},
                      {"CENA_BRUTTO", base.gross},
                      {"CENA_NETTO_WAL", currency.net},
                      {"CENA_BRUTTO_WAL", currency.gross},
                      {"RABAT", offer->discount},
                      {"ZNACZNIK_CENY", offer->source()},
                  });
    }
    return {};
}
const Procedure registered{"WU_UstawCenyAktualneDM_DH", update};
}
