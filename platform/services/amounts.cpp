#include "platform/services/amounts.hpp"
#include "platform/procedures/prices/rates.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"

namespace {

decimal rounded(long double amount, decimal step)
{
    constexpr int placesKept = 10;
    return step > 0 ? ROUND(decimal(amount), step) : toPlaces(decimal(amount), placesKept);
}

bool isBase(text currency) { return same(currency, "") || GLO::WAL_BAZOWA == currency; }

decimal rateOf(text currency, date day, int32* bank)
{
    if (isBase(currency)) return 1;
    auto found = rows<decimal, int32>("select top 1 KURS, ID_BANKU" + prices::ratesKnownOn(sqlText("{}", currency), day > 0 ? day : TODAY())
                                          + " order by DATA desc, ID_BANKU={} desc, ID_BANKU desc",
                                      bank ? *bank : 0);
    if (found.empty()) return 0;
    if (bank) *bank = std::get<1>(found[0]);
    return std::get<0>(found[0]);
}

}

decimal POBIERZSTAWKEVAT(text vatCode)
{
    if (const VatRate* active = VATQ.find(&VatRate::KOD, vatCode)) return active->STAWKA;
    auto retired = database().select<decimal>("select STAWKA from STAWKA_VAT where KOD_VAT={}", vatCode);
    return retired.empty() ? numberOf(toValue(vatCode)) : std::get<0>(retired[0]);
}

decimal OBLICZBRUTTO(decimal net, text vatCode, decimal step) { return rounded(net * (100.0L + POBIERZSTAWKEVAT(vatCode)) / 100, step); }

decimal OBLICZNETTO(decimal gross, text vatCode, decimal step, decimal marginPurchase)
{
    if (marginPurchase > 0 && gross <= marginPurchase) return rounded(gross, step);
    long double taxed = static_cast<long double>(gross) - marginPurchase;
    return rounded(marginPurchase + taxed * 100 / (100 + POBIERZSTAWKEVAT(vatCode)), step);
}

// A given rate is the document's: that of the target, or of the source when the target is the base currency.
decimal WAL_POBIERZPRZELICZNIK(text target, text source, date day, decimal rate, int32* bank)
{
    if (same(target, source) || (isBase(target) && isBase(source))) return 1;
    if (isBase(target)) return rate > 0 ? rate : rateOf(source, day, bank);
    decimal targetRate = rate > 0 ? rate : rateOf(target, day, bank);
    return targetRate > 0 ? rateOf(source, day, bank) / targetRate : 0;
}

int32 AKTUALIZACJAKURSUWAL(text currency, decimal rate, date day, int32 bank)
{
    if (isBase(currency) || rate <= 0 || day <= 0) return 0;
    return runOrWarn("insert or replace into KURS_WALUTY (SYM_WALUTY, DATA, ID_BANKU, KURS) values ({}, {}, {}, {})", currency, day, bank,
                     Decimal<8>(rate));
}

decimal WAL_WYLICZCENEZAKUPU(text purchaseCurrency, decimal priceInBase, decimal priceInCurrency, text saleCurrency, decimal saleRate,
                             byte byPurchasePrice)
{
    if (isBase(saleCurrency)) return priceInBase;
    if (same(purchaseCurrency, saleCurrency) && priceInCurrency != 0 && (byPurchasePrice || saleRate <= 0)) return priceInCurrency;
    return priceInBase * WAL_POBIERZPRZELICZNIK(saleCurrency, "", 0, saleRate);
}

std::string JEDDOKNAJEDMAG(ref article, text, decimal)
{
    return one<std::string>("select j.SKROT from ARTYKUL a inner join JEDNOSTKA j on j.ID_JEDNOSTKI=a.ID_JEDNOSTKI where a.ID_ARTYKULU={}",
                            article);
}

bool POBIERZFORMATNUMERACJI(int32 documentClass, ref type, ref warehouse, std::string& format, byte& flag1, byte& mode, byte& flag3)
{
    auto found = rows<std::string, byte, byte, byte>(
        "select top 1 FORMAT, FLAGA1, TRYB, FLAGA3 from FORMAT_NUMERACJI where ID_FIRMY={} and RODZAJ={} and ID_TYPU in (0, {})"
        " and ID_MAGAZYNU in (0, {}) order by ID_TYPU desc, ID_MAGAZYNU desc",
        GLO::ID_FIRMY, documentClass, type, warehouse);
    std::tie(format, flag1, mode, flag3) = found.empty() ? decltype(found)::value_type{} : found[0];
    return !found.empty();
}
