// Ties of issues and deliveries as they were before the pending change.
#pragma once
#include "platform/tables/tabela_powiazan_pozycji.hpp"

struct TTabelaPowiazanPozycji : Copy<TabelaPowiazanPozycji> {
    static constexpr auto table = "T_TABELA_POWIAZAN_POZYCJI";
};
