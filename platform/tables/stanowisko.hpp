// A position; contacts keep its name.
#pragma once
#include "platform/tables/record.hpp"

struct Stanowisko : Group {
    static constexpr auto table = "STANOWISKO";
    COLUMN(ref,      ID_STANOWISKA, "key");
    COLUMN(Text<50>, NAZWA);
    static constexpr TableKey keys[] = {{"STANOWISKO_NAZWA", "NAZWA"}};
};
extern thread_local Buffer<Stanowisko> STA;
