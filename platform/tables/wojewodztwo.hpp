// A province.
#pragma once
#include "platform/tables/record.hpp"

struct Wojewodztwo : Group {
    static constexpr auto table = "WOJEWODZTWO";
    COLUMN(ref,      ID_WOJEWODZTWA, "key");
    COLUMN(Text<30>, NAZWA);
    static constexpr TableKey keys[] = {{"WOJEWODZTWO_NAZWA", "NAZWA"}};
};
extern thread_local Buffer<Wojewodztwo> WOJ;
