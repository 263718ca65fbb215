// The two uses of the filter of orders.
#pragma once
#include "kontrahent/orders.hpp"

namespace order_filter {

std::string conditionOnOrders(const OrderCriteria&);     // over ZAMOWIENIE_V
std::string conditionOnPositions(const OrderCriteria&);  // over POZYCJE_ZAMOWIEN_ARTYKULU_V
bool isChosen(const OrderCriteria&, text state);
void choose(OrderCriteria&, const std::vector<std::string>& states);

// Windows. True = the criteria were changed.
enum class Use : byte { orders, ordersOfArticle, positionsOfArticle };
bool edit(OrderCriteria&, Use);
bool chooseSaved(OrderCriteria&);

}
