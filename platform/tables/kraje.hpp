// A country.
#pragma once
#include "platform/tables/record.hpp"

struct Kraje : Group {
    static constexpr auto table = "KRAJE";
    COLUMN(Text<3>,  SYMBOL);
    COLUMN(Text<50>, NAZWA);
    static constexpr TableKey keys[] = {{"PK_KRAJE", "SYMBOL", TableKey::Unique}};
};
extern thread_local Buffer<Kraje> KRA;
