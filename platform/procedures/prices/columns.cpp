#include "platform/procedures/prices/columns.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/sessions/unsaved.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/cena.hpp"
#include "platform/tables/cena_artykulu.hpp"
#include <algorithm>

namespace prices {
namespace {
enum Derivation : byte { byPercentage, byAmount, byCurrency };

decimal stepOf(const Cena& column)
{
    if (!column.ID_CENY) return 0.01;
    switch (column.ZAOKR_CENY_ZAL) {
    case 1: return 0.1;
    case 0: return 1;
    case -1: return 10;
    default: return 0.01;
    }
}

Amount amountOf(const CenaArtykulu& price) { return {price.CENA_NETTO, price.CENA_BRUTTO}; }

decimal rateOf(const CenaArtykulu& price)
{
    return price.SYM_WAL.blank() || price.PRZELICZNIK_WAL <= 0 ? 1 : decimal(price.PRZELICZNIK_WAL);
}

decimal saleRate(Server& db, ref article)
{
    return vatRate(db, db.value<std::string>("select VAT_SPRZEDAZY from ARTYKUL where ID_ARTYKULU = {}", article));
}

}

// SQLite would take longer to set up a sorter than to read these few rows.
std::vector<Cena> readColumns(Server& db)
{
    auto columns = readAll<Cena>(db, "from CENA order by ID_CENY");
    std::ranges::stable_sort(columns, {}, &Cena::KOLEJNOSC);
    return columns;
}

Amount rounded(const Amount& price, const Cena& column)
{
    return {ROUND(toPlaces(price.net, 8), stepOf(column)), ROUND(toPlaces(price.gross, 8), stepOf(column))};
}

// Prices of small things have parts of a grosz, which count on a larger unit.
Amount inForce(const Amount& price, const Cena& column) { return stepOf(column) > 0.01 ? rounded(price, column) : price; }

Amount inColumn(const Cena& column, const CenaArtykulu& stored, const CenaArtykulu& base, decimal vatRate)
{
    if (!column.ID_CENY_ZAL) return amountOf(stored);
    // The price that it is computed from may be in another currency.
    const Amount source = amountOf(base) * (stored.SYM_WAL == base.SYM_WAL ? 1 : rateOf(base) / rateOf(stored));
    switch (column.RODZAJ_ZAL) {
    case byPercentage: return rounded(source * (column.PROCENT_CENY_ZAL / 100), column);
    case byAmount: return rounded(fromNet(source.net + column.KWOTA_CENY_ZAL, vatRate), column);
    case byCurrency:
        return stored.PRZELICZNIK_WAL == 0 ? Amount{} : rounded(amountOf(base) * (rateOf(base) / stored.PRZELICZNIK_WAL), column);
    default: return rounded(amountOf(stored), column);
    }
}

bool inPromotion(const Artykul& article, date day) { return article.PROMOCJA_OD <= day && day <= article.PROMOCJA_DO; }

Amount promoted(const Artykul& article, const Cena& column, const Amount& usual)
{
    if (article.PROMOCJA_PROCENT == 0) return rounded({article.CENA_PROMOCJI_N, article.CENA_PROMOCJI_B}, column);
    Amount changed = usual * (1 + article.PROMOCJA_PROCENT / 100);
    return rounded({money(changed.net), money(changed.gross)}, column);
}

std::vector<ColumnPrice> columnsOf(Server& db, ref article, const std::vector<Cena>& columns)
{
    static const std::string saved = "from " + savedRows("CENA_ARTYKULU") + " where ID_ARTYKULU = {}";
    const auto stored = readAll<CenaArtykulu>(db, saved, article);
    auto storedIn = [&](ref column) { return std::ranges::find(stored, column, &CenaArtykulu::ID_CENY); };
    std::vector<ColumnPrice> all;
    for (const Cena& column : columns) {
        const auto own = storedIn(column.ID_CENY), base = storedIn(column.ID_CENY_ZAL);
        if (own == stored.end()) continue;
        const Amount exact =
            inColumn(column, *own, base == stored.end() ? CenaArtykulu() : *base, column.ID_CENY_ZAL ? saleRate(db, article) : 0);
        all.push_back({column.ID_CENY, inForce(exact, column), exact, CLIP(own->SYM_WAL), column.NAZWA, own->UWAGI});
    }
    return all;
}
std::vector<ColumnPrice> columnsOf(Server& db, ref article) { return columnsOf(db, article, readColumns(db)); }

Amount priceInColumn(Server& db, ref article, ref column)
{
    std::vector<ColumnPrice> all = columnsOf(db, article);
    auto found = std::ranges::find(all, column, &ColumnPrice::column);
    return found == all.end() ? Amount{} : found->price;
}

namespace {
// For queries over many articles.
decimal netInColumn(Server& db, ref article, ref column) { return priceInColumn(db, article, column).net; }
decimal grossInColumn(Server& db, ref article, ref column) { return priceInColumn(db, article, column).gross; }
const ScalarFunction registeredNet{"HX_Func_CenaNettoArtykulu", netInColumn};
const ScalarFunction registeredGross{"HX_Func_CenaBruttoArtykulu", grossInColumn};

}

Amount inBaseCurrency(Server& db, ref article, ref column)
{
    return priceInColumn(db, article, column)
           * db.value<decimal>("select iif(SYM_WAL <> '' and PRZELICZNIK_WAL > 0, PRZELICZNIK_WAL, 1) from " + savedRows("CENA_ARTYKULU")
                                   + " where ID_CENY = {} and ID_ARTYKULU = {}",
                               column, article);
}

namespace {
decimal baseNetInColumn(Server& db, ref article, ref column) { return money(inBaseCurrency(db, article, column).net); }
decimal baseGrossInColumn(Server& db, ref article, ref column) { return money(inBaseCurrency(db, article, column).gross); }
const ScalarFunction registeredBaseNet{"HX_Func_CenaNettoBazowa", baseNetInColumn};
const ScalarFunction registeredBaseGross{"HX_Func_CenaBruttoBazowa", baseGrossInColumn};
}
}
