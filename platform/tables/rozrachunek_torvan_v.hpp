// Settlements under the names of the accounting side.
#pragma once
#include "platform/tables/record.hpp"

struct RozrachunekTorvanV : Group {
    static constexpr auto table = "ROZRACHUNEK_TORVAN_V";
    static constexpr auto from = "from ROZRACHUNEK a";
    COLUMN(ref,        ID_ROZRACHUNKU);
    COLUMN(ref,        ID_FIRMY);
    COLUMN(ref,        ID_KONTRAHENTA, "= a.ID_PLATNIKA");
    COLUMN(Text<1>,    TYP_KARTOTEKI,  "= a.TYP_PLATNIKA");
    COLUMN(Text<1>,    TYP_DOK);
    COLUMN(ref,        ID_NAG_DOK_M,   "= case a.ID_POZYCJI when 0 then a.ID_DOKUMENTU end");
    COLUMN(ref,        ID_NAG_DOK_F);
    COLUMN(Text<30>,   NR_DOK,         "= a.NUMER");
    COLUMN(Decimal<4>, POZOSTALO);
    COLUMN(byte,       CZY_ROZLICZONY, "= a.ROZLICZONY");
    COLUMN(Text<50>,   FORMA_PLATNOSCI);
    COLUMN(date,       TERMIN_PLATNOSCI);
};
