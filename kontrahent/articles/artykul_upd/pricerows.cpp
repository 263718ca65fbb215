#include "kontrahent/articles/artykul_upd/pricerows.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include <algorithm>

namespace article_form {

PriceRows::NetPrices PriceRows::stored()
{
    NetPrices prices;
    for (auto [column, net] : rows<ref, Decimal<4>>("select ID_CENY, CENA_NETTO from CENA_ARTYKULU where ID_ARTYKULU={}", ART.ID_ARTYKULU))
        prices[column] = net;
    return prices;
}

void PriceRows::begin() { left = stored(); }

bool PriceRows::run(std::initializer_list<text> calls)
{
    const bool done = inTransaction([&] { return std::ranges::all_of(calls, [](text call) { return runSql(call).has_value(); }); });
    if (done) left = stored();
    return done;
}

bool PriceRows::change(text call)
{
    return run(
        {sqlText("call HX_ZachowajCenyArtykulu({})", ART.ID_ARTYKULU), call, sqlText("call HX_ZostawCenyArtykulu({})", ART.ID_ARTYKULU)});
}

bool PriceRows::willChange() { return run({sqlText("call HX_ZachowajCenyArtykulu({})", ART.ID_ARTYKULU)}); }

bool PriceRows::changedIn(ref column) { return run({sqlText("call HX_ZostawCenyArtykulu({}, {})", ART.ID_ARTYKULU, column)}); }

bool PriceRows::movedByOthers() const
{
    const NetPrices now = stored();
    return std::ranges::any_of(left, [&](const auto& price) {
        const auto found = now.find(price.first);
        return found != now.end() && found->second != price.second;
    });
}

bool PriceRows::restore() { return runSql(sqlText("call HX_CofnijCenyArtykulu({})", ART.ID_ARTYKULU)).has_value(); }

}
