// Number of an article's electronic documents.
#pragma once
#include "platform/kadris/tables/record.hpp"

struct ArtykulZalacznik : Group {
    static constexpr auto table = "ARTYKUL_ZALACZNIK";
    static constexpr auto from = "from EDOKUMENT a where a.UZYCIE = 102 group by a.ID_OBIEKTU";
    COLUMN(ref,   ID_ARTYKULU,        "= a.ID_OBIEKTU");
    COLUMN(int32, LICZBA_ZALACZNIKOW, "= count(*)");
};
extern thread_local Buffer<ArtykulZalacznik> ARTZAL;
