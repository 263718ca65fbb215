// Ties of orders as they were before the pending change.
#pragma once
#include "platform/tables/tabela_powiazan_zamowien.hpp"

struct TTabelaPowiazanZamowien : Copy<TabelaPowiazanZamowien> {
    static constexpr auto table = "T_TABELA_POWIAZAN_ZAMOWIEN";
};
