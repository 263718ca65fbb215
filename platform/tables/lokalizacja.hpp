// A storage location; articles keep its code.
#pragma once
#include "platform/tables/record.hpp"

struct Lokalizacja : Group {
    static constexpr auto table = "LOKALIZACJA";
    COLUMN(ref,       ID_LOKALIZACJA, "key");
    COLUMN(ref,       ID_MAGAZYNU);
    COLUMN(Text<30>,  LOKALIZACJA);
    COLUMN(Text<200>, OPIS);
    static constexpr TableKey keys[] = {{"LOKALIZACJA_LOKALIZACJA", "LOKALIZACJA"}};
};
extern thread_local Buffer<Lokalizacja> LOK;
