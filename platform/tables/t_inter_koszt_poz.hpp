// Ties of cost components as they were before the pending change.
#pragma once
#include "platform/tables/inter_koszt_poz.hpp"

struct TInterKosztPoz : Copy<InterKosztPoz> {
    static constexpr auto table = "T_INTER_KOSZT_POZ";
};
