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

bool PriceRows::movedByOthers() const
{
    const NetPrices now = stored();
    return std::ranges::any_of(left, [&](const auto& price) {
        const auto found = now.find(price.first);
        return found != now.end() && found->second != price.second;
    });
}

}
