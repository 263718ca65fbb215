// A contractor's last credit rating (WU_PobierzOceneWiarygodnosci).
#pragma once
#include "platform/tables/record.hpp"

struct OcenaWiarygodnosci : Group {
    static constexpr auto table = "OCENA_WIARYGODNOSCI";
    COLUMN(ref,       ID_KONTRAHENTA, "key");
    COLUMN(int32,     POZIOM);  // 0 none, 1 to 10, 99, 100
    COLUMN(int32,     LICZBA);
    COLUMN(Text<200>, OPIS);  // tooltip
    COLUMN(date,      DATA);
};
