// A day's rate (WAL_POBIERZPRZELICZNIK, AKTUALIZACJAKURSUWAL).
#pragma once
#include "platform/tables/record.hpp"

struct KursWaluty : Group {
    static constexpr auto table = "KURS_WALUTY";
    COLUMN(Text<3>,    SYM_WALUTY);
    COLUMN(date,       DATA);
    COLUMN(int32,      ID_BANKU);   // rate table: -2 typed, -1, 0, or a row of BANKI
    COLUMN(Decimal<8>, KURS);  // base units for one unit of the currency
    static constexpr TableKey keys[] = {{"PK_KURS_WALUTY", "SYM_WALUTY, DATA, ID_BANKU", TableKey::Unique}};
};
