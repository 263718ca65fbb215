// A position of a production order.
#pragma once
#include "platform/tables/record.hpp"

struct PozycjeZlecenia : Group {
    static constexpr auto table = "POZYCJE_ZLECENIA";
    COLUMN(ref,        ID_POZYCJI, "key");
    COLUMN(ref,        ID_ZLECENIA);
    COLUMN(ref,        ID_ARTYKULU);
    COLUMN(ref,        ID_WARIANTU);
    COLUMN(Text<10>,   JEDNOSTKA);
    COLUMN(Decimal<6>, ILOSC);
    COLUMN(Decimal<6>, PRZELICZNIK, "default 1");
};
extern thread_local Buffer<PozycjeZlecenia> POZZLEC;
