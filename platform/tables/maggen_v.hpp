// Rows of additional tables; lists point its buffers at MAGGEN_V_<id>, the rows of one table.
#pragma once
#include "platform/tables/tabela_dodatkowa_wiersz.hpp"

struct MaggenV : TabelaDodatkowaWiersz {
    static constexpr auto table = "MAGGEN_V";
    static constexpr auto from = "from TABELA_DODATKOWA_WIERSZ a";
};
extern thread_local Buffer<MaggenV> MAGGENV, MAGGENV1;
