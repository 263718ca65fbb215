#include "kontrahent/articles/artykul_upd/pricerows.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"

namespace article_form {

PriceRows::NetPrices PriceRows::stored()
{
    NetPrices prices;
    for (auto [column, net] : rows<ref, Decimal<4>>("select ID_CENY, CENA_NETTO from CENA_ARTYKULU where ID_ARTYKULU={}", ART.ID_ARTYKULU))
        prices[column] = net;
    return prices;
}

std::vector<ref> PriceRows::movedByOthers() const
{
    std::vector<ref> moved;
    for (const auto& [column, net] : stored())
        if (const auto before = left.find(column); before != left.end() && before->second != net) moved.push_back(column);
    return moved;
}

}
