// What the user may see of orders and do to them.
#pragma once
#include "platform/values/numbers.hpp"

struct ZamowienieV;

ref typeOfOrders(byte side);  // the company's ZO for side 1, else its ZD
bool maySeeOrderPrices(byte side, ref warehouse);
bool maySeePrices(const ZamowienieV&);
// The same as a condition over alias A, for a search by value; never empty.
std::string orderPricesVisible();

// These tell a refusal. They ask the rights only, not who holds the order.
bool mayChangeOrder(const ZamowienieV&);
bool mayTakePresentPrices(const ZamowienieV&);
bool mayDeleteOrder(const ZamowienieV&);
