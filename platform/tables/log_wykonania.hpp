// A line of a run's log (serial documents skipped).
#pragma once
#include "platform/tables/record.hpp"

struct LogWykonania : Group {
    static constexpr auto table = "LOG_WYKONANIA";
    COLUMN(ref,        ID_LOGU, "key");
    COLUMN(ref,        ID_SESJI);       // a user
    COLUMN(Text<50>,   KONTEKST);  // 'SzabDokSer'
    COLUMN(double,     DATA_CZAS);
    COLUMN(Text<1000>, OPIS);
    static constexpr TableKey keys[] = {{"LOG_WYKONANIA_SESJA", "ID_SESJI, KONTEKST"}};
};
extern thread_local Buffer<LogWykonania> LOGW;
