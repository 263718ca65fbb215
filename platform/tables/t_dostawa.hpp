// The delivery data of an order as they were before the pending change.
#pragma once
#include "platform/tables/dostawa.hpp"

struct TDostawa : Copy<Dostawa> {
    static constexpr auto table = "T_DOSTAWA";
};
