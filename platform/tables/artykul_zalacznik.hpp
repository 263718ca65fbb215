// Number of an article's electronic documents.
#pragma once
#include "platform/tables/record.hpp"

struct ArtykulZalacznik : Group {
    static constexpr auto table = "ARTYKUL_ZALACZNIK";
    static constexpr auto from = "from ARTYKUL a";  // not grouped, so that a join counts only for the rows it reads
    COLUMN(ref,   ID_ARTYKULU);
    COLUMN(int32, LICZBA_ZALACZNIKOW, "= (select count(*) from EDOKUMENT e where e.UZYCIE = MarkKind::articles and e.ID_OBIEKTU ="
        " a.ID_ARTYKULU)");
};
extern thread_local Buffer<ArtykulZalacznik> ARTZAL;
