// A procedure for each marked order, under a progress window.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"
#include <functional>

// `callFor` gives the statement for an order; `sequence` is SQL over the orders. All stay marked for the next command. False = one was
// refused and told, or the user stopped: only the rest is marked then, so that the work can be begun again.
bool forMarkedOrders(text title, const std::function<std::string(ref)>& callFor, text sequence = "ID_ZAMOWIENIA");
