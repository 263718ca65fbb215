// Number of a contractor's electronic documents.
#pragma once
#include "platform/kadris/tables/record.hpp"

struct KontrahentZalacznik : Group {
    static constexpr auto table = "KONTRAHENT_ZALACZNIK";
    static constexpr auto from = "from EDOKUMENT a where a.UZYCIE = 120 group by a.ID_OBIEKTU";
    COLUMN(ref,   ID_KONTRAHENTA,     "= a.ID_OBIEKTU");
    COLUMN(int32, PRGKOD,             "= 3");
    COLUMN(int32, LICZBA_ZALACZNIKOW, "= count(*)");
};
extern thread_local Buffer<KontrahentZalacznik> KONZAL;
