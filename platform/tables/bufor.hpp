// A transmission of a data collector.
#pragma once
#include "platform/tables/record.hpp"

// clang-format off
#define BUFOR_STATE(LINE) " update BUFOR set STAN_BUFORA = case" \
    " when not exists (select 1 from BUFOR_POZYCJA indexed by BUFOR_POZYCJA__OTWARTE where ID_BUFORA = " LINE ".ID_BUFORA and DO_ROZLICZENIA > 0) then Bufor::settled" \
    " when STAN_BUFORA = Bufor::partly then Bufor::partly else exists (select 1 from BUFOR_POZYCJA indexed by BUFOR_POZYCJA__RUSZONE where ID_BUFORA = " LINE ".ID_BUFORA and DO_ROZLICZENIA < ILOSC) end" \
    " where ID_BUFORA = " LINE ".ID_BUFORA;"
// clang-format on

struct Bufor : Group {
    static constexpr auto table = "BUFOR";
    COLUMN(ref,       ID_BUFORA, "key");
    COLUMN(ref,       ID_FIRMY);
    COLUMN(date,      DATA);
    COLUMN(timeOfDay, GODZINA);
    enum Settlement : byte { unsettled = 0, partly = 1, settled = 2 };  // partly: also when the settled lines were deleted
    COLUMN(byte,      STAN_BUFORA, "kept");
    COLUMN(ref,       ID_PRACOWNIKA);
    COLUMN(ref,       ID_UZYTKOWNIKA);
    COLUMN(Text<30>,  NUMER);
    static constexpr TableKey keys[] = {{"BUF_DATGODZ", "DATA, GODZINA"}};
    static constexpr const char* triggers[] = {
        "BUFOR_DELETED after delete on BUFOR begin delete from BUFOR_POZYCJA where ID_BUFORA = old.ID_BUFORA; end",
        "BUFOR_LINE_SETTLED after update of ILOSC, DO_ROZLICZENIA on BUFOR_POZYCJA begin" BUFOR_STATE("new") " end",
        "BUFOR_LINE_ADDED after insert on BUFOR_POZYCJA begin" BUFOR_STATE("new") " end",
        "BUFOR_LINE_DELETED after delete on BUFOR_POZYCJA begin" BUFOR_STATE("old") " end",
    };
};
extern thread_local Buffer<Bufor> BUF;
