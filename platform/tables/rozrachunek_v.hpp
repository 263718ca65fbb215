// Settlements.
#pragma once
#include "platform/tables/rozrachunek.hpp"

struct RozrachunekV : Rozrachunek {
    static constexpr auto table = "ROZRACHUNEK_V";
    static constexpr auto from = "from ROZRACHUNEK a";
};
