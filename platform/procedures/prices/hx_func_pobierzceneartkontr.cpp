// The price to propose to a contractor, of a storage unit and in its own currency; no row for a sale without any price.
#include "platform/procedures/commercial/header.hpp"
#include "platform/procedures/prices/terms.hpp"

namespace {
// Callers name no RO a sale, yet the deposit that it settles is the price at which packaging goes out.
bool isDeposit(Server& db, ref article, ref document)
{
    return db.value<bool>("select 1 from DOKUMENT_MAGAZYNOWY d, ARTYKUL a where d.ID_DOK_MAGAZYNOWEGO = {} and d.RODZAJ_DOKUMENTU = 'RO'"
                          " and d.WYCENA = 'S' and a.ID_ARTYKULU = {} and a.RODZAJ = 'Opakowanie'",
                          document, article);
}

Rows price(Server& db, ref article, ref unitId, ref contractor, bool lastPrice, ref document, bool sale, date day, std::string)
{
    const std::optional<prices::Offer> offer =
        prices::bestOffer(db, {article, contractor, day, sale || isDeposit(db, article, document), lastPrice, document,
                               prices::settlesPackaging(db, document), sale ? invoices::usualDiscount(db, contractor, userAtWork()) : 0});
    if (!offer) return {};
    prices::Unit unit = prices::findUnit(db, article, unitId).value_or(prices::Unit{});
    ref position =
        !document
            ? ref()
            : db.value<ref>(
                "select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {} and +ID_ARTYKULU = {} and ILOSC > 0"
                " order by 1 limit 1",
                document, article);
    return Rows::of(offer->kind == prices::defaultColumn ? std::int64_t(offer->record) : 0, offer->price.net, offer->price.gross,
                    offer->discount, unit.abbreviation, unit.factor, Text<30>(offer->name), std::int64_t(position), unit.divisible,
                    offer->currency, offer->description, offer->source());
}
const TableFunction registered{"HX_Func_PobierzCeneArtKontr",
                               "id_ceny, cena_netto, cena_brutto, rabat, jednostka, przelicznik, nazwa_ceny, id_pozycji, podzielna,"
                               " sym_wal, opis, znacznik_ceny",
                               price};
}
