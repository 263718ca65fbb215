// Which articles a contractor trades, as a condition over alias A.
#pragma once
#include "platform/values/texts.hpp"

// On the warehouse documents of `contractors`: "=5" or " in (select …)". `direction` is 'P' or 'R', or empty for both.
std::string tradedWith(text contractors, text direction);
