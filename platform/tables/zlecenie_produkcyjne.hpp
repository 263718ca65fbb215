// A production order.
#pragma once
#include "platform/tables/record.hpp"

struct ZlecenieProdukcyjne : Group {
    static constexpr auto table = "ZLECENIE_PRODUKCYJNE";
    COLUMN(ref,      ID_ZLECENIA, "key");
    COLUMN(ref,      ID_FIRMY);
    COLUMN(ref,      ID_MAGAZYNU);
    COLUMN(Text<30>, NUMER);
    COLUMN(date,     DATA);
    COLUMN(ref,      ID_KONTRAHENTA);
    COLUMN(ref,      ID_ZAMOWIENIA);
    COLUMN(byte,     STAN);  // 1 = finished
};
extern thread_local Buffer<ZlecenieProdukcyjne> ZLEC;
