// A state of orders; N, C, Z, Y and A must exist.
#pragma once
#include "platform/tables/record.hpp"

struct SlownikStatusow : Group {
    static constexpr auto table = "SLOWNIK_STATUSOW";
    COLUMN(Text<1>,  LITERA);
    COLUMN(Text<40>, NAZWA);
    COLUMN(byte,     RODZAJ);  // 1 = automatic (N C Z): not offered by hand
    COLUMN(byte,     AKTYWNY);
    COLUMN(int32,    KOLEJNOSC);
    static constexpr TableKey keys[] = {{"PK_SLOWNIK_STATUSOW", "LITERA", TableKey::Unique}};
};
