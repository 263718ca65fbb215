// Correction state of a position.
#pragma once
#include "platform/tables/record.hpp"

struct B1Pozycja : Group {
    static constexpr auto table = "B1_POZYCJA";
    static constexpr auto from = "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO a";
    COLUMN(ref,  ID_POZYCJI, "= a.ID_POZ_DOK_MAG");
    // 0 never corrected, 1 replaced by a correction, 2 last correction
    COLUMN(byte, KOREKTA,    "= case when a.ID_OST_KOREKTY <> a.ID_POZ_DOK_MAG then 1 when a.POZ_KOREKTY = 1 then 2 else 0 end");
};
