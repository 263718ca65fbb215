// A transmission of a data collector.
#pragma once
#include "platform/kadris/tables/record.hpp"

struct Bufor : Group {
    static constexpr auto table = "BUFOR";
    COLUMN(ref,       ID_BUFORA, "key");
    COLUMN(ref,       ID_FIRMY);
    COLUMN(date,      DATA);
    COLUMN(timeOfDay, GODZINA);
    COLUMN(byte,      STAN_BUFORA, "kept");  // 0 open, 1 partly, 2 settled; kept by the database
    COLUMN(ref,       ID_PRACOWNIKA);
    COLUMN(ref,       ID_UZYTKOWNIKA);
    COLUMN(Text<30>,  NUMER);
    static constexpr TableKey keys[] = {{"BUF_DATGODZ", "DATA, GODZINA"}};
};
extern thread_local Buffer<Bufor> BUF;
