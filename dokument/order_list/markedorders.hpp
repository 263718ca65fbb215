// A procedure for each marked order, under a progress window.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"
#include <functional>

// `callFor` gives the statement for an order; `sequence` is SQL over the orders. Those that are done lose their marks. False = one was refused and told, or the user stopped.
bool forMarkedOrders(text title, const std::function<std::string(ref)>& callFor, text sequence = "ID_ZAMOWIENIA");
