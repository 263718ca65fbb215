// A receipt position of a customs document.
#pragma once
#include "platform/tables/record.hpp"

struct SadPozycjaPrzychodu : Group {
    static constexpr auto table = "SAD_POZYCJA_PRZYCHODU";
    COLUMN(ref,        ID_POZ_PRZYCH, "key");
    COLUMN(ref,        ID_SADU);
    COLUMN(ref,        ID_ARTYKULU);
    COLUMN(Text<10>,   JEDNOSTKA);
    COLUMN(Decimal<6>, ILOSC);
    COLUMN(Decimal<6>, PRZELICZNIK, "default 1");
};
