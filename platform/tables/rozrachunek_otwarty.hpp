// The settlements that are not wholly paid: few, however many years of paid ones lie behind them.
#pragma once
#include "platform/tables/rozrachunek.hpp"

struct RozrachunekOtwarty : Rozrachunek {
    static constexpr auto table = "ROZRACHUNEK_OTWARTY";
    static constexpr auto from = "from ROZRACHUNEK a indexed by ROZRACHUNEK__ROZRACHUNEK_OTWARTE where a.ROZLICZONY < Rozrachunek::wholly";
};
