// The ten lowest purchase prices in the price lists of contractors and price groups.
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/sessions/unsaved.hpp"
#include <map>

namespace {
struct Arguments : Group {
    COLUMN(ref,  article);
    COLUMN(ref,  company);
    COLUMN(date, day);
};

Rows list(Server& db, const Arguments& a)
{
    constexpr std::size_t most = 10;
    std::multimap<decimal, std::vector<Value>> byPrice;
    for (auto [net, gross, currency, discount, owner, kind, id] : db.select<decimal, decimal, std::string, decimal, std::string, int, ref>(
             "select c.CENA_NETTO, c.CENA_BRUTTO, c.SYM_WAL, c.UPUST, k.NAZWA, {}, k.ID_KONTRAHENTA from " + savedRows("CENNIK_KONTRAHENTA")
                 + " c"
                   " join KONTRAHENT k on k.ID_KONTRAHENTA = c.ID_KONTRAHENTA"
                   " where c.ID_ARTYKULU = {} and k.ID_FIRMY = {} and c.SPRZEDAZ_ZAKUP = 1 and c.TRYB > 0 and c.CENA_NETTO > 0 union all"
                   " select c.CENA_NETTO, c.CENA_BRUTTO, c.SYM_WAL, c.UPUST, g.NAZWA, {}, g.ID_GRUPY from "
                 + savedRows("CENNIK_INDYWIDUALNY")
                 + " c"
                   " join GRUPA_KONTRAHENTA g on g.ID_GRUPY = c.ID_GRUPY"
                   " where c.ID_ARTYKULU = {} and g.ID_FIRMY = {} and c.SPRZEDAZ_ZAKUP = 1 and c.TRYB > 0 and c.CENA_NETTO > 0",
             +prices::contractorList, a.article, a.company, +prices::group, a.article, a.company)) {
        decimal rate = prices::rateBefore(db, currency, a.day);
        Rows row = Rows::of(net, gross, CLIP(currency), discount, owner, rate, kind, id, prices::Offer{prices::Kind(kind)}.source());
        byPrice.emplace(rate > 0 ? net * rate * (1 + discount / 100) : HUGE_VAL, row.rows[0]);
    }
    Rows rows;
    for (const auto& [price, row] : byPrice)
        if (rows.rows.size() < most) rows.rows.push_back(row);
    return rows;
}
const Procedure registered{"HX_PobierzTop10CenyArtZakupu", list};
}
