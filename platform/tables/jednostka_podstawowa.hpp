// The units of the dictionary.
#pragma once
#include "platform/tables/record.hpp"

struct JednostkaPodstawowa : Group {
    static constexpr auto table = "JEDNOSTKA_PODSTAWOWA";
    static constexpr auto writes = "JEDNOSTKA";
    static constexpr auto from = "from JEDNOSTKA a where a.ID_ARTYKULU is null";
    COLUMN(ref,        ID_JEDNOSTKI);
    COLUMN(ref,        ID_FIRMY);
    COLUMN(Text<50>,   NAZWA);
    COLUMN(int32,      PODZIELNA);
    COLUMN(Decimal<6>, PRZELICZNIK);
    COLUMN(Text<10>,   SKROT);
    COLUMN(byte,       WZORZEC_INNEJ);
};
extern thread_local Buffer<JednostkaPodstawowa> JEDPOD, JEDP1;
