#include "platform/procedures/prices/othervat.hpp"
#include "platform/engine/schema.hpp"
#include "platform/procedures/common/amounts.hpp"
#include "platform/procedures/common/rows.hpp"

namespace prices {
namespace {
struct Price {
    decimal net, gross, agreed;  // the last: net and exact, while the gross one cannot tell it
};

Price taxed(Price p, decimal former, decimal rate, int places)
{
    const auto exactNet = [](decimal gross, decimal at) { return toPlaces(gross / (1 + at / 100), 8); };
    const auto cut = [&](decimal price) { return toPlaces(toPlaces(price, 8), places); };
    const auto fits = [&] { return cut(p.agreed) == p.net; };
    if (!fits()) p.agreed = exactNet(p.gross, former);  // the price was changed since
    const decimal agreed = cut(p.agreed * (1 + rate / 100));
    const bool isBack = fits() && exactNet(agreed, rate) == p.agreed;
    p.gross = isBack ? agreed : cut(p.net * (1 + rate / 100));
    if (isBack || !fits()) p.agreed = 0;
    return p;
}
}

void changeVat(Server& db, text table, ref position, text code, int currencyPlaces)
{
    const decimal rate = vatRate(db, code);
    for (const auto& [former, net, gross, agreed, currencyNet, currencyGross, currencyAgreed] :
         db.select<decimal, decimal, decimal, decimal, decimal, decimal, decimal>(
             "select coalesce((select STAWKA from STAWKA_VAT v where v.KOD_VAT = p.KOD_VAT), 0), CENA_NETTO, CENA_BRUTTO, CENA_UZGODNIONA,"
             " CENA_NETTO_WAL, CENA_BRUTTO_WAL, CENA_UZGODNIONA_WAL from "
                 + std::string(table) + " p where " + std::string(findTable(table)->id()->name) + " = {}",
             position)) {
        const Price base = taxed({net, gross, agreed}, former, rate, 2),
                    foreign = taxed({currencyNet, currencyGross, currencyAgreed}, former, rate, currencyPlaces);
        updateRow(db, table, position,
                  {{"KOD_VAT", code},
                   {"CENA_BRUTTO", base.gross},
                   {"CENA_UZGODNIONA", base.agreed},
                   {"CENA_BRUTTO_WAL", foreign.gross},
                   {"CENA_UZGODNIONA_WAL", foreign.agreed}});
    }
}
}
