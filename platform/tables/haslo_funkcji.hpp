// Password of a protected function (HASLOFUNKCJI).
#pragma once
#include "platform/tables/record.hpp"

struct HasloFunkcji : Group {
    static constexpr auto table = "HASLO_FUNKCJI";
    COLUMN(Text<30>,  KOD);     // 'LIMIT_KUPIECKI', 'BLOKADA_CENY', 'KDGBR_LKKEKY'
    COLUMN(Text<200>, HASLO);  // salted hash
    static constexpr TableKey keys[] = {{"PK_HASLO_FUNKCJI", "KOD", TableKey::Unique}};
};
