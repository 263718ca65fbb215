// A till or bank report.
#pragma once
#include "platform/tables/record.hpp"

struct RaportKasBank : Group {
    static constexpr auto table = "RAPORT_KAS_BANK";
    COLUMN(ref,      ID_RAPORTU, "key");
    COLUMN(ref,      ID_FIRMY);
    COLUMN(ref,      ID_KASY);
    COLUMN(ref,      ID_RACHUNKU);
    COLUMN(Text<30>, NUMER);
    COLUMN(date,     DATA_OD);
    COLUMN(date,     DATA_DO);
};
extern thread_local Buffer<RaportKasBank> RAPKB;
