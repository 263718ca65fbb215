// A customs document.
#pragma once
#include "platform/tables/record.hpp"

struct Sad : Group {
    static constexpr auto table = "SAD";
    COLUMN(ref,      ID_SADU, "key");
    COLUMN(ref,      ID_DOK_MAG);
    COLUMN(Text<30>, NUMER);
};
