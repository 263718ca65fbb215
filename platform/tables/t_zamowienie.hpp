// An order as it was before the pending change.
#pragma once
#include "platform/tables/zamowienie.hpp"

struct TZamowienie : Copy<Zamowienie> {
    static constexpr auto table = "T_ZAMOWIENIE";
};
