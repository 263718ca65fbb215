// The sale prices of an article whose form is open: as they were before it, and as it has left them last.
#pragma once
#include "platform/tables/cena_artykulu.hpp"

struct TCenaArtykulu : Copy<CenaArtykulu> {
    static constexpr auto table = "T_CENA_ARTYKULU";
    COLUMN(byte, ZOSTAWIONA);  // 1 = as the form has left it
};
