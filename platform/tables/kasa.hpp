// A till (ID_KASY of the session).
#pragma once
#include "platform/tables/record.hpp"

struct Kasa : Group {
    static constexpr auto table = "KASA";
    COLUMN(ref,      ID_KASY, "key");
    COLUMN(ref,      ID_FIRMY);
    COLUMN(Text<50>, NAZWA);
    COLUMN(Text<10>, SYMBOL);
};
