// A currency.
#pragma once
#include "platform/tables/record.hpp"

struct Waluty : Group {
    static constexpr auto table = "WALUTY";
    COLUMN(Text<3>,  SYM_WALUTY);
    COLUMN(int32,    NUMER);  // 1 = base currency
    COLUMN(Text<50>, NAZWA);
    static constexpr TableKey keys[] = {{"PK_WALUTY", "SYM_WALUTY", TableKey::Unique}};
};
extern thread_local Buffer<Waluty> WAL;
