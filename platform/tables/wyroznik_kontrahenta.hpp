// A distinguisher; contractors keep its text.
#pragma once
#include "platform/tables/record.hpp"

struct WyroznikKontrahenta : Group {
    static constexpr auto table = "WYROZNIK_KONTRAHENTA";
    COLUMN(ref,      ID_WYROZNIK_KONTRAHENTA, "key");
    COLUMN(Text<50>, NAZWA);
    COLUMN(byte,     DOMYSLNY);
    static constexpr TableKey keys[] = {{"WYROZNIK_KONTRAHENTA_NAZWA", "NAZWA"}};
};
extern thread_local Buffer<WyroznikKontrahenta> WYRK;
