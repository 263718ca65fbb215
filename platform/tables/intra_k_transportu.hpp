// A transport-mode code.
#pragma once
#include "platform/tables/record.hpp"

struct IntraKTransportu : Group {
    static constexpr auto table = "INTRA_K_TRANSPORTU";
    COLUMN(ref,       ID_TRANSPORTU, "key");
    COLUMN(Text<10>,  KOD_TRANSPORTU);
    COLUMN(Text<200>, NAZWA);
    COLUMN(int32,     DOMYSLNY);
    static constexpr TableKey keys[] = {
        {"INTRA_K_TRANSPORTU_KOD_TRANSPORTU", "KOD_TRANSPORTU"},
        {"INTRA_K_TRANSPORTU_NAZWA", "NAZWA"},
    };
};
extern thread_local Buffer<IntraKTransportu> ISTKR;
