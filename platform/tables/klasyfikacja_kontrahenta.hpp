// A contractor classification.
#pragma once
#include "platform/tables/record.hpp"

struct KlasyfikacjaKontrahenta : Group {
    static constexpr auto table = "KLASYFIKACJA_KONTRAHENTA";
    COLUMN(ref,      ID_KLASYFIKACJI, "key");
    COLUMN(ref,      ID_FIRMY);
    COLUMN(Text<50>, NAZWA);
    COLUMN(byte,     DOMYSLNA);
    static constexpr TableKey keys[] = {{"KLASYFIKACJA_KONTRAHENTA_NAZWA", "ID_FIRMY, NAZWA"}};
};
extern thread_local Buffer<KlasyfikacjaKontrahenta> KLA;
