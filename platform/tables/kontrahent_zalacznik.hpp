// Number of a contractor's electronic documents.
#pragma once
#include "platform/tables/record.hpp"

struct KontrahentZalacznik : Group {
    static constexpr auto table = "KONTRAHENT_ZALACZNIK";
    static constexpr auto from = "from KONTRAHENT a";
    COLUMN(ref,   ID_KONTRAHENTA);
    COLUMN(int32, PRGKOD,             "= 3");
    COLUMN(int32, LICZBA_ZALACZNIKOW, "= (select count(*) from EDOKUMENT z where z.UZYCIE = MarkKind::contractors and z.ID_OBIEKTU ="
        " a.ID_KONTRAHENTA)");
};
extern thread_local Buffer<KontrahentZalacznik> KONZAL;
