// An article in a carton.
#pragma once
#include "platform/tables/record.hpp"

struct TorvanKartonTowar : Group {
    static constexpr auto table = "TORVAN_KARTON_TOWAR";
    COLUMN(ref,        ID_ZAPISU, "key");
    COLUMN(ref,        ID_KARTONU);
    COLUMN(ref,        ID_ARTYKULU);
    COLUMN(Text<20>,   KOD_KRESKOWY);
    COLUMN(Text<50>,   INDEKS_KATALOGOWY);
    COLUMN(Text<100>,  NAZWA_ARTYKULU);
    COLUMN(Decimal<4>, ILOSC);
    static constexpr TableKey keys[] = {
        {"UIDX_KARTON_NAZWA", "ID_KARTONU, NAZWA_ARTYKULU"},
        {"UIDX_KARTON_INDEKS_KATALOGOWY", "ID_KARTONU, INDEKS_KATALOGOWY"},
        {"UIDX_KARTON_KOD_KRESKOWY", "ID_KARTONU, KOD_KRESKOWY"},
    };
};
extern thread_local Buffer<TorvanKartonTowar> MKTOW;
