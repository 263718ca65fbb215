// An outside system of a company.
#pragma once
#include "platform/tables/record.hpp"

struct TorvanV5nSystemy : Group {
    static constexpr auto table = "TORVAN_V5N_SYSTEMY";
    COLUMN(Text<10>, TYPSYSTEMU);  // 'B2B'
    COLUMN(ref,      ID_FIRMY);
};
