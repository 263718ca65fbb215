// A row of a stock-taking.
#pragma once
#include "platform/tables/record.hpp"

struct RemArtykul : Group {
    static constexpr auto table = "REM_ARTYKUL";
    COLUMN(ref,        ID_POZYCJI, "key");
    COLUMN(ref,        ID_DOK_MAGAZYNOWEGO);
    COLUMN(ref,        ID_ARTYKULU);
    COLUMN(Text<10>,   JEDNOSTKA);
    COLUMN(Decimal<6>, PRZELICZNIK, "default 1");
    COLUMN(Decimal<6>, ILOSC);  // counted
    COLUMN(Decimal<6>, STAN);   // on record
    COLUMN(Decimal<4>, CENA_NETTO);
    static constexpr TableKey keys[] = {{"REM_ARTYKUL_DOK", "ID_DOK_MAGAZYNOWEGO, ID_ARTYKULU"}};
};
extern thread_local Buffer<RemArtykul> REMA;
