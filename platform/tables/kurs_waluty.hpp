// A day's rate (WAL_POBIERZPRZELICZNIK, AKTUALIZACJAKURSUWAL).
#pragma once
#include "platform/tables/record.hpp"

struct KursWaluty : Group {
    static constexpr auto table = "KURS_WALUTY";
    static constexpr int32 ofDocument = -2;  // ID_BANKU: typed on a document whose day had none
    COLUMN(Text<3>,    SYM_WALUTY);
    COLUMN(date,       DATA);
    COLUMN(int32,      ID_BANKU);   // rate table: `ofDocument`, -1, 0, or a row of BANKI
    COLUMN(Decimal<8>, KURS);  // base units for one unit of the currency
    static constexpr TableKey keys[] = {{"PK_KURS_WALUTY", "SYM_WALUTY, DATA, ID_BANKU", TableKey::Unique}};
};
