// A delivery-terms code.
#pragma once
#include "platform/tables/record.hpp"

struct IntraKDostawy : Group {
    static constexpr auto table = "INTRA_K_DOSTAWY";
    COLUMN(ref,       ID_DOSTAWY, "key");
    COLUMN(Text<10>,  KOD_DOSTAWY);
    COLUMN(Text<200>, NAZWA);
    COLUMN(int32,     DOMYSLNY);
    static constexpr TableKey keys[] = {
        {"INTRA_K_DOSTAWY_KOD_DOSTAWY", "KOD_DOSTAWY"},
        {"INTRA_K_DOSTAWY_NAZWA", "NAZWA"},
    };
};
extern thread_local Buffer<IntraKDostawy> ISTKD;
