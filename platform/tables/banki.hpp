// A bank.
#pragma once
#include "platform/tables/record.hpp"

struct Banki : Group {
    static constexpr auto table = "BANKI";
    COLUMN(ref,      ID_BANKU, "key");
    COLUMN(Text<50>, NAZWA);
    static constexpr TableKey keys[] = {{"BANKI_NAZWA", "NAZWA"}};
};
extern thread_local Buffer<Banki> BAN;
