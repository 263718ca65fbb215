// A change of an object (HX_ZapiszDoLogu, LOGDOK_BRW).
#pragma once
#include "platform/tables/record.hpp"

struct LogZmian : Group {
    static constexpr auto table = "LOG_ZMIAN";
    COLUMN(ref,       ID_LOGU, "key");
    COLUMN(ref,       ID_FIRMY);
    COLUMN(ref,       ID_MAGAZYNU);
    COLUMN(ref,       ID_UZYTKOWNIKA);
    COLUMN(double,    DATA_CZAS);
    COLUMN(Text<30>,  OBIEKT);  // table of the changed row
    COLUMN(ref,       ID_OBIEKTU);
    COLUMN(byte,      OPERACJA);    // 1 added, 2 changed, 3 deleted
    COLUMN(Text<100>, NAZWA);  // label given by the caller
    COLUMN(Text<255>, OPIS);
    static constexpr TableKey keys[] = {{"LOG_ZMIAN_OBIEKT", "OBIEKT, ID_OBIEKTU"}};
};
