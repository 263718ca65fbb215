// A CN code.
#pragma once
#include "platform/tables/record.hpp"

struct IntraKCn : Group {
    static constexpr auto table = "INTRA_K_CN";
    COLUMN(ref,       ID_CN, "key");
    COLUMN(Text<10>,  KOD_CN);
    COLUMN(Text<200>, NAZWA);
    COLUMN(int32,     DOMYSLNY);
    COLUMN(byte,      POSIADA_UZUP_JM);
    COLUMN(byte,      BRAK_MASY_NETTO);
    COLUMN(byte,      JEST_W_DODAT_SL);
    COLUMN(byte,      BRAK_WART_FAK);
    COLUMN(byte,      BRAK_WART_STAT);
    COLUMN(byte,      WYMAGANA_WART_STAT);
    static constexpr TableKey keys[] = {
        {"INTRA_K_CN_KOD_CN", "KOD_CN"},
        {"INTRA_K_CN_NAZWA", "NAZWA"},
    };
};
extern thread_local Buffer<IntraKCn> ISTKCN;
