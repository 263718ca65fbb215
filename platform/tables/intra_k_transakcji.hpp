// A transaction-kind code.
#pragma once
#include "platform/tables/record.hpp"

struct IntraKTransakcji : Group {
    static constexpr auto table = "INTRA_K_TRANSAKCJI";
    COLUMN(ref,       ID_TRANSAKCJI, "key");
    COLUMN(Text<10>,  KOD_TRANSAKCJI);
    COLUMN(Text<200>, NAZWA);
    COLUMN(int32,     DOMYSLNY);
    COLUMN(byte,      WYMAGANA_WART_STAT);
    static constexpr TableKey keys[] = {
        {"INTRA_K_TRANSAKCJI_KOD_TRANSAKCJI", "KOD_TRANSAKCJI"},
        {"INTRA_K_TRANSAKCJI_NAZWA", "NAZWA"},
    };
};
extern thread_local Buffer<IntraKTransakcji> ISTKT;
