// A contractor price group.
#pragma once
#include "platform/tables/record.hpp"

struct GrupaKontrahenta : Group {
    static constexpr auto table = "GRUPA_KONTRAHENTA";
    COLUMN(ref,      ID_GRUPY, "key");
    COLUMN(ref,      ID_FIRMY);
    COLUMN(Text<50>, NAZWA);
    COLUMN(byte,     DOMYSLNA);
    static constexpr TableKey keys[] = {{"GRUPA_KONTRAHENTA_NAZWA", "ID_FIRMY, NAZWA"}};
};
extern thread_local Buffer<GrupaKontrahenta> GRU;
